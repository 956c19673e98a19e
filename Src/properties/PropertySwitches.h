#pragma once

#include "frame/base/VyreBaseServices.h"
#include "palette/PaletteInterfaces.h"

// Definitions that all kinds of properties share.

// Categories of the product that aren't atoms.
inline constexpr PROPCAT kProductCategory = 223456, kGeneralCategory = 223457, kFurtherCategory = 223458,
                         kExpressionCategory = 223459;

// Ids of the editors in the user-interface module.
inline constexpr char16_t kAttributeEditorId[] = u"VyreXUiLand.VyrePropertyEditorAttribute.13.6",
                          kListEditorId[] = u"VyreXUiLand.VyrePePropertyEditorEnum.13.6",
                          kStyleEditorId[] = u"VyreXUiLand.VyrePePropertyScEditor.13.6";

// Returns whether all values should be passed to the palette as text.
inline bool showsValuesAsText() {
    const VyreBaseServices* const services = getVyreBaseServices();
    return services && services->getPropertyValuesAsText();
}
