#pragma once

#include <map>
#include <memory>

#include "Utils/ModuleText.h"
#include "frame/VyreAppMox.h"
#include "framework/KivPurge.h"

// The application object of this module. The host starts, notifies and ends the module through it. It exists as long as
// the library is attached.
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
    // Fails with `eInvalidContext` if the base services can't be created.
    Quarn::ErrorStatus initPhase2() override;
    Quarn::ErrorStatus unloadPhase2() override;
    void ensureDisplayRepresentationsKey() override;

    // Numbers that modules share by name.
    void setNamedValue(const CString& name, std::uint32_t value) { namedValues_[name] = value; }
    bool getNamedValue(const CString& name, std::uint32_t& value) const;

private:
    Quarn::ErrorStatus addPurger();
    void removePurger();

    std::map<CString, std::uint32_t> namedValues_;
    std::unique_ptr<KivDataPurger> purger_;
};

// Returns null if the library isn't attached.
KivCvBaseApp* getKivCvBaseApp();
// Returns "VyrevBase130". This is also the name of the resource module with the strings.
const char16_t* getKivCvBaseAppName();
