// The folder that the family's programs share.
#include "mcdu/common/trace.h"
#include "mcdu/common/unit.h"
#include "mcdu/state/session.h"
#include "platform/files.h"

// The name is appended as it stands, so the folder must end with its separator.
void checknetdir(const std::string& folder) {
  if (folder.empty()) return;
  const std::string probe = folder + "test.cdu";
  bool written = WriteLine(probe, "Testing NetDir");
  // Deletes first, so the probe goes even after a failed writing.
  if (FileExists(probe)) written = platform::Delete(probe) && written;
  if (!written) session.NetDirFailed = true;
}
