#pragma once

#include "typeinfo/DrawingEnumMaps.h"

// A list from which users choose a style. It contains the names and ids of all styles below one node of the settings
// tree. The names are indented to show the depth in the tree. The list is empty until `getValues` is called, which
// reads the styles from the drawing each time.
//
// Use this list only for attributes whose type info is a VyreAttributeTypeInfoEntityStyleId. To show the name of one
// style, this type info reads only that style. Other type infos would read all styles.
class VyreEnumListStyleIdToStringDynamic : public VyreEnumMap {
public:
    VyreEnumListStyleIdToStringDynamic() = default;
    // `kind` is the key of the node that contains the styles.
    explicit VyreEnumListStyleIdToStringDynamic(std::uint32_t kind) : kind_(kind) {}

    KivULongPtrList getValues(OxDbDatabase* drawing) const override;
    CString getString(Value id) const override { return styles_->getString(id); }
    bool findValue(const CString& text, Value& id) const override { return styles_->findValue(text, id); }
    Value getValue(const CString& text) const override { return styles_->getValue(text); }
    // Sets `id` to the node that contains the styles, or to null if the drawing has no such node.
    virtual void getCollectionId(OxDbObjectId& id, OxDbDatabase* drawing) const = 0;

protected:
    std::uint32_t kind() const { return kind_; }

private:
    std::uint32_t kind_ = 0;
    // The list of styles that the last call of `getValues` read. Copies of this object share the list, so that copying
    // is cheap: the property palette makes a copy each time it lists the styles.
    mutable std::shared_ptr<const VyreEnumListObjectIdToString> styles_ =
        std::make_shared<VyreEnumListObjectIdToString>();
};

// The styles for one kind of entity. They are below a child of the drawing's node "styles".
class VyreEnumListEntityStyleIdToStringDynamic : public VyreEnumListStyleIdToStringDynamic {
public:
    using VyreEnumListStyleIdToStringDynamic::VyreEnumListStyleIdToStringDynamic;
    std::unique_ptr<VyreEnumMap> clone() const override {
        return std::make_unique<VyreEnumListEntityStyleIdToStringDynamic>(*this);
    }
    void getCollectionId(OxDbObjectId& id, OxDbDatabase* drawing) const override;
};
