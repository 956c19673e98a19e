#include <cstring>

#include "database/GuardedCall.h"
#include "database/OxDbAuditInfo.h"
#include "database/OxDbDatabase.h"
#include "database/OxDbProxy.h"
#include "drawings/DrawingFile.h"
#include "drawings/DrawingFileContent.h"
#include "filers/DwgPlayer.h"
#include "machine/Files.h"

namespace {

// Objects may access other objects while they are read, which reads these first. This limit prevents a file from
// exhausting the stack.
constexpr int deepestReading = 1000;

// Reads the objects of a file into an empty drawing.
class DrawingFileReader : public ObjectLoader {
public:
    // If `audit` is null, reading ends at the first damage.
    DrawingFileReader(OxDbDatabase& drawing, std::string&& bytes, OxDbAuditInfo* audit)
        : drawing_(drawing), content_(std::move(bytes)), audit_(audit) {}

    Quarn::ErrorStatus read() {
        if (content_.damages) failOrCount(Quarn::eFileInternalErr, content_.damages);
        if (status_) return status_;
        // Create all ids first, because objects refer to each other.
        for (const Object& object : content_.objects) drawing_.objects().reserve(OxDbHandle(object.handle));
        readInfo();

        const Session session(*this);
        for (std::size_t i = 0; i < content_.objects.size() && !status_; ++i)
            if (!content_.objects[i].isTaken) readObject(content_.objects[i], drawing_.objects().idAt(i));
        // If a recovery finds no intact object, saving the drawing would replace the file by an empty one.
        if (!status_ && !hasIntactObject_ && audit_ && audit_->numErrors()) return Quarn::eFileInternalErr;
        return status_;
    }

    void load(OxDbObjectId id) override {
        const std::size_t index = content_.find(id.handle().value());
        if (index == content_.objects.size() || content_.objects[index].isTaken || status_) return;
        if (depth_ == deepestReading)
            failOrCount(Quarn::eFileInternalErr);
        else
            readObject(content_.objects[index], id);
    }

    OxRxClass* classOf(OxDbObjectId id) const override {
        const std::size_t index = content_.find(id.handle().value());
        if (index == content_.objects.size()) return nullptr;
        const Object& object = content_.objects[index];
        if (OxRxClass* loaded = loadedClassOf(object)) return loaded;
        return filedClassOf(object)->isEntity ? OxDbProxyEntity::desc() : OxDbProxyObject::desc();
    }

private:
    using Object = DrawingFileContent::Object;

    // While a file is read, its objects are read on demand, and nothing is recorded for undo.
    struct Session {
        explicit Session(DrawingFileReader& reader)
            : drawing(reader.drawing_), undoWasOff(drawing.isUndoRecordingDisabled()) {
            drawing.disableUndoRecording(true);
            drawing.objects().setLoader(&reader);
        }
        ~Session() {
            drawing.objects().setLoader(nullptr);
            drawing.disableUndoRecording(undoWasOff);
        }
        OxDbDatabase& drawing;
        const bool undoWasOff;
    };

    // Counts damage during a recovery; otherwise, ends the reading. Running out of memory always ends the reading.
    void failOrCount(Quarn::ErrorStatus status, int count = 1) {
        if (audit_ && status != Quarn::eOutOfMemory)
            audit_->errorsFound(count);
        else if (!status_)
            status_ = status;
    }

    void readInfo() {
        DwgPlayer player = playerOf(content_.info);
        FieldReader fields(&player);
        std::uint64_t nextHandle = 0;
        fields.value(nextHandle);
        const auto status = drawing_.header().fields(fields);
        if (status || nextHandle < drawing_.objects().nextHandle() || nextHandle > drawing_file::highestHandle)
            failOrCount(Quarn::eFileInternalErr);
        else
            drawing_.objects().raiseNextHandle(nextHandle);
    }

