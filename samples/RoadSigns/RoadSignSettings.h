#pragma once

class IVyreAttributeBin;
class OxDbDatabase;

// Creates what all road signs of a drawing share, unless the drawing already has it: the object that draws them in plan
// view, their settings in the property palette, and the node of their class.
//
// This is called when a sign is added, not only in new drawings, because a drawing may be older than this module. It
// isn't recorded for undo.
void makeRoadSignSettings(OxDbDatabase& drawing);

// Adds the formula for the board's area to a class node of signs, unless the node already has one.
void addRoadSignFormula(IVyreAttributeBin& signs);
