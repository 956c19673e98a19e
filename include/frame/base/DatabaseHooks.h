#pragma once

#include <cstdint>
#include <functional>

#include "runtime/OxDbObjectId.h"

struct VyreDataShortcutKey;
class VyreDataShortcutValue;

// Functions that other modules can set, one for each purpose. Setting a function replaces the former one. Before a
// module is unloaded, it should remove its function by setting an empty one. A `call…` function returns the result of
// the function that was set.
class DatabaseHooks {
public:
    // Called after a drawing was opened or its references were synchronised. The argument is the working drawing.
    static void setWorkingDatabaseHook(std::function<bool(OxDbDatabase*)> hook);
    // Returns false if no function is set.
    static bool callWorkingDatabaseHook(OxDbDatabase* drawing);

    static void setObjectHook(std::function<bool(std::uint64_t)> hook);
    // Returns false if no function is set.
    static bool callObjectHook(std::uint64_t value);

    static void setSingleArgumentHook(std::function<std::int64_t(const std::int64_t&)> hook);
    // Returns 0 if no function is set.
    static std::int64_t callSingleArgumentHook(const std::int64_t& argument);

    // Finds the published object that a reference refers to, by its key and the name of the entity. Replaces the
    // caller's own search.
    using DatabaseResolver = VyreDataShortcutValue*(const VyreDataShortcutKey& key, const CString& name);
    static void setDatabaseResolverHook(std::function<DatabaseResolver> hook);
    static bool hasDatabaseResolverHook();
    // Returns null if no function is set.
    static VyreDataShortcutValue* callDatabaseResolverHook(const VyreDataShortcutKey& key, const CString& name);

    // Called after a reference got a new key, a new published object, or both. The argument for the unchanged one is
    // null.
    using Reference = VyreDataShortcutKey*(const VyreDataShortcutKey& key, VyreDataShortcutKey* changedKey,
                                           VyreDataShortcutValue* changedValue);
    static void setReferenceHook(std::function<Reference> hook);
    // Returns `changedKey` if no function is set.
    static VyreDataShortcutKey* callReferenceHook(const VyreDataShortcutKey& key, VyreDataShortcutKey* changedKey,
                                                  VyreDataShortcutValue* changedValue);

    // Called after the data reference of an entity was changed or, if `removed` is set, removed.
    using ObjectAccessHook = void (*)(OxDbObjectId entity, bool removed, const CString& sourceFile);
    static void setObjectAccessHook(ObjectAccessHook hook);
    static void callObjectAccessHook(OxDbObjectId entity, bool removed, const CString& sourceFile);

    using FiveArgumentHook = int (*)(std::uint32_t, std::int64_t, std::int64_t, std::uint32_t, bool);
    static void setFiveArgumentHook(FiveArgumentHook hook);
    // Returns -1 if no function is set.
    static int callFiveArgumentHook(std::uint32_t a, std::int64_t b, std::int64_t c, std::uint32_t d, bool e);

    using FiveArgumentHook2 = int (*)(std::uint64_t, std::int64_t, std::int64_t, std::uint32_t, bool);
    static void setFiveArgumentHook2(FiveArgumentHook2 hook);
    // Returns -1 if no function is set.
    static int callFiveArgumentHook2(std::uint64_t a, std::int64_t b, std::int64_t c, std::uint32_t d, bool e);
};
