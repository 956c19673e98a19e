#pragma once

#include "attributes/Categories.h"
#include "settings/classes/UserAttributeRecord.h"
#include "settings/tree/VyreDbTreeNode.h"

// The definition of an attribute that users have added to a class of objects. The node's key is the id of the
// attribute.
//
// The attribute's type info is registered for the drawing while the definition exists. Several classes can have the
// same attribute. Each of them has its own definition, classification and value, but they share one type info. Every
// definition files this type info, and undoing a change of any definition restores it. The category of the type info is
// the classification that was chosen last.
//
// The definition also stores the last value that its class node had for the attribute.
class VyreDbUserDefinedAttribute : public VyreTypedOpen<VyreDbUserDefinedAttribute, VyreDbTreeNode> {
    VYRE_DECLARE_CLASS(VyreDbUserDefinedAttribute);

    explicit VyreDbUserDefinedAttribute(VyreAtom id = {}) : VyreTypedOpen(id), defaultValue_(id.id()) {
        record_.id = id;
    }
    explicit VyreDbUserDefinedAttribute(const UserAttributeRecord& record) : VyreDbUserDefinedAttribute(record.id) {
        record_ = record;
        record_.definition.setNull();
    }

    std::uint32_t attributeId() const { return defaultValue_.id(); }
    const VyreAttribute& defaultValue() const { return defaultValue_; }
    // Returns whether the type info belongs to another definition that exists in the drawing.
    bool isDefinedElsewhere() const;
    // Returns whether at least one class has its definition in the category of the type info.
    bool isCategoryInUse() const;
    // Returns a record of the current type info.
    UserAttributeRecord record() const;
    // Also changes the category of the type info.
    void setCategory(VyreAtom category);
    // Returns the null id if the definition isn't below a class node.
    OxDbObjectId findClassNode() const;

    void afterAddNew() override;
    void afterAddCopy() override { afterAddNew(); }
    void attributeChanged(const VyreAttributeChange& change) override;
    Quarn::ErrorStatus subErase(bool erasing) override;
    // Called when the definition has been added to the drawing or restored (`comes`), or removed from it. Registers the
    // type info or removes it.
    void updateTypeInfoRegistration(bool comes);
    Quarn::ErrorStatus audit(OxDbAuditInfo* info) override;
    Quarn::ErrorStatus dwgInFieldsVersioned(OxDbDwgFiler* filer, int version) override;
    Quarn::ErrorStatus dwgOutFieldsVersioned(OxDbDwgFiler* filer, int version) const override;

private:
    VyreAttributeTypeInfo* findTypeInfo() const;
    // Returns the definitions of the same attribute for other classes.
    std::vector<OxDbObjectId> findOthers() const;
    UserAttributeRecord recordOf(const VyreAttributeTypeInfo& info) const;
    // Registers the type info described by the record.
    void registerTypeInfo();
    Quarn::ErrorStatus moveToClassification(OxDbObjectId parent, VyreAtom category, OxDbAuditInfo& info);

    VyreAttribute defaultValue_;
    UserAttributeRecord record_;  // used only while there is no type info
};

// Contains the definitions of one category. The node's key is this category.
class VyreDbUserDefinedAttributeClassification
    : public VyreTypedOpen<VyreDbUserDefinedAttributeClassification, VyreDbTreeNode> {
    VYRE_DECLARE_CLASS(VyreDbUserDefinedAttributeClassification);

    explicit VyreDbUserDefinedAttributeClassification(VyreAtom category = {}) : VyreTypedOpen(category) {}

    static constexpr std::uint32_t unclassified = VyreCategory::Unclassified;
};

// These filters also accept derived classes.
class UserAttrFilter : public VyreTreeoidFilter {
public:
    bool accept(OxDbObjectId child) const override;
};
class UserAttrClassificationFilter : public VyreTreeoidFilter {
public:
    bool accept(OxDbObjectId child) const override;
};
