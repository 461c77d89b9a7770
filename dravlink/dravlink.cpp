/*
 * Puts a plain C interface on one global object that lives as long as the library is loaded.
 * Setters change a current packet, the text calls copy it or build their own, add the text and
 * hand it to the sender, which works on the server link. Payloads from the server come back
 * through one handler that counts echoes and queues keys for the host to fetch. LinkInitialized
 * decides whether a call does its work or gives E_ACCESSDENIED.
 */
#include "dravlink/dravlink.h"

#include <array>
#include <string>

#include "dravlink/ini_file.h"
#include "dravlink/key_queue.h"
#include "dravlink/main_log.h"
#include "dravlink/packets.h"
#include "dravlink/sender.h"
#include "dravlink/server_link.h"

using namespace dravlink;

namespace {

// Built at the load, torn down at the unload.
struct Library {
  // Members are built in this order and torn down in reverse. The log needs the settings, and the
  // sender needs the settings, the link and the log, so each must stay below what it refers to.
  const IniFile ini;
  MainLog log{ini};
  CServerLink ServerLink;
  Sender sender{ini, ServerLink, log};
  KeyQueue keys;

  // The host's thread alone uses these.
  bool LinkInitialized = false;
  // Destroy leaves it alone, so the settings of the text are still there after the next Init.
  DisplayPacket CurrentPacket;
  // The first byte is for a "which" of 0, the second for any other value.
  std::array<uint8_t, 2> ArrowBytes{};

  // Covers a host that unloads without Dravlink_Destroy. The body runs before any member goes, so
  // the sender and the link are stopped while all they use still exists.
  ~Library() {
    if (LinkInitialized) Destroy();
  }

  // Called by the link for each payload. It touches the sender and the keys but none of the fields
  // that belong to the host's thread. Both questions are put to every payload.
  void ReceiveHandler(std::string_view payload) {
    if (const auto key = KeyOf(payload)) sender.CountEcho(*key);
    if (const auto codes = KeyCodes(payload)) keys.PushKeys(*codes);
  }

  // A second call without Destroy between them changes nothing and gives E_FAIL.
  int32_t Init() {
    log.LogMain("in Dravlink_Init(void).\n");
    if (LinkInitialized) return E_FAIL;
    LinkInitialized = true;
    // The host name is asked for at each Init, not kept from the one before. Both callbacks hold
    // this, which stays valid because the object is global and Destroy disconnects the link.
    ServerLink.ConnectServer(
        ini.Text("BaseServer", "Host"), [this](void*, std::string_view payload) { ReceiveHandler(payload); },
        [this] { sender.RepeatScreen(); });
    sender.Start();
    return kDone;
  }

  // Logs even when there is nothing to end, then refuses.
  int32_t Destroy() {
    log.LogMain("in Dravlink_Destroy(void).");
    log.LogMain(LinkInitialized ? "Cleanup.\n" : "Not initialized.\n");
    if (!LinkInitialized) return E_ACCESSDENIED;
    LinkInitialized = false;
    // The sender uses the link, so it stops first. The keys are emptied last, so that those which
    // came in until the disconnection go as well.
    sender.Stop();
    ServerLink.Disconnect();
    keys.Reset();
    return kDone;
  }
} library;

// One body for the simple setters. The value is cast to the type of the field, so callers mask it
// first where only some bits count.
template <class Field>
int32_t Set(Field DisplayPacket::*field, int value) {
  if (!library.LinkInitialized) return E_ACCESSDENIED;
  library.CurrentPacket.*field = static_cast<Field>(value);
  return kDone;
}

// The result is worked out before the state is tested, so it must come from something that may be
// read at any time.
int32_t IfInitialized(int32_t result) {
  return library.LinkInitialized ? result : E_ACCESSDENIED;
}

// WriteText and WriteTextA send a zero byte behind the text, the Ex calls do not.
enum class Ending { zero, none };

// Takes the packet by value: the text is added to a copy, and the current packet never gathers the
// text of earlier calls.
template <class Character>
int32_t Write(DisplayPacket packet, const Character* text, Ending ending) {
  // The state is tested before the pointer, so a null text before Init gives E_ACCESSDENIED.
  if (!library.LinkInitialized) return E_ACCESSDENIED;
  if (!text) return kInvalidParameter;
  // The count is tested first, so a text without a zero is never read beyond the limit.
  for (size_t i = 0; i < kLongestText && text[i] != 0; ++i) {
    const char32_t character = text[i];
    packet.text += character > 0xFF ? '?' : static_cast<char>(character);
  }
  // Comes on top of the limit: 254 characters make 255 bytes.
  if (ending == Ending::zero) packet.text += '\0';
  library.sender.Apply(packet);
  return kDone;
}

// The host passes y before x, so the fields are set by name. Font and position type are not named
// and keep their defaults, whatever the setters have stored.
DisplayPacket OwnPacket(uint8_t flag, uint8_t red, uint8_t green, uint8_t blue, uint16_t y, uint16_t x, uint8_t size) {
  return {.flag = flag != 0, .size = size, .red = red, .green = green, .blue = blue, .x = x, .y = y, .text = ""};
}

}  // namespace

int32_t Dravlink_Init() {
  return library.Init();
}

int32_t Dravlink_Destroy() {
  return library.Destroy();
}

// ---- The current packet

