// What the unit tells the pilot in the scratchpad.
#pragma once

// Answers to an entry.
constexpr char kNotAllowed[] = "NOT ALLOWED", kInvalidEntry[] = "INVALID ENTRY", kOutOfRange[] = "ENTRY OUT OF RANGE",
               kNotInDatabase[] = "NOT IN DATABASE", kAirwayInvalid[] = "AWY/WPT INVALID";

// Over the screen, by ShowError.
constexpr char kErrorSavingPlan[] = "ERROR SAVING FP", kDataFlushed[] = "DATA FLUSHED";

// The numbered messages of AddMsg and RemoveMsg. panel/messages.cpp has their texts.
namespace msg {
constexpr int kNotInDataBase = 1, kRouteNotFound = 2, kNoActiveRoute = 3, kPositionUncertainty = 4,
              kUsingReserveFuel = 5, kUnableCruiseAlt = 6, kWaypointAboveCruise = 7, kCheckTrim = 8, kDragRequired = 10,
              kNetworkError = 22;
}