    void readObject(Object& object, OxDbObjectId id) {
        object.isTaken = true;
        ++depth_;
        bool isDamaged = object.staysProxy || !object.isWhole;
        Quarn::ErrorStatus status = Quarn::eMakeMeProxy;
        if (OxRxClass* loaded = loadedClassOf(object))
            if (auto made = create(*loaded)) status = readFields(id, std::move(made), object);
        if (status && status != Quarn::eMakeMeProxy) {
            failOrCount(status);
            isDamaged = true;
        }
        if (status && !status_) {
            std::unique_ptr<OxDbObject> proxy(OxDbProxy::make(filedClassOf(object), isDamaged));
            if (!proxy)
                failOrCount(Quarn::eOutOfMemory);
            else if (const auto proxyStatus = readFields(id, std::move(proxy), object); proxyStatus && !isDamaged)
                failOrCount(proxyStatus);
        }
        if (!isDamaged) hasIntactObject_ = true;
        --depth_;
    }

    // Gives the object to the drawing and reads its fields. Deletes an earlier object with the same id, whose fields
    // couldn't be read.
    Quarn::ErrorStatus readFields(OxDbObjectId id, std::unique_ptr<OxDbObject> object, const Object& filed) {
        const std::unique_ptr<OxDbObject> former(ObjectStore::slotOf(id)->object);
        OxDbObject* const reading = object.release();
        drawing_.objects().beginReading(id, reading);
        DwgPlayer player = playerOf(filed.record);
        const auto status = guardedCall([&] { return reading->dwgInFields(&player); });
        drawing_.objects().endReading(id);
        return status;
    }

    DwgPlayer playerOf(std::span<const std::byte> record) {
        return {record, DwgRecord::Ids::handles, OxDbDwgFiler::kFileFiler, &drawing_, audit_, &texts_};
    }

    // Returns null if the class doesn't create objects derived from `OxDbObject`. This isn't tested again for the class
    // that was used last.
    std::unique_ptr<OxDbObject> create(const OxRxClass& loaded) {
        std::unique_ptr<OxRxObject> made(loaded.create());
        if (!made && loaded.canCreateObjects()) failOrCount(Quarn::eOutOfMemory);
        if (&loaded != tested_ && !dynamic_cast<OxDbObject*>(made.get())) return nullptr;
        tested_ = &loaded;
        return std::unique_ptr<OxDbObject>(static_cast<OxDbObject*>(made.release()));
    }

    // Returns null if the object must be read as a proxy.
    OxRxClass* loadedClassOf(const Object& object) const {
        return object.isWhole && !object.staysProxy ? content_.classes[object.classNumber].loaded : nullptr;
    }
    std::shared_ptr<const FiledClass> filedClassOf(const Object& object) const {
        static const auto unknown = std::make_shared<const FiledClass>();
        return object.classNumber < content_.classes.size() ? content_.classes[object.classNumber].filed : unknown;
    }

    OxDbDatabase& drawing_;
    DrawingFileContent content_;
    OxDbAuditInfo* const audit_;
    RepeatedTexts texts_;
    const OxRxClass* tested_ = nullptr;
    bool hasIntactObject_ = false;
    int depth_ = 0;
    Quarn::ErrorStatus status_ = Quarn::eOk;
};

Quarn::ErrorStatus read(OxDbDatabase& drawing, const CString& path, OxDbAuditInfo* audit) {
    if (drawing.objects().size()) return Quarn::eInvalidInput;
    return guardedCall([&]() -> Quarn::ErrorStatus {
        if (!exists(path)) return Quarn::eFileNotFound;
        drawing_file::Head head;
        auto bytes = readWholeFile(path, {head.magic, sizeof head.magic});
        if (!bytes || bytes->size() < sizeof head) return Quarn::eFileInternalErr;
        std::memcpy(&head, bytes->data(), sizeof head);
        if (head.format != drawing_file::Head().format) return Quarn::eOtherFileFormat;
        return DrawingFileReader(drawing, std::move(*bytes), audit).read();
    });
}

}  // namespace

Quarn::ErrorStatus readDrawingFile(OxDbDatabase& drawing, const CString& path, bool recover) {
    OxDbAuditInfo audit;
    return read(drawing, path, recover ? &audit : nullptr);
}

Quarn::ErrorStatus recoverDrawingFile(OxDbDatabase& drawing, const CString& path, OxDbAuditInfo& audit) {
    return read(drawing, path, &audit);
}
