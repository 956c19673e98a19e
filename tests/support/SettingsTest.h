#pragma once

#include "attributes/ObjectAttributeBin.h"
#include "attributes/VyreAttributeBucket.h"
#include "settings/base/DrawingSettings.h"
#include "support/DrawingTest.h"

// A drawing whose settings are in `settings`. Every object's attributes are the same ones. A test may change the
// finders of settings; they come back at its end.
class SettingsTest : public DrawingTest {
protected:
    SettingsTest() {
        current_ = this;
        settingsFinders().rootNode = [](OxDbDatabase* of, bool) { return of->layerZero(); };
    }
    ~SettingsTest() override {
        setAttributeBinFinder(formerBins_);
        settingsFinders() = formerFinders_;
    }

    VyreAttributeBucket settings{&drawing};

private:
    static inline SettingsTest* current_ = nullptr;

    const VyreAttributeBinFinder formerBins_ =
        setAttributeBinFinder([](OxDbObject*) -> IVyreAttributeBin* { return &current_->settings; });
    const VyreSettingsFinders formerFinders_ = settingsFinders();
};
