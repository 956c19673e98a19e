// Saves and reads drawings of small objects. For comparison, plain structs with the same values are written through the
// same filer, and the file is also flushed to disk once. Further measurements show what must not grow faster than the
// drawing: emptying a dictionary, undoing that, and copying objects to another drawing.
#include <fcntl.h>
#include <unistd.h>

#include "Pair.h"
#include "database/OxDbDatabase.h"
#include "database/OxDbDictionary.h"
#include "database/OxDbIdMapping.h"
#include "database/OxDbObject.h"
#include "drawings/DrawingFile.h"
#include "filers/DwgPlayer.h"
#include "filers/DwgRecorder.h"
#include "machine/Files.h"
#include "machine/Paths.h"
#include "machine/TestMachine.h"
#include "runtime/HostRuntime.h"

namespace {

struct Values {
    std::int32_t number = 0;
    bool isOpen = true;
    double size = 0.5;
    OxGePoint3d place;
    CString name;
    OxDbHardPointerId partner;

    // One list of fields serves writing and reading, depending on whether a FieldWriter or a
    // FieldReader is passed. Its order is the layout of the record, so a field added here is
    // written and read at the same place.
    template <class Fields>
    void fields(Fields record) {
        record.value(number);
        record.value(isOpen);
        record.value(size);
        record.value(place);
        record.value(name);
        record.value(partner);
    }
};

// Number 3 gives isOpen = true, size 0.3, place (3, 2, 3) and the name "Part 3". `partner` stays
// empty until fill() sets it.
Values valuesOf(int number) {
    Values values{number, number % 3 == 0, number * 0.1, {1.0 * number, 2, 3}, {}, {}};
    values.name.Format(u"Part %d", number);
    return values;
}

class Part : public OxDbObject {
public:
    OXRX_DECLARE_MEMBERS(Part);

    // The base class files its part first, and dwgInFields() keeps the same order. A status other
    // than zero ends the filing before any of our own fields.
    Quarn::ErrorStatus dwgOutFields(OxDbDwgFiler* filer) const override {
        if (const auto status = OxDbObject::dwgOutFields(filer)) return status;
        // fields() can't be const, because it also fills the values when reading. Hence the cast.
        const_cast<Part*>(this)->values.fields(FieldWriter(filer));
        return filer->filerStatus();
    }
    Quarn::ErrorStatus dwgInFields(OxDbDwgFiler* filer) override {
        if (const auto status = OxDbObject::dwgInFields(filer)) return status;
        values.fields(FieldReader(filer));
        return filer->filerStatus();
    }

