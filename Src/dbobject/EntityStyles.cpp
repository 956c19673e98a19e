/*
 * Reports the style of an entity by name or by id, and puts an entity on a layer. Both reports
 * start from `getStyleId`; the second can also demand a certain class of style or an ancestor in
 * the settings tree. The layer's name comes from the caller or from the settings of the entity's
 * class, and may include the entity's own name.
 */
#include "attributes/GeneralAttributes.h"
#include "attributes/ObjectAttributeBin.h"
#include "attributes/fields/FeatureLayerName.h"
#include "dbobject/VyreDbEntity.h"
#include "settings/base/DrawingSettings.h"
#include "settings/styles/VyreDbStyle.h"
#include "settings/tree/TreeById.h"

// Styles and layers of entities. Classes with styles override `getStyleId`.

Quarn::ErrorStatus VyreDbEntity::getStyleName(CString& name) const {
    const SmartObject<VyreDbStyle> style(getStyleId());
    if (style.status() == Quarn::eWrongObjectType) return Quarn::eNotThatKindOfClass;
    if (!style) return style.status();
    VyreAttribute attribute(kGeneralName);
    const IVyreAttributeBin* const attributes = vyreGetAttributeBin(style.get());
    if (!attributes || !attributes->getAttribute(attribute)) return Quarn::eInvalidInput;
    name = attribute.value<VyreAtom>().name(true);
    return Quarn::eOk;
}

static bool hasAncestorWithKey(OxDbObjectId id, VyreAtom key) {
    std::set<OxDbObjectId> met;  // protects against an endless loop if nodes own each other
    while (!id.isNull() && met.insert(id).second) {
        // Moves up before comparing, so the key of the starting node itself doesn't count.
        id = getTreeParentId(id);
        if (getTreeNodeKey(id) == key) return true;
    }
    return false;
}

Quarn::ErrorStatus VyreImpEnt::getReferencedStyleIds(OxArray<OxDbObjectId>& ids, void*, void*, const OxRxClass* style,
                                                     const VyreAtom& key) const {
    ids.removeAll();
    const auto* const entity = VyreDbEntity::cast(dbObject());
    const OxDbObjectId id = entity ? entity->getStyleId() : OxDbObjectId();
    const OxRxClass* const oxClass = id.objectClass();
    // A proxy stands in for an object whose class isn't loaded, so it can't be opened as a style
    // or tested for its base class. Only the key is checked.
    const bool isProxy = isProxyClass(oxClass);
    if (!isProxy && !SmartObject<VyreDbStyle>(id)) return Quarn::eInvalidInput;
    if (style && !isProxy && !oxClass->isDerivedFrom(style)) return Quarn::eInvalidInput;
    if (!key.isNull() && !hasAncestorWithKey(id, key)) return Quarn::eInvalidInput;
    ids.append(id);
    return Quarn::eOk;
}

void VyreDbEntity::setLayerByName(const CString& given, const CString& templateLayer, bool useClassDefaults) {
    CString name = given;
    const SmartObject<OxDbObject> node(useClassDefaults ? findClassNode(databaseOrWorking(), isA()) : OxDbObjectId());
    const auto* const settings = dynamic_cast<const VyreAttributeBin*>(vyreGetAttributeBin(node.get()));
    if (CString composed; settings) {
        // Ignore the status: the name isn't a valid layer name as long as it contains "*".
        static_cast<void>(composeSymbolName(composed, settings->getString(kFeatureLayerNameDefault),
                                            settings->getInt(kFeatureLayerDefaultModifier),
                                            settings->getString(kFeatureLayerDefaultModifierValue), u"*", {}));
        // An empty result keeps the name that the caller gave.
        if (!composed.IsEmpty()) name = composed;
    }
    // For an entity named "W1", "Wall-*" becomes "Wall-W1". Without a name of its own, the "*"
    // remains.
    if (const VyreAtom own = getAtom(kGeneralName); !own.isNull()) name.Replace(u"*", own.name(true));
    OxDbObjectId layer;
    // If the layer can't be provided, the entity stays on its present layer.
    if (!ensureLayer(layer, name, templateLayer, databaseOrWorking())) setLayer(layer);
}
