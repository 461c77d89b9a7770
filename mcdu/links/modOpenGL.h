// The screen beyond the labels: a model of 14 lines by 24 columns, drawn with OpenGL and copied to the cockpit units.
#pragma once

// Brings every output up to date with the labels. Called after each change of the screen; does nothing while
// settings.UseOpenGL is off.
void ShowScreen();

// Makes the OpenGL surface as large as its element links.dcOpenGL and shows the screen on it. To be called after each
// change of that element's size. Without OpenGL on this computer the surface stays black, and the cockpit units still
// get their screens.
void InitGL();

constexpr int kFullScreen = 3;
// kFullScreen draws the OpenGL screen over the whole main window. Any other mode goes back to its place on the panel,
// or switches between OpenGL and the labels when it stands there already.
void PlaceGL(int mode);

void CloseGL();  // with the main window
