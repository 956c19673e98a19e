/*
 * Writes a drawing in one pass: the head, the info, sections of objects and the end mark. Each
 * object files its fields into a shared buffer and gets an entry with its offset, class number and
 * checksum. Once the buffer is large enough, the classes that are new since the last section are
 * written, then the entries and records, and both buffers are emptied. Class numbers and the
 * object count continue across sections. Errors must return before the final commit, which
 * completes the file.
 */
#include <unordered_map>

#include "database/ErasedOwners.h"
#include "database/GuardedCall.h"
#include "database/ObjectAccess.h"
#include "database/OxDbDatabase.h"
#include "database/OxDbProxy.h"
#include "drawings/DrawingFile.h"
#include "drawings/DrawingFileFormat.h"
#include "filers/DwgRecorder.h"
#include "machine/Files.h"

using namespace drawing_file;

namespace {

// The classes of the written objects, numbered in the order in which they occur.
class ClassTable {
public:
    // An object of the same class as the one before skips the proxy test and the lookup. A proxy
    // must not set `lastClass_`, because proxies of one class can have different original classes.
    std::uint32_t numberOf(const OxDbObject& object) {
        OxRxClass* const known = object.isA();
        if (known == lastClass_) return lastNumber_;
        if (const OxDbProxy* proxy = OxDbProxy::of(&object)) {
            const std::uint32_t number =
                numberOfKey(proxy->originalClass().get(), [&] { return *proxy->originalClass(); });
            // A damaged proxy whose original class has number 3 is filed with 0x80000003. The
            // reader takes the mark off again.
            return proxy->isDamaged() ? number | Entry::damagedMark : number;
        }
        lastClass_ = known;
        return lastNumber_ = numberOfKey(known, [&] { return describe(*known); });
    }

    // Returns the classes that were added since the last call.
    std::vector<FiledClass> takeNew() { return std::exchange(newClasses_, {}); }

private:
    static FiledClass describe(const OxRxClass& known) {
        return {known.name(),
                known.dxfName(),
                known.appName(),
                known.proxyFlags(),
                known.dwgVersion(),
                known.maintVersion(),
                known.isDerivedFrom(OxDbEntity::desc())};
    }

    template <class Describe>
    std::uint32_t numberOfKey(const void* key, Describe&& describe) {
        // The size is taken before the insertion, so the numbers run 0, 1, 2 in the order of
        // `newClasses_`. They must equal the positions at which the reader appends the classes. If
        // classes 0 to 4 are already written, the next new one gets 5, because `takeNew` doesn't
        // clear `numbers_`.
        const auto [at, isNew] = numbers_.try_emplace(key, static_cast<std::uint32_t>(numbers_.size()));
        if (isNew) newClasses_.push_back(describe());
        return at->second;
    }

    std::vector<FiledClass> newClasses_;
    std::unordered_map<const void*, std::uint32_t> numbers_;
    const OxRxClass* lastClass_ = nullptr;  // never the class of a proxy
    std::uint32_t lastNumber_ = 0;
};

// A section of objects is written when its records have reached this size in bytes.
constexpr std::size_t sectionSize = 1 << 20;

class DrawingFileWriter {
public:
    DrawingFileWriter(OxDbDatabase& drawing, const CString& path) : drawing_(drawing), file_(path) {}

    Quarn::ErrorStatus write() {
        writeBytes(bytesOf(Head()));
        DwgRecord info(DwgRecord::Ids::handles), lastInfo(DwgRecord::Ids::handles);
        if (const auto status = recordInfo(info)) return status;
        writeRecord(SectionName::info, info);
        if (const auto status = writeObjects()) return status;
        // Writing the objects may have changed the info. In that case, write it again.
        if (const auto status = recordInfo(lastInfo)) return status;
        if (lastInfo != info) writeRecord(SectionName::info, lastInfo);
        writeBytes(bytesOf(Section{SectionName::end, checksumOf(bytesOf(objectCount_)), objectCount_}));
        return file_.commit() ? Quarn::eOk : Quarn::eFileNotWritten;
    }

private:
    template <class T>
    static std::span<const std::byte> bytesOf(const T& value) {
        return std::as_bytes(std::span(&value, 1));
    }
    // `commit` reports failures.
    void writeBytes(std::span<const std::byte> bytes) {
        file_.write({reinterpret_cast<const char*>(bytes.data()), bytes.size()});
    }
    void writeRecord(SectionName name, const DwgRecord& record) {
        writeBytes(bytesOf(Section{name, checksumOf(record.bytes()), record.size()}));
        writeBytes(record.bytes());
    }

