#pragma once

#include <vector>

#include "frame/base/ClassRegistration.h"
#include "runtime/OxRxService.h"

class OxDbDatabase;
class OxDbDatabaseReactor;
class OxDbObjectId;
class OxGeVector3d;
class VyreBaseTransactionReactor;
class VyreCommandEndedFinalCallback;
class VyreCommandEndedNotifyCallback;
class VyreCommandEndedUpdateCallback;
class VyreDatabaseDataVyreBase;
class VyreFilename;

// An object that another module hangs into the services, which own it. What its operations mean is between that module
// and its callers.
class VyreServicesCallback {
public:
    virtual std::uint32_t query(void* first, void* second, void* third) = 0;
    virtual void callback1(void* first, void* second, bool flag, bool sameFlag) = 0;
    virtual void callback2(void* first, void* second, void* third, bool flag) = 0;
    virtual void callback3(void* first, void* second, void* third, bool flag) = 0;
    virtual void callback4(void* first, void* second, void* third, bool flag) = 0;
    virtual void callback5(void* first, void* second, void* third) = 0;
    virtual ~VyreServicesCallback() = default;
};

// What the module publishes: the way to each drawing's data, and the hooks and switches that the product's modules
// share. It exists from the second phase of start-up to its end.
//
// The order of the operations is part of the interface.
class VyreBaseServices : public OxRxService {
    VYRE_DECLARE_CLASS(VyreBaseServices);

    // The key that it's published under.
    static const CString& serviceName();

    // A message box: text, caption, and the style flags of the desktop's own.
    using MessageHook = std::uint32_t (*)(const char16_t* text, const char16_t* caption, std::uint32_t style);
    // A dialog by its source and name, with two values and a flag of its own.
    using TaskDialogHook = std::uint32_t (*)(const char16_t* source, const char16_t* name, void* first, void* second,
                                             bool flag);
    using PlotRunningHook = bool (*)(VyreBaseServices* services);
    using ViewAxesHook = void (*)(OxGeVector3d& up, OxGeVector3d& view, OxGeVector3d& x);

    // Null for a drawing that has none.
    virtual VyreDatabaseDataVyreBase* getDatabaseData(OxDbDatabase* drawing) = 0;
    // Objects that the product makes for a path; null when it can't.
    virtual void* queryUtilsInterface(const VyreFilename& path, void* argument) = 0;
    virtual bool releaseUtilsInterface(void* object) = 0;
    virtual void setStoredPoint(double x, double y, double z) = 0;
    virtual const double* getStoredPoint() const = 0;
    // Knows the state of the drawing's transactions. Null without data.
    virtual VyreBaseTransactionReactor* getDatabaseDataObject(OxDbDatabase* drawing) = 0;
    // The object is upgraded once its drawing has been opened. 0 when the id is in no drawing with data.
    virtual int registerObjectId(OxDbObjectId object) = 0;
    virtual void setNamedValue(const CString& name, std::uint32_t value) = 0;
    virtual bool getNamedValue(const CString& name, std::uint32_t& value) const = 0;
    // After the drawing has been read: its objects hear of attributes that came under new ids, and those that
    // registered themselves are upgraded where the drawing has settings.
    virtual void upgradeDatabaseObjects(OxDbDatabase* drawing) = 0;
    // The drawing that is being read or attached. Null for none, and after that drawing is destroyed: callers then use
    // the working drawing.
    virtual void setProcessingDatabase(OxDbDatabase* drawing) = 0;
    virtual OxDbDatabase* getProcessingDatabase() const = 0;

    // --- what the user interface installs ---
    // `fallback` without a hook.
    virtual std::uint32_t callHook(const char16_t* text, const char16_t* caption, std::uint32_t style,
                                   std::uint32_t fallback) = 0;
    virtual void setHook(MessageHook hook) = 0;
    virtual MessageHook getHook() const = 0;
    virtual void setTaskDialogHook(TaskDialogHook hook) = 0;
    // At first a function that answers 0.
    virtual TaskDialogHook getTaskDialogHook() const = 0;
    // Leaves a record in the drawing of the time and of the module, by its handle.
    virtual Quarn::ErrorStatus stampDatabase(OxDbDatabase* drawing, void* moduleHandle) = 0;

    // --- property palette ---
    // Not 0: a selected object has every property, without being asked. The value may be a drawing's address.
    virtual void setShowAllProperties(std::uintptr_t value) = 0;
    virtual void setPropertyValuesAsText(bool asText) = 0;
    virtual bool getPropertyValuesAsText() const = 0;
    virtual std::uintptr_t getShowAllProperties() const = 0;

    // --- what the host is doing ---
    virtual bool isExportCommandActive() const = 0;
    virtual bool isExportDrawingCommandActive() const = 0;
    virtual bool isVbaInstalled() const = 0;
    virtual void setAuditing(OxDbDatabase* drawing, bool auditing) = 0;
    virtual bool isAuditing(OxDbDatabase* drawing) = 0;
    virtual void setSaving(OxDbDatabase* drawing, bool saving) = 0;
    virtual bool isSaving(OxDbDatabase* drawing) = 0;
    virtual bool isPlotRunning() = 0;
    virtual void setPlotRunningHook(PlotRunningHook hook) = 0;
    // False, and the vectors stay, without a hook.
    virtual bool getViewAxes(OxGeVector3d& up, OxGeVector3d& view, OxGeVector3d& x) = 0;
    virtual void setViewAxesHook(ViewAxesHook hook) = 0;

