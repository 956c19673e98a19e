#pragma once

#include "editor/OxDbGripModes.h"
#include "grips/VyreGrip.h"

// Base class of grips that can edit an entity in several ways, called modes. The host shows a menu of these modes. The
// base class itself has no modes.
class VyreDbMultiModesGripBase : public VyreGripFixedGlyph {
    VYRE_DECLARE_CLASS(VyreDbMultiModesGripBase);

    static constexpr std::uint32_t firstMode = 100;

    VyreDbMultiModesGripBase() = default;
    VyreDbMultiModesGripBase(const OxGePoint3d& gripPoint, const OxDbObject& entity);

    virtual bool setMode(std::uint32_t /*mode*/) { return false; }
    virtual std::uint32_t mode() const { return firstMode; }
    virtual OxDbGripMode modeEx() const { return {.mode = 1}; }
    virtual bool getGripModes(OxDbEntity* /*entity*/, OxArray<OxDbGripMode>& /*modes*/,
                              std::uint32_t& /*current*/) const {
        return false;
    }
};

class VyreDbMultiModesGripCol;

// Does the editing for one mode of a grip. Other modules of the product implement this class.
class VyreGripModeHandler {
public:
    virtual ~VyreGripModeHandler() = default;
    virtual OxDb::GripOpStatus hotGrip(OxDbObjectId entity, VyreDbMultiModesGripCol& grip, int contextFlags) = 0;
    virtual Quarn::ErrorStatus applyDrag(const OxGeVector3d& offset, VyreDbMultiModesGripCol& grip) = 0;
    virtual void activate(VyreDbMultiModesGripCol& grip) = 0;
    virtual void reserved4() {}
    // Returns the record that describes this mode in the host's menu. The mode number in the record isn't used, because
    // the grip numbers its modes itself.
    virtual const OxDbGripMode* modeRecord(std::uint32_t index) = 0;
};

// A grip that has a handler for each of its modes. The handler of the current mode does all editing. The modes are
// numbered from 100, in the order in which their handlers were added.
class VyreDbMultiModesGripCol : public VyreDbMultiModesGripBase {
    VYRE_DECLARE_CLASS(VyreDbMultiModesGripCol);

    // A grip that is created by this constructor has no mode until `setMode` is called.
    VyreDbMultiModesGripCol() = default;
    VyreDbMultiModesGripCol(const OxGePoint3d& gripPoint, const OxDbObject& entity)
        : VyreDbMultiModesGripBase(gripPoint, entity), mode_(firstMode) {}

    bool addModeHandler(std::unique_ptr<VyreGripModeHandler> handler);
    void clearModeHandlers() { handlers_.clear(); }
    VyreGripModeHandler* currentModeHandler() const { return modeHandler(mode_); }
    VyreGripModeHandler* modeHandler(const std::uint32_t& mode) const;
    void resetMode() {
        if (!handlers_.empty()) setMode(firstMode);
    }

    bool setMode(std::uint32_t mode) override;
    std::uint32_t mode() const override { return mode_; }
    bool getGripModes(OxDbEntity* entity, OxArray<OxDbGripMode>& modes, std::uint32_t& current) const override;
    // Returns `kGripOpNotTaken` if the current mode has no handler. The host then moves the entity itself.
    virtual OxDb::GripOpStatus modeHotGrip(OxDbObjectId entity, int contextFlags);
    OxDb::GripOpStatus hotGrip(OxDbObjectId entity, int contextFlags) override {
        return modeHotGrip(entity, contextFlags);
    }
    Quarn::ErrorStatus applyDrag(const OxGeVector3d& offset) override;

private:
    std::vector<std::unique_ptr<VyreGripModeHandler>> handlers_;
    std::uint32_t mode_ = 0;
};

// An extension that tells the host which modes a grip has. Attach an object of this class to each entity class whose
// grips have modes. A grip that isn't a `VyreDbMultiModesGripBase` is treated as a grip without modes.
class VyreMultiModesGripPE : public OxDbMultiModesGripPE {
public:
    bool getGripModes(OxDbEntity* entity, OxDbGripData* grip, OxArray<OxDbGripMode>& modes,
                      std::uint32_t& current) const override;
    std::uint32_t mode(OxDbEntity* entity, OxDbGripData* grip) const override;
    OxDbGripMode modeEx(OxDbEntity* entity, OxDbGripData* grip) const override;
    bool setMode(OxDbEntity* entity, OxDbGripData* grip, std::uint32_t mode) override;
};
