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

// An object that another module passes to the services, which then own it. Only that module and its callers define what
// the functions mean.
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

// The service that this module provides for the product's other modules. It gives access to the data of each drawing,
// and contains functions and switches that the modules share. It exists from the start of the module's second phase
// until that phase ends.
//
// Don't reorder the virtual functions: other modules are compiled against this order.
class VyreBaseServices : public OxRxService {
    VYRE_DECLARE_CLASS(VyreBaseServices);

    // The name under which the service is registered.
    static const CString& serviceName();

    // Shows a message box. `style` contains the flags of the system's message boxes.
    using MessageHook = std::uint32_t (*)(const char16_t* text, const char16_t* caption, std::uint32_t style);
    // Shows a dialog, which is identified by its source and name. The meaning of the other arguments depends on the
    // dialog.
    using TaskDialogHook = std::uint32_t (*)(const char16_t* source, const char16_t* name, void* first, void* second,
                                             bool flag);
    using PlotRunningHook = bool (*)(VyreBaseServices* services);
    using ViewAxesHook = void (*)(OxGeVector3d& up, OxGeVector3d& view, OxGeVector3d& x);

    // Returns null if the drawing has no product data.
    virtual VyreDatabaseDataVyreBase* getDatabaseData(OxDbDatabase* drawing) = 0;
    // Creates one of the product's utility objects for a path. Returns null if that fails.
    virtual void* queryUtilsInterface(const VyreFilename& path, void* argument) = 0;
    virtual bool releaseUtilsInterface(void* object) = 0;
    virtual void setStoredPoint(double x, double y, double z) = 0;
    virtual const double* getStoredPoint() const = 0;
    // Returns the object that knows the state of the drawing's transactions, or null if the drawing has no product
    // data.
    virtual VyreBaseTransactionReactor* getDatabaseDataObject(OxDbDatabase* drawing) = 0;
    // Registers an object that must be upgraded after its drawing has been opened. Returns 0 if the object isn't in a
    // drawing with product data.
    virtual int registerObjectId(OxDbObjectId object) = 0;
    virtual void setNamedValue(const CString& name, std::uint32_t value) = 0;
    virtual bool getNamedValue(const CString& name, std::uint32_t& value) const = 0;
    // Called after the drawing was read. Notifies each object whose attributes have got new ids. If the drawing has
    // settings, also upgrades the objects that were registered for an upgrade.
    virtual void upgradeDatabaseObjects(OxDbDatabase* drawing) = 0;
    // The drawing that is being read or attached. It is null if there is none, or if that drawing has been destroyed.
    // Callers then use the working drawing.
    virtual void setProcessingDatabase(OxDbDatabase* drawing) = 0;
    virtual OxDbDatabase* getProcessingDatabase() const = 0;

    // --- functions set by the user interface ---
    // If no function is set, returns `fallback`.
    virtual std::uint32_t callHook(const char16_t* text, const char16_t* caption, std::uint32_t style,
                                   std::uint32_t fallback) = 0;
    virtual void setHook(MessageHook hook) = 0;
    virtual MessageHook getHook() const = 0;
    virtual void setTaskDialogHook(TaskDialogHook hook) = 0;
    // Initially, this is a function that returns 0.
    virtual TaskDialogHook getTaskDialogHook() const = 0;
    // Adds a record to the drawing. The record contains the current time and the versions of the module with this
    // handle.
    virtual Quarn::ErrorStatus stampDatabase(OxDbDatabase* drawing, void* moduleHandle) = 0;

    // --- property palette ---
    // If the value isn't 0, all properties of selected objects are enabled, without asking the objects. If it is the
    // address of an open drawing, the palette uses the settings of that drawing.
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
    // Returns false and leaves the vectors unchanged if no function is set.
    virtual bool getViewAxes(OxGeVector3d& up, OxGeVector3d& view, OxGeVector3d& x) = 0;
    virtual void setViewAxesHook(ViewAxesHook hook) = 0;

