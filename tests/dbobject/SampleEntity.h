#pragma once

#include <functional>

#include "assoc/VyreRondalParams.h"
#include "attributes/GeneralAttributes.h"
#include "attributes/VyreAttributeBucket.h"
#include "dbobject/VyreDbBridgeImpl.h"
#include "dbobject/VyreOwnFields.h"
#include "filers/DwgPlayer.h"
#include "filers/DwgRecorder.h"
#include "properties/VyreFeatureAnchorDefinition.h"
#include "support/DrawingTest.h"
#include "support/PrintText.h"

enum : std::uint32_t { kWidth = 0x020F0001, kLabel = 0x040F0002, kLanes = 0x010F0003 };

// A part of a pipe. Its fields are described in the same way as those of the pipe.
struct Joint {
    enum class Kind : std::int16_t { Glued, Welded };

    template <class Fields>
    void fields(Fields& record, int /*version*/) {
        record.value(kind);
        record.value(station);
        record.value(valve);
    }
    bool operator==(const Joint&) const = default;

    Kind kind = Kind::Glued;
    std::optional<double> station;
    OxDbSoftPointerId valve;
};

// Contains the data of a pipe, in fields of its own, as the classes of product modules do.
class PipeImp : public VyreOwnFields<PipeImp, VyreImpEnt, 3> {
public:
    template <class Fields>
    void fields(Fields& record, int version) {
        record.value(length_);
        if (version >= 2) record.value(material_);
        if (version >= 3) record.value(joints_);
        if (version >= 3) record.value(params_);
        if (version >= 3) record.value(loads_);
        if (version >= 3) record.value(trench_);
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

    const std::vector<Joint>& joints() const { return joints_; }
    void addJoint(const Joint& joint) {
        beginChange();
        joints_.push_back(joint);
    }
    const VyreRondalParams& params() const { return params_; }
    void nameDepth(const CString& displayName) {
        beginChange();
        params_.getOrCreateParam(u"Depth", 3)->setDisplayName(displayName);
    }
    void setLoad(std::uint32_t id, double load) {
        beginChange();
        loads_.setDouble(id, load);
    }
    void setTrench(const VyreFeatureAnchorDefinition& trench) {
        beginChange();
        trench_ = trench;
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
    std::vector<Joint> joints_;
    VyreRondalParams params_;
    VyreAttributeBucket loads_;
    VyreFeatureAnchorDefinition trench_;
};

class Pipe : public VyreDbBridgeImpl<VyreDbEntity, PipeImp> {
    VYRE_DECLARE_CLASS(Pipe);

    // Files the entity with the class version `releaseVersion`, as a later release of the product would.
    Quarn::ErrorStatus dwgOutFields(OxDbDwgFiler* filer) const override;
    static inline std::int16_t releaseVersion = vyreCurrentObjectVersion();
};

// A drawing that contains a pipe.
class EntityTest : public DrawingTest {
protected:
    static void SetUpTestSuite() { Pipe::rxInit(); }

    // Returns the record that a drawing file would contain.
    static DwgRecord recordOf(OxDbObjectId id) {
        const SmartObject<OxDbObject> object(id);
        DwgRecord record;
        DwgRecorder recorder(record, OxDbDwgFiler::kFileFiler, id.database());
        EXPECT_EQ(object->dwgOutFields(&recorder), Quarn::eOk);
        return record;
    }

    const OxDbObjectId id = add(new Pipe);
};
