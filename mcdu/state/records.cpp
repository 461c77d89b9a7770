// The sizes of the file forms. They are checked here alone, since working them out costs the compiler a second.
#include "mcdu/state/records.h"

static_assert(PackedSize<LegRec> == 119);
static_assert(PackedSize<NavaidRec> == 74);
static_assert(PackedSize<RunwayRec> == 78);
static_assert(PackedSize<HoldRec> == 98);
static_assert(PackedSize<SetDataRec> == 609);
static_assert(PackedSize<CduDataRec> == 10531);
static_assert(PackedSize<AwyFixRec> == 26);
static_assert(PackedSize<AwyPointRec> == 10);
static_assert(PackedSize<AwyIndexRec> == 12);
static_assert(PackedSize<AwyFixIndexRec> == 6);
static_assert(PackedSize<FullTextRec> == 12);
