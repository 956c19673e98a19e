#include "frame/VyreBaseServicesImp.h"

#include <algorithm>

#include "datasources/base/VyreCoordSysService.h"
#include "editor/KivDocument.h"
#include "frame/KivCvBaseApp.h"
#include "frame/base/VyreDatabaseDataVyreBase.h"
#include "framework/KivSystemTools.h"
#include "host/OxDbHostApplicationServices.h"
#include "machine/Machine.h"
#include "machine/VyreFilename.h"
#include "settings/tree/VyreDbSettingsNode.h"
#include "units/UnitTable.h"
#include "utilities/SharedUtilities.h"

VYRE_DEFINE_CLASS(VyreBaseServicesImp, VyreBaseServices)

static VyreServiceImpIniter initer(vyreMakeService<VyreBaseServicesImp>);

void VyreBaseServicesImp::start() {
    const CString& application = getKivCvBaseApp()->name();
    if (const auto status = kivRegisterDataClass(application, VyreDatabaseDataVyreBase::desc()))
        KivSystemTools::reportStatus(status);
    else
        databaseDataManager_ = kivDataManager(application);
    oxrxDynamicLinker()->registerService(serviceName(), this);
    addDependency();
}

void VyreBaseServicesImp::stop() {
    // This deletes the data of all open drawings. The data may still be accessed through this object while it is
    // deleted.
    kivUnregisterDataClass(getKivCvBaseApp()->name());
    databaseDataManager_ = nullptr;
    if (getVyreBaseServices() != this) return;
    removeDependency();
    oxrxServiceDictionary()->remove(serviceName());
}

// --- data of drawings ---

VyreDatabaseDataVyreBase* VyreBaseServicesImp::getDatabaseData(OxDbDatabase* drawing) {
    return databaseDataManager_ ? static_cast<VyreDatabaseDataVyreBase*>(databaseDataManager_->data(drawing)) : nullptr;
}

VyreBaseTransactionReactor* VyreBaseServicesImp::getDatabaseDataObject(OxDbDatabase* drawing) {
    const auto* const data = getDatabaseData(drawing);
    return data ? data->transactionReactor() : nullptr;
}

int VyreBaseServicesImp::registerObjectId(OxDbObjectId object) {
    auto* data = getDatabaseData(object.database());
    return data ? data->registerUpgradeObject(object) : 0;
}

void VyreBaseServicesImp::setAuditing(OxDbDatabase* drawing, bool auditing) {
    if (auto* data = getDatabaseData(drawing)) data->auditing = auditing;
}

bool VyreBaseServicesImp::isAuditing(OxDbDatabase* drawing) {
    const auto* data = getDatabaseData(drawing);
    return data && data->auditing;
}

void VyreBaseServicesImp::setSaving(OxDbDatabase* drawing, bool saving) {
    if (auto* data = getDatabaseData(drawing)) data->saving = saving;
}

bool VyreBaseServicesImp::isSaving(OxDbDatabase* drawing) {
    const auto* data = getDatabaseData(drawing);
    return data && data->saving;
}

bool VyreBaseServicesImp::getDrawingSwitch(OxDbDatabase* drawing) {
    const auto* data = getDatabaseData(drawing);
    return !data || data->drawingSwitch;
}

void VyreBaseServicesImp::setDrawingSwitch(OxDbDatabase* drawing, bool on) {
    if (auto* data = getDatabaseData(drawing)) data->drawingSwitch = on;
}

// --- what the host is doing ---

// Returns whether the name of the running command begins with one of these names. A hyphen before it is ignored.
static bool isRunning(std::initializer_list<std::u16string_view> commands) {
    const KivAppServices* services = getKivCvBaseApp()->appServices();
    const KivDocument* document = services ? services->currentDocument() : nullptr;
    CString running;
    if (!document || document->commandName(running)) return false;
    if (running.Find(u'-') == 0) running.Delete(0);
    return std::ranges::any_of(commands, [&](std::u16string_view command) {
        return running.Left(static_cast<int>(command.size())).CompareNoCase(command) == 0;
    });
}

bool VyreBaseServicesImp::isExportCommandActive() const {
    return isRunning({u"RONDALBATCHCONVERTER", u"KIVEXPORTTOQUARNIX", u"EXPORTLAYOUT", u"EXPORTQ7RDRAWING",
                      u"VYREEXPORTRONDALDRAWING"});
}

bool VyreBaseServicesImp::isExportDrawingCommandActive() const {
    return isRunning({u"EXPORTLAYOUT", u"EXPORTQ7RDRAWING", u"VYREEXPORTRONDALDRAWING"});
}

