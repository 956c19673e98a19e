#pragma once

#include <functional>

#include "attributes/GeneralAttributes.h"
#include "attributes/VyreAttributeBucket.h"
#include "dbobject/VyreDbBridgeImpl.h"
#include "filers/DwgPlayer.h"
#include "filers/DwgRecorder.h"
#include "support/DrawingTest.h"
#include "support/PrintText.h"

enum : std::uint32_t { kWidth = 0x020F0001, kLabel = 0x040F0002, kLanes = 0x010F0003 };

// What a product module writes: an implementation with a field of its own.
class PipeImp : public VyreImpEnt {
public:
    Quarn::ErrorStatus dwgInFieldsVersioned(OxDbDwgFiler* filer, int version) override {
        if (const auto status = VyreImpEnt::dwgInFieldsVersioned(filer, version)) return status;
        return filer->readDouble(length);
    }
    Quarn::ErrorStatus dwgOutFieldsVersioned(OxDbDwgFiler* filer, int version) const override {
        if (const auto status = VyreImpEnt::dwgOutFieldsVersioned(filer, version)) return status;
        return filer->writeDouble(length);
    }

    void updateImplementation() override {
        if (onUpdate) onUpdate(*this);
        ++updates;
    }

    double length = 0;
    static inline int updates = 0;
    static inline std::function<void(PipeImp&)> onUpdate;
};

class Pipe : public VyreDbBridgeImpl<VyreDbEntity, PipeImp> {
    VYRE_DECLARE_CLASS(Pipe);

    // Files itself like a later release of the product.
    Quarn::ErrorStatus dwgOutFields(OxDbDwgFiler* filer) const override;
    static inline std::int16_t releaseVersion = 1214;
};

// Drawings with pipes in them.
class EntityTest : public DrawingTest {
protected:
    EntityTest() { Pipe::rxInit(); }

    // The record that a file would hold.
    static DwgRecord recordOf(OxDbObjectId id) {
        const SmartObject<OxDbObject> object(id);
        DwgRecord record;
        DwgRecorder recorder(record, OxDbDwgFiler::kFileFiler, id.database());
        EXPECT_EQ(object->dwgOutFields(&recorder), Quarn::eOk);
        return record;
    }

    const OxDbObjectId id = add(new Pipe);
};
