// Compares small objects in a drawing with plain structs and hash tables.
#include <memory>
#include <unordered_map>

#include "Pair.h"
#include "database/OxDbDatabase.h"
#include "database/OxDbObject.h"
#include "filers/DwgPlayer.h"
#include "filers/DwgRecorder.h"
#include "runtime/HostRuntime.h"

namespace {

// The program creates one set of database objects and one set of structs with the same fields,
// then puts both through the same operations: opening, searching, filing, changing and undoing.
// The measurements depend on their order, because the first fills the ids and the hash table, the
// write fills the records that the read consumes, and the edits leave behind what the undo takes
// back. Undo recording stays off until the edits begin.
constexpr int count = 100'000;

struct Plain {
    // The type of the record decides the direction: a FieldWriter stores the fields and a
    // FieldReader sets them. With one function for both, the order of reading can't drift from the
    // order of writing.
    template <class Record>
    void file(Record& record) {
        record.value(x);
        record.value(y);
        record.value(number);
        record.value(target);
    }

    double x = 1, y = 2;
    std::int32_t number = 3;
    OxDbSoftPointerId target;
};

class Small : public OxDbObject {
public:
    OXRX_DECLARE_MEMBERS(Small);
    Quarn::ErrorStatus dwgOutFields(OxDbDwgFiler* filer) const override {
        OxDbObject::dwgOutFields(filer);
        FieldWriter record(filer);
        // Writing is const here, while file can't be, because it also has to assign the fields
        // when it reads.
        const_cast<Plain&>(content).file(record);
        return record.status();
    }
    Quarn::ErrorStatus dwgInFields(OxDbDwgFiler* filer) override {
        // The fields of the base class come first, as in dwgOutFields. The filer delivers values
        // in sequence, so another order would mix them up.
        OxDbObject::dwgInFields(filer);
        FieldReader record(filer);
        content.file(record);
        return record.status();
    }

    Plain content;
};
OXRX_DEFINE_MEMBERS(Small)
const HostClasses classes{{u"Small", u"OxDbObject", oxrxCreate<Small>}};

}  // namespace

