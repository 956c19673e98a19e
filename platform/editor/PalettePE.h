#pragma once

#include <map>
#include <memory>
#include <vector>

#include "palette/PaletteInterfaces.h"
#include "runtime/UnloadingModule.h"

// Modules register the sources of their properties in two extensions of the runtime class `OxDbDatabase`. The
// extensions exist while the host runs; tests may remove either of them.
//
//     auto* sources = static_cast<OPMPerInstancePropertySources*>(
//         OxDbDatabase::desc()->queryX(OPMPerInstancePropertySources::desc()));

// The sources by name. The list holds a reference to each source.
class OPMPerInstancePropertySources : public OxRxObject {
public:
    OXRX_DECLARE_MEMBERS(OPMPerInstancePropertySources);

    // Each module has at most one source under a name. `add` replaces it, and `remove` removes only the source of the
    // calling module. If several modules have a source of that name, the one that was added last is used. Both
    // functions always return true.
    bool add(BSTR name, IPropertySource* source, const void* registeredBy = &thisLibrary);
    bool remove(BSTR name, const void* registeredBy = &thisLibrary);
    void removeAllOf(const UnloadingModule& module);
    // Returns null if there is no source of that name.
    IPropertySource* at(TextView name) const;

private:
    struct Entered {
        ComPointer<IPropertySource> source;
        const void* by = nullptr;
    };
    std::map<CString, std::vector<Entered>> sources_;  // the newest last
};

// The names of the sources that provide the properties of a class.
class OPMPerInstancePropertyExtension {
public:
    bool addName(BSTR name);
    bool removeName(BSTR name);
    const std::vector<CString>& names() const { return names_; }

private:
    std::vector<CString> names_;
};

class OPMPerInstancePropertyExtensionFactory : public OxRxObject {
public:
    OXRX_DECLARE_MEMBERS(OPMPerInstancePropertyExtensionFactory);

    // Returns the extension of a class, which is created at the first call. Returns null if the class is null or if a
    // test has set `fails`.
    OPMPerInstancePropertyExtension* create(const OxRxClass* objectClass);

    bool fails = false;

private:
    std::map<const OxRxClass*, OPMPerInstancePropertyExtension> extensions_;
};

// Base class of an extension with which the objects of a class take part in quick select (QuickSelect.h). The host
// calls `filterKindQuery` with 0 and 1.
class OxDbPropertyFilterCustomizationPE : public OxRxObject {
public:
    OXRX_DECLARE_MEMBERS(OxDbPropertyFilterCustomizationPE);

    virtual bool filterKindQuery(int /*kind*/) { return false; }
    // Provides an object whose properties can be listed: either a new `object`, which the caller owns, or the `id` of
    // an object in a drawing.
    virtual bool makeSampleObject(void* /*argument*/, const OxRxClass* /*objectClass*/, OxDbObject*& /*object*/,
                                  OxDbObjectId& /*id*/) {
        return false;
    }
};

// Prepares a sample object as the framework does: gives it the properties of a new entity in the working drawing.
// Returns 1, or 0 if there is no working drawing or the object isn't an entity.
int kivPrepareSampleEntity(OxDbObject& entity, void* argument);

// The host calls these functions at its start and end.
void attachPaletteExtensions();
void removePaletteExtensions();