    // --- work for the end of the command: see VyreCommandEndedCallbackMgr ---
    // While that isn't there they answer false or nothing.
    virtual bool queryFlag0(OxDbDatabase* drawing) = 0;
    virtual bool queryFlag1(OxDbDatabase* drawing) = 0;
    virtual bool isCommandEndedStateBusy(OxDbDatabase* drawing) = 0;
    virtual bool queryFlag2() = 0;
    virtual int queryState(OxDbDatabase* drawing) = 0;
    virtual bool addUpdateCallback(OxDbDatabase* drawing, VyreCommandEndedUpdateCallback* callback) = 0;
    virtual bool addUpdateObject(const OxDbObjectId& object, std::uint64_t value) = 0;
    virtual bool removeUpdateCallback(OxDbDatabase* drawing, VyreCommandEndedUpdateCallback* callback) = 0;
    virtual bool addNotifyValue(const OxDbObjectId& object, std::uint64_t value) = 0;
    virtual bool addNotifyCallback(OxDbDatabase* drawing, VyreCommandEndedNotifyCallback* callback) = 0;
    virtual bool removeNotifyCallback(OxDbDatabase* drawing, VyreCommandEndedNotifyCallback* callback) = 0;
    virtual const std::vector<std::uint64_t>& getNotifyValues(const OxDbObjectId& object) = 0;
    virtual bool addFinalCallback(OxDbDatabase* drawing, VyreCommandEndedFinalCallback* callback) = 0;
    virtual bool addFinalObject(const OxDbObjectId& object, std::uint64_t value) = 0;
    virtual bool removeFinalCallback(OxDbDatabase* drawing, VyreCommandEndedFinalCallback* callback) = 0;
    virtual void runUpdatePhase(OxDbDatabase* drawing, const std::uint64_t& context) = 0;
    virtual void runNotifyPhase(OxDbDatabase* drawing) = 0;
    virtual void runFinalPhase(OxDbDatabase* drawing, const std::uint64_t& context) = 0;

    // --- switches that other modules share ---
    // True for a drawing without data.
    virtual bool getDrawingSwitch(OxDbDatabase* drawing) = 0;
    virtual void setDrawingSwitch(OxDbDatabase* drawing, bool on) = 0;
    // The reactor hears of objects of the class and of those derived from it. Without a class nothing is added, and the
    // reactor is removed from all. False without a reactor and for a drawing without data.
    virtual bool addClassReactor(OxDbDatabaseReactor* reactor, OxDbDatabase* drawing, const OxRxClass* oxClass) = 0;
    virtual bool removeClassReactor(OxDbDatabaseReactor* reactor, OxDbDatabase* drawing, const OxRxClass* oxClass) = 0;
    // It hears of what concerns no object: variables, proxies, the drawing's end.
    virtual bool addClassReactorAll(OxDbDatabaseReactor* reactor, OxDbDatabase* drawing) = 0;
    virtual bool removeClassReactorAll(OxDbDatabaseReactor* reactor, OxDbDatabase* drawing) = 0;
    virtual void setPurgeRunning(bool running) = 0;
    virtual bool isPurgeRunning() const = 0;
    virtual void setSharedFlag1(bool flag) = 0;
    virtual bool getSharedFlag1() const = 0;
    // Mode 1 answers false and mode 2, the first one, what the drawing's export settings say. All others answer true.
    virtual void setMode(std::uint32_t mode) = 0;
    virtual bool evaluateMode(OxDbDatabase* drawing) = 0;
    virtual void setSharedFlag2(bool flag) = 0;
    virtual bool getSharedFlag2() const = 0;
    virtual bool isExportLayoutActive() const = 0;
    // Whether a drawing without set-up variables gets them when units are looked up.
    virtual void setDrawingVarsFallback(bool create) = 0;
    virtual bool getDrawingVarsFallback() const = 0;
    // Null stands for the working drawing. The text is empty for a drawing that lies in no coordinate system.
    virtual void getDrawingCoordSysCode(CString& code, OxDbDatabase* drawing) = 0;
    virtual Quarn::ErrorStatus setDrawingCoordSysCode(const CString& code, OxDbDatabase* drawing) = 0;
    // 0 for an unknown system; the second form gives metres for degrees.
    virtual std::int32_t getCoordSysUnit(const CString& code) = 0;
    virtual std::int32_t getCoordSysUnitMapped(const CString& code) = 0;

    // --- messages and callbacks ---
    virtual void appendMessage(CString text) = 0;
    virtual void takeMessages(CString& text) = 0;
    // Frees the one before. Null and the present one change nothing.
    virtual void setCallbackObject(VyreServicesCallback* object) = 0;
    virtual void clearCallbackObject() = 0;
    virtual std::uint32_t callCallbackQuery(void* first, void* second, void* third) = 0;
    // Has always passed the flag twice, and never the third argument.
    virtual void callCallback1(void* first, void* second, void* third, bool flag) = 0;
    virtual void callCallback2(void* first, void* second, void* third, bool flag) = 0;
    virtual void callCallback3(void* first, void* second, void* third, bool flag) = 0;
    virtual void callCallback4(void* first, void* second, void* third, bool flag) = 0;
    virtual void callCallback5(void* first, void* second, void* third) = 0;
};

// Null while the module isn't running.
VyreBaseServices* getVyreBaseServices();
