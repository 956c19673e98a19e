#pragma once

#include <algorithm>

#include "Utils/KivULongList.h"
#include "dbobject/VyreDbEntity.h"

// What all entity classes with attributes of their own have in common. A class only names them:
//
//     class VyreDbRoadSign : public VyreOwnAttributes<VyreDbRoadSign, VyreDbBridgeImpl<VyreDbGeo, RoadSignImp>> {
//         static constexpr std::uint32_t ownAttributes[] = {kSignText, kSignKind};
//         static constexpr std::uint32_t styleAttribute = kSignStyle;  // where its objects have a style
//
// They are listed, whoever watches one hears of its changes, and what follows from them is brought up to date as the
// entity is closed. Those of a reference come from its source, so users see them and can't change them.
//
// attributes/VyreAttributeInitializer.h gives them names and types, and properties/VyreDynamicPropertiesManager.h
// enters the class in the property palette.
//
// An attribute's id is its kind and a number. The numbers from 0x100000 to 0x1FFFFF are free for the product's other
// modules, of which each takes a row of its own, also for the category: kDOUBLE | 0x1F1003. Numbers stand in drawings,
// so they stay as they are for good. Teams agree on their rows: of two modules that register the same number, the later
// one's type info counts, for the objects of both.
//
// The constructor gives each attribute a value: one without a value is disabled in the palette. Older objects have none
// for an attribute that is added later, or that gets another kind and so another id, unless the class overrides
// `getStoredAttribute` to answer its default.
//
// Formulas are kept for the whole class, in its node, which the module makes with the first object
// (settings/classes/VyreDbClassNode.h):
//
//     signs->setAttribute(VyreAttributeExpr::makeAttribute(kBoardArea, u"RoadSignBoardWidth * RoadSignBoardHeight"));
//
// Their attributes are of the kind kEXPRESSION and have a VyreAttributeTypeInfoExpression. A formula shows in the
// palette when its id is among `ownAttributes`.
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
    bool setStoredAttribute(const VyreAttribute& attribute, const Key& key) override {
        // A class that derives from another one with attributes leaves the notice to that one.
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

    using Base::isLocked;
    bool isLocked(std::uint32_t id, const Key& key) const override {
        return Base::isLocked(id, key) || (this->isDataReference() && std::ranges::count(Class::ownAttributes, id));
    }

    // Returns the name of the object's class, under which it is published, unless a base class has overridden this.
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
    // In a drawing the node of the class lists them already.
    static void addOwn(KivULongList& ids) {
        for (const std::uint32_t id : Class::ownAttributes)
            if (!ids.found(id)) ids.add_tail(id);
    }
};