    // --- work to be done at the end of a command: see VyreCommandEndedCallbackMgr ---
    // If the manager isn't available, these return false or do nothing.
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

    // --- switches that modules share ---
    // Returns true if the drawing has no product data.
    virtual bool getDrawingSwitch(OxDbDatabase* drawing) = 0;
    virtual void setDrawingSwitch(OxDbDatabase* drawing, bool on) = 0;
    // Register a reactor for objects of a class and of all classes derived from it. If `oxClass` is null,
    // `addClassReactor` adds nothing, and `removeClassReactor` removes the reactor from all classes. Return false if
    // the reactor is null or the drawing has no product data.
    virtual bool addClassReactor(OxDbDatabaseReactor* reactor, OxDbDatabase* drawing, const OxRxClass* oxClass) = 0;
    virtual bool removeClassReactor(OxDbDatabaseReactor* reactor, OxDbDatabase* drawing, const OxRxClass* oxClass) = 0;
    // Register a reactor for notifications that don't concern an object: changes of system variables, the loading of
    // proxies, and the closing of the drawing.
    virtual bool addClassReactorAll(OxDbDatabaseReactor* reactor, OxDbDatabase* drawing) = 0;
    virtual bool removeClassReactorAll(OxDbDatabaseReactor* reactor, OxDbDatabase* drawing) = 0;
    virtual void setPurgeRunning(bool running) = 0;
    virtual bool isPurgeRunning() const = 0;
    virtual void setSharedFlag1(bool flag) = 0;
    virtual bool getSharedFlag1() const = 0;
    // `evaluateMode` returns false in mode 1. In mode 2, which is the initial one, it returns a value from the
    // drawing's export settings. In any other mode, it returns true.
    virtual void setMode(std::uint32_t mode) = 0;
    virtual bool evaluateMode(OxDbDatabase* drawing) = 0;
    virtual void setSharedFlag2(bool flag) = 0;
    virtual bool getSharedFlag2() const = 0;
    virtual bool isExportLayoutActive() const = 0;
    // Determines whether the set-up variables of a drawing are created if they are missing when its units are read.
    virtual void setDrawingVarsFallback(bool create) = 0;
    virtual bool getDrawingVarsFallback() const = 0;
    // If `drawing` is null, the working drawing is used. The code is empty if the drawing has no coordinate system.
    virtual void getDrawingCoordSysCode(CString& code, OxDbDatabase* drawing) = 0;
    virtual Quarn::ErrorStatus setDrawingCoordSysCode(const CString& code, OxDbDatabase* drawing) = 0;
    // Return 0 if the coordinate system is unknown. If its unit is the degree, the second function returns metres
    // instead.
    virtual std::int32_t getCoordSysUnit(const CString& code) = 0;
    virtual std::int32_t getCoordSysUnitMapped(const CString& code) = 0;

    // --- messages and callbacks ---
    virtual void appendMessage(CString text) = 0;
    virtual void takeMessages(CString& text) = 0;
    // Replaces and deletes the former object. If `object` is null or is already set, nothing changes.
    virtual void setCallbackObject(VyreServicesCallback* object) = 0;
    virtual void clearCallbackObject() = 0;
    virtual std::uint32_t callCallbackQuery(void* first, void* second, void* third) = 0;
    // Calls `callback1` with `flag` twice, and without `third`. Existing callers rely on this.
    virtual void callCallback1(void* first, void* second, void* third, bool flag) = 0;
    virtual void callCallback2(void* first, void* second, void* third, bool flag) = 0;
    virtual void callCallback3(void* first, void* second, void* third, bool flag) = 0;
    virtual void callCallback4(void* first, void* second, void* third, bool flag) = 0;
    virtual void callCallback5(void* first, void* second, void* third) = 0;
};

// Returns null while the module isn't running.
VyreBaseServices* getVyreBaseServices();
