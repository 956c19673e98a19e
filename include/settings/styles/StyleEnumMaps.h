#pragma once

#include "typeinfo/DrawingEnumMaps.h"

// The styles of one collection as choices: ids with names that are set in by their depth. `getValues` reads them anew,
// and until it has, there is none.
//
// Give it to a VyreAttributeTypeInfoEntityStyleId (`setEnumMap`), which shows a style by its own name. Others would
// read all styles for each value that they show.
class VyreEnumListStyleIdToStringDynamic : public VyreEnumMap {
public:
    VyreEnumListStyleIdToStringDynamic() = default;
    // `kind`: the key of the collection.
    explicit VyreEnumListStyleIdToStringDynamic(std::uint32_t kind) : kind_(kind) {}

    KivULongPtrList getValues(OxDbDatabase* drawing) const override;
    CString getString(Value id) const override { return styles_->getString(id); }
    bool findValue(const CString& text, Value& id) const override { return styles_->findValue(text, id); }
    Value getValue(const CString& text) const override { return styles_->getValue(text); }
    // Null when the drawing has none.
    virtual void getCollectionId(OxDbObjectId& id, OxDbDatabase* drawing) const = 0;

protected:
    std::uint32_t kind() const { return kind_; }

private:
    std::uint32_t kind_ = 0;
    // As last read. Copies share them: whoever edits an object copies its type info.
    mutable std::shared_ptr<const VyreEnumListObjectIdToString> styles_ =
        std::make_shared<VyreEnumListObjectIdToString>();
};

// Of the styles of entities, directly below the drawing's node "styles".
class VyreEnumListEntityStyleIdToStringDynamic : public VyreEnumListStyleIdToStringDynamic {
public:
    using VyreEnumListStyleIdToStringDynamic::VyreEnumListStyleIdToStringDynamic;
    std::unique_ptr<VyreEnumMap> clone() const override {
        return std::make_unique<VyreEnumListEntityStyleIdToStringDynamic>(*this);
    }
    void getCollectionId(OxDbObjectId& id, OxDbDatabase* drawing) const override;
};
