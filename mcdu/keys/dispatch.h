// The road of every line-select key.
#pragma once

// A line-select key is pressed: 1-6 left, 7-12 right, from the top; 13 shows the second window.
void bl_Click(int index);
