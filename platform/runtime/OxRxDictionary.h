#pragma once

#include <cstdint>
#include <string_view>
#include <unordered_map>
#include <utility>
#include <vector>

#include "runtime/OxRxClass.h"

// Objects by name. Names are case-sensitive.
//
// A name keeps its id for the life of the process, so callers may keep ids even if a module is loaded again. Entries
// can be objects of any class, so check the class before using them. The dictionary doesn't own its objects: `atPut`
// and `remove` return the previous object, and the caller must delete it if necessary.
class OxRxDictionary : public OxRxObject {
public:
    OXRX_DECLARE_MEMBERS(OxRxDictionary);

    OxRxObject* at(const char16_t* name) const;
    OxRxObject* at(std::uint32_t id) const { return id && id <= objects_.size() ? objects_[id - 1].object : nullptr; }
    // Returns 0 if there is no entry.
    std::uint32_t idAt(const char16_t* name) const;
    // Returns the id of a name, even if it has no entry yet.
    std::uint32_t idFor(const char16_t* name);
    // Allocates no memory if the name already has an id.
    OxRxObject* atPut(const char16_t* name, OxRxObject* object);
    OxRxObject* remove(const char16_t* name);
    void removeAllOf(const UnloadingModule& module);

    // Returns all entries, sorted by name. This is a copy, so entries can be added and removed while iterating.
    std::vector<std::pair<CString, OxRxObject*>> newIterator() const;

    // Removes all entries. Their names keep their ids.
    void clear();

private:
    struct Hash : std::hash<std::u16string_view> {
        using is_transparent = void;
    };

    std::unordered_map<CString, std::uint32_t, Hash, std::equal_to<>> ids_;
    std::vector<Registered<OxRxObject>> objects_;  // index is id - 1; null if the entry was removed
};

// Returns the host's registry, which contains everything that is found by name. The first call starts the runtime (see
// HostRuntime.h). Returns null only if a test has hidden the registry.
OxRxDictionary* oxrxSysRegistry();
// Return "ClassDictionary" and "ServiceDictionary" from the system registry.
OxRxDictionary* oxrxClassDictionary();
OxRxDictionary* oxrxServiceDictionary();

// Returns the key under which a service is registered: ".?AV" + class + "@@", or ".?AU…" for a struct.
CString oxrxTypeKey(const char16_t* className, bool isStruct = false);
