#include "mcdu/lifecycle/state.h"

LifecycleState lifecycle;
SetDataRec SetData;
CduDataRec CduData;
