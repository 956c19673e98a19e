#pragma once

#include <map>
#include <vector>

#include "machine/Guid.h"
#include "machine/ModuleTable.h"
#include "runtime/OxDbObjectId.h"

class KivDataPurger;

// Small things that applications ask of the framework. What stands for a user or for other products can be set.
class KivSystemTools {
public:
    // The place for statuses that nobody handles: they go into the debug output. 0 is no report.
    static void reportStatus(Quarn::ErrorStatus status);
    // The last 1,000 of them.
    static std::vector<Quarn::ErrorStatus> reported;

    // The module whose application bears that name, or that the machine knows by it; null for none.
    static ModuleHandle moduleInstance(const CString& name);

    // How a purger goes on when a drawing has content that blocks it. For 3, 7 and 11 it takes `purgeAnswer`, for any
    // other code it purges.
    static int purgeQuestion(const KivDataPurger*, const OxDbDatabase*, int /*content*/) { return purgeCode; }
    static bool purgeAnswer() { return answersPurge; }
    static int purgeCode;
    static bool answersPurge;

    // The class of a versioned program id such as "….13.6". `eInvalidInput`, and no change, for an unknown one.
    static Quarn::ErrorStatus versionedClassId(const CString& programId, GUID& classId);
    static Quarn::ErrorStatus versionedNameClassId(const CString& programId, GUID& classId);
    static std::map<CString, GUID> classIds, nameClassIds;
};

// Extended data of an application; a base for those of the products.
class KivAppXdata {
public:
    KivAppXdata(const CString& application, OxDbObject* object, int kind)
        : application(application), object(object), kind(kind) {}
    virtual ~KivAppXdata() = default;

    const CString application;
    OxDbObject* const object;
    const int kind;
};
