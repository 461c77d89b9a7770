// The keys of PERF TAKE OFF, APPR and GO AROUND, without line 6. false: the entry is not allowed.
#pragma once

bool PerfTakeOffKeys(int key);
bool PerfApproachKeys(int key);
bool PerfGoAroundKeys(int key);
