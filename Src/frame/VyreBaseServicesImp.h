#pragma once

#include "frame/base/VyreBaseServices.h"
#include "frame/base/VyreServiceImp.h"
#include "runtime/UnloadingModule.h"

class KivDataManager;

class VyreBaseServicesImp final : public VyreBaseServices, public VyreServiceImp {
    VYRE_DECLARE_CLASS(VyreBaseServicesImp);

    void start() override;
    void stop() override;

    VyreDatabaseDataVyreBase* getDatabaseData(OxDbDatabase* drawing) override;
    void* queryUtilsInterface(const VyreFilename& path, void* argument) override;
    bool releaseUtilsInterface(void* object) override;
    void setStoredPoint(double x, double y, double z) override;
    const double* getStoredPoint() const override { return storedPoint_; }
    VyreBaseTransactionReactor* getDatabaseDataObject(OxDbDatabase* drawing) override;
    int registerObjectId(OxDbObjectId object) override;
    void setNamedValue(const CString& name, std::uint32_t value) override;
    bool getNamedValue(const CString& name, std::uint32_t& value) const override;
    void upgradeDatabaseObjects(OxDbDatabase* drawing) override;
    void setProcessingDatabase(OxDbDatabase* drawing) override { processingDatabase_ = drawing; }
    OxDbDatabase* getProcessingDatabase() const override { return processingDatabase_; }

    std::uint32_t callHook(const char16_t* text, const char16_t* caption, std::uint32_t style,
                           std::uint32_t fallback) override;
    void setHook(MessageHook hook) override { messageHook_ = hook; }
    MessageHook getHook() const override { return messageHook_; }
    void setTaskDialogHook(TaskDialogHook hook) override { taskDialogHook_ = hook; }
    TaskDialogHook getTaskDialogHook() const override { return taskDialogHook_; }
    Quarn::ErrorStatus stampDatabase(OxDbDatabase* drawing, void* moduleHandle) override;

    void setShowAllProperties(std::uintptr_t value) override { showAllProperties_ = value; }
    void setPropertyValuesAsText(bool asText) override { propertyValuesAsText_ = asText; }
    bool getPropertyValuesAsText() const override { return propertyValuesAsText_; }
    std::uintptr_t getShowAllProperties() const override { return showAllProperties_; }

    bool isExportCommandActive() const override;
    bool isExportDrawingCommandActive() const override;
    bool isVbaInstalled() const override;
    void setAuditing(OxDbDatabase* drawing, bool auditing) override;
    bool isAuditing(OxDbDatabase* drawing) override;
    void setSaving(OxDbDatabase* drawing, bool saving) override;
    bool isSaving(OxDbDatabase* drawing) override;
    bool isPlotRunning() override { return plotRunningHook_ && plotRunningHook_(this); }
    void setPlotRunningHook(PlotRunningHook hook) override { plotRunningHook_ = hook; }
    bool getViewAxes(OxGeVector3d& up, OxGeVector3d& view, OxGeVector3d& x) override;
    void setViewAxesHook(ViewAxesHook hook) override { viewAxesHook_ = hook; }

    bool queryFlag0(OxDbDatabase* drawing) override;
    bool queryFlag1(OxDbDatabase* drawing) override;
    bool isCommandEndedStateBusy(OxDbDatabase* drawing) override;
    bool queryFlag2() override;
    int queryState(OxDbDatabase* drawing) override;
    bool addUpdateCallback(OxDbDatabase* drawing, VyreCommandEndedUpdateCallback* callback) override;
    bool addUpdateObject(const OxDbObjectId& object, std::uint64_t value) override;
    bool removeUpdateCallback(OxDbDatabase* drawing, VyreCommandEndedUpdateCallback* callback) override;
    bool addNotifyValue(const OxDbObjectId& object, std::uint64_t value) override;
    bool addNotifyCallback(OxDbDatabase* drawing, VyreCommandEndedNotifyCallback* callback) override;
    bool removeNotifyCallback(OxDbDatabase* drawing, VyreCommandEndedNotifyCallback* callback) override;
    const std::vector<std::uint64_t>& getNotifyValues(const OxDbObjectId& object) override;
    bool addFinalCallback(OxDbDatabase* drawing, VyreCommandEndedFinalCallback* callback) override;
    bool addFinalObject(const OxDbObjectId& object, std::uint64_t value) override;
    bool removeFinalCallback(OxDbDatabase* drawing, VyreCommandEndedFinalCallback* callback) override;
    void runUpdatePhase(OxDbDatabase* drawing, const std::uint64_t& context) override;
    void runNotifyPhase(OxDbDatabase* drawing) override;
    void runFinalPhase(OxDbDatabase* drawing, const std::uint64_t& context) override;

