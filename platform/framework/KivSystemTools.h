#pragma once

#include <map>
#include <vector>

#include "machine/Guid.h"
#include "machine/ModuleTable.h"
#include "runtime/OxDbObjectId.h"

class KivDataPurger;

// Small helpers that the framework offers to applications. Tests set its public variables, which replace input from the
// user and data of other products.
class KivSystemTools {
public:
    // Reports a status that no caller handles: writes it to the debug output. Ignores 0.
    static void reportStatus(Quarn::ErrorStatus status);
    // The last 1,000 reported statuses.
    static std::vector<Quarn::ErrorStatus> reported;

    // Returns the module of the application with that name, or else the module that is loaded under that name, or null.
    static ModuleHandle moduleInstance(const CString& name);

    // Asks how to proceed if a drawing has content that blocks a purge. For the codes 3, 7 and 11, the purger uses the
    // result of `purgeAnswer`. For any other code, it purges.
    static int purgeQuestion(const KivDataPurger*, const OxDbDatabase*, int /*content*/) { return purgeCode; }
    static bool purgeAnswer() { return isPurgeConfirmed; }
    static int purgeCode;
    static bool isPurgeConfirmed;

    // Find the class id for a program id that ends with a version, such as "….13.6". Return `eInvalidInput` and leave
    // `classId` unchanged if the program id is unknown.
    static Quarn::ErrorStatus versionedClassId(const CString& programId, GUID& classId);
    static Quarn::ErrorStatus versionedNameClassId(const CString& programId, GUID& classId);
    static std::map<CString, GUID> classIds, nameClassIds;
};

// Extended data of an application. Base class of the products' own classes.
class KivAppXdata {
public:
    KivAppXdata(const CString& application, OxDbObject* object, int kind)
        : application(application), object(object), kind(kind) {}
    virtual ~KivAppXdata() = default;

    const CString application;
    OxDbObject* const object;
    const int kind;
};
