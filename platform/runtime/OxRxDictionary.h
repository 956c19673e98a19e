#pragma once

#include <cstdint>
#include <string_view>
#include <unordered_map>
#include <utility>
#include <vector>

#include "runtime/OxRxClass.h"

// Objects by name. Names are compared exactly.
//
// An id belongs to its name for the life of the process, so ids that callers cache survive a reload. Entries may be of
// any class: test before use. A dictionary owns nothing: what `atPut` and `remove` hand back belongs to the caller.
class OxRxDictionary : public OxRxObject {
public:
    OXRX_DECLARE_MEMBERS(OxRxDictionary);

    OxRxObject* at(const char16_t* name) const;
    OxRxObject* at(std::uint32_t id) const { return id && id <= objects_.size() ? objects_[id - 1].object : nullptr; }
    // 0 when there is no entry.
    std::uint32_t idAt(const char16_t* name) const;
    // Also of a name that has no entry yet.
    std::uint32_t idFor(const char16_t* name);
    // Needs no memory for a name that has had an entry.
    OxRxObject* atPut(const char16_t* name, OxRxObject* object);
    OxRxObject* remove(const char16_t* name);
    void removeAllOf(const LeavingModule& module);

    // All entries sorted by name, as they are now: entries may come and go meanwhile.
    std::vector<std::pair<CString, OxRxObject*>> newIterator() const;

    // Forgets all entries; their names keep their ids.
    void clear();

private:
    struct Hash : std::hash<std::u16string_view> {
        using is_transparent = void;
    };

    std::unordered_map<CString, std::uint32_t, Hash, std::equal_to<>> ids_;
    std::vector<HungIn<OxRxObject>> objects_;  // by id - 1; null once removed
};

// The host's registry of everything known by name; null only where a test takes it away. The first question starts the
// runtime (HostRuntime.h).
OxRxDictionary* oxrxSysRegistry();
// "ClassDictionary" and "ServiceDictionary" of the system registry.
OxRxDictionary* oxrxClassDictionary();
OxRxDictionary* oxrxServiceDictionary();

// The key that a service is entered under: ".?AV" + class + "@@", or ".?AU…" for a struct.
CString oxrxTypeKey(const char16_t* className, bool isStruct = false);
