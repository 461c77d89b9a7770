#include "mcdu/predictions/state.h"

PredictionsState predictions;
