#pragma once

#include "runtime/OxDbObjectId.h"
#include "text/CString.h"

// Functions for the layers of new objects. The settings of an object's class define the name of the layer. It consists
// of a base and an affix, in which "*" stands for the name of the object.

// Where the affix is placed in the name. For any other number, the name has no affix.
enum VyreAffixPlacement : int { kAffixBefore = 1, kAffixAfter = 2 };

// Composes a name from a base and an affix: "Road" and "-*" become "Road-Main" if `star` is "Main". Then deletes the
// characters in `charactersToRemove`. Returns `eInvalidInput` if the base is empty or the host doesn't allow the result
// as a name in a symbol table.
[[nodiscard]] Quarn::ErrorStatus composeSymbolName(CString& name, const CString& base, int placement, CString affix,
                                                   const CString& star, const CString& charactersToRemove);
// Composes the name of a layer as the settings of the class specify, with `text` as the name of the object. Then gets
// this layer, or creates it if it doesn't exist. If `text` contains property-field codes, its value differs from object
// to object, so "*" is left out of the name. If `drawing` is null, the working drawing is used. Fails with
// `eNullObjectPointer` if the class has no settings. After a failure, no layer has been created.
[[nodiscard]] Quarn::ErrorStatus makeFeatureLayerName(const OxRxClass* oxClass, const CString& text, CString& name,
                                                      OxDbObjectId& layer, OxDbDatabase* drawing);
// Gets the layer with this name, or creates it if it doesn't exist. A new layer looks like `templateLayer`, if there is
// such a layer. Characters that layer names can't contain are replaced by "_", also in `name`. Fails with
// `eRecordNotInTable` if the name is empty. If `report` is true, the user is shown a message after a failure.
Quarn::ErrorStatus ensureLayer(OxDbObjectId& layer, CString& name, const CString& templateLayer, OxDbDatabase* drawing,
                               bool report = false);
