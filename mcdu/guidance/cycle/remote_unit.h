// A copy of the program on another computer shows the second side. It sends commands; this program does the work.
#pragma once

void ServeRemoteUnit();  // takes the command that waits, if there is one
