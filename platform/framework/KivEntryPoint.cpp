#include "framework/KivEntryPoint.h"

#include <ranges>
#include <unordered_map>
#include <utility>

#include "framework/KivAppMox.h"
#include "framework/KivClassRecord.h"
#include "framework/KivDatabaseData.h"
#include "framework/KivDisplayRegistry.h"
#include "framework/KivPurge.h"
#include "machine/Desktop.h"
#include "resources/KivResMgr.h"
#include "runtime/HostAbort.h"
#include "runtime/HostMessages.h"
#include "runtime/ScopedValue.h"

using Quarn::ErrorStatus;

namespace {
const KivAppMox* calledApplication = nullptr;
}

const KivAppMox* kivCalledApplication() {
    return calledApplication;
}

// Handles one host message for an application: checks that the message is allowed in the application's phase, does the
// work, and sets the next phase.
class KivDispatcher {
public:
    using Phase = KivAppMox::Phase;

    explicit KivDispatcher(KivAppMox& app) : app_(app), called_(calledApplication, &app) {}

    ErrorStatus dispatch(HostMessage message, void* packet) {
        switch (message) {
            case HostMessage::Load:
                return isIn(Phase::Attached) ? load() : Quarn::eInvalidContext;
            case HostMessage::SecondPhase:
                return isIn(Phase::Initialised) ? beginSecondPhase() : Quarn::eInvalidContext;
            case HostMessage::Drawing:
                return isIn(Phase::Running) && packet ? drawingOpened(*static_cast<HostDrawingPacket*>(packet))
                                                      : Quarn::eInvalidContext;
            case HostMessage::EndSecondPhase:
                return isIn(Phase::Running) ? endSecondPhase() : Quarn::eInvalidContext;
            case HostMessage::Unload:
                return isIn(Phase::Initialised) ? unload() : Quarn::eInvalidContext;
        }
        return Quarn::eNotApplicable;
    }

private:
    bool isIn(Phase phase) const { return app_.phase_ == phase; }

    ErrorStatus load() try {
        if (const OxRxClass* const taken = findClassOfOtherModule()) {
            writeDebugOutput(CString(u"Another module has the class ") + taken->name());
            return Quarn::eDuplicateKey;
        }
        makeClasses();
        reportMissingTexts();
        const ErrorStatus status = app_.init();
        if (status)
            withdraw();
        else
            app_.phase_ = Phase::Initialised;
        return status;
    } catch (...) {
        withdraw();
        throw;
    }

    // Sets the phase before `initPhase2`, because the host also ends a second phase that has failed.
    ErrorStatus beginSecondPhase() {
        app_.phase_ = Phase::Running;
        const ErrorStatus status = app_.initPhase2();
        if (!status) app_.registerDisplayRepresentations();
        return status;
    }

    ErrorStatus drawingOpened(const HostDrawingPacket& packet) {
        // Stamp only new documents. Otherwise, each opening of a drawing would add another stamp.
        if (packet.flag) app_.stampWorkingDatabase();
        app_.onDrawingOpened(packet.drawing, packet.flag);
        return Quarn::eOk;
    }

    ErrorStatus endSecondPhase() {
        app_.freeUnusedLibraries();
        app_.unregisterDisplayRepresentations();
        app_.phase_ = Phase::Initialised;
        return app_.unloadPhase2();
    }

    ErrorStatus unload() {
        app_.phase_ = Phase::Attached;
        const ErrorStatus status = app_.unload();
        withdraw();
        return status;
    }

    // Returns a class of this module that is already registered, or null. There is one if the module is already loaded
    // from a copy or in another release, even under another name.
    const OxRxClass* findClassOfOtherModule() const {
        for (const KivClassRecord* const record : kivClassRecords(app_.moduleHandle()))
            // If the module was loaded before, `find` returns a cached pointer to a class that may have been deleted.
            // So check by name, too.
            if (const OxRxClass* const known = record->find(); known && oxrxFindOxRxClass(known->name())) return known;
        return nullptr;
    }

    // Creates parents before their derived classes. A parent without a record in this module already exists.
    void makeClasses() {
        const std::vector<KivClassRecord*> records = kivClassRecords(app_.moduleHandle());
        std::unordered_map<std::type_index, KivClassRecord*> waiting;
        for (KivClassRecord* record : records) waiting.emplace(record->type, record);

        const auto make = [&](auto& self, KivClassRecord* record) -> void {
            if (!waiting.erase(record->type)) return;
            if (const auto parent = waiting.find(record->parent); parent != waiting.end()) self(self, parent->second);
            record->create();
            record->runtimeClass = record->find();
            record->application = &app_;
            if (record->runtimeClass) app_.classes_.push_back(record);
        };
        for (KivClassRecord* record : records) make(make, record);

        oxrxBuildClassHierarchy();
        if (const OxRxClass* orphan = oxrxClassWithoutParent())
            oxrx_abort(orphan->name() + CString(u" has no parent ") + orphan->parentName());
    }

    void reportMissingTexts() {
        std::vector<CString> resourceModules;
        app_.addResourceModules(resourceModules);
        resourceModules.insert(resourceModules.begin(), app_.name());
        for (const CString& name : resourceModules)
            if (!KivResMgr::has(name)) writeDebugOutput(u"No texts for the resource module " + name);
    }

    // Removes all registrations that would point into the module after it has been unloaded.
    void withdraw() {
        std::vector<OxRxClass*> classes;
        for (KivClassRecord* record : std::views::reverse(app_.classes_))
            classes.push_back(std::exchange(record->runtimeClass, nullptr));
        app_.classes_.clear();

        kivUnregisterDataClasses(classes);
        kivRemovePurgersOf(app_);
        for (OxRxClass* oxClass : classes) {
            kivUnregisterClassCode(oxClass);
            kivUnregisterDisplay(oxClass);
            if (oxClass->hasExtensions())
                writeDebugOutput(CString(u"Extensions are still attached to ") + oxClass->name());
            deleteOxRxClass(oxClass);
        }
        oxrxDynamicLinker()->unregisterApplication(app_.identifier());
    }

    KivAppMox& app_;
    const ScopedValue<const KivAppMox*> called_;
};

int kivEntryPoint(KivAppMox& application, std::uint32_t message, void* packet) {
    return static_cast<int>(KivDispatcher(application).dispatch(static_cast<HostMessage>(message), packet));
}
