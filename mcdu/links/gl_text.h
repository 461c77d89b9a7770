// The lines of the screen model drawn with OpenGL.
#pragma once

#include <string>

// Turns every character of the display font into display lists of the current context.
void BuildFont();

// Draws one line of the screen, 1 at the top to 14, in the colours of links.CellColor. The model-view matrix must place
// the text plane, 600 units wide and high around its centre, and stays as it is.
void GLPrint(const std::string& text, int row, bool small);
