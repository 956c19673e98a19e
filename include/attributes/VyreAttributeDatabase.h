#pragma once

#include <memory>
#include <unordered_map>

#include "attributes/VyreAttributeTableBase.h"

// The values with keys in a bucket. There is a table for each attribute, which is created when its first value is
// stored. The type of the first key determines which keys the table accepts.
class VyreAttributeDatabase : public VyreAttributeBin {
public:
    explicit VyreAttributeDatabase(OxDbDatabase* drawing) : drawing_(drawing) {}

    bool getAttribute(VyreAttribute& attribute, const Key& key = vyreDefaultAttributeKey) const override;
    bool setAttribute(const VyreAttribute& attribute, const Key& key = vyreDefaultAttributeKey) override;
    using VyreAttributeBin::getAttrIds;
    // Appends the ids of all tables, whatever the key is.
    void getAttrIds(KivULongList& ids, const Key& key = vyreDefaultAttributeKey) const override;

    // Reading replaces all tables. After a failure, the tables that were read completely are kept.
    virtual Quarn::ErrorStatus dwgIn(OxDbDwgFiler* filer, int version);
    virtual Quarn::ErrorStatus dwgOut(OxDbDwgFiler* filer, int version) const;
    virtual Quarn::ErrorStatus reserved41() { return Quarn::eNotImplementedYet; }
    virtual Quarn::ErrorStatus reserved42() { return Quarn::eNotImplementedYet; }
    virtual bool allTablesEmpty() const;

    OxDbDatabase* ownDatabase() const { return drawing_; }

private:
    std::unordered_map<std::uint32_t, std::unique_ptr<VyreAttributeTableBase>> tables_;
    OxDbDatabase* const drawing_;
};
