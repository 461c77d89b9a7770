// The maintenance index, the built-in tests, and the pages that set the unit up among the cockpit's computers.
#include <cstdint>
#include <string>

#include "mcdu/common/simulator/cdu_link.h"
#include "mcdu/common/text/numbers.h"
#include "mcdu/pages/builders.h"
#include "mcdu/pages/page_text.h"
#include "mcdu/pages/state.h"
#include "mcdu/state/screen.h"
#include "mcdu/state/session.h"
#include "mcdu/state/settings.h"
#include "platform/files.h"
#include "platform/text.h"

namespace {

// Builds the maintenance pages, most of them fixed menus. The ones with live content are the key
// test, the view of a simulator offset and the network folder setup. The offset view reads the
// simulator at each build through ValueLines and shows one value in several notations, using the
// helpers here.
std::string Hexadecimal(uint32_t bits) {
  return "0X" + HexText(bits);
}

// Position in the text equals bit number, so a bit can be counted off from the left: 6 in 8 bits
// gives 0B01100000, the reverse of the usual order.
std::string Binary(uint32_t bits, int count) {
  std::string text = "0B";
  for (int bit = 0; bit < count; ++bit) text += (bits >> bit & 1) ? '1' : '0';  // the lowest first
  return text;
}

// What stands at the offset chosen. Nothing without a width, or when the simulator does not answer.
std::string ValueLines() {
  // Four bytes need a 32-bit variable and a read of their own, and are shown without the binary
  // line.
  if (pages.IpcSize == 4) {
    int32_t value = 0;
    if (fsReadL(pages.IpcOffset, value) != 0) return "";
    return "[tr2]" + SignedText(value) + "[tr3]" + Hexadecimal(static_cast<uint32_t>(value));
  }
  // IpcSize is 0 until a width is chosen, which ends here with no value lines.
  if (pages.IpcSize != 1 && pages.IpcSize != 2) return "";
  int16_t value = 0;
  // Both reads fill the same 16-bit variable, and any result but 0 counts as a failure.
  if ((pages.IpcSize == 1 ? fsReadB : fsReadI)(pages.IpcOffset, value) != 0) return "";
  // Made unsigned at 16 bits first; widened directly, -1 would show as eight hexadecimal digits
  // instead of FFFF.
  const auto bits = static_cast<uint16_t>(value);
  return "[tr2]" + SignedText(value) + "[tr3]" + Hexadecimal(bits) + "[tr4]" + Binary(bits, 8 * pages.IpcSize);
}

}  // namespace

void BuildMaint() {
  screen.PageText =
      "[clr][tit]_5_MAINT INDEX[pag] "
      "[tl1]<FLAP TOOL[tl2]<THRUST[tl3]<AT[tl4]<AP[tl5]&ye<EFIS L[tl6]&ye<EFIS R"
      "[tr1]&yeKEYPRESS>[tr2]&yeFULL SCREEN>[tr3]&yeTHR GATES>[tr4]&yeNETDIR>[tr5]&yeMONITOR>[tr6]&yeIPC>";
}

void BuildFmcs() {
  screen.PageText =
      "[clr][tit]_5_FMCS BITE[pag]1/1"
      "[tl1]< INFLIGHT FAULT[tl2]< CDU TEST[tl3]< SENSORS[tl4]< DISCRETES[tl5]< FIXED OUTPUTS[tl6]< INDEX"
      "[tr3]&yePERF FACTR >[tr4]IRS MONITR >";
}

void BuildCduTest() {
  screen.PageText = "[clr][tit]CDU TEST[pag] [tl1]< AUTOPILOT TEST[tl6]< FMCS";
}

void BuildPerfFactors() {
  screen.PageText =
      "[clr][tit]_5_PERF FACTORS[pag]1/1"
      "[sl1]_3_PERF CODE[tl1]1000[sl2]_3_DRAG FACTOR[tl2]+0.0[sl3]_3_F-F FACTOR[tl3]+0.0"
      "[sl4]_3_MNVR MARGIN[tl4]1.30[sl5]_3_MIN CRZ TIME[tl5]1[tl6]< INDEX"
      "[sr1]OPTION CODE_3_[tr1]000000000001[tr2]MIN R/C[sr3]CLB_3_[tr3]300[sr4]CRZ_3_[tr4]100"
      "[sr5]ENG OUT_3_[tr5]100[tr6]---";
}

void BuildThrustGates() {
  screen.PageText = "[clr][tit]THR GATES[tl1]<TO GA[tl2]<THR MCT[tl3]<CLB[tl4]<IDLE[tl5]<REV[tl6]<MAX REV";
}

// Shows the last key and its modifiers as kept in pages. There are no prompts, so the way out is
// spelled out on the page.
void BuildKeyTest() {
  screen.PageText = "[clr][tit]_5_KEY TEST[pag] [sl3] LAST KEY PRESSED[tl3]" + NumText(pages.LastKeyCode) +
                    "[sl4] LAST SHIFT PRESSED[tl4]" + NumText(pages.LastKeyShift) + "[sl6] EXIT - LETTER A TWICE";
}

void BuildIpc() {
  // Offset 0 stands for none chosen: the page shows four boxes to fill and reads nothing from the
  // simulator.
  const bool chosen = pages.IpcOffset != 0;
  std::string& text = screen.PageText;
  text = "[clr][tit]_5_IPC[pag] [tl1]";
  text += chosen ? Hexadecimal(static_cast<uint32_t>(pages.IpcOffset)) : "0X" + Boxes(4);
  text += "[tl2]<BYTE[tl3]<WORD[tl4]<DWORD[tl6]<MENU";
  if (chosen) text += ValueLines();
}

void BuildNetdir() {
  // An empty listing covers both a missing folder and one with nothing in it.
  if (platform::List("NetDir\\*.*").empty()) platform::MakeFolder("NetDir");  // LOCAL COMPUTER shares it

  // The folder in use appears twice, beside the CDU.INI prompt and as the current one.
  const std::string inUse = PlainText(platform::Legible(platform::Upper(settings.DataDir)));
  std::string& text = screen.PageText;
  text = "[clr][tit]NETDIR SETUP[sl1]" + inUse + "[tl1]&ye<USE CDU.INI NETDIR";
  text += "[sr2]" + PlainText(session.FsPath) + "[tr2]&yeCREATE ON FS PC>";
  // The network path starts with the computer's name, so without a name the prompt is left out.
  if (!session.ComputerName.empty())
    text += "[sl3]\\\\" + PlainText(platform::Upper(session.ComputerName)) + "[tl3]&ye<LOCAL COMPUTER";
  text += "[sl5]CURRENT NETDIR[tl5]" + inUse + "[tl6]<MAINT";
}
