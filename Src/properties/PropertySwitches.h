#pragma once

#include "frame/base/VyreBaseServices.h"
#include "palette/PaletteInterfaces.h"

// Definitions for all classes that show properties in the palette.

// The palette groups properties by category. These categories have numbers of their own. All other categories are
// identified by the atom of their name (VyreAtom.h).
inline constexpr PROPCAT kProductCategory = 223456, kGeneralCategory = 223457, kFurtherCategory = 223458,
                         kExpressionCategory = 223459;

// COM names of the editors that the user-interface module provides for values in the palette.
inline constexpr char16_t kAttributeEditorId[] = u"VyreXUiLand.VyrePropertyEditorAttribute.13.6",
                          kListEditorId[] = u"VyreXUiLand.VyrePePropertyEditorEnum.13.6",
                          kStyleEditorId[] = u"VyreXUiLand.VyrePePropertyScEditor.13.6";

// Returns whether all values should be passed to the palette as text.
inline bool showsValuesAsText() {
    const VyreBaseServices* const services = getVyreBaseServices();
    return services && services->getPropertyValuesAsText();
}
