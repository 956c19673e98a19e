#pragma once

#include "attributes/VyreAttributeBucket.h"
#include "settings/base/DrawingSettings.h"
#include "settings/base/SettingIds.h"
#include "settings/base/VyreBaseProtocols.h"
#include "support/DrawingTest.h"

// A test with a drawing whose settings are in `settings`. Objects that have no attributes themselves use these settings
// as their attributes. A test may change `settingsFinders()`; they are restored at its end.
class SettingsTest : public DrawingTest {
protected:
    SettingsTest() {
        OxDbObject::desc()->addX(VyreBaseProtocols::desc(), &protocols_);
        settingsFinders().rootNode = [](OxDbDatabase* of, bool) { return of->layerZero(); };
    }
    ~SettingsTest() override {
        OxDbObject::desc()->delX(VyreBaseProtocols::desc());
        settingsFinders() = formerFinders_;
    }

    VyreAttributeBucket settings{&drawing};

private:
    struct Protocols : VyreBaseProtocolsOxRxObject {
        explicit Protocols(IVyreAttributeBin& settings) : settings(settings) {}
        IVyreAttributeBin* getAttributeBin(OxRxObject* object) override {
            IVyreAttributeBin* const own = VyreBaseProtocolsOxRxObject::getAttributeBin(object);
            return own ? own : &settings;
        }
        IVyreAttributeBin& settings;
    };

    Protocols protocols_{settings};
    const VyreSettingsFinders formerFinders_ = settingsFinders();
};
