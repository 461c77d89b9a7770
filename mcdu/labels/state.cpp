/*
 * Defines the label pointers and colours that the labels code shares.
 */
#include "mcdu/labels/state.h"

LabelsState labels;
