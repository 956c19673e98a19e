#pragma once

#include "attributes/ObjectAttributeBin.h"
#include "attributes/VyreAttributeBucket.h"
#include "support/DrawingTest.h"
#include "typeinfo/AmbientSettings.h"

// A drawing whose settings are in `settings`. Every object's attributes are the same ones.
class SettingsTest : public DrawingTest {
protected:
    SettingsTest() { current_ = this; }
    ~SettingsTest() override {
        setAttributeBinFinder(formerBins_);
        setRootSettingsFinder(formerRoot_);
    }

    VyreAttributeBucket settings{&drawing};

private:
    static inline SettingsTest* current_ = nullptr;

    const VyreAttributeBinFinder formerBins_ =
        setAttributeBinFinder([](OxDbObject*) -> IVyreAttributeBin* { return &current_->settings; });
    const VyreRootSettingsFinder formerRoot_ =
        setRootSettingsFinder([](OxDbDatabase* of, bool) { return of ? of->layerZero() : OxDbObjectId(); });
};
