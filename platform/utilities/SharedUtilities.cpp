/*
 * Forwards the creation and release of objects to the installed functions, and holds the one
 * shared instance, which opens when it is requested for use.
 */
#include "utilities/SharedUtilities.h"

std::int32_t SharedUtilities::makeObject(const CString& path, std::int32_t kind, void* argument, void*& object) {
    object = nullptr;
    const std::int32_t result = maker ? maker(path, kind, argument, object) : -1;
    // A maker may have set the pointer before it failed, so it is cleared again.
    if (result < 0) object = nullptr;
    return result;
}

void SharedUtilities::releaseObject(void* object) {
    if (object && releaser) releaser(object);
}

void SharedUtilities::close() {
    open_ = false;
}

SharedUtilities& sharedUtilities(bool use) {
    static SharedUtilities only;
    if (use) only.open_ = true;
    return only;
}
