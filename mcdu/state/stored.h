// The two records that outlive the program. While the secondary plan is shown their flight's fields are
// that plan's (flightplan/flight_data.h).
#pragma once

#include "mcdu/state/records.h"

extern SetDataRec SetData;  // flight data in use: "mcdu.set"
extern CduDataRec CduData;  // type and performance state in use: "CduType.bin"
