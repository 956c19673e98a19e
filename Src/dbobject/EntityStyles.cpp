#include "attributes/GeneralAttributes.h"
#include "attributes/ObjectAttributeBin.h"
#include "dbobject/VyreDbEntity.h"

// Styles say how entities are drawn; classes that have them answer `getStyleId`.

Quarn::ErrorStatus VyreDbEntity::getStyleName(CString& name) const {
    const SmartObject<OxDbObject> style(getStyleId());
    if (!style) return style.status();
    VyreAttribute attribute(kGeneralName);
    const IVyreAttributeBin* const attributes = vyreGetAttributeBin(style.get());
    if (!attributes || !attributes->getAttribute(attribute)) return Quarn::eInvalidInput;
    name = attribute.value<VyreAtom>().name(true);
    return Quarn::eOk;
}

Quarn::ErrorStatus VyreImpEnt::getReferencedStyleIds(OxArray<OxDbObjectId>& ids, void*, void*, const OxRxClass*,
                                                     const VyreAtom&) const {
    ids.removeAll();
    return Quarn::eInvalidInput;
}

void VyreDbEntity::setLayerByName(const CString&, const CString&, bool) {}
