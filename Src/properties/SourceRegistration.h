#pragma once

#include "database/OxDbDatabase.h"
#include "editor/PalettePE.h"
#include "palette/ComObject.h"

// A class's place among the host's property sources.
class SourceRegistration {
public:
    explicit SourceRegistration(const OxRxClass* objectClass)
        : sources_(find<OPMPerInstancePropertySources>()),
          extension_(extensionOf(find<OPMPerInstancePropertyExtensionFactory>(), objectClass)) {}

    // False where the host has no palette.
    bool add(const CString& name, IPropertySource& source) {
        if (!isThere()) return false;
        const Name text(name);
        sources_->add(text.get(), &source);
        extension_->addName(text.get());
        return true;
    }
    bool remove(const CString& name) {
        if (!isThere()) return false;
        const Name text(name);
        extension_->removeName(text.get());
        sources_->remove(text.get());
        return true;
    }

private:
    struct Name : OwnedBstr {
        explicit Name(const CString& text) { *out() = newBstr(text); }
    };

    template <class Extension>
    static Extension* find() {
        return dynamic_cast<Extension*>(OxDbDatabase::desc()->queryX(Extension::desc()));
    }
    static OPMPerInstancePropertyExtension* extensionOf(OPMPerInstancePropertyExtensionFactory* factory,
                                                        const OxRxClass* objectClass) {
        return factory ? factory->create(objectClass) : nullptr;
    }
    bool isThere() const { return sources_ && extension_; }

    OPMPerInstancePropertySources* const sources_;
    OPMPerInstancePropertyExtension* const extension_;
};
