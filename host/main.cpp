// The program that `./run` starts: loads the product's modules into the host and shows what they keep in a drawing.

#include <dlfcn.h>
#include <unistd.h>

#include <filesystem>
#include <map>
#include <ranges>

#include "ObjectProperties/ObjectProperties.h"
#include "PropertyTable.h"
#include "database/OxDbDatabase.h"
#include "database/OxDbProxy.h"
#include "editor/CommandLine.h"
#include "editor/PropertyPalette.h"
#include "filers/DwgRecorder.h"
#include "framework/KivClassRecord.h"
#include "framework/KivObjectLists.h"
#include "host/HostSession.h"
#include "machine/Files.h"
#include "machine/Machine.h"
#include "machine/Paths.h"
#include "text/Encodings.h"

namespace {

namespace fs = std::filesystem;

// The modules in the order in which they are loaded. The host isn't linked to any of them: it uses the service of the
// last one to show the objects of the others.
constexpr const char* modules[] = {"VyrevBase.mox", "RoadSigns.mox", "ObjectProperties.mox"};

// An error that ends the program with exit status 1. The sentence is printed for the user.
struct Failure {
    CString sentence;
};

void check(Quarn::ErrorStatus status, const CString& complaint) {
    if (status) throw Failure{complaint + u": " + quarnErrorStatusText(status) + u"."};
}

ObjectProperties& properties() {
    auto* const found = dynamic_cast<ObjectProperties*>(oxrxServiceDictionary()->at(ObjectProperties::key));
    if (!found) throw Failure{u"ObjectProperties.mox doesn't offer its service."};
    return *found;
}

CString nameOf(OxDbObjectId id) {
    const CString name = properties().nameOf(*OpenedObject<OxDbObject>(id));
    return name.IsEmpty() ? OxDbProxy::classNameOf(id) : name;
}

// Returns the palette's rows that have a value. For several selected objects, these are the properties they share.
std::vector<PropertyTable::Cell> cellsOf(const PropertyPalette& palette) {
    std::vector<PropertyTable::Cell> cells;
    for (const auto& row : palette.rows())
        if (row.enabled) cells.push_back({row.category, row.name, row.varies ? CString(u"*varies*") : row.text()});
    return cells;
}

std::vector<PropertyTable::Cell> cellsOf(OxDbObjectId id) {
    PropertyPalette palette;
    palette.select(std::vector{id});
    return cellsOf(palette);
}

// Returns what the user can do with the property: its possible values, or "read-only".
CString noteOn(const PropertyPalette& palette, const PropertyPalette::Row& row) {
    if (row.readOnly) return u"read-only";
    constexpr std::size_t most = 4;
    const auto choices = palette.choices(row);
    CString note;
    for (std::size_t i = 0; i < std::min(choices.size(), most); ++i) note += (i ? u" | " : u"") + choices[i];
    return choices.size() > most ? note + u" | …" : note;
}

// Prints the objects next to each other with their properties. Objects without properties are only named.
void showObjects(const std::vector<OxDbObjectId>& ids) {
    constexpr std::size_t most = 4;
    PropertyTable table;
    PropertyPalette palette;
    for (std::size_t i = 0; i < std::min(ids.size(), most); ++i) {
        palette.select(std::vector{ids[i]});
        if (palette.rows().empty())
            oxutPrintf(u"    %s\n", nameOf(ids[i]));
        else
            table.addColumn(nameOf(ids[i]), cellsOf(palette));
    }
    properties().showValuesAsText(false);
    for (const auto& row : palette.rows())
        if (row.enabled) table.setNote(row.category, row.name, noteOn(palette, row));
    properties().showValuesAsText(true);
    table.print();
    for (const OxDbObjectId id : ids) {
        const OpenedObject<OxDbObject> object(id);
        if (const CString source = object ? properties().sourceOf(*object) : CString(); !source.IsEmpty())
            oxutPrintf(u"    %s refers to an object in %s\n", properties().nameOf(*object), source);
    }
    if (ids.size() > most) oxutPrintf(u"    … and %d more\n", static_cast<int>(ids.size() - most));
}

// Prints the product's objects, grouped by class. Classes without a display name belong to the host and are left out.
void show(const OxDbDatabase& drawing) {
    std::map<CString, std::vector<OxDbObjectId>> classes;
    for (std::size_t i = 0; i < drawing.objects().size(); ++i) {
        const OxDbObjectId id = drawing.objects().idAt(i);
        const OxRxClass* objectClass = id.objectClass();
        if (!objectClass || id.isErased()) continue;
        if (isProxyClass(objectClass))
            classes[u"Objects whose module isn't loaded"].push_back(id);
        else if (CString name; kivClassDisplayName(objectClass, name) && !name.IsEmpty())
            classes[name].push_back(id);
    }
    if (classes.empty()) oxutPrint(u"\n  The drawing contains no objects of the product.\n");
    for (const auto& [name, ids] : classes) {
        oxutPrintf(u"\n  %s (%d)\n", name, static_cast<int>(ids.size()));
        showObjects(ids);
    }
}

// Makes a change and prints which properties it affects. Then checks that undo and redo restore both states.
template <class Change>
void showChange(OxDbDatabase& drawing, OxDbObjectId id, Change&& change) {
    PropertyTable table;
    const auto showNow = [&](const char16_t* moment) {
        auto now = cellsOf(id);
        table.addColumn(moment, now);
        return now;
    };
    undoMark(&drawing);
    const auto before = showNow(u"before");
    change();
    undoMark(&drawing);
    const auto changed = showNow(u"changed");
    if (!undo(&drawing) || showNow(u"undone") != before) throw Failure{u"The change can't be undone."};
    if (!redo(&drawing) || showNow(u"redone") != changed) throw Failure{u"The change can't be redone."};
    table.keepDifferences();
    table.print();
}

const PropertyPalette::Row& rowOf(const PropertyPalette& palette, const CString& name) {
    const PropertyPalette::Row* const row = palette.row(name);
    if (!row) throw Failure{u"The palette doesn't show " + name + u"."};
    return *row;
}

// Returns the message that the user got when a change was refused.
Failure errorMessageFor(const CString& name) {
    const CString message = properties().takeMessage();
    return {message.IsEmpty() ? u"The " + name + u" can't be changed." : message};
}

// Changes one sign: types a value for one property, and chooses another one from a list.
void editOne(OxDbDatabase& drawing, OxDbObjectId sign) {
    const CString height = u"Board Height", typed = u"2.5ft", kind = u"Sign Type";
    PropertyPalette palette;
    palette.select(std::vector{sign});
    showChange(drawing, sign, [&] {
        if (palette.edit(rowOf(palette, height), typed)) throw errorMessageFor(height);
        oxutPrintf(u"\n  Typing \"%s\" as the %s of %s:\n", typed, height, nameOf(sign));
    });
    palette.refresh();
    showChange(drawing, sign, [&] {
        const auto choices = palette.choices(rowOf(palette, kind));
        if (choices.empty() || palette.choose(rowOf(palette, kind), static_cast<LONG>(choices.size()) - 1))
            throw errorMessageFor(kind);
        oxutPrintf(u"\n  Choosing \"%s\" as the %s:\n", choices.back(), kind);
    });
}

// Changes several signs at once. A value that is refused must not change any of them.
void editAll(OxDbDatabase& drawing, const std::vector<OxDbObjectId>& signs) {
    const CString height = u"Board Height", wrong = u"wide", typed = u"60cm";
    PropertyPalette palette;
    PropertyTable table;
    palette.select(signs);
    const auto showNow = [&](const char16_t* moment) {
        palette.refresh();
        auto now = cellsOf(palette);
        table.addColumn(moment, now);
        return now;
    };
    const auto before = showNow(u"selected");
    if (palette.edit(rowOf(palette, height), wrong) == S_OK || cellsOf(palette) != before)
        throw Failure{u"\"" + wrong + u"\" is accepted as a length."};
    const CString refusal = errorMessageFor(height).sentence;
    if (palette.edit(rowOf(palette, height), typed)) throw errorMessageFor(height);
    showNow(u"changed");
    if (!undo(&drawing) || showNow(u"undone") != before) throw Failure{u"The change can't be undone."};
    oxutPrintf(u"\n  Typing \"%s\" as the %s of all signs is refused: %s\n  Typing \"%s\" instead:\n", wrong, height,
               refusal, typed);
    table.print();
}

// Does what a user might do in a new drawing: changes signs, then the unit in which the drawing is measured.
void edit(OxDbDatabase& drawing) {
    const auto signs = kivObjectsOfClass(&drawing, oxrxFindOxRxClass(u"VyreDbRoadSign"));
    if (signs.empty()) throw Failure{u"The new drawing has no signs."};
    const OxDbObjectId sign = signs.back();
    editOne(drawing, sign);
    editAll(drawing, signs);

    const CString unit = u"foot";
    PropertyTable settings;
    std::vector<PropertyTable::Cell> cells;
    for (const auto& [category, name, value] : properties().settingsOf(*OpenedObject<OxDbObject>(sign)))
        cells.push_back({category, name, value});
    settings.addColumn(nameOf(sign), cells);
    oxutPrint(u"\n  Settings that determine how its values are shown:\n");
    settings.print();
    showChange(drawing, sign, [&] {
        if (!properties().changeDrawingUnit(*OpenedObject<OxDbObject>(sign), unit))
            throw Failure{u"The drawing's unit can't be changed."};
        oxutPrintf(u"\n  Changing the drawing's unit to \"%s\":\n", unit);
    });
    undo(&drawing);
}

// Returns each object's fields as they are written to a file, by the object's handle.
std::map<OxDbHandle, DwgRecord> recordsOf(OxDbDatabase& drawing) {
    std::map<OxDbHandle, DwgRecord> records;
    for (std::size_t i = 0; i < drawing.objects().size(); ++i) {
        const OpenedObject<OxDbObject> object(drawing.objects().idAt(i));
        if (!object) continue;
        DwgRecord record(DwgRecord::Ids::handles);
        DwgRecorder filer(record, OxDbDwgFiler::kFileFiler, &drawing);
        check(object->dwgOutFields(&filer), u"An object can't be written");
        records.emplace(object->handle(), std::move(record));
    }
    return records;
}

OxDbDatabase* open(HostSession& host, const CString& path, const CString& name) {
    if (!exists(path)) throw Failure{u"There is no file " + name + u"."};
    if (access(toMachinePath(path).c_str(), R_OK)) throw Failure{u"You don't have permission to read " + name + u"."};
    OxDbDatabase* drawing = nullptr;
    if (host.openDocument(path, drawing)) throw Failure{name + u" isn't a drawing, or it is damaged."};
    return drawing;
}

// Saves and closes the drawing, then opens it again and checks that all objects are the same.
void save(HostSession& host, OxDbDatabase* drawing, const CString& path, const CString& name) {
    if (exists(path) && !canReadWrite(path)) throw Failure{name + u" is read-only, so it can't be saved."};
    check(host.saveDocumentAs(drawing, path), name + u" can't be saved");
    const auto records = recordsOf(*drawing);
    host.closeDocument(drawing);
    drawing = open(host, path, name);
    if (recordsOf(*drawing) != records) throw Failure{u"The objects in " + name + u" differ after reading it again."};
    host.closeDocument(drawing);
    oxutPrintf(u"\nSaved as %s and read again: all %d objects are the same.\n", name, static_cast<int>(records.size()));
}

// Unloads the modules, the newest first, and checks that none of them is still in memory.
void unloadModules(HostSession& host, const fs::path& folder) {
    for (const char* module : modules | std::views::reverse)
        check(host.unloadNewestModule(), CString(module) + u" can't be unloaded");
    for (const char* module : modules)
        if (dlopen((folder / module).c_str(), RTLD_LAZY | RTLD_NOLOAD))
            throw Failure{CString(module) + u" is still in memory after unloading."};
}

void run(const fs::path& folder, const char* given) {
    if (given && !*given) throw Failure{u"The drawing's name is empty."};
    HostSession host;
    for (const char* module : modules)
        check(host.loadModule(fromMachinePath((folder / module).string())), CString(module) + u" can't be loaded");

    properties().showValuesAsText(true);

    const fs::path file = given ? fs::current_path() / given : folder / "sample.dwg";
    const CString path = fromMachinePath(file.string());
    const CString name = given ? given : fs::proximate(file).c_str();
    OxDbDatabase* const drawing = given ? open(host, path, name) : host.newDocument();
    oxutPrint((given ? name : CString(u"A new drawing")) + u"\n");
    show(*drawing);
    if (!given) edit(*drawing);
    save(host, drawing, path, name);
    unloadModules(host, folder);
}

}  // namespace

int main(int count, char** arguments) {
    Machine::useFolderOfUser();
    try {
        run(fs::canonical("/proc/self/exe").parent_path(), count > 1 ? arguments[1] : nullptr);
        return 0;
    } catch (const Failure& failure) {
        std::fflush(stdout);
        std::fputs(utf8Of(failure.sentence + u"\n").c_str(), stderr);
        return 1;
    }
}
