/*
 * Joins a base name and an affix into a symbol name, strips unwanted characters and returns the
 * status of validating what remains.
 */
#include "attributes/FeatureLayerName.h"

#include "database/OxDbSymbolUtilities.h"

Quarn::ErrorStatus composeSymbolName(CString& name, const CString& base, int placement, CString affix,
                                     const CString& star, const CString& charactersToRemove) {
    name.Empty();
    if (!base.IsEmpty()) {
        // With base "Wall", affix "*-X" placed behind and star "A", the name becomes "WallA-X".
        affix.Replace(u"*", star);
        name = placement == kAffixInFront ? affix + base : placement == kAffixBehind ? base + affix : base;
        name.Trim();
    }
    int removed = 0;
    for (const char16_t character : charactersToRemove.View()) removed += name.Remove(character);
    // Removing characters can expose a space at the end, as when "A -" loses its "-".
    if (removed) name.TrimRight();
    const auto* const services = OxDbSymbolUtilities::servicesPtr106();
    return services ? services->validateSymbolName(name, false) : Quarn::eInvalidInput;
}