    bool getDrawingSwitch(OxDbDatabase* drawing) override;
    void setDrawingSwitch(OxDbDatabase* drawing, bool on) override;
    bool addClassReactor(OxDbDatabaseReactor* reactor, OxDbDatabase* drawing, const OxRxClass* oxClass) override;
    bool removeClassReactor(OxDbDatabaseReactor* reactor, OxDbDatabase* drawing, const OxRxClass* oxClass) override;
    bool addClassReactorAll(OxDbDatabaseReactor* reactor, OxDbDatabase* drawing) override;
    bool removeClassReactorAll(OxDbDatabaseReactor* reactor, OxDbDatabase* drawing) override;
    void setPurgeRunning(bool running) override { purgeRunning_ = running; }
    bool isPurgeRunning() const override { return purgeRunning_; }
    void setSharedFlag1(bool flag) override { sharedFlag1_ = flag; }
    bool getSharedFlag1() const override { return sharedFlag1_; }
    void setMode(std::uint32_t mode) override { mode_ = mode; }
    bool evaluateMode(OxDbDatabase* drawing) override;
    void setSharedFlag2(bool flag) override { sharedFlag2_ = flag; }
    bool getSharedFlag2() const override { return sharedFlag2_; }
    bool isExportLayoutActive() const override;
    void setDrawingVarsFallback(bool create) override { drawingVarsFallback_ = create; }
    bool getDrawingVarsFallback() const override { return drawingVarsFallback_; }

    void getDrawingCoordSysCode(CString& code, OxDbDatabase* drawing) override;
    Quarn::ErrorStatus setDrawingCoordSysCode(const CString& code, OxDbDatabase* drawing) override;
    std::int32_t getCoordSysUnit(const CString& code) override;
    std::int32_t getCoordSysUnitMapped(const CString& code) override;

    void appendMessage(CString text) override { messages_ += text; }
    void takeMessages(CString& text) override;
    void setCallbackObject(VyreServicesCallback* object) override;
    void clearCallbackObject() override { callbackObject_.reset(); }
    std::uint32_t callCallbackQuery(void* first, void* second, void* third) override;
    void callCallback1(void* first, void* second, void* third, bool flag) override;
    void callCallback2(void* first, void* second, void* third, bool flag) override;
    void callCallback3(void* first, void* second, void* third, bool flag) override;
    void callCallback4(void* first, void* second, void* third, bool flag) override;
    void callCallback5(void* first, void* second, void* third) override;

private:
    KivDataManager* databaseDataManager_ = nullptr;
    double storedPoint_[3] = {};
    ModuleHook<MessageHook> messageHook_;
    ModuleHook<TaskDialogHook> taskDialogHook_{[](auto...) -> std::uint32_t { return 0; }};
    ModuleHook<PlotRunningHook> plotRunningHook_;
    ModuleHook<ViewAxesHook> viewAxesHook_;
    std::uintptr_t showAllProperties_ = 0;
    bool propertyValuesAsText_ = false;
    bool purgeRunning_ = false;
    std::uint32_t mode_ = 2;
    bool sharedFlag1_ = false, sharedFlag2_ = false;
    bool drawingVarsFallback_ = true;
    CString messages_;
    std::unique_ptr<VyreServicesCallback> callbackObject_;
    const OnModuleUnload forget_{[this](const UnloadingModule& module) {
        if (module.has(callbackObject_.get())) callbackObject_.reset();
    }};
    OxDbDatabase* processingDatabase_ = nullptr;
};
