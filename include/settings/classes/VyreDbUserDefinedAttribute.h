#pragma once

#include "attributes/Categories.h"
#include "settings/classes/UserAttributeRecord.h"
#include "settings/tree/VyreDbTreeNode.h"

// The definition of an attribute that users have added to a class of objects. Its key is the attribute's id.
//
// While it is in a drawing, the attribute has its type info there. Several classes may have the same attribute, each
// with a definition, a place among its classifications and a value. The type info is one: all definitions file it, and
// undo brings it back with any of them. Its category is the place that was last chosen.
//
// The node also keeps what its class node last had as the attribute's value.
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
    // The type info names another definition, which is in the drawing.
    bool isDefinedElsewhere() const;
    // Some class has the attribute where the type info says.
    bool isCategoryInUse() const;
    // As the type info is now.
    UserAttributeRecord record() const;
    // Also that of the type info.
    void setCategory(VyreAtom category);
    // The null id outside a class node.
    OxDbObjectId findClassNode() const;

    void afterAddNew() override;
    void afterAddCopy() override { afterAddNew(); }
    void attributeChanged(const VyreAttributeChange& change) override;
    Quarn::ErrorStatus subErase(bool erasing) override;
    // The type info follows the node, which is in the drawing from now on, or no longer.
    void comeOrGo(bool comes);
    Quarn::ErrorStatus audit(OxDbAuditInfo* info) override;
    Quarn::ErrorStatus dwgInFieldsVersioned(OxDbDwgFiler* filer, int version) override;
    Quarn::ErrorStatus dwgOutFieldsVersioned(OxDbDwgFiler* filer, int version) const override;

private:
    VyreAttributeTypeInfo* findTypeInfo() const;
    // Those of the same attribute for other classes.
    std::vector<OxDbObjectId> findOthers() const;
    UserAttributeRecord recordOf(const VyreAttributeTypeInfo& info) const;
    // The type info becomes what the record says.
    void registerTypeInfo();
    Quarn::ErrorStatus moveToClassification(OxDbObjectId parent, VyreAtom category, OxDbAuditInfo& info);

    VyreAttribute defaultValue_;
    UserAttributeRecord record_;  // counts while there is no type info
};

// The definitions of one category, which is its key.
class VyreDbUserDefinedAttributeClassification
    : public VyreTypedOpen<VyreDbUserDefinedAttributeClassification, VyreDbTreeNode> {
    VYRE_DECLARE_CLASS(VyreDbUserDefinedAttributeClassification);

    explicit VyreDbUserDefinedAttributeClassification(VyreAtom category = {}) : VyreTypedOpen(category) {}

    static constexpr std::uint32_t unclassified = VyreCategory::Unclassified;
};

// Both with the classes that derive from it.
class UserAttrFilter : public VyreTreeoidFilter {
public:
    bool accept(OxDbObjectId child) const override;
};
class UserAttrClassificationFilter : public VyreTreeoidFilter {
public:
    bool accept(OxDbObjectId child) const override;
};
