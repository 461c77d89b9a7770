// The file "CduType.bin" of the aircraft type and performance record. Its other half, StoreTypeRecord, stands in
// common/unit.h.
#pragma once

// Takes CduData from the file, which other procedures may have exchanged. A missing file changes nothing, nor does one
// that could not be brought up to date; a file of another layout gives a blank record that keeps the type's name.
void FetchTypeRecord();
