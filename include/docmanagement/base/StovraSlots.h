#pragma once

#include <any>
#include <type_traits>

#include "docmanagement/base/StovraExceptions.h"
#include "docmanagement/base/StovraRecords.h"
#include "runtime/OxDbObjectId.h"
#include "text/CArray.h"

class OxDbEntity;

// One function of the document server's add-in; empty until the add-in fills it in. Callers ask anew each time, so it
// may come, change and go at any moment.
template <class Type>
struct StovraSlot;

template <class R, class... A>
struct StovraSlot<R(A...)> {
    using Answer = R;
    using Function = R (*)(A...);

    Function function = nullptr;

    StovraSlot& operator=(Function filled) {
        function = filled;
        return *this;
    }
    explicit operator bool() const { return function; }
    R operator()(A... arguments) const { return function(std::forward<A>(arguments)...); }

    R orElse(std::type_identity_t<R> quiet, A... arguments) const {
        return function ? function(std::forward<A>(arguments)...) : std::move(quiet);
    }
    R orThrow(A... arguments) const {
        return function ? function(std::forward<A>(arguments)...) : throw stovraNotAvailable;
    }
};

// The door to the document server: an add-in of another maker's fills in these functions, and everything that asks the
// server goes through them. StovraSlots.def lists them.
//
//     stovraSlots.connectSlot = [] { return server.connect(); };
//
// For what the server doesn't have they answer a record with the id -1. While the server is away they throw
// (StovraExceptions.h), since an empty answer takes all projects off the user's list.
//
// A new function is a line at the end of StovraSlots.def, and one more in the count below. All but those of the kind
// `slot` can be called at once, by the name that their line gives them, from VyreStovraManager or VyreStovraInterface.
//
// Fill in `connectSlot` last and empty it first: while it's empty there is no add-in.
struct StovraSlots {
    using Number = std::int64_t;
    using Any = void*;  // known to the add-in and its callers alone

#define slot(number, name, ...) StovraSlot<__VA_ARGS__> name;
#include "docmanagement/base/StovraSlots.def"
};
static_assert(sizeof(StovraSlots) == 107 * sizeof(void*));  // other modules find them by number

extern StovraSlots stovraSlots;

// `entityCallbackSlot`, as display representations call it.
inline void setDispRepEntityFilter(bool (*filter)(OxDbEntity*)) {
    stovraSlots.entityCallbackSlot = filter;
}
inline auto& getDispRepEntityFilter() {
    return stovraSlots.entityCallbackSlot;
}

// Asked before an object of the product is deleted; its answer goes to whoever wants to delete it. Not one of the
// numbered functions.
extern StovraSlot<std::int32_t(OxDbObject*)> stovraDeleteHook;

// While the add-in works through many drawings, what is done at a drawing's first use waits, and objects that are
// copied into other drawings aren't cleaned up.
void setSuppressDrawingUpkeep(bool suppress);
// The switch counts only while there is an add-in.
bool isDrawingUpkeepSuppressed();
