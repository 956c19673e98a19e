// Measures the shortcuts of a large project: loads 10,000 and looks up 1,000, every tenth of them by its master file.
// Then updates a drawing that shows objects of ten other drawings. These have already been read: `files` measures
// reading.
#include <map>
#include <vector>

#include "Pair.h"
#include "Utils/TransactionHelpers.h"
#include "database/OxDbDatabase.h"
#include "dbobject/VyreDbBridgeImpl.h"
#include "dbobject/VyreFingerprintBuilder.h"
#include "docmanagement/WorkingFolder.h"
#include "formats/Xml.h"
#include "host/HostSession.h"
#include "machine/Files.h"
#include "machine/Paths.h"
#include "machine/TestMachine.h"
#include "projects/VyreDataShortcuts.h"
#include "projects/base/VyreDataShortcutKey.h"
#include "references/GlobalCaches.h"
#include "support/BuiltFile.h"
#include "text/Encodings.h"

// The first half fills VyreDataShortcuts with generated shortcuts, directly or from a project
// file, and compares it with a std::map or a bare XML parser. The second half registers the entity
// class Sign and builds a Plan, whose signs refer by shortcut key to signs in saved source
// drawings. Updating a plan brings the source values into its signs, for which SignImp supplies
// the fingerprint and the copying. The host session, the base module and the class registration
// have to be in place before the first sign is made. A failed check aborts the program, so a time
// is printed only for work that gave the expected result.
void* moduleInstanceHandle = nullptr;  // classes are registered for the module that defines them

// Each id belongs to one type of value: kHeight is read and written as a double, kText as a string
// and kPosts as an integer.
enum : std::uint32_t { kHeight = 0x020F0001, kText = 0x040F0002, kPosts = 0x010F0003 };
static constexpr std::uint32_t shownAttributes[] = {kHeight, kText, kPosts};

// The fingerprint and the copying cover the same three attributes. Whoever adds one has to add it
// to computeFingerprint and to shownAttributes, otherwise a change of it would be copied but not
// show in the fingerprint, or the reverse.
class SignImp : public VyreImpEnt {
public:
    bool computeFingerprint(std::int32_t, std::uint64_t& fingerprint) const override {
        VyreFingerprintBuilder builder;
        builder.add(attributes()->getDouble(kHeight));
        builder.add(attributes()->getString(kText));
        builder.add(attributes()->getInt(kPosts));
        fingerprint = builder.hash();
        return true;
    }
    void copyAttributes(const VyreDbEntity& from) {
        // An attribute that the source doesn't have is skipped, so this sign keeps its own value.
        for (const std::uint32_t id : shownAttributes) {
            VyreAttribute value(id);
            if (from.impForRead()->attributes()->getAttribute(value)) setAttribute(value);
        }
    }
    bool updateFromDataReferenceSource(OxDbObject* source) override {
        // The cast gives null for a null source and for an object of another class. Then nothing
        // is copied, and only the base class handles the source.
        if (const auto* const shown = dynamic_cast<const VyreDbEntity*>(source)) {
            copyAttributes(*shown);
            allowUpdateFromSource();
        }
        return VyreImpEnt::updateFromDataReferenceSource(source);
    }
};

class Sign : public VyreDbBridgeImpl<VyreDbEntity, SignImp> {
    VYRE_DECLARE_CLASS(Sign);
};
VYRE_DEFINE_CLASS(Sign, VyreDbEntity, .creator = oxrxCreate<Sign>, .dxfName = u"SIGN")

