#pragma once

#include "editor/OxDbGripModes.h"
#include "grips/VyreGrip.h"

// A grip that can edit in several ways, which the host offers in a menu. By itself it has none.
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

// One mode of a grip. Product code implements it.
class VyreGripModeHandler {
public:
    virtual ~VyreGripModeHandler() = default;
    virtual OxDb::GripOpStatus hotGrip(OxDbObjectId entity, VyreDbMultiModesGripCol& grip, int contextFlags) = 0;
    virtual Quarn::ErrorStatus applyDrag(const OxGeVector3d& offset, VyreDbMultiModesGripCol& grip) = 0;
    virtual void activate(VyreDbMultiModesGripCol& grip) = 0;
    virtual void reserved4() {}
    // What the menu shows. The number is given by the grip.
    virtual const OxDbGripMode* modeRecord(std::uint32_t index) = 0;
};

// Leaves all editing to the handler of its mode. Modes are numbered from 100 in the order of their handlers.
class VyreDbMultiModesGripCol : public VyreDbMultiModesGripBase {
    VYRE_DECLARE_CLASS(VyreDbMultiModesGripCol);

    // Without a mode until one is set.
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
    // Without a handler the host moves the entity by itself.
    virtual OxDb::GripOpStatus modeHotGrip(OxDbObjectId entity, int contextFlags);
    OxDb::GripOpStatus hotGrip(OxDbObjectId entity, int contextFlags) override {
        return modeHotGrip(entity, contextFlags);
    }
    Quarn::ErrorStatus applyDrag(const OxGeVector3d& offset) override;

private:
    std::vector<std::unique_ptr<VyreGripModeHandler>> handlers_;
    std::uint32_t mode_ = 0;
};

// Attach it to the class of an entity with such grips. Others answer as a grip without modes.
class VyreMultiModesGripPE : public OxDbMultiModesGripPE {
public:
    bool getGripModes(OxDbEntity* entity, OxDbGripData* grip, OxArray<OxDbGripMode>& modes,
                      std::uint32_t& current) const override;
    std::uint32_t mode(OxDbEntity* entity, OxDbGripData* grip) const override;
    OxDbGripMode modeEx(OxDbEntity* entity, OxDbGripData* grip) const override;
    bool setMode(OxDbEntity* entity, OxDbGripData* grip, std::uint32_t mode) override;
};
