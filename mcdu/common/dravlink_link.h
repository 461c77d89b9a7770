// The exports of libdravlink.so that the program uses; dravlink/dravlink.h says what they do. The library is loaded at
// the first call. Without it a call does nothing and gives E_FAIL, a negative number.
#pragma once

#include <cstdint>

namespace dravlink {

int32_t Dravlink_Init();
int32_t Dravlink_Destroy();
int32_t Dravlink_SetFont(int32_t font);
int32_t Dravlink_SetFontPositionType(int32_t type);
int32_t Dravlink_SetFontSize(uint8_t size);
int32_t Dravlink_SetFontColor(uint32_t colour);
int32_t Dravlink_SetTextPositionX(uint16_t x);
int32_t Dravlink_SetTextPositionY(uint16_t y);
int32_t Dravlink_WriteTextA(const char* text);
int32_t Dravlink_CLS(int32_t flag);
int32_t Dravlink_SYNC(int32_t flag);
int32_t Dravlink_GetKeyNum();
int32_t Dravlink_GetKeyCode();

}  // namespace dravlink
