#pragma once

#include "typeinfo/DrawingEnumMaps.h"

// The styles of one collection as a list of choices: their ids, and their names, which are indented by depth. The list
// is empty until `getValues` is called, which reads the styles again each time.
//
// Pass this map to a VyreAttributeTypeInfoEntityStyleId (`setEnumMap`), which can format a single style by its name.
// Other type infos would read all styles for each value.
class VyreEnumListStyleIdToStringDynamic : public VyreEnumMap {
public:
    VyreEnumListStyleIdToStringDynamic() = default;
    // `kind` is the key of the collection.
    explicit VyreEnumListStyleIdToStringDynamic(std::uint32_t kind) : kind_(kind) {}

    KivULongPtrList getValues(OxDbDatabase* drawing) const override;
    CString getString(Value id) const override { return styles_->getString(id); }
    bool findValue(const CString& text, Value& id) const override { return styles_->findValue(text, id); }
    Value getValue(const CString& text) const override { return styles_->getValue(text); }
    // Sets `id` to null if the drawing has no such collection.
    virtual void getCollectionId(OxDbObjectId& id, OxDbDatabase* drawing) const = 0;

protected:
    std::uint32_t kind() const { return kind_; }

private:
    std::uint32_t kind_ = 0;
    // The styles as they were last read. Copies of the map share them, because type infos are copied whenever an object
    // is edited.
    mutable std::shared_ptr<const VyreEnumListObjectIdToString> styles_ =
        std::make_shared<VyreEnumListObjectIdToString>();
};

// The styles of one kind of entity. Their collection is a child of the drawing's node "styles".
class VyreEnumListEntityStyleIdToStringDynamic : public VyreEnumListStyleIdToStringDynamic {
public:
    using VyreEnumListStyleIdToStringDynamic::VyreEnumListStyleIdToStringDynamic;
    std::unique_ptr<VyreEnumMap> clone() const override {
        return std::make_unique<VyreEnumListEntityStyleIdToStringDynamic>(*this);
    }
    void getCollectionId(OxDbObjectId& id, OxDbDatabase* drawing) const override;
};
