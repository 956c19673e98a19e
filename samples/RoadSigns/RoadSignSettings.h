#pragma once

class OxDbDatabase;

// Makes what all road signs of a drawing have in common, unless it's there: how they look in plan, and in the node of
// their class the formula of the board's area, and an attribute as users add them.
//
// It comes with the first sign: a drawing may be older than the module. Made on demand, it is no step for undo.
void makeRoadSignSettings(OxDbDatabase& drawing);