int32_t Dravlink_SetFont(int32_t font) {
  // 18 is stored as 2 and -7 as 9.
  return Set(&DisplayPacket::font, font & 15);
}

int32_t Dravlink_GetFont() {
  const int font = library.CurrentPacket.font;
  // Reads the four bits as a signed number: 9 comes back as 9 - 16 = -7.
  return IfInitialized(font < 8 ? font : font - 16);
}

int32_t Dravlink_SetFontSize(uint8_t size) {
  return Set(&DisplayPacket::size, size);
}

int32_t Dravlink_GetFontSize() {
  return IfInitialized(library.CurrentPacket.size);
}

int32_t Dravlink_SetFontPositionType(int32_t type) {
  return Set(&DisplayPacket::positionType, type & 1);
}

int32_t Dravlink_GetFontPositionType() {
  // A set bit is reported as -1, not as the 1 that was given.
  return IfInitialized(library.CurrentPacket.positionType ? -1 : 0);
}

int32_t Dravlink_SetTextPositionX(uint16_t x) {
  return Set(&DisplayPacket::x, x);
}

int32_t Dravlink_GetTextPositionX() {
  return IfInitialized(library.CurrentPacket.x);
}

int32_t Dravlink_SetTextPositionY(uint16_t y) {
  return Set(&DisplayPacket::y, y);
}

int32_t Dravlink_GetTextPositionY() {
  return IfInitialized(library.CurrentPacket.y);
}

int32_t Dravlink_SetFontColor(uint32_t colour) {
  if (!library.LinkInitialized) return E_ACCESSDENIED;
  library.log.LogMain("Dravlink_SetFontColor(dwFontColor=0x", colour, ")\n");
  // 0xAA336699 gives red 99, green 66 and blue 33. The top byte is dropped, so the getter returns
  // 0x336699.
  library.CurrentPacket.red = static_cast<uint8_t>(colour);
  library.CurrentPacket.green = static_cast<uint8_t>(colour >> 8);
  library.CurrentPacket.blue = static_cast<uint8_t>(colour >> 16);
  return kDone;
}

int32_t Dravlink_GetFontColor() {
  const DisplayPacket& packet = library.CurrentPacket;
  return IfInitialized(packet.red | packet.green << 8 | packet.blue << 16);
}

// ---- The screen

int32_t Dravlink_WriteText(const char16_t* text) {
  return Write(library.CurrentPacket, text, Ending::zero);
}

int32_t Dravlink_WriteTextA(const char* text) {
  return Write(library.CurrentPacket, text, Ending::zero);
}

int32_t Dravlink_WriteTextEx(uint8_t flag, uint8_t red, uint8_t green, uint8_t blue, uint16_t y, uint16_t x,
                             uint8_t size, const char16_t* text) {
  return Write(OwnPacket(flag, red, green, blue, y, x, size), text, Ending::none);
}

int32_t Dravlink_WriteTextExA(uint8_t flag, uint8_t red, uint8_t green, uint8_t blue, uint16_t y, uint16_t x,
                              uint8_t size, const char* text) {
  return Write(OwnPacket(flag, red, green, blue, y, x, size), text, Ending::none);
}

int32_t Dravlink_CLS(int32_t flag) {
  if (!library.LinkInitialized) return E_ACCESSDENIED;
  library.ArrowBytes = {};
  library.sender.ClearScreen(flag != 0);
  return kDone;
}

int32_t Dravlink_SYNC(int32_t flag) {
  if (!library.LinkInitialized) return E_ACCESSDENIED;
  library.sender.Sync(flag != 0);
  return kDone;
}

int32_t Dravlink_SetBackLight(int32_t /*on*/, int32_t /*level*/) {
  return IfInitialized(E_FAIL);
}

int32_t Dravlink_SetArrowToDraw(int32_t which, uint8_t bits) {
  if (!library.LinkInitialized) return E_ACCESSDENIED;
  // Bits add up over several calls until Dravlink_CLS sets both bytes to zero.
  library.ArrowBytes[which != 0] |= bits;
  return kDone;
}

int32_t Dravlink_ArorwsCommit(int32_t /*unused*/) {
  return E_ACCESSDENIED;
}

// ---- The keys

int32_t Dravlink_GetKeyNum() {
  return IfInitialized(library.keys.Count());
}

int32_t Dravlink_GetKeyCode() {
  // Needs no test of the state, because Destroy has emptied the queue and an empty queue gives 0.
  return library.keys.Take();
}

int32_t Dravlink_GetKeyEventHandle(intptr_t* handle) {
  // Logs the outcome and passes the result on, so that every way out leaves a line in the log.
  const auto answer = [](const char* line, int32_t result) {
    library.log.LogMain(line);
    return result;
  };
  library.log.LogMain("In Dravlink_GetKeyEventHandle().");
  // Here the pointer is tested before the state, the other way round than for a text. After that
  // the handle is set to 0, so a call that fails leaves no old value behind.
  if (!handle) return answer("Invalid argument.\n", kInvalidParameter);
  *handle = 0;
  if (!library.LinkInitialized) return answer("Not initialized\n", E_ACCESSDENIED);
  // Must be asked before EventHandle, which creates the event when there is none.
  const bool existed = library.keys.HasEvent();
  const intptr_t event = library.keys.EventHandle();
  if (event < 0) return answer("Failed to create event.", E_FAIL);
  *handle = event;
  return answer(existed ? "Already created.\n" : "Event created", kDone);
}
