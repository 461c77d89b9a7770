// The words by which a second unit follows this one. They go out with the next exchange; fsRequest makes one at once.
#pragma once

#include <string>
#include <string_view>

void SetRemoteLoad(int code);
void SetRemoteCommand(int command);
void SetRemotePage(std::string_view page);     // the first 8 characters
void SetRemoteScratch(std::string_view text);  // the first 24

void GetStationName();  // this computer's name into panel.ComputerName
