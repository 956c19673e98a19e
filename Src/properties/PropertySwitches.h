#pragma once

#include "frame/base/VyreBaseServices.h"
#include "palette/PaletteInterfaces.h"

// What all kinds of properties share.

// The product's own categories, beside those that are atoms.
inline constexpr PROPCAT kProductCategory = 223456, kGeneralCategory = 223457, kFurtherCategory = 223458,
                         kExpressionCategory = 223459;

// Of the editors that the user-interface module brings.
inline constexpr char16_t kAttributeEditorId[] = u"VyreXUiLand.VyrePropertyEditorAttribute.13.6",
                          kListEditorId[] = u"VyreXUiLand.VyrePePropertyEditorEnum.13.6",
                          kStyleEditorId[] = u"VyreXUiLand.VyrePePropertyScEditor.13.6";

// Somebody wants all values as texts.
inline bool showsValuesAsText() {
    const VyreBaseServices* const services = getVyreBaseServices();
    return services && services->getPropertyValuesAsText();
}
