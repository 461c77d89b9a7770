/*
 * Forwards each call to the library's export of the same name through one template, which looks
 * the entry up on every call and gives E_FAIL when there is none.
 */
#include "mcdu/common/dravlink_link.h"

#include "platform/library.h"

namespace dravlink {
namespace {

// The type of the entry is built from the arguments as they are passed, so the parameter types of
// the functions below must be exactly those of the exports; nothing checks them.
template <typename... Argument>
int32_t Call(const char* name, Argument... argument) {
  // As a signed number this is -2147467259.
  constexpr auto E_FAIL = static_cast<int32_t>(0x80004005);
  const auto entry = reinterpret_cast<int32_t (*)(Argument...)>(platform::Entry("Dravlink.dll", name));
  return entry ? entry(argument...) : E_FAIL;
}

}  // namespace

// __func__ is the bare name without the namespace: renaming one of these functions changes the
// export that it looks for.
int32_t Dravlink_Init() {
  return Call(__func__);
}
int32_t Dravlink_Destroy() {
  return Call(__func__);
}
int32_t Dravlink_SetFont(int32_t font) {
  return Call(__func__, font);
}
int32_t Dravlink_SetFontPositionType(int32_t type) {
  return Call(__func__, type);
}
int32_t Dravlink_SetFontSize(uint8_t size) {
  return Call(__func__, size);
}
int32_t Dravlink_SetFontColor(uint32_t colour) {
  return Call(__func__, colour);
}
int32_t Dravlink_SetTextPositionX(uint16_t x) {
  return Call(__func__, x);
}
int32_t Dravlink_SetTextPositionY(uint16_t y) {
  return Call(__func__, y);
}
int32_t Dravlink_WriteTextA(const char* text) {
  return Call(__func__, text);
}
int32_t Dravlink_CLS(int32_t flag) {
  return Call(__func__, flag);
}
int32_t Dravlink_SYNC(int32_t flag) {
  return Call(__func__, flag);
}
int32_t Dravlink_GetKeyNum() {
  return Call(__func__);
}
int32_t Dravlink_GetKeyCode() {
  return Call(__func__);
}

}  // namespace dravlink