    Values values;
};
OXRX_DEFINE_MEMBERS(Part)
const HostClasses classes{{u"Part", u"OxDbObject", oxrxCreate<Part>}};

constexpr char16_t drawingPath[] = u"C:\\drawing.dwg";
constexpr char16_t plainPath[] = u"C:\\plain.bin";

// Aborts in every build, unlike assert(), so a failed step can't pass for a fast one.
void require(bool isDone) {
    if (!isDone) std::abort();
}

void fill(OxDbDatabase& drawing, int count) {
    // Keeps the creation of the objects out of the undo records.
    drawing.disableUndoRecording(true);
    OxDbObjectId former;
    for (int i = 0; i < count; ++i) {
        auto* part = new Part;
        part->values = valuesOf(i);
        // Has to come before addOxDbObject(), which replaces `former` with the id of this part.
        // The first part thus has no partner, and each later one points to the part before it.
        part->values.partner = former;
        part->setOwnerId(drawing.namedObjectsDictionaryId());
        require(drawing.addOxDbObject(former, part) == Quarn::eOk);
        part->close();
    }
}

using Plain = std::vector<std::unique_ptr<Values>>;

void writePlain(const Plain& structs) {
    constexpr std::size_t piece = 1 << 18;  // a single record for all would keep allocating new memory
    DwgRecord record;
    DwgRecorder recorder(record, OxDbDwgFiler::kFileFiler);
    const int file = open(toMachinePath(plainPath).c_str(), O_CREAT | O_TRUNC | O_WRONLY, 0600);
    const auto writeOut = [&] {
        // write() may store fewer bytes than asked for; that counts as a failure here instead of
        // being continued.
        require(write(file, record.bytes().data(), record.size()) == static_cast<ssize_t>(record.size()));
        record.clear();
    };
    for (const auto& values : structs) {
        values->fields(FieldWriter(&recorder));
        // A piece is written once it has passed 262,144 bytes, so structs are never split between
        // two writes.
        if (record.size() > piece) writeOut();
    }
    // Writes the rest. If nothing is left, write() returns 0, which equals the size.
    writeOut();
    require(fsync(file) == 0 && close(file) == 0);
}

void readPlain(int count) {
    const int file = open(toMachinePath(plainPath).c_str(), O_RDONLY);
    // lseek() leaves the position at the end, but pread() takes its own offset and so still reads
    // from the start.
    const auto size = static_cast<std::size_t>(lseek(file, 0, SEEK_END));
    DwgRecord record;
    require(pread(file, record.extend(size), size, 0) == static_cast<ssize_t>(size) && close(file) == 0);
    DwgPlayer player(record, OxDbDwgFiler::kFileFiler);
    Plain structs;
    // The file holds no count, so `count` has to be the number of structs that writePlain() wrote.
    for (int i = 0; i < count; ++i) structs.emplace_back(std::make_unique<Values>())->fields(FieldReader(&player));
    require(player.filerStatus() == Quarn::eOk);
}

void readDrawing(const char16_t* path) {
    OxDbDatabase drawing(false);
    require(readDrawingFile(drawing, path, false) == Quarn::eOk);
}

void measure(int count, int rounds) {
    OxDbDatabase drawing(true);
    fill(drawing, count);
    Plain structs;
    for (int i = 0; i < count; ++i) structs.push_back(std::make_unique<Values>(valuesOf(i)));

    const std::string objects = std::to_string(count) + " objects";
    // Wall-clock time, because waiting for the disk doesn't show up in processor time. This step
    // also leaves the two files that the next one reads.
    bench::pair(
        "save " + objects + " / plain structs (at most 2.5)", rounds,
        [&] { require(writeDrawingFile(drawing, drawingPath) == Quarn::eOk); }, [&] { writePlain(structs); },
        bench::Clock::Wall);
    bench::pair(
        "read " + objects + " / plain structs", rounds, [&] { readDrawing(drawingPath); }, [&] { readPlain(count); },
        bench::Clock::Wall);
}

// Compares a large drawing with a small one. Both are read in turns, because the machine's speed changes over time.
void measureGrowth() {
    constexpr char16_t smallPath[] = u"C:\\small.dwg";
    for (const auto& [path, count] : {std::pair(smallPath, 100'000), {drawingPath, 1'000'000}}) {
        OxDbDatabase drawing(true);
        fill(drawing, count);
        require(writeDrawingFile(drawing, path) == Quarn::eOk);
    }
    // Ten times the objects should take about ten times as long; the limit of 12 leaves a little
    // room.
    bench::pair(
        "read 1,000,000 objects / 100,000 (at most 12)", 10, [&] { readDrawing(drawingPath); },
        [&] { readDrawing(smallPath); }, bench::Clock::Wall);
}

void measureDictionary(int count) {
    // Larger than any real time, so the first round always replaces it.
    double filling = 1e300, emptying = 1e300, undoing = 1e300, redoing = 1e300, again = 1e300;
    std::vector<CString> names(count);
    for (int i = 0; i < count; ++i) names[i].Format(u"Entry %d", i);
    for (int round = 0; round < 3; ++round) {
        OxDbDatabase drawing(true);
        const OpenedObject<OxDbDictionary> dictionary(drawing.namedObjectsDictionaryId(), OxDb::kForWrite);
        // Ends with an undo mark, which makes each filling a step of its own for undo().
        const auto fill = [&] {
            OxDbObjectId id;
            for (const CString& name : names) {
                auto* part = new Part;
                require(dictionary->setAt(name, part, id) == Quarn::eOk);
                part->close();
            }
            undoMark(&drawing);
        };
        // Keeps the shortest time of the three rounds, which is disturbed least by other work on
        // the machine.
        const auto least = [](double& best, auto&& work) { best = std::min(best, bench::seconds(work)); };
        least(filling, fill);
        least(emptying, [&] {
            for (const CString& name : names) require(dictionary->remove(name) == Quarn::eOk);
            undoMark(&drawing);
        });
        // Every step needs the state the former one left: undo() brings the entries back, redo()
        // removes them again, and the second filling then meets a dictionary that had been full
        // before.
        least(undoing, [&] { require(undo(&drawing)); });
        least(redoing, [&] { require(redo(&drawing)); });
        least(again, fill);
        // Undo both, so that the next round starts with a dictionary that has no entries left.
        require(undo(&drawing) && undo(&drawing) && dictionary->numEntries() >= names.size());
    }
    const std::string entries = std::to_string(count) + " entries";
    bench::print("empty a dictionary of " + entries + " / fill it", emptying, filling);
    bench::print("undo emptying it / fill it", undoing, filling);
    bench::print("redo emptying it / fill it", redoing, filling);
    bench::print("fill it again / fill it", again, filling);
}

void measureCopies() {
    struct Copy {
        // Filling happens in the constructor, so the function given to growth() only copies.
        explicit Copy(int count) {
            // A new drawing already has objects of its own. Only those added by fill() get into
            // `ids`.
            const std::size_t first = source.objects().size();
            fill(source, count);
            for (std::size_t i = first; i < source.objects().size(); ++i) ids.append(source.objects().idAt(i));
        }
        OxDbDatabase source{true}, target{true};
        OxArray<OxDbObjectId> ids;
    };
    bench::growth<Copy>({{"copy 100,000 objects to a drawing", [](Copy& copy) {
                              OxDbIdMapping map;
                              require(copy.source.wblockCloneObjects(copy.ids, copy.target.namedObjectsDictionaryId(),
                                                                     map, OxDb::kKeepPresent) == Quarn::eOk);
                          }}});
}

}  // namespace

int main() {
    const TestMachine machine;
    measure(100'000, 20);
    measure(1'000'000, 5);
    measureGrowth();
    measureDictionary(100'000);
    measureCopies();
}
