#pragma once

#include "references/VyreDbReferencedItemHost.h"

// Owns a drawing's records about objects that come from templates. The first seven hosts are item hosts, one for each
// kind of object. The eighth is the host for styles.
class VyreDbReferencedTemplateHost : public VyreVersionedFiling<VyreDbReferencedTemplateHost, OxDbObject> {
    VYRE_DECLARE_CLASS(VyreDbReferencedTemplateHost);

    // Returns the host of a drawing: the one for templates if `kind` is 0, and the one for sets of defaults if it is 1.
    // If `create` is set, a missing host is created.
    static Quarn::ErrorStatus getHostId(OxDbObjectId& id, OxDbDatabase* drawing, std::int32_t kind, bool create);

    // Returns the null id if the index is too high.
    OxDbObjectId hostAt(std::size_t index) const {
        return index < hosts_.size() ? OxDbObjectId(hosts_[index]) : OxDbObjectId();
    }
    std::size_t hostCount() const { return hosts_.size(); }
    // Adds the host for styles if an older release has created this object without it. Moves the style records there
    // from the first item host.
    void createStyleInfoHost(bool flag);

    Quarn::ErrorStatus dwgInFieldsVersioned(OxDbDwgFiler* filer, int version) override;
    Quarn::ErrorStatus dwgOutFieldsVersioned(OxDbDwgFiler* filer, int version) const override;

private:
    bool lacksItemHosts() const;
    // Creates the item hosts that are missing.
    void makeItemHosts();

    std::vector<OxDbHardOwnershipId> hosts_;
};
extern template class VyreVersionedFiling<VyreDbReferencedTemplateHost, OxDbObject>;

// This module stores nothing in this object; other modules do.
class VyreDbReferencedTemplateSetDefaultsHost
    : public VyreVersionedFiling<VyreDbReferencedTemplateSetDefaultsHost, OxDbObject> {
    VYRE_DECLARE_CLASS(VyreDbReferencedTemplateSetDefaultsHost);
};
extern template class VyreVersionedFiling<VyreDbReferencedTemplateSetDefaultsHost, OxDbObject>;

// Stores which record describes each style.
class VyreDbReferencedStyleInfoHost : public VyreVersionedFiling<VyreDbReferencedStyleInfoHost, OxDbObject> {
    VYRE_DECLARE_CLASS(VyreDbReferencedStyleInfoHost);

    std::vector<VyreDbReferencedItemHost::StyleRecord> records;

    Quarn::ErrorStatus dwgInFieldsVersioned(OxDbDwgFiler* filer, int version) override;
    Quarn::ErrorStatus dwgOutFieldsVersioned(OxDbDwgFiler* filer, int version) const override;
};
extern template class VyreVersionedFiling<VyreDbReferencedStyleInfoHost, OxDbObject>;

// A template from which objects of the drawing come.
class VyreDbReferencedTemplateRecord : public VyreVersionedFiling<VyreDbReferencedTemplateRecord, OxDbObject> {
    VYRE_DECLARE_CLASS(VyreDbReferencedTemplateRecord);

    CString name, path;

    Quarn::ErrorStatus dwgInFieldsVersioned(OxDbDwgFiler* filer, int version) override;
    Quarn::ErrorStatus dwgOutFieldsVersioned(OxDbDwgFiler* filer, int version) const override;
};
extern template class VyreVersionedFiling<VyreDbReferencedTemplateRecord, OxDbObject>;

// Returns whether the object comes from a template.
bool isReferencedItem(OxDbObjectId object);
// Returns the path and the name of the object's template, or an empty string if it doesn't come from one.
void getReferencedTemplatePath(CString& path, OxDbObjectId object);
