#pragma once

#include <map>
#include <set>

#include "settings/tree/VyreDbTreeNode.h"

// Says in which viewport an editor works. Other modules provide such editors. The fields of this class aren't saved in
// drawings, but undo restores them.
class VyreViewportEditorData : public VyreTypedOpen<VyreViewportEditorData, VyreDbTreeNode> {
    VYRE_DECLARE_CLASS(VyreViewportEditorData);

    explicit VyreViewportEditorData(VyreAtom key = {}, OxDbObjectId firstId = {})
        : VyreTypedOpen(key), firstId_(firstId) {}

    OxDbObjectId getFirstId() const { return firstId_; }
    OxDbObjectId getViewportRecordId() const { return record_; }
    // Returns the viewport's number as it was when `setViewportRecord` was called. The host may have renumbered the
    // viewport since then.
    std::int16_t getViewportNumber() const { return number_; }
    void setFirstId(OxDbObjectId id) { change(id, record_, number_); }
    void setViewportRecord(OxDbObjectId record, std::int16_t number) { change(firstId_, record, number); }
    // Stores the id of a viewport, which is an entry in the drawing's viewport table, and the viewport's current
    // number. If the id belongs to another kind of object, the stored number is 0.
    void setViewportRecord(OxDbObjectId record);
    Quarn::ErrorStatus clear() {
        change({}, {}, 0);
        return Quarn::eOk;
    }

    virtual bool reserved40() const { return true; }
    virtual bool reserved41() const { return true; }
    virtual bool reserved42() const { return true; }
    virtual bool reserved43() const { return true; }

    // This node can't store attributes.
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

// Lists the viewport editors of a drawing. The list has an entry for each object that an editor works on, usually a
// viewport. The entry contains the id of the editor's data (VyreViewportEditorData). While the data are erased, the
// object has no editor.
class VyreViewportEditorManager {
public:
    VyreViewportEditorManager() = default;
    explicit VyreViewportEditorManager(VyreDatabaseDataVyreBase&) {}
    virtual ~VyreViewportEditorManager() = default;

    // `find` and `remove` return `eInvalidKey` if the object `key` has no editor.
    Quarn::ErrorStatus find(OxDbObjectId key, OxDbObjectId& data) const;
    Quarn::ErrorStatus remove(OxDbObjectId key) { return editors_.erase(key) ? Quarn::eOk : Quarn::eInvalidKey; }
    // Finds out what has happened to the viewports of all editors. `deleted` receives the viewports that have been
    // erased or are no longer shown. `renumbered` receives those whose number has changed since `setViewportRecord` was
    // called.
    void collectChangedViewports(std::set<OxDbObjectId>& deleted, std::set<OxDbObjectId>& renumbered) const;

    // --- static functions, which find the drawing's list of editors themselves ---
    // Adds an editor for the object `key`. Returns `eInvalidKey` if this object already has an editor, and
    // `eNullObjectId` if an id is null or the module keeps no data for the drawing.
    static Quarn::ErrorStatus addEditorData(OxDbObjectId key, OxDbObjectId data);
    // Remove or find the editor of the object `key`. Return `eInvalidKey` if this object has no editor, and
    // `eNullObjectPointer` if `key` is null or the module keeps no data for the drawing.
    static Quarn::ErrorStatus removeEditorData(OxDbObjectId key);
    static Quarn::ErrorStatus findEditorData(OxDbObjectId key, OxDbObjectId& data);
    // Calls `collectChangedViewports` for a drawing, or for the working drawing if `drawing` is null. Returns
    // `eNullObjectPointer` if the module keeps no data for this drawing.
    static Quarn::ErrorStatus collectFromDatabase(OxDbDatabase* drawing, std::set<OxDbObjectId>& deleted,
                                                  std::set<OxDbObjectId>& renumbered);

    // --- viewports that have an editor ---
    // Adds all viewports of the drawing that have an editor to `ids`. Returns `eNullObjectPointer` if the module keeps
    // no data for the drawing.
    static Quarn::ErrorStatus getViewportEditorIds(OxDbDatabase* drawing, std::set<OxDbObjectId>& ids);
    // Returns the null id if no viewport of the drawing has an editor.
    static OxDbObjectId getFirstViewportEditorId(OxDbDatabase* drawing);
    // Returns whether the viewport that is being drawn has an editor. If so, `viewport` is set to this viewport,
    // otherwise to null. `context` is the object that graphics are drawn to (ViewportScales.h).
    static bool findViewportEditorOfContext(const OxRxObject* context, OxDbObjectId& viewport);

private:
    std::map<OxDbObjectId, OxDbObjectId> editors_;
};

// Finds the viewport with this number in the drawing's viewport table. Sets `record` to null if there is none; this
// isn't an error. The function fails only if the table can't be opened.
Quarn::ErrorStatus findViewportRecordByNumber(OxDbDatabase* drawing, std::int32_t number, OxDbObjectId& record);
// Returns the number of the current viewport in the working drawing, and sets `record` to its entry in the viewport
// table. Usually, the module remembers this entry. If it only remembers the number, it searches the table and sets
// `searched` to true. Returns 0x7FFFFFFF if there is no working drawing or the module keeps no data for it.
std::uint32_t getCurrentViewport(OxDbObjectId& record, bool& searched);
// Returns the linetype with this name, or the null id if the drawing has none. If `load` is set, a missing linetype is
// first loaded from the host's linetype file.
OxDbObjectId getLinetypeId(const CString& name, OxDbDatabase* drawing, bool load);
