// The program from start to end. Start-up runs in three pieces, each a sequence of steps whose order matters.
#pragma once

#include <initializer_list>

class frmCDU;

// Makes the main window, brings back the last session, loads the navigation database and ends with MENU on the screen
// and every cycle running. Ends the process when another copy runs, or when the folder holds only an update. Takes
// several seconds, during which events go on.
void Form_Load();

frmCDU* MainWindow();  // nullptr before start-up

// For the pieces alone.
void FirstStage();   // start values, work files, configuration and data files, settings
void SecondStage();  // the settings take effect; the saved plan, the simulator link, the cycles
void startup();      // self-test page, navigation database, MENU
void MakeMainWindow();
void MakeSecondWindow();
void CloseMainWindow();     // and the second one
void RestoreSecondPlace();  // as RestorePlace
void RestorePlace();        // the main window where the pilot left it; without such a place it stays

// Runs the steps in their order. One that throws is traced and left behind: a unit that lacks something serves the
// pilot better than none, and a shut-down must come to its end.
void RunSteps(std::initializer_list<void (*)()> steps);
