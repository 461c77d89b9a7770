// What the line-select keys of each page do. A handler returns false for a key that the page does not act on. The
// prologue of every press (an old message leaves the scratchpad, the press is recorded) has run before.
#pragma once

enum Lsk { L1 = 1, L2, L3, L4, L5, L6, R1, R2, R3, R4, R5, R6 };

bool MenuKeys(int key);  // MENU
bool IpcKeys(int key);   // IPC
bool ExitKeys(int key);  // EXTSHUT
bool NoKeys(int key);    // KEYS: the PC keyboard alone acts

bool IndexKeys(int key);    // INDEX
bool MessageKeys(int key);  // MESSAGE
bool OffsetKeys(int key);   // OFFSET
bool GatesKeys(int key);    // GATES
bool NetdirKeys(int key);   // NETDIR
bool SimIoKeys(int key);    // SIMIO
bool SimRateKeys(int key);  // SRATE, FMGC
bool CommandKeys(int key);  // CMD

bool LegsKeys(int key);    // LEGS
bool SelWptKeys(int key);  // SELWPT
bool SelNavKeys(int key);  // SELNAV

bool InitKeys(int key);        // INIT
bool IrsInitKeys(int key);     // IRSINIT
bool DirToKeys(int key);       // DIRTO
bool SecIndexKeys(int key);    // SINDEX
bool LatRevPposKeys(int key);  // LRPPOS
