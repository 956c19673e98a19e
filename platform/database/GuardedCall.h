#pragma once

#include <new>

#include "database/OxDbObject.h"
#include "text/CException.h"

// For destructors and for taking back: whatever the call throws, the caller goes on.
void quietly(auto&& call) noexcept {
    try {
        call();
    } catch (...) {
    }
}

// Calls code of modules that reads or writes objects: what it throws over bad data or for want of memory becomes its
// status.
template <class Call>
Quarn::ErrorStatus guardedCall(Call&& call) {
    try {
        return call();
    } catch (const OxDbAccessError& error) {
        return error.status;
    } catch (const std::bad_alloc&) {
        return Quarn::eOutOfMemory;
    } catch (const CMemoryException&) {
        return Quarn::eOutOfMemory;
    } catch (const CException&) {
        return Quarn::eFileInternalErr;
    }
}
