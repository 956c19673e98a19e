/*
 * Locks an object for part editing during the guard's lifetime.
 */
#include "dbobject/VyreSubEntEditLock.h"

#include "frame/base/SubEntServices.h"

VyreSubEntEditLock::VyreSubEntEditLock(OxDbObjectId object, std::uint32_t mode) : object_(object) {
    VyreSubEntServices* const services = getSubEntServices();
    if (!services) {
        status_ = Quarn::eNoDocument;
        return;
    }
    const std::uint32_t present = services->lockMode(object);
    // Mode is a set of bits, so a present lock of 3 covers a request for 1. A present lock of 1
    // also satisfies 4. Then locked_ stays false, and the destructor leaves the lock to its
    // holder.
    if ((present & mode) == mode || (mode == 4 && present == 1)) return;
    status_ = services->lock(object, mode);
    if (status_) return;
    locked_ = true;
    token_ = services->beginEdit(object);
    endsEditing_ = services->switchEditing(false);
}

VyreSubEntEditLock::~VyreSubEntEditLock() {
    VyreSubEntServices* const services = getSubEntServices();
    if (!services) return;
    if (locked_) services->unlock(object_);
    if (endsEditing_) services->switchEditing(true);
    if (token_) services->endEdit(token_);
}
