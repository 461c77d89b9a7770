// The rows of ROUTE: an airway (VIA) at the left and the fix where the route leaves it (TO) at the right. Rows 1 and 2
// are lines 4 and 5 of the first page; each further page has five.
#pragma once

void RouteRowKey(int key);  // a key beside one of them, or any key of a further page
