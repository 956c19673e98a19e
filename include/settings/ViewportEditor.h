#pragma once

#include <map>
#include <set>

#include "settings/tree/VyreDbTreeNode.h"

// What an editor works on in a viewport. Drawings keep none of it: it lasts as long as the session, with its undo.
class VyreViewportEditorData : public VyreTypedOpen<VyreViewportEditorData, VyreDbTreeNode> {
    VYRE_DECLARE_CLASS(VyreViewportEditorData);

    explicit VyreViewportEditorData(VyreAtom key = {}, OxDbObjectId firstId = {})
        : VyreTypedOpen(key), firstId_(firstId) {}

    OxDbObjectId getFirstId() const { return firstId_; }
    OxDbObjectId getViewportRecordId() const { return record_; }
    // That the record had when it was set.
    std::int16_t getViewportNumber() const { return number_; }
    void setFirstId(OxDbObjectId id) { change(id, record_, number_); }
    void setViewportRecord(OxDbObjectId record, std::int16_t number) { change(firstId_, record, number); }
    // With the record's present number; 0 for any other object.
    void setViewportRecord(OxDbObjectId record);
    Quarn::ErrorStatus clear() {
        change({}, {}, 0);
        return Quarn::eOk;
    }

    virtual bool reserved40() const { return true; }
    virtual bool reserved41() const { return true; }
    virtual bool reserved42() const { return true; }
    virtual bool reserved43() const { return true; }

    // It has no attributes of its own.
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

// The editors of a drawing: what each works on, by the object that it belongs to.
class VyreViewportEditorManager {
public:
    VyreViewportEditorManager() = default;
    explicit VyreViewportEditorManager(VyreDatabaseDataVyreBase&) {}
    virtual ~VyreViewportEditorManager() = default;

    // These two: `eInvalidKey` for a key that isn't there.
    Quarn::ErrorStatus find(OxDbObjectId key, OxDbObjectId& data) const;
    Quarn::ErrorStatus remove(OxDbObjectId key) { return editors_.erase(key) ? Quarn::eOk : Quarn::eInvalidKey; }
    // Viewport records that are gone or shown no more, and those that have another number than when they were set.
    void collectChangedViewports(std::set<OxDbObjectId>& deleted, std::set<OxDbObjectId>& renumbered) const;

    // --- of the key's drawing ---
    // `eNullObjectId` for a null id and without the drawing's data, `eInvalidKey` for a key that is there; the first
    // stays.
    static Quarn::ErrorStatus addEditorData(OxDbObjectId key, OxDbObjectId data);
    // Both `eNullObjectPointer` for a null key and without the drawing's data, `eInvalidKey` for a key that isn't
    // there.
    static Quarn::ErrorStatus removeEditorData(OxDbObjectId key);
    static Quarn::ErrorStatus findEditorData(OxDbObjectId key, OxDbObjectId& data);
    // Of the working drawing for null; `eNullObjectPointer` without data.
    static Quarn::ErrorStatus collectFromDatabase(OxDbDatabase* drawing, std::set<OxDbObjectId>& deleted,
                                                  std::set<OxDbObjectId>& renumbered);

    // --- viewports with an editor: the keys of a drawing ---
    // `eNullObjectPointer` without the drawing's data.
    static Quarn::ErrorStatus getViewportEditorIds(OxDbDatabase* drawing, std::set<OxDbObjectId>& ids);
    // The null id when there is none.
    static OxDbObjectId getFirstViewportEditorId(OxDbDatabase* drawing);
    // Whether the context (ViewportScales.h) draws for one of them; the null id when it doesn't.
    static bool findViewportEditorOfContext(const OxRxObject* context, OxDbObjectId& viewport);

private:
    std::map<OxDbObjectId, OxDbObjectId> editors_;
};

// The record of the drawing's viewport table with that number; null when there is none. The status is that of opening
// the table.
Quarn::ErrorStatus findViewportRecordByNumber(OxDbDatabase* drawing, std::int32_t number, OxDbObjectId& record);
// The number of the working drawing's current viewport, and its record. `searched`: only the number was known.
// 0x7FFFFFFF without a drawing or its data.
std::uint32_t getCurrentViewport(OxDbObjectId& record, bool& searched);
// `load`: from the host's list, where the drawing has none of that name. The null id when nobody knows it.
OxDbObjectId getLinetypeId(const CString& name, OxDbDatabase* drawing, bool load);
