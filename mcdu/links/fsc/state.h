// The two FSC units, and the records that go to them: "!", a command word, its arguments and "^". For this folder only.
#pragma once

#include <array>
#include <string>

#include "mcdu/links/modSocket.h"

struct FscUnit {
  void Send(const std::string& command) const;          // without "!" and "^"; nothing unless it is connected
  void WriteScratchpad(const std::string& scratchpad);  // the bottom row

  const int Number;  // 1 serves the first side, 2 the second
  const std::string& Address;
  bool& Connected;
  int Socket = 0;
  bool Tried = false;  // its one attempt to connect is spent
  bool Greeted = false;
  Inbox Received = {};
  float ClrHeld = 0;                // s; when CLR went down; 0: it is up, or has done its work
  std::string Lights = {};          // as last sent
  bool Dark = false;                // as last told
  float DarkChangeTime = 0;         // s
  std::string LastPage = {};        // record last sent
  std::string LastScratchpad = {};  // as last sent
};
extern std::array<FscUnit, 2> fscUnits;

// The text as a record can carry it: "^" would end the record and "@" begin a code.
std::string FscText(std::string text);
