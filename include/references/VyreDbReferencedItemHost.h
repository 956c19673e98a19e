#pragma once

#include <map>
#include <vector>

#include "dbobject/base/VersionedFiling.h"
#include "frame/base/ClassRegistration.h"

// Records which objects of a drawing come from a template or from another drawing. For each of these objects, it stores
// the id of an object that describes the origin, such as a VyreDbReferencedTemplateRecord.
//
// A drawing has seven of these records, one for each kind of object. Its VyreDbReferencedTemplateHost owns them.
class VyreDbReferencedItemHost : public VyreVersionedFiling<VyreDbReferencedItemHost, OxDbObject> {
    VYRE_DECLARE_CLASS(VyreDbReferencedItemHost);

    static constexpr std::int32_t kindCount = 7;

    // Returns whether `item` is recorded in its drawing. `mapped` is set to the id that is stored for it, and may be
    // null.
    static bool findReferencedItem(OxDbObjectId item, OxDbObjectId* mapped, std::int32_t kind);
    // Creates the records of the drawing if they don't exist. Returns false if `item` is in no drawing.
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
