#pragma once

class OxDbDatabase;

// What all road signs of a drawing have in common stands in the node of their class: the formula of the board's area,
// and an attribute as users add them. Lengths and areas are shown as the drawing's settings say, in a new drawing with
// two decimals.
void makeRoadSignSettings(OxDbDatabase& drawing);
