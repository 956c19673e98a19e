#pragma once

#include "attributes/Categories.h"
#include "settings/classes/UserAttributeRecord.h"
#include "settings/tree/VyreDbTreeNode.h"

// The definition of an attribute that users have added to a class of objects. Its key is the attribute's id.
//
// While it is in a drawing, the attribute has its type info there; the drawing's first definition of an id counts. The
// node also keeps what the class node last had as the attribute's value.
class VyreDbUserDefinedAttribute : public VyreTypedOpen<VyreDbUserDefinedAttribute, VyreDbTreeNode> {
    VYRE_DECLARE_CLASS(VyreDbUserDefinedAttribute);

    explicit VyreDbUserDefinedAttribute(VyreAtom id = {}) : VyreTypedOpen(id), defaultValue_(id.id()) {
        record_.id = id;
    }
    explicit VyreDbUserDefinedAttribute(const UserAttributeRecord& record) : VyreDbUserDefinedAttribute(record.id) {
        record_ = record;
    }

    std::uint32_t attributeId() const { return defaultValue_.id(); }
    const VyreAttribute& defaultValue() const { return defaultValue_; }
    // As its type info is now.
    UserAttributeRecord record() const;
    // Its type info is about to give way: to a new one, or to that of another class with the same attribute.
    void keepRecord() {
        assertWriteEnabled();
        record_ = record();
    }
    // With that of its type info.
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
    // The one in the drawing, when this node defines it.
    VyreAttributeTypeInfo* findTypeInfo() const;
    UserAttributeRecord recordOf(const VyreAttributeTypeInfo& info) const;
    void registerTypeInfo();
    void leaveTypeInfoToOthers();
    Quarn::ErrorStatus moveToClassification(OxDbObjectId parent, VyreAtom category, OxDbAuditInfo& info);

    VyreAttribute defaultValue_;
    UserAttributeRecord record_;  // counts while there is no type info of its own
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
