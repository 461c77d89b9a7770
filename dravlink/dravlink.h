// libdravlink.so drives a hardware display unit through its server program. One thread of the host makes the calls:
// Dravlink_Init, then any of the others, then Dravlink_Destroy, as often as it likes. The settings are in
// "dravlink.ini" beside the library.
//
// A result is 0 for success or one of the numbers below. Before Dravlink_Init a call does nothing and gives
// E_ACCESSDENIED, a getter too. Text for a server that is not there is dropped, and the result is 0 all the same; when
// the server comes, it gets the present screen: the last Dravlink_CLS and what has followed it.
#pragma once

#include <cstdint>

namespace dravlink {

constexpr int32_t kDone = 0;
constexpr int32_t kInvalidParameter = 87;  // a null pointer
constexpr auto E_FAIL = static_cast<int32_t>(0x80004005);
constexpr auto E_ACCESSDENIED = static_cast<int32_t>(0x80070005);

}  // namespace dravlink

#pragma GCC visibility push(default)
extern "C" {

int32_t Dravlink_Init();  // waits up to 500 ms for the server and keeps trying afterwards. E_FAIL: done before
int32_t Dravlink_Destroy();

// What Dravlink_WriteText and Dravlink_WriteTextA send with their text. It outlasts Dravlink_Destroy.
int32_t Dravlink_SetFont(int32_t font);  // its low 4 bits
int32_t Dravlink_GetFont();              // -8 to 7
int32_t Dravlink_SetFontSize(uint8_t size);
int32_t Dravlink_GetFontSize();
int32_t Dravlink_SetFontPositionType(int32_t type);  // its lowest bit
int32_t Dravlink_GetFontPositionType();              // 0 or -1
int32_t Dravlink_SetTextPositionX(uint16_t x);
int32_t Dravlink_GetTextPositionX();
int32_t Dravlink_SetTextPositionY(uint16_t y);
int32_t Dravlink_GetTextPositionY();
int32_t Dravlink_SetFontColor(uint32_t colour);  // 0x00BBGGRR
int32_t Dravlink_GetFontColor();

// The first 254 characters are sent; one above 255 becomes "?".
int32_t Dravlink_WriteText(const char16_t* text);
int32_t Dravlink_WriteTextA(const char* text);
int32_t Dravlink_WriteTextEx(uint8_t flag, uint8_t red, uint8_t green, uint8_t blue, uint16_t y, uint16_t x,
                             uint8_t size, const char16_t* text);
int32_t Dravlink_WriteTextExA(uint8_t flag, uint8_t red, uint8_t green, uint8_t blue, uint16_t y, uint16_t x,
                              uint8_t size, const char* text);
int32_t Dravlink_CLS(int32_t flag);  // also forgets what waits to be sent again
int32_t Dravlink_SYNC(int32_t flag);

int32_t Dravlink_GetKeyNum();   // of the newest 1023
int32_t Dravlink_GetKeyCode();  // takes the oldest; 0: none, also before Dravlink_Init
// A descriptor that turns readable when keys arrive; reading 8 bytes from it resets it. Dravlink_Destroy closes it.
int32_t Dravlink_GetKeyEventHandle(intptr_t* handle);

// The server knows no command for these.
int32_t Dravlink_SetBackLight(int32_t on, int32_t level);  // E_FAIL
int32_t Dravlink_SetArrowToDraw(int32_t which, uint8_t bits);
int32_t Dravlink_ArorwsCommit(int32_t unused);  // E_ACCESSDENIED
}
#pragma GCC visibility pop
