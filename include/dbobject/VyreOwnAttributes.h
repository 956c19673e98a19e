#pragma once

#include <algorithm>

#include "Utils/KivULongList.h"
#include "dbobject/VyreDbEntity.h"

// The base class of all entity classes with attributes of their own. It lists the attributes and notifies the objects
// that watch them. After a change, it requests an update of the values that depend on them. If an entity shows an
// object of another drawing, users can see these attributes but not change them, because they are copied from that
// object. The style isn't copied, so users can change it.
//
//     class VyreDbRoadSign : public VyreOwnAttributes<VyreDbRoadSign, VyreDbBridgeImpl<VyreDbGeo, RoadSignImp>> {
//         static constexpr std::uint32_t ownAttributes[] = {kSignText, kSignKind};
//         static constexpr std::uint32_t styleAttribute = kSignStyle;  // only if its objects have a style
//
// To add an attribute to a class:
//
//     1. Choose an id. It consists of the kind of value and a number: `VyreAttribute::kDOUBLE | 0x1F1003`. Other
//        modules may use the numbers from 0x100000 to 0x1FFFFF. Each module has a range of its own for its attributes
//        and their category in the property palette, so teams must agree on the ranges. If two modules use the same
//        number, both get the type info that is registered last. Ids are stored in drawings, so never change them.
//     2. Add the id to `ownAttributes`.
//     3. Set its value in the constructor of the entity class: `setDouble(kHeight, 0.5)`. An attribute without a value
//        is disabled in the palette.
//     4. If there already are drawings with such entities, override `getStoredAttribute` to return a default value:
//        entities in these drawings don't have the attribute. This also applies if you change the kind of an attribute,
//        because it then has another id.
//     5. If the attribute is a length that must be scaled with the entity, override `applyScaling` in the
//        implementation, as for a field (VyreOwnFields.h). Otherwise, the length becomes wrong when a drawing in
//        another unit is inserted, because the host then scales the entities.
//     6. Register its name and its type info (attributes/VyreAttributeInitializer.h). Formulas and labels find
//        attributes by name, so the localized name must be unique in the whole product: "Board Height", not "Height".
//     7. For the first attribute of a class, add the class to the property palette
//        (properties/VyreDynamicPropertiesManager.h).
//
// An attribute can also be a formula. Its kind is kEXPRESSION, and its type info a VyreAttributeTypeInfoExpression. The
// formula is the same for the whole class, so it is stored in the class node, which contains the settings of the class
// in a drawing (settings/classes/VyreDbClassNode.h). Override `initGeneralAttributeDisplayNames`, which is called for
// each new class node:
//
//     if (!node.hasAttribute(kBoardArea))
//         node.setAttribute(VyreAttributeExpr::makeAttribute(kBoardArea, u"RoadSignBoardWidth * RoadSignBoardHeight"));
//
// Do the same when the module adds an object, because the drawing may already have a class node without the formula.
//
// The palette only shows formulas that are listed in `ownAttributes`.
template <class Class, class Base>
class VyreOwnAttributes : public VyreTypedOpen<Class, Base> {
public:
    using VyreTypedOpen<Class, Base>::VyreTypedOpen;
    using typename Base::Key;

    void getAttrIds(KivULongList& ids, const Key& key = vyreDefaultAttributeKey) const override {
        Base::getAttrIds(ids, key);
        addOwn(ids);
    }
    void getAttrIds(KivULongList& ids, const Key& key, bool flag) const override {
        Base::getAttrIds(ids, key, flag);
        addOwn(ids);
    }
    // Called for other programs: see InteropMetaData.h.
    void collectAttributeValues(KivULongList& ids, std::vector<Key>& keys) const override {
        Base::collectAttributeValues(ids, keys);
        addOwn(ids);
        keys.resize(ids.size(), vyreDefaultAttributeKey);
    }
    bool setStoredAttribute(const VyreAttribute& attribute, const Key& key) override {
        // If the base class has attributes of its own too, it already notifies the objects that watch the attribute.
        if constexpr (requires { Base::ownAttributes; }) {
            return Base::setStoredAttribute(attribute, key);
        } else {
            VyreAttribute former(attribute.id());
            if (this->getStoredAttribute(former, key) && former == attribute) return true;
            if (!Base::setStoredAttribute(attribute, key)) return false;
            this->notifyAttributeChanged(former, attribute);
            this->markModified();
            return true;
        }
    }
    using Base::removeAttribute;
    bool removeAttribute(std::uint32_t id) override {
        if constexpr (requires { Base::ownAttributes; }) {
            return Base::removeAttribute(id);
        } else {
            VyreAttribute former(id);
            this->getStoredAttribute(former, vyreDefaultAttributeKey);
            if (!Base::removeAttribute(id)) return false;
            this->notifyAttributeChanged(former, {});
            this->markModified();
            return true;
        }
    }

    using Base::isLocked;
    bool isLocked(std::uint32_t id, const Key& key) const override {
        if constexpr (requires { Class::styleAttribute; })
            if (id == Class::styleAttribute) return Base::isLocked(id, key);
        return Base::isLocked(id, key) || (this->isDataReference() && std::ranges::count(Class::ownAttributes, id));
    }

    // Returns the class name under which the entity is published to other drawings. This is the name of its own class,
    // unless a base class specifies another name.
    CString getBaseClassName() const override {
        const CString name = Base::getBaseClassName();
        return name == VyreDbEntity::desc()->name() ? CString(this->isA()->name()) : name;
    }

    OxDbObjectId getStyleId() const override {
        if constexpr (requires { Class::styleAttribute; })
            return this->getObjectId(Class::styleAttribute);
        else
            return Base::getStyleId();
    }
    Quarn::ErrorStatus setStyleId(OxDbObjectId style) override {
        if constexpr (requires { Class::styleAttribute; })
            return this->setObjectId(Class::styleAttribute, style);
        else
            return Base::setStyleId(style);
    }

private:
    // Adds the attributes of this class to `ids`, except those that the list already contains. If the drawing contains
    // settings for the class, the base function has already added them all.
    static void addOwn(KivULongList& ids) {
        for (const std::uint32_t id : Class::ownAttributes)
            if (!ids.found(id)) ids.add_tail(id);
    }
};
