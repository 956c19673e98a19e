#include <unordered_map>

#include "database/ObjectAccess.h"
#include "database/OxDbDatabase.h"
#include "database/OxDbProxy.h"
#include "filers/DrawingFileFormat.h"
#include "filers/DwgRecorder.h"
#include "filers/GuardedCall.h"
#include "host/DrawingLife.h"
#include "machine/Files.h"

using namespace drawing_file;

namespace {

// The classes of the filed objects, numbered in the order in which they come up.
class ClassTable {
public:
    std::uint32_t numberOf(const OxDbObject& object) {
        OxRxClass* const known = object.isA();
        if (known == lastClass_) return lastNumber_;
        if (const OxDbProxy* proxy = OxDbProxy::of(&object)) {
            const std::uint32_t number =
                numberOfKey(proxy->originalClass().get(), [&] { return *proxy->originalClass(); });
            return proxy->isDamaged() ? number | Entry::damagedMark : number;
        }
        lastClass_ = known;
        return lastNumber_ = numberOfKey(known, [&] { return describe(*known); });
    }

    Quarn::ErrorStatus writeTo(OxDbDwgFiler& filer) {
        FieldWriter fields(&filer);
        fields.value(static_cast<std::uint32_t>(classes_.size()));
        for (FiledClass& filed : classes_) filed.fields(fields);
        return fields.status();
    }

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
        const auto [at, isNew] = numbers_.try_emplace(key, static_cast<std::uint32_t>(classes_.size()));
        if (isNew) classes_.push_back(describe());
        return at->second;
    }

    std::vector<FiledClass> classes_;
    std::unordered_map<const void*, std::uint32_t> numbers_;
    const OxRxClass* lastClass_ = nullptr;  // never a proxy's
    std::uint32_t lastNumber_ = 0;
};

class DrawingFileWriter {
public:
    explicit DrawingFileWriter(OxDbDatabase& drawing) : drawing_(drawing) {}

    Quarn::ErrorStatus write(const CString& path) {
        if (const auto status = fileObjects()) return status;
        if (const auto status = fileClasses()) return status;
        if (const auto status = fileInfo()) return status;

        const std::uint64_t count = entries_.size();
        const std::uint64_t objectsSize = sizeof count + std::as_bytes(std::span(entries_)).size() + records_.size();
        const auto entriesChecksum = checksumOf(std::as_bytes(std::span(entries_)), checksumOf(bytesOf(count)));
        const Head head;
        const Section info = sectionOf(SectionName::info, info_);
        const Section classes = sectionOf(SectionName::classes, classes_);
        const Section objects{SectionName::objects, entriesChecksum, objectsSize};
        const Section end{SectionName::end, checksumOf(bytesOf(count)), count};
        const bool isWritten = writeWholeFile(
            path, {textOf(bytesOf(head)), textOf(bytesOf(info)), textOf(info_.bytes()), textOf(bytesOf(classes)),
                   textOf(classes_.bytes()), textOf(bytesOf(objects)), textOf(bytesOf(count)),
                   textOf(std::as_bytes(std::span(entries_))), textOf(records_.bytes()), textOf(bytesOf(end))});
        return isWritten ? Quarn::eOk : Quarn::eFileNotWritten;
    }

private:
    template <class T>
    static std::span<const std::byte> bytesOf(const T& value) {
        return std::as_bytes(std::span(&value, 1));
    }
    static std::string_view textOf(std::span<const std::byte> bytes) {
        return {reinterpret_cast<const char*>(bytes.data()), bytes.size()};
    }
    static Section sectionOf(SectionName name, const DwgRecord& record) {
        return {name, checksumOf(record.bytes()), record.size()};
    }

    Quarn::ErrorStatus fileObjects() {
        const ObjectStore& objects = drawing_.objects();
        DwgRecorder recorder(records_, OxDbDwgFiler::kFileFiler, &drawing_);
        entries_.reserve(objects.size());
        // A writer may add objects; they come at the end.
        for (std::size_t i = 0; i < objects.size(); ++i) {
            const ObjectStore::Slot slot = *ObjectStore::slotOf(objects.idAt(i));
            if (!slot.object || slot.object->isErased()) continue;
            const std::size_t start = records_.size();
            const ScopedReadAccess access(*slot.object);
            const auto status = slot.object->dwgOutFields(&recorder);
            if (status || recorder.filerStatus()) return status ? status : recorder.filerStatus();
            Entry& entry = entries_.emplace_back(slot.handle, start, classTable_.numberOf(*slot.object), 0);
            entry.checksum = checksumOf(entry, records_.bytes().subspan(start));
        }
        return Quarn::eOk;
    }

    Quarn::ErrorStatus fileClasses() {
        DwgRecorder recorder(classes_, OxDbDwgFiler::kFileFiler, &drawing_);
        return classTable_.writeTo(recorder);
    }

    Quarn::ErrorStatus fileInfo() {
        DwgRecorder recorder(info_, OxDbDwgFiler::kFileFiler, &drawing_);
        FieldWriter fields(&recorder);
        fields.value(drawing_.objects().nextHandle());
        return drawing_.header().fields(fields);
    }

    OxDbDatabase& drawing_;
    ClassTable classTable_;
    DwgRecord info_{DwgRecord::Ids::handles};
    DwgRecord classes_{DwgRecord::Ids::handles};
    std::vector<Entry> entries_;
    DwgRecord records_{DwgRecord::Ids::handles};
};

}  // namespace

Quarn::ErrorStatus writeDrawingFile(OxDbDatabase& drawing, const CString& path) {
    return guardedCall([&] { return DrawingFileWriter(drawing).write(path); });
}
