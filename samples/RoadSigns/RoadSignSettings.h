#pragma once

class OxDbDatabase;

// What all road signs of a drawing have in common stands in a settings node of theirs: the formula of the board's area.
// Lengths and areas are shown as the drawing's settings say, in a new drawing with two decimals.
void makeRoadSignSettings(OxDbDatabase& drawing);
