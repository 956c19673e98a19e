#pragma once

#include "palette/ComObject.h"
#include "palette/PaletteInterfaces.h"
#include "runtime/LeavingModule.h"
#include "runtime/OxRxClass.h"

// A class's place among the host's property sources. False where the host has no palette.
bool addPropertySource(const OxRxClass* objectClass, IPropertySource& source, const void* enteredBy = &thisLibrary);
bool removePropertySource(const OxRxClass* objectClass, const CString& name, const void* enteredBy = &thisLibrary);

// What the sources for the objects of one class have in common. `Source` has the beginning of their names as
// `namePrefix`.
template <class Source>
class ClassPropertySource : public ComObject<IPropertySource> {
public:
    static CString sourceNameForClass(const OxRxClass* objectClass) {
        return Source::namePrefix + CString(objectClass ? objectClass->name() : nullptr);
    }

    // `settings`: the path of the settings node that says how values are shown. Without a source of the caller's a
    // plain one is made; the caller's own stays his where it can't be entered. It replaces the one that the calling
    // module has entered before, and goes with that module.
    static bool registerForClass(const OxRxClass* objectClass, const CString& settings, Source* source = nullptr,
                                 const void* enteredBy = &thisLibrary) {
        if (!objectClass) return false;
        const ComPointer<Source> made(source ? nullptr : new Source);
        if (!source) source = made.get();
        source->name_ = sourceNameForClass(objectClass);
        source->settings_ = settings;
        return addPropertySource(objectClass, *source, enteredBy);
    }
    static bool unregisterForClass(const OxRxClass* objectClass, const void* enteredBy = &thisLibrary) {
        return removePropertySource(objectClass, sourceNameForClass(objectClass), enteredBy);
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
