// The splash window and the update that installs itself.
#pragma once

void ShowSplash();
void HideSplash();

// The program runs as the copy that installs an update: takes the old program's place, starts it and ends. Returns when
// it runs as itself.
void InstallUpdateCopy();
