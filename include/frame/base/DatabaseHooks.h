#pragma once

#include <cstdint>
#include <functional>

#include "runtime/OxDbObjectId.h"

struct VyreDataShortcutKey;
class VyreDataShortcutValue;

// Places where other modules hang in their own functions, one for each job. A new function replaces the one before;
// whoever unloads takes his out by setting an empty one.
//
// A call answers exactly what the function answers. What stands behind an operation is the answer without one.
class DatabaseHooks {
public:
    // A drawing has been opened or synchronised; the argument is the working one.
    static void setWorkingDatabaseHook(std::function<bool(OxDbDatabase*)> hook);
    static bool callWorkingDatabaseHook(OxDbDatabase* drawing);  // false

    static void setObjectHook(std::function<bool(std::uint64_t)> hook);
    static bool callObjectHook(std::uint64_t value);  // false

    static void setSingleArgumentHook(std::function<std::int64_t(const std::int64_t&)> hook);
    static std::int64_t callSingleArgumentHook(const std::int64_t& argument);  // 0

    // Finds the published object of a reference in place of the caller's own search, by key and entity name.
    using DatabaseResolver = VyreDataShortcutValue*(const VyreDataShortcutKey& key, const CString& name);
    static void setDatabaseResolverHook(std::function<DatabaseResolver> hook);
    static bool hasDatabaseResolverHook();
    static VyreDataShortcutValue* callDatabaseResolverHook(const VyreDataShortcutKey& key,
                                                           const CString& name);  // null

    // A reference got a new key, a new published value, or both; null for what stayed.
    using Reference = VyreDataShortcutKey*(const VyreDataShortcutKey& key, VyreDataShortcutKey* changedKey,
                                           VyreDataShortcutValue* changedValue);
    static void setReferenceHook(std::function<Reference> hook);
    static VyreDataShortcutKey* callReferenceHook(const VyreDataShortcutKey& key, VyreDataShortcutKey* changedKey,
                                                  VyreDataShortcutValue* changedValue);  // changedKey

    // An entity's data reference has changed: its source file, or `removed`.
    using ObjectAccessHook = void (*)(OxDbObjectId entity, bool removed, const CString& sourceFile);
    static void setObjectAccessHook(ObjectAccessHook hook);
    static void callObjectAccessHook(OxDbObjectId entity, bool removed, const CString& sourceFile);

    using FiveArgumentHook = int (*)(std::uint32_t, std::int64_t, std::int64_t, std::uint32_t, bool);
    static void setFiveArgumentHook(FiveArgumentHook hook);
    static int callFiveArgumentHook(std::uint32_t a, std::int64_t b, std::int64_t c, std::uint32_t d, bool e);  // -1

    using FiveArgumentHook2 = int (*)(std::uint64_t, std::int64_t, std::int64_t, std::uint32_t, bool);
    static void setFiveArgumentHook2(FiveArgumentHook2 hook);
    static int callFiveArgumentHook2(std::uint64_t a, std::int64_t b, std::int64_t c, std::uint32_t d, bool e);  // -1
};
