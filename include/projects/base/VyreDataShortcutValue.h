#pragma once

#include <vector>

#include "runtime/OxDbObjectId.h"
#include "text/CString.h"

// Describes an object that a drawing publishes: its location and its appearance.
//
// The use mask tells which properties are used. A string is marked as used when it is set, unless it is empty. The
// handle is marked in the same way.
class VyreDataShortcutValue {
public:
    enum Use : std::int32_t {
        kUseFile = 1 << 0,
        kUseType = 1 << 1,
        kUseName = 1 << 2,
        kUseVersion = 1 << 3,
        kUseLayer = 1 << 4,
        kUseColor = 1 << 5,
        kUseLineweight = 1 << 6,
        kUseLineType = 1 << 7,
        kUseHandle = 1 << 8,
        kMadeFromKey = 1 << 30  // not published: created from a reference's key
    };
    std::int32_t useMask() const { return useMask_; }
    bool uses(Use property) const { return useMask_ & property; }
    void setUse(Use property, bool used) { useMask_ = used ? useMask_ | property : useMask_ & ~property; }
    void setUseHandle(bool used) { setUse(kUseHandle, used); }

    // `sourceFile` is the path of the drawing when the object was published. `getSourceFileName` also searches the
    // user's search folders.
    const CString& sourceFile() const { return sourceFile_; }
    CString getSourceFileName() const;
    void setSourceFileName(const CString& file) { set(kUseFile, sourceFile_, file); }
    const CString& objectType() const { return objectType_; }
    void setObjectType(const CString& type) { set(kUseType, objectType_, type); }
    const CString& objectName() const { return objectName_; }
    void setObjectName(const CString& name) { set(kUseName, objectName_, name); }
    const CString& layer() const { return layer_; }
    void setLayer(const CString& layer) { set(kUseLayer, layer_, layer); }
    const CString& lineType() const { return lineType_; }
    void setLineType(const CString& lineType) { set(kUseLineType, lineType_, lineType); }
    OxDbHandle handle() const { return handle_; }
    void setHandle(OxDbHandle handle) {
        handle_ = handle;
        setUseHandle(!handle.isNull());
    }

    // See getObjectTypeKind.
    std::int32_t getObjectKind() const;

    // --- files on the document server that belong to the object ---
    struct SourceItem {
        CString text;
        std::int64_t masterFileId = -1;
    };
    // If there already is an item with the same id, it is kept.
    void addSourceItem(const SourceItem& item);
    void removeSourceItem(const SourceItem& item);
    void clearSourceItems() { sourceItems_.clear(); }
    bool getSourceItem(std::uint32_t index, SourceItem& item) const;

    bool getVisable() const { return isVisible; }
    void setVisable(bool visible) { isVisible = visible; }
    bool getLastValidateResult() const { return lastValidateResult; }
    void setLastValidateResult(bool result) { lastValidateResult = result; }

    // Compares the use masks first, and then the properties that `a` uses.
    friend bool operator<(const VyreDataShortcutValue& a, const VyreDataShortcutValue& b);

    // --- plain fields ---
    std::uint32_t version = 0;
    std::uint32_t color = 0;
    std::int32_t lineweight = 0;
    std::int64_t sourceDrawingMasterFileId = -1;
    OxDbHandle parentHandle;
    CString description;

    // The alignment from which the object's own alignment was created.
    std::int64_t alignmentGeometryMasterFileId = -1;
    CString parentAlignmentGeometryFileName;
    CString parentAlignmentShortcutName;
    OxDbHandle parentAlignmentGeometryHandle;

    bool isVisible = true;
    bool lastValidateResult = true;  // from the shortcut's file
    bool isValid = false;            // set by `VyreDataShortcuts::validateAll`
    CString xmlFilePath;             // the file from which the value was read

private:
    void set(Use property, CString& field, const CString& text) {
        field = text;
        setUse(property, !text.IsEmpty());
    }

    std::int32_t useMask_ = 0;
    CString sourceFile_;
    CString objectType_, objectName_;
    CString layer_ = u"0";
    CString lineType_ = u"Continuous";
    OxDbHandle handle_;
    std::vector<SourceItem> sourceItems_;
};