namespace {

struct Shortcut {
    VyreDataShortcutKey key;
    VyreDataShortcutValue value;
};

std::vector<Shortcut> makeShortcuts(const char16_t* folder) {
    std::vector<Shortcut> shortcuts(10000);
    // 7919 and 10,000 have no common factor, so each number from 0 to 9,999 comes up exactly once:
    // 0, 7919, 5838 and so on. The largest product is about 79 million, which fits into an int.
    for (int i = 0; i < std::ssize(shortcuts); ++i) {
        auto& [key, value] = shortcuts[i];
        // Mix the order, so that the shortcuts aren't added sorted.
        const int number = i * 7919 % 10000;
        key.shortcutFile.Format(u"%s\\Project %d\\Project Data\\Alignments\\Road %d.xml", folder, number / 100, number);
        key.objectType = u"VyreDbAlignment";
        // Each hundred numbers share a project and a master file. Number 7919, for example, lies
        // in project 79 with master file 79 and handle 7920. Adding 1 keeps the handle of number 0
        // from being zero.
        key.masterFileId = number / 100;
        key.handle = OxDbHandle(number + 1);
        // The last eight characters serve as the name: "7919.xml" for road 7919, but "ad 5.xml"
        // for road 5.
        value.setObjectName(key.shortcutFile.Right(8));
        value.setSourceFileName(u"C:\\Geoforma Projects\\Plan.dwg");
        value.setHandle(key.handle);
    }
    return shortcuts;
}

void measure(const char* name, const char16_t* folder) {
    const std::vector<Shortcut> all = makeShortcuts(folder);
    std::vector<VyreDataShortcutKey> wanted;
    for (int i = 0; i < 1000; ++i) {
        wanted.push_back(all[i * 10].key);
        // A tenth of the wanted keys get a path that no shortcut has. Their master file, handle
        // and type stay the same, so findValue has to recognize them by these.
        if (i % 10 == 0) wanted.back().shortcutFile += u".moved";
    }

    bench::pair(
        name, 30,
        [&] {
            VyreDataShortcuts shortcuts;
            for (const auto& [key, value] : all) shortcuts.addShortcut(key, value);
            int found = 0;
            for (const VyreDataShortcutKey& key : wanted) found += shortcuts.findValue(key, false) != nullptr;
            // All 1,000 must be found, including the 100 with a changed path.
            if (found != std::ssize(wanted)) std::abort();
        },
        [&] {
            std::map<std::pair<CString, CString>, VyreDataShortcutValue> map;
            for (const auto& [key, value] : all) map.emplace(std::pair(key.shortcutFile, key.objectType), value);
            int found = 0;
            for (const VyreDataShortcutKey& key : wanted) found += map.contains({key.shortcutFile, key.objectType});
            // The map knows only path and type, so it misses the 100 changed paths and finds 1,000
            // * 9 / 10 = 900.
            if (found != std::ssize(wanted) * 9 / 10) std::abort();
        });
}

// Reads a project file with all shortcuts. The reference only parses the XML.
void measureProjectFile() {
    std::string text = "<ProjectInfo><Shortcuts>";
    // All entries name the same drawing and the same handle 7. Only the names of shortcut and
    // object tell them apart, and still all 10,000 have to be there after loading.
    for (const auto& [key, value] : makeShortcuts(u"$")) {
        text += "<Shortcut name=\"" + utf8Of(key.shortcutFile) + "\"><Criteria><File name=\"$\\Plan.dwg\"/>";
        text += "<Object type=\"VyreDbAlignment\" useType=\"true\" name=\"" + utf8Of(value.objectName());
        text += "\" useName=\"true\" handleHigh=\"0\" handleLow=\"7\" useHandle=\"true\"/></Criteria></Shortcut>";
    }
    text += "</Shortcuts></ProjectInfo>";
    const VyreFilename file(u"C:\\Geoforma Projects\\P\\project.xml");
    if (!file.prepareForWriting() || !writeWholeFile(file, text)) std::abort();
    bench::pair(
        "read a project file / only parse its XML", 10,
        [&] {
            VyreDataShortcuts shortcuts;
            // The folder and the project name P lead to the file that was written above. A result
            // other than zero means failure.
            if (shortcuts.loadProjectFile(VyreFilename(u"C:\\Geoforma Projects"), u"P")) std::abort();
            if (shortcuts.entries().size() != 10000) std::abort();
        },
        [&] {
            XmlDocument document = XmlDocument::create();
            if (!document.load(file)) std::abort();
        },
        bench::Clock::Wall);
}

// --- references ---

constexpr int sources = 10;

// Returns the id of a closed sign, so the caller can open it again. The number sets the values: 7
// gives a height of 0.07 and 7 % 3 = 1 post.
OxDbObjectId addSign(OxDbDatabase& drawing, int number) {
    auto* const sign = new Sign;
    sign->setDouble(kHeight, number * 0.01);
    sign->setString(kText, u"Caution: school");
    sign->setInt(kPosts, number % 3);
    OxDbObjectId id;
    transAddToModelSpace(id, sign, &drawing);
    sign->close();
    return id;
}

// A drawing whose signs show those of ten other drawings.
struct Plan {
    // The count should be a multiple of ten, because each source gets count / 10 signs. With
    // 1,000, references 0 to 99 show the first drawing, 100 to 199 the second. findReferences and
    // copyAttributes calculate with this grouping.
    explicit Plan(int count) {
        // The counter goes on across plans: the first uses drawings 1 to 10, the next 11 to 20.
        // Otherwise, a later plan would overwrite the files of an earlier one.
        static int made = 0;
        for (int source = 0; source < sources; ++source) {
            CString file;
            file.Format(u"C:\\Source %d.dwg", ++made);
            OxDbDatabase published(true, true);
            for (int i = 0; i < count / sources; ++i) {
                VyreDataShortcutKey key;
                // The handle identifies the sign within its drawing, and sourceDrawing below tells
                // which drawing that is.
                key.handle = addSign(published, i).handle();
                key.shortcutFile.Format(u"%s:Sign %d", file, i);
                key.objectType = u"Sign";
                key.sourceDrawing = file;
                // The references start with the values of number 0 and get those of their source
                // only through an update.
                references.push_back(addSign(drawing, 0));
                const SmartObject<Sign> reference(references.back(), OxDb::kForWrite);
                reference->setDataReferenceFlags(true, false, false);
                reference->setDataShortcutKey(key, false);
                handles.push_back(key.handle);
            }
            // The drawing is saved once all its signs are in it, because the update reads the file
            // and not this database.
            if (published.saveAs(file)) std::abort();
            files.push_back(file);
        }
        // This first update also brings the source drawings into the global cache, where
        // copyAttributes expects them.
        synchronize();
        undoMark(&drawing);
    }
    // The cache is shared by the whole program, so a plan has to give back its ten drawings
    // itself.
    ~Plan() {
        for (const CString& file : files) VyreDwgCacheReader::getInstance().releaseDatabase(file);
    }

