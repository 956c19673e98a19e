#pragma once

#include "attributes/Categories.h"
#include "settings/classes/UserAttributeRecord.h"
#include "settings/tree/VyreDbTreeNode.h"

// The definition of an attribute that users have added to a class of objects. The node's key is the id of the
// attribute.
//
// Several classes can have the same attribute. Each class then has its own value and its own definition, and can show
// the attribute in a different group (classification). But the classes share one type info, which says how users see
// and change the value (VyreAttributeTypeInfo). The type info is registered for the drawing as long as one of the
// definitions exists. Its category is the classification that was chosen last.
//
// Every definition stores the type info in its record, so undoing a change of any definition restores the type info.
// The definition also stores the last value that its class had for the attribute.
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
    // All classes with this attribute share one type info, which refers to the definition in one of the classes.
    // Returns whether the type info refers to a definition other than this one, and that definition still exists.
    bool isDefinedElsewhere() const;
    // Each class can have the attribute in a different category, but the type info that they share names only one.
    // Returns whether at least one class has the attribute in the category that the type info names.
    bool isCategoryInUse() const;
    // Returns the content of the attribute's type info in the form in which it is stored in drawings.
    UserAttributeRecord record() const;
    // Changes the category of the attribute, also in the type info that all classes with this attribute share.
    void setCategory(VyreAtom category);
    // Returns the node of the class to which the attribute was added, or the null id if there is none.
    OxDbObjectId findClassNode() const;

    void afterAddNew() override;
    void afterAddCopy() override { afterAddNew(); }
    void attributeChanged(const VyreAttributeChange& change) override;
    Quarn::ErrorStatus subErase(bool erasing) override;
    // Registers or unregisters the attribute's type info. Must be called when the definition has been added to the
    // drawing or restored (`comes` is true), and when it has been erased (`comes` is false). The type info remains
    // registered if another class still has the attribute.
    void updateTypeInfoRegistration(bool comes);
    Quarn::ErrorStatus audit(OxDbAuditInfo* info) override;
    Quarn::ErrorStatus dwgInFieldsVersioned(OxDbDwgFiler* filer, int version) override;
    Quarn::ErrorStatus dwgOutFieldsVersioned(OxDbDwgFiler* filer, int version) const override;

private:
    VyreAttributeTypeInfo* findTypeInfo() const;
    // Returns the definitions that other classes have for the same attribute.
    std::vector<OxDbObjectId> findOthers() const;
    UserAttributeRecord recordOf(const VyreAttributeTypeInfo& info) const;
    // Creates the attribute's type info from `record_`, and registers it for the drawing.
    void registerTypeInfo();
    Quarn::ErrorStatus moveToClassification(OxDbObjectId parent, VyreAtom category, OxDbAuditInfo& info);

    VyreAttribute defaultValue_;
    UserAttributeRecord record_;  // may be out of date while the type info is registered
};

// A group of attributes that users have added to a class. Its children are the definitions of these attributes. The
// node's key is the category to which the attributes belong.
class VyreDbUserDefinedAttributeClassification
    : public VyreTypedOpen<VyreDbUserDefinedAttributeClassification, VyreDbTreeNode> {
    VYRE_DECLARE_CLASS(VyreDbUserDefinedAttributeClassification);

    explicit VyreDbUserDefinedAttributeClassification(VyreAtom category = {}) : VyreTypedOpen(category) {}

    // Also changes the category of the attributes.
    int setKey(VyreAtom category) override;

    static constexpr std::uint32_t unclassified = VyreCategory::Unclassified;
};

// Filters for the children of a node. UserAttrFilter accepts only definitions of attributes, and
// UserAttrClassificationFilter only groups of such definitions (classifications).
class UserAttrFilter : public VyreTreeoidFilter {
public:
    bool accept(OxDbObjectId child) const override;
};
class UserAttrClassificationFilter : public VyreTreeoidFilter {
public:
    bool accept(OxDbObjectId child) const override;
};
