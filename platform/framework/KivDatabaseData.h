#pragma once

#include <unordered_map>
#include <vector>

#include "runtime/OxRxClass.h"

class OxDbDatabase;

// Base class of the data that an application keeps for each drawing. The data exists until the drawing is closed or the
// data class is unregistered.
class KivDatabaseData : public OxRxObject {
public:
    OXRX_DECLARE_MEMBERS(KivDatabaseData);

    OxDbDatabase* database() const { return database_; }
    // Called once after the data has been created. From then on, `KivDataManager::data` returns it.
    virtual void initForDatabase(OxDbDatabase* drawing) { database_ = drawing; }

private:
    OxDbDatabase* database_ = nullptr;
};

// Holds the data of one application, for all drawings. A pointer to the manager is valid until the data class is
// unregistered.
class KivDataManager {
public:
    KivDataManager(const CString& application, OxRxClass* dataClass) : application(application), dataClass(dataClass) {}

    // Returns the drawing's data and creates it at the first call. Returns null if `drawing` is null or is closing, and
    // while its data is being constructed or destroyed. The last result is cached, because this is called for every
    // object that is read.
    KivDatabaseData* data(OxDbDatabase* drawing) { return drawing == lastDrawing_ ? lastData_ : lookUp(drawing); }

    const CString application;
    OxRxClass* const dataClass;

    // Delete the data of one drawing, or of all drawings. After `endAll`, no new data is created.
    void end(OxDbDatabase* drawing);
    void endAll();

private:
    KivDatabaseData* lookUp(OxDbDatabase* drawing);

    std::unordered_map<OxDbDatabase*, KivDatabaseData*> data_;
    OxDbDatabase* lastDrawing_ = nullptr;
    KivDatabaseData* lastData_ = nullptr;
    bool ended_ = false;
};

// Registers the class of the data that the application keeps for each drawing, including those that already exist.
// Returns `eDuplicateKey` if the application has a data class already, and `eInvalidInput` if the class doesn't derive
// from `KivDatabaseData`.
Quarn::ErrorStatus kivRegisterDataClass(const CString& application, OxRxClass* dataClass);
// Returns null if the application has no data class.
KivDataManager* kivDataManager(const CString& application);
// Unregisters the application's data class and deletes the data of all drawings.
void kivUnregisterDataClass(const CString& application);
// Does the same for all data classes in the list.
void kivUnregisterDataClasses(const std::vector<OxRxClass*>& classes);

// The host calls these functions. Every drawing gets its data as soon as it is created, even if it isn't opened as a
// document, and loses it while it is being closed.
void kivBeginDrawingData(OxDbDatabase* drawing);
void kivEndDrawingData(OxDbDatabase* drawing);
