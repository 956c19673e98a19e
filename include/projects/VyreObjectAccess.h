#pragma once

#include <functional>
#include <memory>
#include <optional>

#include "database/OxDbDatabase.h"
#include "projects/base/DataReferenceScopes.h"
#include "projects/base/VyreDataShortcutKey.h"
#include "projects/base/VyreDataShortcutValue.h"

// Opens the source objects of data references, one after another:
//
//     VyreObjectAccess access(key, value);
//     OxDbObject* source = nullptr;
//     if (!access.openObject(source)) use(*source);  // closed by the next call, by `close` or by the destructor
//
// The source drawing is kept in memory until an object of another drawing is needed. If the source drawing is attached
// to the working drawing and its file hasn't changed, the attached drawing can be used, so that the file isn't read
// again. If it is detached, the source object is closed, and the next call reads the file.
class VyreObjectAccess {
public:
    VyreObjectAccess() { all_.push_back(this); }
    VyreObjectAccess(const VyreDataShortcutKey& key, const VyreDataShortcutValue& value) : VyreObjectAccess() {
        key_ = key;
        setDataShortcutValue(value);
    }
    // For callers that know the path of the source drawing and the object's handle.
    VyreObjectAccess(const CString& drawing, OxDbHandle object) : VyreObjectAccess() { source_ = {drawing, object}; }
    ~VyreObjectAccess() {
        close();
        std::erase(all_, this);
    }

    void setDataShortcutKey(const VyreDataShortcutKey& key);
    void setDataShortcutValue(const VyreDataShortcutValue& value);
    // Selects another object in the same drawing.
    void setSourceObject(OxDbHandle object) { source_->object = object; }
    // Decides whether an attached drawing may be used. The default is `VyreDataReferences::isUseXRefDb`.
    void setUseXRefDb(bool use) { useXRefDb_ = use; }
    // For callers that already have the source drawing. If `drawing` is null, the source drawing is found
    // automatically.
    void setSourceDrawing(OxDbDatabase* drawing) {
        if (given_ != drawing) close();
        given_ = drawing;
    }

    // Opens the object for read. If no value was set, uses the shortcut of the key, and fails with `eInvalidInput` if
    // there is none. After any failure, `object` is null.
    Quarn::ErrorStatus openObject(OxDbObject*& object);
    void closeObject() { object_.reset(); }
    void close();
    // Calls `close` for all objects of this class that use the drawing. Must be called before a drawing is closed or
    // detached.
    static void closeAllIn(const OxDbDatabase* drawing);

    // Returns whether the source drawing is attached to the working drawing. Drawings that are attached after the first
    // call aren't found.
    bool isXRefed();
    bool isValid();
    // Returns whether the source file is missing or has another time than the key's time stamp. An earlier time counts
    // too, because an old version of the file may have been restored.
    bool isSourceOutOfDate() const;
    // Returns null if the source drawing can't be read.
    OxDbDatabase* sourceDrawing() { return source_ && !findSource() ? drawing_ : nullptr; }
    // Returns the time at which the source drawing's file was written when it was read, or 0 if it can't be read.
    FILETIME sourceTime();

    // Opens each object in model space for read, and calls `callback` with it. Fails with `eKeyNotFound` if there is no
    // callback.
    using Callback = std::function<void(OxDbObject& object)>;
    static Quarn::ErrorStatus findObject(OxDbDatabase* drawing, const Callback& callback, bool openErased = false);

    // Until the returned pointer is destroyed, new objects of this class share their list of attached drawings. An
    // update creates one of them for each reference, and searching all blocks every time would take too long.
    [[nodiscard]] static std::shared_ptr<const void> shareAttachedBlocks();

private:
    struct Source {
        CString drawing;
        OxDbHandle object;
    };

    // The ids of the blocks for attached drawings.
    struct AttachedBlocks {
        // Returns the shared list, or a new one if none is shared at present.
        static std::shared_ptr<AttachedBlocks> sharedOrNew();
        const std::vector<OxDbObjectId>& in(const OxDbDatabase& drawing);
        static std::weak_ptr<AttachedBlocks> shared;

    private:
        OxDbObjectId table_;
        std::vector<OxDbObjectId> ids_;
    };

    OxDbDatabase* attachedSource();
    OxDbDatabase* unchangedAttachedSource();
    Quarn::ErrorStatus findSource();

    // All objects of this class that exist. They don't listen for closed drawings themselves: attaching a drawing
    // creates one of them for each reference in it, all within one notification, and the host only removes listeners
    // from its list after that. With 100,000 references, this would take several seconds.
    static std::vector<VyreObjectAccess*> all_;

    const VyreDataReferences processing_;
    VyreDataShortcutKey key_;
    std::optional<Source> source_;
    bool isSourceFromKey_ = false;  // whether `source_` was found by the key, because no value was set
    const std::shared_ptr<AttachedBlocks> attached_ = AttachedBlocks::sharedOrNew();
    bool useXRefDb_ = VyreDataReferences::isUseXRefDb();

    OxDbDatabase* given_ = nullptr;

    // The source drawing, if this object has read it.
    std::shared_ptr<OxDbDatabase> read_;
    OxDbDatabase* drawing_ = nullptr;  // in use: `read_`, `given_`, or an attached drawing
    std::optional<SmartObject<OxDbObject>> object_;
};

// Returns the full path from which the host has loaded an attached drawing. For any other drawing, returns its file
// name.
CString getDatabaseSourcePath(const OxDbDatabase* drawing);
