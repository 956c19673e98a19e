// The program behind ./run: the host with the product's modules, for one drawing.

#include <filesystem>
#include <map>

#include "PropertyTable.h"
#include "attributes/ObjectAttributeBin.h"
#include "database/OxDbDatabase.h"
#include "database/OxDbProxy.h"
#include "editor/CommandLine.h"
#include "editor/KivDocument.h"
#include "filers/DwgRecorder.h"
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

CString nameOf(OxDbObject& object) {
    CString name;
    return vyreGetDisplayName(&object, name) ? name : kivObjectName(object.objectId());
}

// Side by side with their attributes, or the names alone of objects that have none.
void showObjects(const std::vector<OxDbObjectId>& ids) {
    constexpr std::size_t most = 4;
    PropertyTable table;
    for (std::size_t i = 0; i < std::min(ids.size(), most); ++i) {
        const OpenedObject<OxDbObject> object(ids[i]);
        if (object && !table.addColumn(nameOf(*object), *object)) oxutPrintf(u"    %s\n", nameOf(*object));
    }
    table.print();
    if (ids.size() > most) oxutPrintf(u"    … and %d more\n", static_cast<int>(ids.size() - most));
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
        oxutPrintf(u"\n  %s (%d)\n", name, static_cast<int>(ids.size()));
        showObjects(ids);
    }
}

// A user changes one value of the newest sign. Shows all that follows from it, and that undo and redo bring it back.
void edit(OxDbDatabase& drawing) {
    const CString property = u"Board Height", typed = u"2.5ft";
    const auto signs = kivObjectsOfClass(&drawing, oxrxFindOxRxClass(u"RoadSign"));
    if (signs.empty()) throw Failure{u"The new drawing has no signs."};
    PropertyTable table;
    const auto addColumn = [&](const char16_t* moment) {
        table.addColumn(moment, *OpenedObject<OxDbObject>(signs.back()));
    };
    undoMark(&drawing);
    addColumn(u"before");
    {
        const RunningCommandScope command(u"PROPERTIES");
        const OpenedObject<OxDbObject> sign(signs.back(), OxDb::kForWrite);
        if (const CString refusal = typeProperty(*sign, property, typed); !refusal.IsEmpty()) throw Failure{refusal};
        oxutPrintf(u"\n  \"%s\" is typed for the %s of %s\n", typed, property, nameOf(*sign));
    }
    undoMark(&drawing);
    addColumn(u"typed");
    if (!undo(&drawing)) throw Failure{u"The change can't be undone."};
    addColumn(u"undone");
    if (!redo(&drawing)) throw Failure{u"The change can't be redone."};
    addColumn(u"redone");
    table.keepDifferences();
    table.print();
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
    if (!given) edit(*drawing);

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
