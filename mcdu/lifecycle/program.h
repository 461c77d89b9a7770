// The program from start to end. Start-up runs in three pieces, each a sequence of steps whose order matters.
#pragma once

#include <memory>

class frmCDU;

// Makes the main window, brings back the last session, loads the navigation database and ends with MENU on the screen
// and every cycle running. Ends the process when another copy runs in this folder, or when the folder holds only an
// update. Takes several seconds, during which events go on.
void Form_Load();

// The main window is closed: shuts down in order and ends the process, unless a shut-down runs already.
void Form_Unload();

frmCDU* MainWindow();  // nullptr before start-up

// The pieces, for Form_Load alone.
void FirstStage();   // start values, work files, configuration and data files, settings
void SecondStage();  // the settings take effect; the saved plan, the simulator link, the cycles
void startup();      // self-test page, navigation database, MENU
void MakeMainWindow();
void CloseMainWindow();