int main() {
    OxDbDatabase drawing(false);
    drawing.disableUndoRecording(true);
    std::vector<OxDbObjectId> ids(count);
    std::vector<std::unique_ptr<Plain>> plain(count);
    for (auto& p : plain) p = std::make_unique<Plain>();
    // The keys run from 1 to 100,000, the same numbers that the search by handle passes to the
    // drawing.
    std::unordered_map<std::uint64_t, Plain*> byNumber;
    bench::pair(
        "create 100,000 objects / structs on the heap", 1,
        [&] {
            for (OxDbObjectId& id : ids) {
                // Each object is closed right after it is added, because the later measurements
                // open it again by its id.
                auto* object = new Small;
                bench::keep(drawing.addOxDbObject(id, object));
                object->close();
            }
        },
        [&] {
            for (int i = 0; i < count; ++i) byNumber[i + 1] = new Plain;
        });

    bench::pair(
        "open and close 100,000 objects / hash table", 10,
        [&] {
            for (const OxDbObjectId id : ids) {
                OxDbObject* object = nullptr;
                bench::keep(oxdbOpenObject(object, id, OxDb::kForRead));
                object->close();
            }
        },
        [&] {
            for (int i = 0; i < count; ++i) bench::keep(byNumber.find(i + 1)->second->number);
        });
    bench::pair(
        "open and close one object 100,000 times / hash table", 10,
        [&] {
            // The same id is opened each time, so unlike the loop before, this one doesn't walk
            // through the memory of 100,000 objects.
            for (int i = 0; i < count; ++i) {
                OxDbObject* object = nullptr;
                bench::keep(oxdbOpenObject(object, ids[0], OxDb::kForRead));
                object->close();
            }
        },
        [&] {
            for (int i = 0; i < count; ++i) bench::keep(byNumber.find(1)->second->number);
        });
    bench::pair(
        "read 100,000 objects through OpenedObject / hash table", 10,
        [&] {
            for (const OxDbObjectId id : ids) bench::keep(OpenedObject<Small>(id)->content.number);
        },
        [&] {
            for (int i = 0; i < count; ++i) bench::keep(byNumber.find(i + 1)->second->number);
        });
    bench::pair(
        "find 100,000 objects by handle / hash table", 10,
        [&] {
            for (int i = 0; i < count; ++i) bench::keep(drawing.objects().find(OxDbHandle(i + 1)));
        },
        [&] {
            for (int i = 0; i < count; ++i) bench::keep(byNumber.find(i + 1)->second);
        });

    DwgRecord objects, structs;
    bench::pair(
        "write 100,000 objects to a filer / plain structs", 10,
        [&] {
            // Clearing first leaves exactly one complete pass in the record, however often this
            // runs. The read measurement below starts from that.
            objects.clear();
            DwgRecorder filer(objects, OxDbDwgFiler::kFileFiler, &drawing);
            for (const OxDbObjectId id : ids) ObjectStore::objectOf(id)->dwgOutFields(&filer);
        },
        [&] {
            structs.clear();
            DwgRecorder filer(structs, OxDbDwgFiler::kFileFiler, &drawing);
            FieldWriter record(&filer);
            for (const auto& p : plain) p->file(record);
        });
    bench::pair(
        "read 100,000 objects from a filer / plain structs", 10,
        [&] {
            DwgPlayer filer(objects, OxDbDwgFiler::kFileFiler, &drawing);
            // The objects are read in the order in which they were written, since each one takes
            // its fields from where the previous one stopped.
            for (const OxDbObjectId id : ids) ObjectStore::objectOf(id)->dwgInFields(&filer);
        },
        [&] {
            DwgPlayer filer(structs, OxDbDwgFiler::kFileFiler, &drawing);
            FieldReader record(&filer);
            for (const auto& p : plain) p->file(record);
        });

    // From here on changes are recorded, which the edits measure and the undo needs.
    drawing.disableUndoRecording(false);
    // With true, assertWriteEnabled is asked to record the whole object. With false, only the
    // class address is written to the undo filer, and nothing if there is no filer. Either step
    // comes before the number changes.
    const auto edit = [&](bool whole) {
        for (const OxDbObjectId id : ids) {
            const OpenedObject<Small> object(id, OxDb::kForWrite);
            object->assertWriteEnabled(whole);
            if (OxDbDwgFiler* undo = whole ? nullptr : object->undoFiler()) undo->writeAddress(Small::desc());
            ++object->content.number;
        }
        // One mark after each pass makes its 100,000 changes a single step for undo.
        undoMark(&drawing);
    };
    // The least that any undo needs: a copy of each struct from before the change.
    std::vector<std::unique_ptr<Plain>> kept;
    const auto editPlain = [&] {
        // The comma puts the copy before the increment, so kept holds the old number.
        for (const auto& p : plain) kept.push_back(std::make_unique<Plain>(*p)), ++p->number;
    };
    bench::pair(
        "change 100,000 objects with undo / copy structs (at most 5)", 3, [&] { edit(true); }, editPlain);
    bench::pair(
        "change single fields with undo / copy structs (at most 6)", 3, [&] { edit(false); }, editPlain);
    bench::pair(
        "undo 100,000 changes / copy structs back (at most 12)", 3, [&] { undo(&drawing); },
        [&] {
            // Both sides run backwards: the last copy belongs to plain[99,999], the one before it
            // to plain[99,998]. If several passes were kept, this takes back the latest. It needs
            // at least 100,000 copies, which the edits above have left.
            for (std::size_t i = count; i-- > 0; kept.pop_back()) *plain[i] = *kept.back();
        });
    std::printf("bytes of an object without fields: %zu\n", sizeof(OxDbObject));
}
