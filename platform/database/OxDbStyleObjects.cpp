/*
 * Registers three object classes and files the traits of a visual style as a count followed by
 * pairs of number and value. `trait` and `setTrait` work on the same map that the filing functions
 * write and refill.
 */
#include "database/OxDbStyleObjects.h"

#include "runtime/HostRuntime.h"

OXRX_DEFINE_MEMBERS(OxDbMaterial)
OXRX_DEFINE_MEMBERS(OxDbPlotStylePlaceholder)
OXRX_DEFINE_MEMBERS(OxDbVisualStyle)

static const HostClasses classes{
    {u"OxDbMaterial", u"OxDbObject", oxrxCreate<OxDbMaterial>},
    {u"OxDbPlotStylePlaceholder", u"OxDbObject", oxrxCreate<OxDbPlotStylePlaceholder>},
    {u"OxDbVisualStyle", u"OxDbObject", oxrxCreate<OxDbVisualStyle>},
};

std::int32_t OxDbVisualStyle::trait(std::int32_t number) const {
    assertReadEnabled();
    // `find` doesn't add an entry for an unknown number. A trait that was set to 0 looks the same
    // as one that is missing.
    const auto found = traits_.find(number);
    return found == traits_.end() ? 0 : found->second;
}

Quarn::ErrorStatus OxDbVisualStyle::setTrait(std::int32_t number, std::int32_t value) {
    assertWriteEnabled();
    traits_[number] = value;
    return Quarn::eOk;
}

Quarn::ErrorStatus OxDbVisualStyle::dwgOutFields(OxDbDwgFiler* filer) const {
    if (const auto status = OxDbObject::dwgOutFields(filer)) return status;
    filer->writeUInt32(static_cast<std::uint32_t>(traits_.size()));
    // The map is sorted by number, so the output doesn't depend on the order in which traits were
    // set.
    for (const auto& [number, value] : traits_) {
        filer->writeInt32(number);
        filer->writeInt32(value);
    }
    return filer->filerStatus();
}

Quarn::ErrorStatus OxDbVisualStyle::dwgInFields(OxDbDwgFiler* filer) {
    if (const auto status = OxDbObject::dwgInFields(filer)) return status;
    // The traits read replace the old ones instead of being merged with them.
    traits_.clear();
    std::uint32_t count = 0;
    filer->readUInt32(count);
    // The status is tested in each pass, so a count larger than the data stops at the first read
    // error.
    for (std::uint32_t i = 0; i < count && !filer->filerStatus(); ++i) {
        std::int32_t number = 0, value = 0;
        filer->readInt32(number);
        if (!filer->readInt32(value)) traits_[number] = value;
    }
    return filer->filerStatus();
}
