#pragma once

#include <map>
#include <vector>

#include "dbobject/base/VersionedFiling.h"
#include "frame/base/ClassRegistration.h"

// Which objects of a drawing were taken from a template or another drawing, and what each of them stands for there.
//
// A drawing has seven of these, one for each kind of object. They belong to its VyreDbReferencedTemplateHost.
class VyreDbReferencedItemHost : public VyreVersionedFiling<VyreDbReferencedItemHost, OxDbObject> {
    VYRE_DECLARE_CLASS(VyreDbReferencedItemHost);

    static constexpr std::int32_t kindCount = 7;

    // Whether the object's drawing has a record of it. `mapped` may be null.
    static bool findReferencedItem(OxDbObjectId item, OxDbObjectId* mapped, std::int32_t kind);
    // Makes what is missing. False without a drawing.
    static bool addReferencedItem(OxDbObjectId item, OxDbObjectId mapped, std::int32_t kind);

    struct StyleRecord {
        void fields(auto& fields, int /*version*/) {
            fields.value(style);
            fields.value(record);
        }
        OxDbSoftPointerId style, record;
    };
    const std::vector<StyleRecord>& styleRecords() const { return styleRecords_; }
    void addStyleRecord(OxDbObjectId style, OxDbObjectId record);
    std::vector<StyleRecord> takeStyleRecords();

    Quarn::ErrorStatus dwgInFieldsVersioned(OxDbDwgFiler* filer, int version) override;
    Quarn::ErrorStatus dwgOutFieldsVersioned(OxDbDwgFiler* filer, int version) const override;

private:
    std::map<OxDbObjectId, OxDbObjectId> items_;
    std::vector<StyleRecord> styleRecords_;
};
extern template class VyreVersionedFiling<VyreDbReferencedItemHost, OxDbObject>;
