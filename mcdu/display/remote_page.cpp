/*
 * Packs a page's markup into a short coded record, puts it behind a sequence number in a fixed
 * buffer and hands that to the simulator link. The lines for the keys, the scratchpad and the load
 * word follow only when the record fitted, so the keys never read a page that was not handed over.
 * The guidance state remembers the last markup, which keeps an unchanged page from going out
 * twice.
 */
#include "mcdu/display/remote_page.h"

#include <algorithm>
#include <array>
#include <set>
#include <string_view>
#include <vector>

#include "mcdu/common/simulator/cdu_link.h"
#include "mcdu/common/text/remove_str.h"
#include "mcdu/common/trace.h"
#include "mcdu/common/unit.h"
#include "mcdu/guidance/state.h"
#include "mcdu/labels/markup.h"
#include "mcdu/labels/segment.h"
#include "mcdu/labels/state.h"
#include "mcdu/links/huffman.h"
#include "mcdu/state/settings.h"
#include "mcdu/state/side.h"

namespace {

constexpr int kPageLoaded = 5, kLastSequenceNumber = 30;

std::array<char, 700> RemotePageBuf{};  // the sequence number, then the record

// The remote unit knows no stand-ins, and would read the characters themselves as markup or as symbols.
std::string WithoutStandIns(std::string markup) {
  const std::string own = FromPlainText(markup);
  for (size_t i = 0; i < markup.size(); ++i)
    if (own[i] != markup[i]) markup[i] = own[i] == '[' ? '`' : own[i] == ',' ? '.' : own[i] == 'y' ? 'Y' : ' ';
  return markup;
}

std::string PageRecord(const std::string& markup) {
  std::string page = RemoveStr(WithoutStandIns(markup), "&wh", "~");
  page = RemoveStr(page, "[si1] [si2] [si3] [si4] [si5] [si6]", "@@");
  page = RemoveStr(page, "    ", "$");
  const std::string header = std::string{settings.CaseGrey ? 'G' : 'B', 'C', settings.FontBold ? 'B' : 'N'};
  return HuffEncodeString(page + "[]" + header + settings.KeyLayout) + "[#]";
}

// false: there is no room for it.
bool HandOver(const std::string& record) {
  if (record.size() >= RemotePageBuf.size()) {
    static std::set<std::string> traced;
    if (traced.insert(side.CurrentPage).second) WriteLog("Remote page too long: " + side.CurrentPage);
    return false;
  }
  const auto end = std::ranges::copy(record, RemotePageBuf.begin() + 1).out;
  if (end != RemotePageBuf.end()) *end = 0;
  // Counts 1, 2 and on to 30, then 30 % 30 + 1 = 1 again, so 0 is never sent.
  RemotePageBuf[0] = static_cast<char>(RemotePageBuf[0] % kLastSequenceNumber + 1);
  PushRemote(RemotePageBuf);
  return true;
}

void CaptureLines(const std::string& markup) {
  const std::vector<Segment> segments = ReadSegments(markup);
  if (std::ranges::count(segments, "[cl", &Segment::selector) > 0)
    labels.RemoteLeftLines = labels.RemoteRightLines = {};
  for (const Segment& segment : segments) {
    if (segment.line >= static_cast<int>(labels.RemoteLeftLines.size())) continue;
    if (segment.selector == "[tl") labels.RemoteLeftLines[segment.line] = segment.text;
    if (segment.selector == "[tr") labels.RemoteRightLines[segment.line] = segment.text;
  }
}

}  // namespace

void PushRemotePage(const std::string& markup) {
  if (markup == guidance.LastRemoteText) return;
  // With this file the remote unit asks for time: no page until it has taken back the load word.
  if (guidance.RemoteLoadWord != 0 && FileExists(settings.DataDir + "cont.bin")) return guidance.LastRemoteText.clear();
  // Noted before the size is checked, so a page that is too long is not tried again until the
  // markup changes. The wait above clears it instead, which lets the same page go out on a later
  // call.
  guidance.LastRemoteText = markup;
  guidance.RemoteLoadWord = 0;
  if (!HandOver(PageRecord(markup))) return;
  CaptureLines(markup);
  if (side.ScratchText != otherSide.ScratchCaption && side.ScratchText != guidance.RemoteScratchText)
    SetRemoteScratch(side.ScratchText);
  SetRemoteLoad(kPageLoaded);
  fsRequest();
}
