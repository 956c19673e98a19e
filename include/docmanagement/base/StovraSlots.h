#pragma once

#include <any>
#include <type_traits>

#include "docmanagement/base/StovraExceptions.h"
#include "docmanagement/base/StovraRecords.h"
#include "runtime/OxDbObjectId.h"
#include "text/CArray.h"

class OxDbEntity;

// A function that the document server's add-in provides. The slot is empty until the add-in sets it. The add-in can
// replace or remove the function at any time, so callers must not keep a copy.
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

// All functions of the document server's add-in, which is made by another company. Every request to the server uses
// them. StovraSlots.def lists the functions.
//
//     stovraSlots.connectSlot = [] { return server.connect(); };
//
// If the server doesn't have a requested object, the functions must return a record with the id -1. If the server can't
// be reached, they must throw (StovraExceptions.h): an empty result would remove all projects from the user's list.
//
// The add-in must set `connectSlot` last and clear it first. While it is empty, this module assumes that there is no
// add-in.
//
// To add a function:
//
// 1. Add a line to the end of the list in StovraSlots.def. The beginning of that file explains the kinds of functions.
// 2. Increase the number of functions in the `static_assert` below.
// 3. If the function has the kind `slot`, write a function in VyreStovraManager that calls it. The other kinds are
//    generated.
// 4. Correct the numbers of functions in StovraSlotsTest.cpp.
struct StovraSlots {
    using Number = std::int64_t;
    using Any = void*;  // a type that only the add-in and its callers know

#define slot(number, name, ...) StovraSlot<__VA_ARGS__> name;
#include "docmanagement/base/StovraSlots.def"
};
static_assert(sizeof(StovraSlots) == 107 * sizeof(void*));  // other modules find the functions by number

extern StovraSlots stovraSlots;

// Display representations use these functions to access `entityCallbackSlot`.
inline void setDispRepEntityFilter(bool (*filter)(OxDbEntity*)) {
    stovraSlots.entityCallbackSlot = filter;
}
inline auto& getDispRepEntityFilter() {
    return stovraSlots.entityCallbackSlot;
}

// Called before an object of the product is erased. The result is returned to the code that erases the object. This
// slot has no number, so it isn't in the list above.
extern StovraSlot<std::int32_t(OxDbObject*)> stovraDeleteHook;

// While the add-in processes many drawings, it can suppress two steps: the work that is usually done when a drawing is
// first used, which is then postponed, and the clean-up of objects that are copied to another drawing.
void setSuppressDrawingUpkeep(bool suppress);
// Returns false if there is no add-in.
bool isDrawingUpkeepSuppressed();
