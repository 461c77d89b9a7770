// The user's own waypoints and runways.
#pragma once

// Adds the entries of "userdata.txt" in the navigation data folder to SupNavaids, Runways and Navaids. To be called
// after the database is read and before it is indexed.
void LoadUserData();
