#pragma once

#include "runtime/OxDbObjectId.h"
#include "text/CString.h"

// The layers that new objects go to. Their names come from settings of the object's class: a base and an affix, in
// which "*" stands for the object's name.

// Where a setting puts the affix of a name; any other number leaves it out.
enum VyreAffixPlacement : int { kAffixInFront = 1, kAffixBehind = 2 };

// "Road" and "-*" give "Road-Main", where `star` is "Main". The characters to remove go at the end. Answers 0 for a
// name that a record of a symbol table can have, else `eInvalidInput`; without a base there is none.
[[nodiscard]] Quarn::ErrorStatus composeSymbolName(CString& name, const CString& base, int placement, CString affix,
                                                   const CString& star, const CString& charactersToRemove);
// As the class's node says, and the layer of that name, which is made when it is missing; null stands for the working
// drawing. A name from a text with property fields leaves out the "*", as it differs from object to object.
// `eNullObjectPointer` without a class node; after any failure there is no new layer.
[[nodiscard]] Quarn::ErrorStatus makeFeatureLayerName(const OxRxClass* oxClass, const CString& text, CString& name,
                                                      OxDbObjectId& layer, OxDbDatabase* drawing);
// The layer of that name; a new one looks like the template, if there is such a layer. What layer names can't hold
// becomes "_", in `name` too. `eRecordNotInTable` for an empty name. `report`: tells the user of a failure.
Quarn::ErrorStatus ensureLayer(OxDbObjectId& layer, CString& name, const CString& templateLayer, OxDbDatabase* drawing,
                               bool report = false);
