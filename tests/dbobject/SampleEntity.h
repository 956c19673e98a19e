#pragma once

#include <functional>

#include "attributes/GeneralAttributes.h"
#include "attributes/VyreAttributeBucket.h"
#include "dbobject/VyreDbBridgeImpl.h"
#include "dbobject/VyreOwnFields.h"
#include "filers/DwgPlayer.h"
#include "filers/DwgRecorder.h"
#include "support/DrawingTest.h"
#include "support/PrintText.h"

enum : std::uint32_t { kWidth = 0x020F0001, kLabel = 0x040F0002, kLanes = 0x010F0003 };

// What a product module writes: an implementation with fields of its own.
class PipeImp : public VyreOwnFields<PipeImp, VyreImpEnt, 2> {
public:
    template <class Fields>
    void fields(Fields& record, int version) {
        record.value(length_);
        if (version >= 2) record.value(material_);
    }

    double length() const { return length_; }
    void setLength(double length) {
        beginChange();
        length_ = length;
    }
    const CString& material() const { return material_; }
    void setMaterial(const CString& material) {
        beginChange();
        material_ = material;
    }

    void updateImplementation() override {
        if (onUpdate) onUpdate(*this);
        ++updates;
    }

    static inline int updates = 0;
    static inline std::function<void(PipeImp&)> onUpdate;

private:
    double length_ = 0;
    CString material_ = u"PVC";
};

class Pipe : public VyreDbBridgeImpl<VyreDbEntity, PipeImp> {
    VYRE_DECLARE_CLASS(Pipe);

    // Files itself like a later release of the product.
    Quarn::ErrorStatus dwgOutFields(OxDbDwgFiler* filer) const override;
    static inline std::int16_t releaseVersion = vyreCurrentObjectVersion();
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
