/*
 * Keeps attributes in a database object of their own, while access to them depends on a second
 * object, the one behind `binObjectId_`. Reading and setting attributes first open that object in
 * the matching mode and give up if this fails; then they assert access to the bucket and pass the
 * call to `bucket_`. Filing uses `bucket_` directly.
 */
#include "attributes/fields/VyreDbAttributeBucket.h"

#include "Utils/ModuleText.h"
#include "attributes/fields/PropertyFieldText.h"

VYRE_DEFINE_CLASS(VyreDbAttributeBucket, OxDbObject, .creator = oxrxCreate<VyreDbAttributeBucket>,
                  .dxfName = u"VYRE_ATTRIBUTE_BUCKET", .module = vyreResourceModule)

using OpenedBucket = SmartObject<VyreDbAttributeBucket>;

// --- the bin ---

bool VyreDbAttributeBucket::getAttribute(VyreAttribute& attribute, const Key& key) const {
    // `opened` also keeps the object open until the method returns.
    const OpenedBucket opened(binObjectId_);
    if (!opened) return false;
    assertReadEnabled();
    return bucket_.getAttribute(attribute, key);
}

bool VyreDbAttributeBucket::setAttribute(const VyreAttribute& attribute, const Key& key) {
    const OpenedBucket opened(binObjectId_, OxDb::kForWrite);
    if (!opened) return false;
    assertWriteEnabled();
    return bucket_.setAttribute(attribute, key);
}

void VyreDbAttributeBucket::getAttrIds(KivULongList& ids, const Key& key) const {
    const OpenedBucket opened(binObjectId_);
    if (!opened) return;
    assertReadEnabled();
    bucket_.getAttrIds(ids, key);
}

Quarn::ErrorStatus VyreDbAttributeBucket::prepareForWrite(const KivULongList&) {
    if (const OpenedBucket opened(binObjectId_, OxDb::kForWrite); opened) assertWriteEnabled(false, false);
    return Quarn::eOk;
}

// --- filing ---

Quarn::ErrorStatus VyreDbAttributeBucket::dwgInFieldsVersioned(OxDbDwgFiler* filer, int version) {
    // Otherwise attributes from before could remain among those read.
    bucket_.removeAll();
    if (const auto status = bucket_.dwgIn(filer, version)) return status;
    // The field codes are upgraded only after a complete read, since any status but `eOk` has
    // returned above.
    upgradeFieldCodes(bucket_, filer, version, objectId());
    return Quarn::eOk;
}

Quarn::ErrorStatus VyreDbAttributeBucket::dwgOutFieldsVersioned(OxDbDwgFiler* filer, int version) const {
    return bucket_.dwgOut(filer, version);
}
