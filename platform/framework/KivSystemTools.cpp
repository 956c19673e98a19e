/*
 * Keeps a list of unhandled statuses and looks up modules and class ids by name. Its state is
 * static and shared by all callers, and the id tables start empty, so a lookup fails until other
 * code fills them.
 */
#include "framework/KivSystemTools.h"

#include "framework/KivAppMox.h"
#include "machine/Desktop.h"
#include "machine/Machine.h"

using Quarn::ErrorStatus;

std::vector<ErrorStatus> KivSystemTools::reported;
int KivSystemTools::purgeCode = 1;
bool KivSystemTools::isPurgeConfirmed = true;
std::map<CString, GUID> KivSystemTools::classIds, KivSystemTools::nameClassIds;

namespace {

ErrorStatus find(const std::map<CString, GUID>& table, const CString& programId, GUID& classId) {
    const auto known = table.find(programId);
    if (known == table.end()) return Quarn::eInvalidInput;
    classId = known->second;
    return Quarn::eOk;
}

}  // namespace

void KivSystemTools::reportStatus(ErrorStatus status) {
    if (!status) return;
    writeDebugOutput(u"Unhandled status: " + quarnErrorStatusText(status));
    // Drops the oldest status first, so the list stays at 1,000 entries.
    if (reported.size() == 1000) reported.erase(reported.begin());
    reported.push_back(status);
}

ModuleHandle KivSystemTools::moduleInstance(const CString& name) {
    const KivAppMox* application = KivAppMox::find(name);
    // An application of the framework takes precedence over a loaded module of the same name.
    return application ? application->moduleHandle() : Machine::current().modules.find(name);
}

ErrorStatus KivSystemTools::versionedClassId(const CString& programId, GUID& classId) {
    return find(classIds, programId, classId);
}

ErrorStatus KivSystemTools::versionedNameClassId(const CString& programId, GUID& classId) {
    return find(nameClassIds, programId, classId);
}
