#pragma once

class OxDbDatabase;

// What all road signs of a drawing have in common: the formula of the board's area, and how lengths and areas are
// shown. They stand in an attribute bucket of the drawing, to which the signs refer whoever asks (see the source file).
void makeRoadSignSettings(OxDbDatabase& drawing);
