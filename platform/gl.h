// OpenGL without a window: drawing goes to a buffer in memory, each finished frame becomes a picture.
#pragma once

#include "platform/image.h"

namespace platform::gl {

// Makes the context current, with viewport and scissor box on the whole surface. False: no OpenGL here, GL calls then
// do nothing. Opening again with another size keeps the context and its display lists.
bool Open(int width, int height);
void Close();

// Draws one glyph of the display font, for use inside a display list. The em is one unit long, the origin lies on the
// baseline and does not move. A code without a glyph draws nothing.
bool Glyph(char code, bool filled);

Picture Swap();  // the finished frame; the buffer keeps its content. Empty without OpenGL

}  // namespace platform::gl
