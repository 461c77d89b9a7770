// The folder that the program runs in.
#pragma once

#include <string>

void CheckInstall();  // ends the program in a folder that holds an update alone

// A missing "mcdu.ini" comes back from the copies that lie beside it.
void RecoverFromDelivery();  // also puts a newly delivered "_mcdu.ini" aside
void RecoverFromBackup();    // the last resort, after the splash

// Moves the data files that lie beside the program into the data folder. One that cannot be moved stays.
void MoveDataFiles();

void ReadUserPages();  // the lines of the user-defined pages into session.UserPageLines
