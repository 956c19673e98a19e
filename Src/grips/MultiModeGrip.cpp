#include "grips/MultiModeGrip.h"

VYRE_DEFINE_CLASS(VyreDbMultiModesGripBase, VyreGripFixedGlyph, .creator = oxrxCreate<VyreDbMultiModesGripBase>,
                  .number = 25)
VYRE_DEFINE_CLASS(VyreDbMultiModesGripCol, VyreDbMultiModesGripBase, .creator = oxrxCreate<VyreDbMultiModesGripCol>,
                  .number = 25)

VyreDbMultiModesGripBase::VyreDbMultiModesGripBase(const OxGePoint3d& gripPoint, const OxDbObject& entity)
    : VyreGripFixedGlyph(gripPoint, entity) {
    constexpr int multiMode = 8;
    auto companion = std::make_shared<KivGripCompanion>(multiMode);
    companion->init(0, 0);
    setCompanion(std::move(companion));
}

// --- mode handlers ---

bool VyreDbMultiModesGripCol::addModeHandler(std::unique_ptr<VyreGripModeHandler> handler) {
    if (!handler) return false;
    handlers_.push_back(std::move(handler));
    return true;
}

VyreGripModeHandler* VyreDbMultiModesGripCol::modeHandler(const std::uint32_t& mode) const {
    const std::uint32_t index = mode - firstMode;
    return index < handlers_.size() ? handlers_[index].get() : nullptr;
}

bool VyreDbMultiModesGripCol::setMode(std::uint32_t mode) {
    VyreGripModeHandler* const handler = modeHandler(mode);
    if (!handler) return false;
    mode_ = mode;
    handler->activate(*this);
    return true;
}

bool VyreDbMultiModesGripCol::getGripModes(OxDbEntity*, OxArray<OxDbGripMode>& modes, std::uint32_t& current) const {
    current = mode_;
    for (std::uint32_t i = 0; i < handlers_.size(); ++i) {
        const OxDbGripMode* const record = handlers_[i]->modeRecord(i);
        modes.append(record ? *record : OxDbGripMode());
        modes.last().mode = firstMode + i;
    }
    return true;
}

OxDb::GripOpStatus VyreDbMultiModesGripCol::modeHotGrip(OxDbObjectId entity, int contextFlags) {
    VyreGripModeHandler* const handler = currentModeHandler();
    return handler ? handler->hotGrip(entity, *this, contextFlags) : OxDb::kGripOpNotTaken;
}

Quarn::ErrorStatus VyreDbMultiModesGripCol::applyDrag(const OxGeVector3d& offset) {
    VyreGripModeHandler* const handler = currentModeHandler();
    return handler ? handler->applyDrag(offset, *this) : VyreDbMultiModesGripBase::applyDrag(offset);
}

// --- functions that the host calls ---

static VyreDbMultiModesGripBase* multiModeGrip(OxDbGripData* record) {
    return record ? oxrxCast<VyreDbMultiModesGripBase>(record->applicationData) : nullptr;
}

bool VyreMultiModesGripPE::getGripModes(OxDbEntity* entity, OxDbGripData* record, OxArray<OxDbGripMode>& modes,
                                        std::uint32_t& current) const {
    const auto* const grip = multiModeGrip(record);
    return grip && grip->getGripModes(entity, modes, current);
}

std::uint32_t VyreMultiModesGripPE::mode(OxDbEntity*, OxDbGripData* record) const {
    const auto* const grip = multiModeGrip(record);
    return grip ? grip->mode() : VyreDbMultiModesGripBase::firstMode;
}

OxDbGripMode VyreMultiModesGripPE::modeEx(OxDbEntity*, OxDbGripData* record) const {
    const auto* const grip = multiModeGrip(record);
    return grip ? grip->modeEx() : OxDbGripMode{.mode = 1};
}

bool VyreMultiModesGripPE::setMode(OxDbEntity*, OxDbGripData* record, std::uint32_t mode) {
    auto* const grip = multiModeGrip(record);
    return grip && grip->setMode(mode);
}
