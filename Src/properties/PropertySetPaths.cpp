#include "database/OxDbDatabase.h"
#include "database/OxDbDictionary.h"
#include "filers/DwgIdCollector.h"
#include "filers/DwgRecord.h"
#include "frame/base/VyreUndoDisabler.h"
#include "framework/KivDrawingState.h"
#include "properties/DefinitionDictionary.h"
#include "properties/VyrePropertySetDefSpec.h"
#include "references/VyreDbUsedPropertySetPathHost.h"
#include "text/Numbers.h"

using Host = VyreDbUsedPropertySetPathHost;

bool updatePropertySetPaths(OxDbDatabase* drawing) {
    const KivDict definitions = propertySetDefinitionsOf(drawing);
    std::vector<OxDbObjectId> ids;
    if (!definitions.isUsable() || definitions.ids(ids)) return false;
    if (ids.empty()) return true;
    const VyreUndoDisabler undoOff(drawing);  // the user only wants to see the paths
    const SmartObject<Host> host(Host::getHostId(drawing, true), OxDb::kForWrite);
    if (!host) return false;
    forEachPropertyPath(drawing, [&](const CString& path, const KivPropertyDefinition&) {
        if (!host->indexOfPath(path)) host->insertPath(path);
        return false;
    });
    return true;
}

// Returns true only for the first call with this drawing. Drawings are remembered by the id of one of their objects,
// not by their address, because a new drawing can have the address of a closed one.
static bool isFirstTime(const OxDbDatabase& drawing) {
    static std::set<OxDbObjectId> refreshed;
    std::erase_if(refreshed, [](OxDbObjectId id) { return !id.isValid(); });
    return refreshed.insert(drawing.namedObjectsDictionaryId()).second;
}

// The paths of properties have the form "Definition:Property". Returns the first part, such as "Roads:", for each
// definition that exists but can't be opened now.
static std::vector<CString> unreadablePaths(OxDbDatabase* drawing) {
    std::vector<CString> beginnings;
    const SmartObject<OxDbDictionary> all(drawing->namedObjectsDictionaryId());
    OxDbObjectId id;
    if (!all || all->getAt(u"KIV_PROPERTY_SET_DEFS", id)) return beginnings;
    const SmartObject<OxDbDictionary> definitions(id);
    if (!definitions) return beginnings;
    for (const auto& entry : definitions->entries())
        if (!SmartObject<KivPropertySetDefinition>(entry.id)) beginnings.push_back(entry.name + u":");
    return beginnings;
}

namespace {

// Collects the numbers of all paths that text in the written objects refers to. This isn't a file filer, for which
// attributes would also parse and translate each code.
class PathNumbers final : public DwgIdCollector {
public:
    explicit PathNumbers(OxDbDatabase& drawing) : DwgIdCollector(kIdCollector, &drawing) {}
    Quarn::ErrorStatus writeText(const CString& text) override {
        constexpr std::u16string_view code = u"<[PS:";
        for (std::size_t at = 0; (at = text.View().find(code, at)) != text.View().npos;) {
            at += code.size();
            numbers.insert(static_cast<std::uint32_t>(readInteger(text.View().substr(at), 10)));
        }
        return Quarn::eOk;
    }
    Quarn::ErrorStatus writeBytes(const void* bytes, std::size_t length) override {
        return writeText(dwgTextOf({static_cast<const std::byte*>(bytes), length}));
    }
    std::set<std::uint32_t> numbers;
};

}  // namespace

static std::set<std::uint32_t> numbersInText(OxDbDatabase& drawing) {
    // This also runs while the drawing is saved. Entities must not run pending updates then, because undo is off.
    const KivSwitchScope updatesOff(KivDrawingState::of(&drawing), &KivDrawingState::updatesOff);
    PathNumbers filer(drawing);
    for (std::size_t i = 0; i < drawing.objects().size(); ++i) {
        if (const SmartObject<OxDbObject> object(drawing.objects().idAt(i)); object) object->dwgOutFields(&filer);
        filer.clear();
    }
    return filer.numbers;
}

// Returns the recorded paths that have no property and aren't used in text. Text keeps its paths because their
// properties may be created later, for example if only a style has been copied to this drawing so far.
static std::set<CString> unusedPaths(const Host& host, OxDbDatabase* drawing) {
    std::set<CString> unused;
    const KivDict definitions = propertySetDefinitionsOf(drawing);
    std::vector<OxDbObjectId> ids;
    if (!definitions.isUsable() || definitions.ids(ids)) return unused;
    std::set<CString> current;
    forEachPropertyPath(drawing, [&](const CString& path, const KivPropertyDefinition&) {
        current.insert(path);
        return false;
    });
    const std::vector<CString> unreadable = unreadablePaths(drawing);
    for (const auto& [path, index] : host.paths()) {
        const auto mayBeOf = [&](const CString& beginning) { return path.View().starts_with(beginning.View()); };
        if (!current.contains(path) && std::ranges::none_of(unreadable, mayBeOf)) unused.insert(path);
    }
    if (unused.empty()) return unused;
    const std::set<std::uint32_t> used = numbersInText(*drawing);
    std::erase_if(unused, [&](const CString& path) { return used.contains(host.indexOfPath(path)); });
    return unused;
}

void refreshPropertySetDefinitionCache(OxDbDatabase* drawing, bool force) {
    if (!drawing || (!isFirstTime(*drawing) && !force)) return;
    const SmartObject<Host> host(Host::getHostId(drawing, false), OxDb::kForWrite);
    if (!host) return;
    for (const CString& path : unusedPaths(*host, drawing)) host->removePath(path);
}

void leaveUnusedPathsOutOfFile(OxDbDatabase* drawing, bool leaveOut) {
    const SmartObject<Host> host(Host::getHostId(drawing, false));
    if (host) host->leaveOutOfFile(leaveOut ? unusedPaths(*host, drawing) : std::set<CString>());
}
