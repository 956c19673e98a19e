#pragma once

#include "palette/ComObject.h"
#include "palette/PaletteInterfaces.h"
#include "runtime/OxRxClass.h"
#include "runtime/UnloadingModule.h"

// Register or unregister a property source: an object that lists the properties of drawing objects for the property
// palette. The source is used for all objects of `objectClass`. Return false if the host has no palette.
bool addPropertySource(const OxRxClass* objectClass, IPropertySource& source, const void* registeredBy = &thisLibrary);
bool removePropertySource(const OxRxClass* objectClass, const CString& name, const void* registeredBy = &thisLibrary);

// Base class of property sources for the objects of one class. `Source` is the derived class, which must define the
// string `namePrefix`. The host identifies a source by this prefix, followed by the name of the objects' class.
template <class Source>
class ClassPropertySource : public ComObject<IPropertySource> {
public:
    static CString sourceNameForClass(const OxRxClass* objectClass) {
        return Source::namePrefix + CString(objectClass ? objectClass->name() : nullptr);
    }

    // Registers a source for the objects of a class. `settings` is the path of the settings node that defines how
    // values are shown. If `source` is null, a new source is created. If the registration fails, the caller still owns
    // `source`.
    //
    // If the calling module has already registered a source for this class, the new source replaces it. When that
    // module is unloaded, its sources are unregistered.
    static bool registerForClass(const OxRxClass* objectClass, const CString& settings, Source* source = nullptr,
                                 const void* registeredBy = &thisLibrary) {
        if (!objectClass) return false;
        const ComPointer<Source> made(source ? nullptr : new Source);
        if (!source) source = made.get();
        source->name_ = sourceNameForClass(objectClass);
        source->settings_ = settings;
        return addPropertySource(objectClass, *source, registeredBy);
    }
    static bool unregisterForClass(const OxRxClass* objectClass, const void* registeredBy = &thisLibrary) {
        return removePropertySource(objectClass, sourceNameForClass(objectClass), registeredBy);
    }

    HRESULT get_Name(BSTR* name) override {
        if (!name) return E_POINTER;
        *name = name_.IsEmpty() ? nullptr : newBstr(name_);
        return S_OK;
    }

protected:
    const CString& settings() const { return settings_; }

private:
    CString name_, settings_;
};
