#pragma once

#include <new>

#include "database/OxDbObject.h"
#include "text/CException.h"

// Makes a call and ignores exceptions. For destructors, and for code that restores a former state.
void quietly(auto&& call) noexcept {
    try {
        call();
    } catch (...) {
    }
}

// Makes a call to a module's code that reads or writes an object. If it throws because of bad data or lack of memory,
// the exception is converted to a status.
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
