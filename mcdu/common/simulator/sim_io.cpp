/*
 * Writes the stored SIM I/O switches to a text file, one line each from index 1, and traces a
 * failure to open or close it.
 */
#include "mcdu/common/simulator/sim_io.h"

#include "mcdu/common/trace.h"
#include "mcdu/state/stored.h"
#include "platform/files.h"

namespace {

constexpr char kSimIoFile[] = "c:\\simio.txt";

}  // namespace

bool SimIoExec() {
  platform::TextOut file;
  if (file.Open(kSimIoFile)) {
    for (size_t i = 1; i < SetData.SimIoSwitches.size(); ++i) file.Line(SetData.SimIoSwitches[i] ? "-1 " : " 0 ");
    if (file.Close()) return true;
  }
  WriteLog(std::string(kSimIoFile) + " cannot be written");
  return false;
}
