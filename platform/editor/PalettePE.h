#pragma once

#include <map>
#include <memory>
#include <vector>

#include "palette/PaletteInterfaces.h"
#include "runtime/LeavingModule.h"

// Where modules enter their property sources. Both extensions hang at the runtime class OxDbDatabase while the host
// runs; tests may take either away:
//
//     auto* sources = static_cast<OPMPerInstancePropertySources*>(
//         OxDbDatabase::desc()->queryX(OPMPerInstancePropertySources::desc()));

// The sources by name, with a reference to each.
class OPMPerInstancePropertySources : public OxRxObject {
public:
    OXRX_DECLARE_MEMBERS(OPMPerInstancePropertySources);

    // Each module has at most one source under a name. `add` replaces it, and `remove` removes only that one. The
    // source that was added last is used. Both functions always return true.
    bool add(BSTR name, IPropertySource* source, const void* enteredBy = &thisLibrary);
    bool remove(BSTR name, const void* enteredBy = &thisLibrary);
    void removeAllOf(const LeavingModule& module);
    // Null for an unknown name.
    IPropertySource* at(TextView name) const;

private:
    struct Entered {
        ComPointer<IPropertySource> source;
        const void* by = nullptr;
    };
    std::map<CString, std::vector<Entered>> sources_;  // the newest last
};

// The names of the sources that serve a class.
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

    // Always the same one for a class, made at the first question. Null for null, and where a test wants it.
    OPMPerInstancePropertyExtension* create(const OxRxClass* objectClass);

    bool fails = false;

private:
    std::map<const OxRxClass*, OPMPerInstancePropertyExtension> extensions_;
};

// How objects of a class take part in quick select. The host asks kinds 0 and 1.
class OxDbPropertyFilterCustomizationPE : public OxRxObject {
public:
    OXRX_DECLARE_MEMBERS(OxDbPropertyFilterCustomizationPE);

    virtual bool filterKindQuery(int /*kind*/) { return false; }
    // An object whose properties can be listed: the caller's own, or one of a drawing by its id.
    virtual bool makeSampleObject(void* /*argument*/, const OxRxClass* /*objectClass*/, OxDbObject*& /*object*/,
                                  OxDbObjectId& /*id*/) {
        return false;
    }
};

// What the framework does with a sample: it looks like a new entity of the working drawing. 1, or 0 without one.
int kivPrepareSampleEntity(OxDbObject& entity, void* argument);

// The host's calls.
void attachPaletteExtensions();
void removePaletteExtensions();
