// Numbers as strings of bytes and back, and the lock lights of the keyboard.
#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

// Least significant byte first.
std::string DoubleToBytes(double value);
double BytesToDouble(std::string_view bytes);  // the first 8 bytes; missing ones count as 0
std::string LongToBytes(int32_t value);

// Most significant byte first.
std::string IntToBytesBE(int16_t value);
int16_t BytesBEToInt(std::string_view bytes);  // from the first and the last byte; 0 without any
std::string LongToBytesBE(int32_t value);
std::optional<int32_t> BytesBEToLong(std::string_view bytes);  // the first 4 bytes; nothing when there are fewer

void SetScrollLock(bool on);
void SetNumLock(bool on);
