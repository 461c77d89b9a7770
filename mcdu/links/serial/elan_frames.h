// The bytes that draw on the Elan unit: 14 rows of 24 columns, both from 1. Each frame is to be sent, and in the order
// in which they were made: they are numbered, and count on the character size that the one before has left.
#pragma once

#include <string>

std::string ElanPageFrame(bool clear);  // the main window's labels, which must exist
std::string ElanScratchpadFrame(const std::string& caption);
std::string ElanStartFrame();
std::string ElanEndFrame();

std::string PutSpace(const std::string& text);  // a "!" after each character; empty when the text holds one already
