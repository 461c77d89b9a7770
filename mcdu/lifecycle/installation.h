// The folder that the program runs in.
#pragma once

#include <string>

void CheckInstall(int limit);  // ends the program in a folder of at most this many files: an update alone

// Configuration files: a delivered "_mcdu.ini" and the copies that take the place of a missing "mcdu.ini".
void RecoverConfiguration();
void RecoverConfigurationFromBackup();  // the last resort, after the splash

// Moves a data file that lies beside the program into the data folder; it stays where it is when that fails.
void MoveData(const std::string& name);

void ReadUserPages();  // the lines of the user-defined pages into lifecycle.UserPageLines
