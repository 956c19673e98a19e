#pragma once

#include <vector>

#include "runtime/OxDbObjectId.h"
#include "text/CString.h"

// What is known of an object that a drawing publishes: where it is and how it looks.
//
// The use mask says which of its properties count. Setting a text to something uses it, setting it to nothing doesn't;
// so with the handle.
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
        kMadeFromKey = 1 << 30  // nobody published it: all there is stood in a reference's key
    };
    std::int32_t useMask() const { return useMask_; }
    bool uses(Use property) const { return useMask_ & property; }
    void setUse(Use property, bool used) { useMask_ = used ? useMask_ | property : useMask_ & ~property; }
    void setUseHandle(bool used) { setUse(kUseHandle, used); }

    // The drawing as it was published, and where the user's settings find it.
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

    // --- files on the document server that belong to the object: no two with the same id ---
    struct SourceItem {
        CString text;
        std::int64_t masterFileId = -1;
    };
    // The first one with an id stays.
    void addSourceItem(const SourceItem& item);
    void removeSourceItem(const SourceItem& item);
    void clearSourceItems() { sourceItems_.clear(); }
    bool getSourceItem(std::uint32_t index, SourceItem& item) const;

    bool getVisable() const { return isVisible; }
    void setVisable(bool visible) { isVisible = visible; }
    bool getLastValidateResult() const { return lastValidateResult; }
    void setLastValidateResult(bool result) { lastValidateResult = result; }

    // By the use masks, then by what the first one uses.
    friend bool operator<(const VyreDataShortcutValue& a, const VyreDataShortcutValue& b);

    // --- plain fields ---
    std::uint32_t version = 0;
    std::uint32_t color = 0;
    std::int32_t lineweight = 0;
    std::int64_t sourceDrawingMasterFileId = -1;
    OxDbHandle parentHandle;
    CString description;

    // The alignment that the object's own one was made from.
    std::int64_t alignmentGeometryMasterFileId = -1;
    CString parentAlignmentGeometryFileName;
    CString parentAlignmentShortcutName;
    OxDbHandle parentAlignmentGeometryHandle;

    bool isVisible = true;
    bool lastValidateResult = true;  // as the shortcut's file says
    bool isValid = false;            // as VyreDataShortcuts::validateAll has found out
    CString xmlFilePath;             // what the value was read from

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
