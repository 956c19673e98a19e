#pragma once

class OxDbDatabase;

// Creates what all road signs of a drawing share, unless the drawing already has it: the object that draws them in plan
// view and, in the node of their class, the formula for the board's area and an attribute as a user would add it.
//
// This is called when a sign is added, not only in new drawings, because a drawing may be older than this module. It
// isn't recorded for undo.
void makeRoadSignSettings(OxDbDatabase& drawing);
