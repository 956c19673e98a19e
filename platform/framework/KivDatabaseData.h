#pragma once

#include <unordered_map>
#include <vector>

#include "runtime/OxRxClass.h"

class OxDbDatabase;

// What an application keeps for each drawing. It lives as long as the drawing or the registration, whichever ends
// first.
class KivDatabaseData : public OxRxObject {
public:
    OXRX_DECLARE_MEMBERS(KivDatabaseData);

    OxDbDatabase* database() const { return database_; }
    // Called once, when the data can already be asked for.
    virtual void initForDatabase(OxDbDatabase* drawing) { database_ = drawing; }

private:
    OxDbDatabase* database_ = nullptr;
};

// The data of one application, drawing by drawing. The pointer is good until the data class is withdrawn.
class KivDataManager {
public:
    KivDataManager(const CString& application, OxRxClass* dataClass) : application(application), dataClass(dataClass) {}

    // The drawing's data, made at the first question. Null for null, for a drawing that is closing, and while the data
    // is being constructed or destroyed. On the road of every object that is read: the last answer is at hand.
    KivDatabaseData* data(OxDbDatabase* drawing) { return drawing == lastDrawing_ ? lastData_ : lookUp(drawing); }

    const CString application;
    OxRxClass* const dataClass;

    // Deletes the drawing's data, or that of all drawings for good.
    void end(OxDbDatabase* drawing);
    void endAll();

private:
    KivDatabaseData* lookUp(OxDbDatabase* drawing);

    std::unordered_map<OxDbDatabase*, KivDatabaseData*> data_;
    OxDbDatabase* lastDrawing_ = nullptr;
    KivDatabaseData* lastData_ = nullptr;
    bool ended_ = false;
};

// From now on each drawing has data of that class, also those that are open. `eDuplicateKey` when the application has a
// data class already, `eInvalidInput` when the class doesn't derive from KivDatabaseData.
Quarn::ErrorStatus kivRegisterDataClass(const CString& application, OxRxClass* dataClass);
// Null when the application has no data class.
KivDataManager* kivDataManager(const CString& application);
// Deletes the data of all drawings.
void kivWithdrawDataClass(const CString& application);
// Withdraws every data class that is one of these.
void kivWithdrawDataClasses(const std::vector<OxRxClass*>& classes);

// The host's calls: a drawing gets its data as soon as it is made, side drawings too, and loses it while it closes.
void kivBeginDrawingData(OxDbDatabase* drawing);
void kivEndDrawingData(OxDbDatabase* drawing);
