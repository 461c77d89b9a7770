// The two records that outlive the program. While the secondary plan is shown they hold its copies.
#pragma once

#include "mcdu/state/records.h"

extern SetDataRec SetData;  // flight data in use: "mcdu.set"
extern CduDataRec CduData;  // type and performance state in use: "CduType.bin"
