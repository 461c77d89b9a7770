#include "mcdu/lifecycle/type/type_record.h"

#include <limits>
#include <optional>
#include <string>

#include "mcdu/common/files/record_files.h"
#include "mcdu/common/files/type_library.h"
#include "mcdu/common/trace.h"
#include "mcdu/common/unit.h"
#include "mcdu/state/stored.h"
#include "platform/files.h"

namespace {

constexpr const char* kRecordFile = "CduType.bin";
constexpr char kTag = 'B';  // of the present layout

// What the file held when it could not be brought up to date. While it still holds that, the record in memory is the
// newer one, and reading the file would undo the pilot's entries.
std::optional<std::string> outdated;

}  // namespace

void StoreTypeRecord() {
  if (CduData.TypeTag.First() == 0) CduData.TypeTag = std::string_view(&kTag, 1);  // of an empty library file
  const std::string bytes = Pack(CduData);
  if (WriteBytes(kRecordFile, bytes)) {
    outdated.reset();
  } else {
    outdated = ReadBytes(kRecordFile);
  }
  const std::string copy = TypeLibraryFile(CduData.TypeName.Str(), ".bin");
  if (FileExists(copy)) WriteBytes(copy, bytes);
}

void FetchTypeRecord() {
  const std::string name = CduData.TypeName.Str();
  const std::string bytes = ReadBytes(kRecordFile);
  if (!bytes.empty() && bytes != outdated) {
    CduData = Unpack<CduDataRec>(bytes);
    if (CduData.TypeTag.First() != kTag) CduData = {};
    if (CduData.DhMda == std::numeric_limits<int32_t>::min()) CduData.DhMda = 0;  // damaged: it has no magnitude
  }
  if (CduData.TypeTag.First() != kTag) {
    CduData.TypeTag = std::string_view(&kTag, 1);
    CduData.TypeName = name;
  }
}
