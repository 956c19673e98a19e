// The program behind ./run: the host with the product's modules, for one drawing.

#include <filesystem>
#include <map>

#include "database/OxDbDatabase.h"
#include "database/OxDbProxy.h"
#include "editor/CommandLine.h"
#include "filers/DwgRecorder.h"
#include "filers/DxfRecord.h"
#include "framework/KivClassRecord.h"
#include "framework/KivObjectLists.h"
#include "host/HostSession.h"
#include "machine/Files.h"
#include "machine/Machine.h"
#include "machine/Paths.h"

namespace {

namespace fs = std::filesystem;

// What a person reads: one sentence, then the end with status 1.
struct Failure {
    CString sentence;
};

void check(Quarn::ErrorStatus status, const CString& sentence) {
    if (status) throw Failure{sentence + u" (" + quarnErrorStatusText(status) + u")"};
}

// The values that an object shows of itself, behind those of its base classes: "School", 310
CString valuesOf(const OxDbObject& object) {
    DxfRecord record;
    DxfRecordFiler filer(record);
    object.dxfOutFields(&filer);
    CString values;
    for (const auto& [code, value] : record.groups) {
        constexpr int beginOfClass = 100;
        if (code == beginOfClass) continue;
        if (!values.IsEmpty()) values += u", ";
        if (const auto* text = std::get_if<CString>(&value)) values += u"\"" + *text + u"\"";
        if (const auto* number = std::get_if<double>(&value)) values.AppendFormat(u"%g", *number);
        if (const auto* number = std::get_if<std::int64_t>(&value)) values.AppendFormat(u"%lld", *number);
    }
    return values;
}

// The modules' objects, class by class; the host's own have no application.
void show(const OxDbDatabase& drawing) {
    std::map<CString, std::vector<OxDbObjectId>> classes;
    for (std::size_t i = 0; i < drawing.objects().size(); ++i) {
        const OxDbObjectId id = drawing.objects().idAt(i);
        const OxRxClass* objectClass = id.objectClass();
        if (!objectClass || id.isErased()) continue;
        if (isProxyClass(objectClass))
            classes[u"Objects of modules that aren't here"].push_back(id);
        else if (objectClass->appName())
            classes[kivClassText(objectClass)].push_back(id);
    }
    if (classes.empty()) oxutPrint(u"\n  No objects of the product\n");
    for (const auto& [name, ids] : classes) {
        constexpr std::size_t most = 20;
        oxutPrintf(u"\n  %s (%d)\n", name, static_cast<int>(ids.size()));
        for (std::size_t i = 0; i < std::min(ids.size(), most); ++i)
            if (const OpenedObject<OxDbObject> object(ids[i]); object)
                oxutPrintf(u"    %-12s %s\n", kivObjectName(ids[i]), valuesOf(*object));
        if (ids.size() > most) oxutPrintf(u"    … and %d more\n", static_cast<int>(ids.size() - most));
    }
}

// Every object's record by its handle, as a file keeps it.
std::map<OxDbHandle, DwgRecord> recordsOf(OxDbDatabase& drawing) {
    std::map<OxDbHandle, DwgRecord> records;
    for (std::size_t i = 0; i < drawing.objects().size(); ++i) {
        const OpenedObject<OxDbObject> object(drawing.objects().idAt(i));
        if (!object) continue;
        DwgRecord record(DwgRecord::Ids::handles);
        DwgRecorder filer(record, OxDbDwgFiler::kFileFiler, &drawing);
        check(object->dwgOutFields(&filer), u"An object can't be written.");
        records.emplace(object->handle(), std::move(record));
    }
    return records;
}

void run(const fs::path& folder, const char* given) {
    HostSession host;
    for (const char* module : {"VyrevBase.mox", "RoadSigns.mox"})
        check(host.loadModule(fromMachinePath((folder / module).string())), CString(module) + u" can't be loaded.");

    const fs::path file = fs::absolute(given ? given : folder / "sample.dwg");
    const CString path = fromMachinePath(file.string());
    const CString name = given ? CString(given) : CString(fs::proximate(file).string().c_str());
    OxDbDatabase* drawing = nullptr;
    if (!given) {
        drawing = host.newDocument();
        oxutPrint(u"A new drawing\n");
    } else {
        if (!exists(path)) throw Failure{u"There is no file " + name + u"."};
        if (host.openDocument(path, drawing)) throw Failure{name + u" is no drawing, or it is damaged."};
        oxutPrint(name + u"\n");
    }
    show(*drawing);

    check(host.saveDocumentAs(drawing, path), name + u" can't be saved.");
    const auto records = recordsOf(*drawing);
    host.closeDocument(drawing);
    check(host.openDocument(path, drawing), name + u" can't be read again.");
    if (recordsOf(*drawing) != records) throw Failure{u"Reading " + name + u" again gives other objects."};
    oxutPrintf(u"\nSaved as %s and read again: all %d objects are the same.\n", name, static_cast<int>(records.size()));
    host.closeDocument(drawing);
    check(host.unloadNewestModule(), u"RoadSigns.mox can't be unloaded.");
    check(host.unloadNewestModule(), u"VyrevBase.mox can't be unloaded.");
}

}  // namespace

int main(int count, char** arguments) {
    Machine::useFolderOfUser();
    try {
        run(fs::canonical("/proc/self/exe").parent_path(), count > 1 ? arguments[1] : nullptr);
        return 0;
    } catch (const Failure& failure) {
        oxutPrint(failure.sentence + u"\n");
        return 1;
    }
}
