/*
 * Files an id, its further ids and two flags, and defines the pointer to the innermost restore
 * context. `dwgOutFields` and `dwgInFields` must keep the same order and types, because the data
 * doesn't name its fields.
 */
#include "framework/KivDbObjectIdNotificationData.h"

#include "filers/OxDbDwgFiler.h"
#include "runtime/HostRuntime.h"

OXRX_DEFINE_MEMBERS(KivDbObjectIdNotificationData)

static const HostClasses classes{
    {u"KivDbObjectIdNotificationData", u"KivImpObj", oxrxCreate<KivDbObjectIdNotificationData>},
};

KivDbRefRestoreContext* KivDbRefRestoreContext::current_ = nullptr;

void KivDbObjectIdNotificationData::set(OxDbObjectId id, const std::vector<OxDbObjectId>& furtherIds,
                                        OxDbDatabase* drawing, bool notify) {
    // Must come first, so that an override of `changeNotice` still sees the old ids.
    if (notify) changeNotice();
    id_ = id;
    furtherIds_ = furtherIds;
    drawing_ = drawing;
}

// If this record has id A and further ids B and C, `other` gets A, B, C after its own.
void KivDbObjectIdNotificationData::addTo(KivDbObjectIdNotificationData& other) const {
    other.furtherIds_.push_back(id_);
    other.furtherIds_.insert(other.furtherIds_.end(), furtherIds_.begin(), furtherIds_.end());
}

OxDbDatabase* KivDbObjectIdNotificationData::database() const {
    // `drawing_` comes only from `set`; reading a record doesn't fill it.
    OxDbDatabase* const ofOwner = KivImpObj::database();
    return ofOwner ? ofOwner : drawing_;
}

Quarn::ErrorStatus KivDbObjectIdNotificationData::dwgOutFields(OxDbDwgFiler* filer) const {
    filer->writeSoftPointerId(id_);
    filer->writeUInt32(static_cast<std::uint32_t>(furtherIds_.size()));
    for (const OxDbObjectId id : furtherIds_) filer->writeSoftPointerId(id);
    filer->writeBool(firstFlag_);
    return filer->writeBool(secondFlag_);
}

Quarn::ErrorStatus KivDbObjectIdNotificationData::dwgInFields(OxDbDwgFiler* filer) {
    filer->readSoftPointerId(id_);
    std::uint32_t count = 0;
    filer->readUInt32(count);
    furtherIds_.clear();
    // A failed read ends the loop: with a count of 3 and a failure at the second id, one id is
    // kept.
    for (OxDbObjectId id; count && !filer->readSoftPointerId(id); --count) furtherIds_.push_back(id);
    filer->readBool(firstFlag_);
    return filer->readBool(secondFlag_);
}
