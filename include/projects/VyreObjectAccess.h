#pragma once

#include <functional>
#include <memory>
#include <optional>

#include "database/OxDbDatabase.h"
#include "projects/base/DataReferenceScopes.h"
#include "projects/base/VyreDataShortcutKey.h"
#include "projects/base/VyreDataShortcutValue.h"

// Opens the published objects behind data references, one after the other:
//
//     VyreObjectAccess access(key, value);
//     OxDbObject* source = nullptr;
//     if (!access.openObject(source)) use(*source);  // closed by the next call, `close` or the end
//
// The source drawing stays at hand until another one is needed. It may be one that is attached to the working drawing,
// and already in memory so, as long as its file stays the same.
class VyreObjectAccess {
public:
    VyreObjectAccess() = default;
    VyreObjectAccess(const VyreDataShortcutKey& key, const VyreDataShortcutValue& value) : key_(key) {
        setDataShortcutValue(value);
    }
    // For whoever knows where the source is.
    VyreObjectAccess(const CString& drawing, OxDbHandle object) : source_({drawing, object}) {}
    ~VyreObjectAccess() { close(); }

    void setDataShortcutKey(const VyreDataShortcutKey& key) { key_ = key; }
    void setDataShortcutValue(const VyreDataShortcutValue& value);
    // Another one in the same drawing.
    void setSourceObject(OxDbHandle object) { source_->object = object; }
    // At first as `VyreDataReferences::isUseXRefDb` says.
    void setUseXRefDb(bool use) { useXRefDb_ = use; }
    // For whoever has the source drawing at hand; null: the access finds it.
    void setSourceDrawing(OxDbDatabase* drawing) {
        if (given_ != drawing) close();
        given_ = drawing;
    }

    // For read. Without a value the key's shortcut is looked up; `eInvalidInput` when there is none. After a failure
    // `object` is null.
    Quarn::ErrorStatus openObject(OxDbObject*& object);
    void closeObject() { object_.reset(); }
    void close();

    // Whether the source drawing is attached to the working one.
    bool isXRefed();
    bool isValid();
    // The source file is gone, or is another one than at the key's time stamp: an older one may have come back.
    bool isSourceOutOfDate() const;
    // Null when it can't be read.
    OxDbDatabase* sourceDrawing() { return source_ && !findSource() ? drawing_ : nullptr; }
    // When the file was written that the source drawing shows. 0 when it can't be read.
    FILETIME sourceTime();

    // Calls back for each object of the model space, open for read. `eKeyNotFound` without a callback.
    using Callback = std::function<void(OxDbObject& object)>;
    static Quarn::ErrorStatus findObject(OxDbDatabase* drawing, const Callback& callback, bool openErased = false);

private:
    struct Source {
        CString drawing;
        OxDbHandle object;
    };

    // The blocks of attached drawings. All accesses that live at a time share what the first has found: a run over the
    // references of a drawing makes one for each, and a table of blocks may be long.
    struct AttachedBlocks {
        static std::shared_ptr<AttachedBlocks> shared();
        const std::vector<OxDbObjectId>& in(const OxDbDatabase& drawing);

    private:
        OxDbObjectId table_;
        std::vector<OxDbObjectId> ids_;
    };

    OxDbDatabase* attachedSource();
    OxDbDatabase* unchangedAttachedSource();
    Quarn::ErrorStatus findSource();

    const VyreDataReferences processing_;
    VyreDataShortcutKey key_;
    std::optional<Source> source_;
    const std::shared_ptr<AttachedBlocks> attached_ = AttachedBlocks::shared();
    bool useXRefDb_ = VyreDataReferences::isUseXRefDb();

    OxDbDatabase* given_ = nullptr;

    // The source drawing, once it's found.
    std::shared_ptr<OxDbDatabase> read_;
    OxDbDatabase* drawing_ = nullptr;  // that one, the given or an attached one
    std::optional<SmartObject<OxDbObject>> object_;
};

// The full path that the host has loaded an attached drawing from, else the drawing's file.
CString getDatabaseSourcePath(const OxDbDatabase* drawing);