    // The next handle must come before the header, because `readInfo` reads them in this order.
    Quarn::ErrorStatus recordInfo(DwgRecord& record) {
        DwgRecorder recorder(record, OxDbDwgFiler::kFileFiler, &drawing_);
        FieldWriter fields(&recorder);
        fields.value(drawing_.objects().nextHandle());
        drawing_.header().fields(fields);
        return recorder.filerStatus();
    }

    Quarn::ErrorStatus writeObjects() {
        const ObjectStore& objects = drawing_.objects();
        DwgRecorder recorder(records_, OxDbDwgFiler::kFileFiler, &drawing_);
        // Entries follow the order of the store. Their handles must ascend, since the reader drops
        // an intact object that breaks the order and counts it as damage.
        ErasedOwners erased(drawing_);
        // Writing an object may add other objects. The loop then reaches them at its end.
        for (std::size_t i = 0; i < objects.size(); ++i) {
            const ObjectStore::Slot slot = *ObjectStore::slotOf(objects.idAt(i));
            if (!slot.object || slot.object->isErased() || erased.isErased(objects.idAt(i))) continue;
            if (!slot.object->isA()) return Quarn::eNotThatKindOfClass;  // its class isn't registered
            // Records of 100 and 60 bytes start at 0 and 100, and a third one at 160. No length is
            // stored, so nothing else may be added to `records_` between objects.
            const std::size_t start = records_.size();
            const ScopedReadAccess access(*slot.object);
            const auto status = slot.object->dwgOutFields(&recorder);
            if (status || recorder.filerStatus()) return status ? status : recorder.filerStatus();
            Entry& entry = entries_.emplace_back(slot.handle, start, classes_.numberOf(*slot.object), 0);
            // This must follow the class number, including its damage mark, because the checksum
            // covers both.
            entry.checksum = checksumOf(entry, records_.bytes().subspan(start));
            // Tested only after a complete object, so a record is never split and a section can
            // exceed the limit by part of its last record.
            if (records_.size() >= sectionSize)
                if (const auto failed = writeSection()) return failed;
        }
        // Writes the remaining objects. If there are none, this section just has a count of 0.
        return writeSection();
    }

    // Writes all objects that were added since the last section.
    Quarn::ErrorStatus writeSection() {
        // The classes must precede their objects, because the reader treats an object as damaged
        // if its class number isn't known yet.
        if (std::vector<FiledClass> classes = classes_.takeNew(); !classes.empty()) {
            DwgRecord record(DwgRecord::Ids::handles);
            DwgRecorder recorder(record, OxDbDwgFiler::kFileFiler, &drawing_);
            FieldWriter fields(&recorder);
            fields.value(static_cast<std::uint32_t>(classes.size()));
            for (FiledClass& filed : classes) filed.fields(fields);
            if (const auto status = recorder.filerStatus()) return status;
            writeRecord(SectionName::classes, record);
        }
        const std::uint64_t count = entries_.size();
        const auto entries = std::as_bytes(std::span(entries_));
        // The records are left out, so that damage to one of them affects only its own entry's
        // checksum and not the whole section.
        const std::uint32_t checksum = checksumOf(entries, checksumOf(bytesOf(count)));
        // Two entries with 160 bytes of records give 8 + 2 * 24 + 160 = 216 bytes.
        writeBytes(bytesOf(Section{SectionName::objects, checksum, sizeof count + entries.size() + records_.size()}));
        writeBytes(bytesOf(count));
        writeBytes(entries);
        writeBytes(records_.bytes());
        objectCount_ += count;
        // Both must be cleared together, because the offsets in the next section count from 0
        // again.
        entries_.clear();
        records_.clear();
        return Quarn::eOk;
    }

    OxDbDatabase& drawing_;
    ReplacementFile file_;
    ClassTable classes_;
    std::vector<Entry> entries_;
    DwgRecord records_{DwgRecord::Ids::handles};
    std::uint64_t objectCount_ = 0;
};

}  // namespace

Quarn::ErrorStatus writeDrawingFile(OxDbDatabase& drawing, const CString& path) {
    return guardedCall([&] {
        removeAbandonedFiles(path);
        return DrawingFileWriter(drawing, path).write();
    });
}
