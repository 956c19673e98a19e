#pragma once

#include <map>
#include <set>

#include "settings/tree/VyreDbTreeNode.h"

// The data that an editor needs while it works in a viewport. The fields aren't saved with the drawing. They exist only
// during the session, but their changes are recorded for undo.
class VyreViewportEditorData : public VyreTypedOpen<VyreViewportEditorData, VyreDbTreeNode> {
    VYRE_DECLARE_CLASS(VyreViewportEditorData);

    explicit VyreViewportEditorData(VyreAtom key = {}, OxDbObjectId firstId = {})
        : VyreTypedOpen(key), firstId_(firstId) {}

    OxDbObjectId getFirstId() const { return firstId_; }
    OxDbObjectId getViewportRecordId() const { return record_; }
    // Returns the number that was stored together with the viewport record. The record may have another number now.
    std::int16_t getViewportNumber() const { return number_; }
    void setFirstId(OxDbObjectId id) { change(id, record_, number_); }
    void setViewportRecord(OxDbObjectId record, std::int16_t number) { change(firstId_, record, number); }
    // Also stores the record's current number, or 0 if the object isn't a viewport record.
    void setViewportRecord(OxDbObjectId record);
    Quarn::ErrorStatus clear() {
        change({}, {}, 0);
        return Quarn::eOk;
    }

    virtual bool reserved40() const { return true; }
    virtual bool reserved41() const { return true; }
    virtual bool reserved42() const { return true; }
    virtual bool reserved43() const { return true; }

    // The node has no attributes of its own.
    bool setAttribute(const VyreAttribute&, const Key& = vyreDefaultAttributeKey) override { return false; }
    using VyreDbTreeNode::getAttrIds;
    void getAttrIds(KivULongList& ids, const Key& = vyreDefaultAttributeKey) const override { ids.rem_all(); }
    Quarn::ErrorStatus audit(OxDbAuditInfo*) override { return Quarn::eOk; }
    Quarn::ErrorStatus dwgInFieldsVersioned(OxDbDwgFiler* filer, int version) override;
    Quarn::ErrorStatus dwgOutFieldsVersioned(OxDbDwgFiler* filer, int version) const override;

private:
    void change(OxDbObjectId firstId, OxDbObjectId record, std::int16_t number);
    template <class Record>
    Quarn::ErrorStatus file(Record record);

    OxDbSoftPointerId firstId_, record_;
    std::int16_t number_ = 0;
};

// Stores the data of all editors in a drawing (VyreViewportEditorData). The key is the object that the editor works on,
// usually a viewport.
class VyreViewportEditorManager {
public:
    VyreViewportEditorManager() = default;
    explicit VyreViewportEditorManager(VyreDatabaseDataVyreBase&) {}
    virtual ~VyreViewportEditorManager() = default;

    // These return `eInvalidKey` if there is no such key.
    Quarn::ErrorStatus find(OxDbObjectId key, OxDbObjectId& data) const;
    Quarn::ErrorStatus remove(OxDbObjectId key) { return editors_.erase(key) ? Quarn::eOk : Quarn::eInvalidKey; }
    // Collects viewport records that have been erased or aren't shown any more, and those whose number has changed
    // since they were set.
    void collectChangedViewports(std::set<OxDbObjectId>& deleted, std::set<OxDbObjectId>& renumbered) const;

    // --- for the drawing that contains the key ---
    // Returns `eNullObjectId` if an id is null or the drawing has no product data, and `eInvalidKey` if the key already
    // has editor data, which is kept.
    static Quarn::ErrorStatus addEditorData(OxDbObjectId key, OxDbObjectId data);
    // These return `eNullObjectPointer` if the key is null or the drawing has no product data, and `eInvalidKey` if
    // there is no such key.
    static Quarn::ErrorStatus removeEditorData(OxDbObjectId key);
    static Quarn::ErrorStatus findEditorData(OxDbObjectId key, OxDbObjectId& data);
    // Uses the working drawing if `drawing` is null. Returns `eNullObjectPointer` if it has no product data.
    static Quarn::ErrorStatus collectFromDatabase(OxDbDatabase* drawing, std::set<OxDbObjectId>& deleted,
                                                  std::set<OxDbObjectId>& renumbered);

    // --- viewports with an editor: the keys of a drawing ---
    // Returns `eNullObjectPointer` if the drawing has no product data.
    static Quarn::ErrorStatus getViewportEditorIds(OxDbDatabase* drawing, std::set<OxDbObjectId>& ids);
    // Returns the null id if there is no editor.
    static OxDbObjectId getFirstViewportEditorId(OxDbDatabase* drawing);
    // Finds the viewport that a drawing context (ViewportScales.h) draws in. Returns false and sets `viewport` to null
    // if this viewport has no editor.
    static bool findViewportEditorOfContext(const OxRxObject* context, OxDbObjectId& viewport);

private:
    std::map<OxDbObjectId, OxDbObjectId> editors_;
};

// Finds the record with this number in the drawing's viewport table. `record` is set to null if there is none. The
// status only says whether the table could be opened.
Quarn::ErrorStatus findViewportRecordByNumber(OxDbDatabase* drawing, std::int32_t number, OxDbObjectId& record);
// Returns the number of the working drawing's current viewport, and sets `record` to its record. `searched` is set to
// true if the record had to be searched for by number. Returns 0x7FFFFFFF if there is no working drawing or it has no
// product data.
std::uint32_t getCurrentViewport(OxDbObjectId& record, bool& searched);
// Returns the null id if the drawing has no linetype of this name. If `load` is set, a missing linetype is first loaded
// from the host's linetype file.
OxDbObjectId getLinetypeId(const CString& name, OxDbDatabase* drawing, bool load);