    // Updates all references. Their flag is reset first, because references that are up to date would be skipped.
    void synchronize() {
        for (const OxDbObjectId id : references)
            OpenedObject<Sign>(id)->impForRead()->referenceKey()->isSynchronized = false;
        VyreDataShortcuts::synchronizeReferences(&drawing);
    }
    // Finds the reference that shows each shortcut. A look-up examines all references to signs with the same handle, so
    // these are found one after the other. Otherwise, the time would depend on how many signs fit into the cache.
    void findReferences() {
        const std::size_t count = references.size();
        for (std::size_t i = 0; i < count; ++i) {
            // Takes one reference from each source in turn. With 1,000 references, i = 0, 1, 2
            // gives 0, 100, 200, and i = 10 starts over with 1. The signs at the same place in
            // their drawings thus follow each other.
            const OxDbObjectId id = references[i % sources * (count / sources) + i / sources];
            const VyreDataShortcutKey key = *OpenedObject<Sign>(id)->dataShortcutKey();
            OxDbObjectId found;
            bool hasParent = false;
            VyreDataShortcuts::findReferenceOfShortcut(key, found, &drawing, hasParent, false);
            if (found != id) std::abort();
        }
    }
    void copyAttributes() {
        const VyreDatabaseGlobalCache& cache = VyreDwgCacheReader::getInstance().cache();
        for (std::size_t i = 0; i < references.size(); ++i) {
            // Gets the source from the position: reference 250 of 1,000 belongs to file 250 * 10 /
            // 1000 = 2.
            const auto source = cache.find(files[i * sources / references.size()]).drawing;
            OxDbObjectId shown;
            source->getOxDbObjectId(shown, false, handles[i]);
            const OpenedObject<Sign> from(shown), to(references[i], OxDb::kForWrite);
            to->impForWrite()->copyAttributes(*from);
        }
    }

    OxDbDatabase drawing{true, true};
    // references and handles run in parallel: handles[i] is the sign that references[i] shows.
    // files has one entry for each source drawing.
    std::vector<OxDbObjectId> references;
    std::vector<OxDbHandle> handles;
    std::vector<CString> files;
};

}  // namespace

int main() {
    const TestMachine machine;
    workingFolderState().workingFolder = VyreFilename(u"C:\\Geoforma Projects");
    measure("find shortcuts by local path / std::map", u"C:\\Geoforma Projects");
    measure("find shortcuts by document path / std::map", u"$");
    measureProjectFile();

    HostSession host;
    if (host.loadModule(fromMachinePath(builtFile("VyrevBase.mox")))) return 1;
    // The class is registered first and then included in the hierarchy. Both must happen before
    // addSign creates an object of it.
    Sign::rxInit();
    oxrxBuildClassHierarchy();
    {
        // The block ends the life of this plan, and with it its cached drawings, before the growth
        // measurement makes its own.
        Plan plan(1000);
        bench::pair(
            "update 1,000 references / copy their attributes", 20, [&] { plan.synchronize(); },
            [&] { plan.copyAttributes(); });
    }
    bench::growth<Plan>({{"update 100,000 references", [](Plan& plan) { plan.synchronize(); }},
                         {"find them by their shortcuts", [](Plan& plan) { plan.findReferences(); }}});
}
