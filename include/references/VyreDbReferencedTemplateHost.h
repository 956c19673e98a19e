#pragma once

#include "references/VyreDbReferencedItemHost.h"

// Where a drawing keeps what it has from templates: an item host for each kind of object and, since styles have a host
// of their own, that one as the eighth.
class VyreDbReferencedTemplateHost : public VyreVersionedFiling<VyreDbReferencedTemplateHost, OxDbObject> {
    VYRE_DECLARE_CLASS(VyreDbReferencedTemplateHost);

    // The drawing's host of that kind: 0 for templates, 1 for sets of defaults. `create`: made when it is missing.
    static Quarn::ErrorStatus getHostId(OxDbObjectId& id, OxDbDatabase* drawing, std::int32_t kind, bool create);

    // Null for a bad index.
    OxDbObjectId hostAt(std::size_t index) const {
        return index < hosts_.size() ? OxDbObjectId(hosts_[index]) : OxDbObjectId();
    }
    std::size_t hostCount() const { return hosts_.size(); }
    // A host of an older release gets the one for styles, with the records that the first item host has kept so far.
    void createStyleInfoHost(bool flag);

    Quarn::ErrorStatus dwgInFieldsVersioned(OxDbDwgFiler* filer, int version) override;
    Quarn::ErrorStatus dwgOutFieldsVersioned(OxDbDwgFiler* filer, int version) const override;

private:
    bool lacksItemHosts() const;
    // Where there is none yet.
    void makeItemHosts();

    std::vector<OxDbHardOwnershipId> hosts_;
};
extern template class VyreVersionedFiling<VyreDbReferencedTemplateHost, OxDbObject>;

// Only other modules keep something in it.
class VyreDbReferencedTemplateSetDefaultsHost
    : public VyreVersionedFiling<VyreDbReferencedTemplateSetDefaultsHost, OxDbObject> {
    VYRE_DECLARE_CLASS(VyreDbReferencedTemplateSetDefaultsHost);
};
extern template class VyreVersionedFiling<VyreDbReferencedTemplateSetDefaultsHost, OxDbObject>;

// Which record tells of each style.
class VyreDbReferencedStyleInfoHost : public VyreVersionedFiling<VyreDbReferencedStyleInfoHost, OxDbObject> {
    VYRE_DECLARE_CLASS(VyreDbReferencedStyleInfoHost);

    std::vector<VyreDbReferencedItemHost::StyleRecord> records;

    Quarn::ErrorStatus dwgInFieldsVersioned(OxDbDwgFiler* filer, int version) override;
    Quarn::ErrorStatus dwgOutFieldsVersioned(OxDbDwgFiler* filer, int version) const override;
};
extern template class VyreVersionedFiling<VyreDbReferencedStyleInfoHost, OxDbObject>;

// A template that objects come from.
class VyreDbReferencedTemplateRecord : public VyreVersionedFiling<VyreDbReferencedTemplateRecord, OxDbObject> {
    VYRE_DECLARE_CLASS(VyreDbReferencedTemplateRecord);

    CString name, path;

    Quarn::ErrorStatus dwgInFieldsVersioned(OxDbDwgFiler* filer, int version) override;
    Quarn::ErrorStatus dwgOutFieldsVersioned(OxDbDwgFiler* filer, int version) const override;
};
extern template class VyreVersionedFiling<VyreDbReferencedTemplateRecord, OxDbObject>;

// Whether the object was taken from a template.
bool isReferencedItem(OxDbObjectId object);
// The path and name of that template; empty for other objects.
void getReferencedTemplatePath(CString& path, OxDbObjectId object);