bool VyreBaseServicesImp::isExportLayoutActive() const {
    return isRunning({u"EXPORTLAYOUT"});
}

bool VyreBaseServicesImp::isVbaInstalled() const {
    static const bool installed =
        VyreFilename(Machine::current().modules.host().path).folder().append(u"OxVba.plg").exists();
    return installed;
}

bool VyreBaseServicesImp::getViewAxes(OxGeVector3d& up, OxGeVector3d& view, OxGeVector3d& x) {
    if (viewAxesHook_) viewAxesHook_(up, view, x);
    return viewAxesHook_;
}

bool VyreBaseServicesImp::evaluateMode(OxDbDatabase* drawing) {
    return mode_ == 2 ? checkExportRondalDrawingSetting(drawing) : mode_ != 1;
}

// --- coordinate systems ---

void VyreBaseServicesImp::getDrawingCoordSysCode(CString& code, OxDbDatabase* drawing) {
    code.Empty();
    VyreCoordSysPtr system;
    if (const VyreCoordSysService* const service = getCoordSysService())
        service->getDrawingCoordSys(drawing ? drawing : oxdbWorkingDatabase(), system);
    if (system) code = system->getCode();
}

Quarn::ErrorStatus VyreBaseServicesImp::setDrawingCoordSysCode(const CString& code, OxDbDatabase* drawing) {
    VyreCoordSysService* const service = getCoordSysService();
    if (!service) return Quarn::eNullHandle;
    return service->setDrawingCoordSysByName(drawing ? drawing : oxdbWorkingDatabase(), code);
}

std::int32_t VyreBaseServicesImp::getCoordSysUnit(const CString& code) {
    const VyreCoordSysService* const service = getCoordSysService();
    std::int32_t unit = 0;
    std::uint32_t scheme = 0;
    if (service) service->getUnitCodes(service->getCoordSys(code), unit, scheme);
    return unit;
}

std::int32_t VyreBaseServicesImp::getCoordSysUnitMapped(const CString& code) {
    const std::int32_t unit = getCoordSysUnit(code);
    return unit == kDegree ? std::int32_t{kMetre} : unit;
}

// --- values and hooks of other modules ---

void* VyreBaseServicesImp::queryUtilsInterface(const VyreFilename& path, void* argument) {
    constexpr int kind = 16;
    void* object = nullptr;
    return sharedUtilities(true).makeObject(path.text(), kind, argument, object) < 0 ? nullptr : object;
}

bool VyreBaseServicesImp::releaseUtilsInterface(void* object) {
    sharedUtilities(true).releaseObject(object);
    return true;
}

void VyreBaseServicesImp::setStoredPoint(double x, double y, double z) {
    storedPoint_[0] = x;
    storedPoint_[1] = y;
    storedPoint_[2] = z;
}

void VyreBaseServicesImp::setNamedValue(const CString& name, std::uint32_t value) {
    getKivCvBaseApp()->setNamedValue(name, value);
}

bool VyreBaseServicesImp::getNamedValue(const CString& name, std::uint32_t& value) const {
    return getKivCvBaseApp()->getNamedValue(name, value);
}

std::uint32_t VyreBaseServicesImp::callHook(const char16_t* text, const char16_t* caption, std::uint32_t style,
                                            std::uint32_t fallback) {
    return messageHook_ ? messageHook_(text, caption, style) : fallback;
}

void VyreBaseServicesImp::takeMessages(CString& text) {
    text = std::exchange(messages_, {});
}

// --- callback object ---

void VyreBaseServicesImp::setCallbackObject(VyreServicesCallback* object) {
    if (object && object != callbackObject_.get()) callbackObject_.reset(object);
}

std::uint32_t VyreBaseServicesImp::callCallbackQuery(void* first, void* second, void* third) {
    return callbackObject_ ? callbackObject_->query(first, second, third) : 0;
}

void VyreBaseServicesImp::callCallback1(void* first, void* second, void*, bool flag) {
    if (callbackObject_) callbackObject_->callback1(first, second, flag, flag);
}

void VyreBaseServicesImp::callCallback2(void* first, void* second, void* third, bool flag) {
    if (callbackObject_) callbackObject_->callback2(first, second, third, flag);
}

void VyreBaseServicesImp::callCallback3(void* first, void* second, void* third, bool flag) {
    if (callbackObject_) callbackObject_->callback3(first, second, third, flag);
}

void VyreBaseServicesImp::callCallback4(void* first, void* second, void* third, bool flag) {
    if (callbackObject_) callbackObject_->callback4(first, second, third, flag);
}

void VyreBaseServicesImp::callCallback5(void* first, void* second, void* third) {
    if (callbackObject_) callbackObject_->callback5(first, second, third);
}
