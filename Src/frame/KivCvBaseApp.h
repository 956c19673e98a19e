#pragma once

#include <map>
#include <memory>

#include "Utils/ModuleText.h"
#include "frame/VyreAppMox.h"
#include "framework/KivPurge.h"

// The module's application object, from the library's attachment to its detachment: the host starts, informs and ends
// the module through it.
class KivCvBaseApp final : public VyreAppMox {
    VYRE_DECLARE_CLASS(KivCvBaseApp);

    KivCvBaseApp(void* moduleHandle, void* extensionState)
        : VyreAppMox(vyreResourceModule, moduleHandle, extensionState, u"VyrevBase") {}

    Quarn::ErrorStatus init() override;
    Quarn::ErrorStatus unload() override;
    Quarn::ErrorStatus freeUnusedLibraries() override;
    void addResourceModules(std::vector<CString>& names) override;
    CString appName() override;
    void onDrawingOpened(OxDbDatabase* drawing, int flag) override;
    // `eInvalidContext` without the base services.
    Quarn::ErrorStatus initPhase2() override;
    Quarn::ErrorStatus unloadPhase2() override;
    void ensureDisplayRepresentationsKey() override;

    // Numbers that modules leave for each other.
    void setNamedValue(const CString& name, std::uint32_t value) { namedValues_[name] = value; }
    bool getNamedValue(const CString& name, std::uint32_t& value) const;

private:
    Quarn::ErrorStatus addPurger();
    void removePurger();

    std::map<CString, std::uint32_t> namedValues_;
    std::unique_ptr<KivDataPurger> purger_;
};

// Null while the library isn't attached.
KivCvBaseApp* getKivCvBaseApp();
// "VyrevBase130": also the resource module of the module's texts.
const char16_t* getKivCvBaseAppName();
