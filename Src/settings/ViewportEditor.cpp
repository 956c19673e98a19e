#include "settings/ViewportEditor.h"

#include "Utils/BlockHelpers.h"
#include "Utils/ModuleText.h"
#include "database/OxDbDatabase.h"
#include "database/OxDbSymbolTable.h"
#include "filers/FieldFiler.h"
#include "framework/KivStreams.h"
#include "host/OxDbHostApplicationServices.h"

using Quarn::ErrorStatus;
using Data = VyreViewportEditorData;
using Manager = VyreViewportEditorManager;

VYRE_DEFINE_CLASS(VyreViewportEditorData, VyreDbTreeNode, .creator = oxrxCreate<VyreViewportEditorData>,
                  .dxfName = u"VYRE_VIEWPORT_EDITOR_DATA", .proxyFlags = VyreProxyFlags::everything,
                  .module = vyreResourceModule)

// --- the data of one viewport editor ---

void Data::change(OxDbObjectId firstId, OxDbObjectId record, std::int16_t number) {
    assertWriteEnabled();
    setPendingUpdate();
    firstId_ = firstId;
    record_ = record;
    number_ = number;
}

void Data::setViewportRecord(OxDbObjectId id) {
    const SmartObject<OxDbViewportTableRecord> record(id);
    setViewportRecord(id, record ? record->number() : std::int16_t());
}

template <class Record>
ErrorStatus Data::file(Record record) {
    if (record.status() || record.filer->filerType() != OxDbDwgFiler::kUndoFiler) return record.status();
    record.value(firstId_);
    record.value(record_);
    return record.value(number_);
}
ErrorStatus Data::dwgOutFieldsVersioned(OxDbDwgFiler* filer, int version) const {
    VyreDbTreeNode::dwgOutFieldsVersioned(filer, version);
    return const_cast<Data*>(this)->file(FieldWriter(filer));
}
ErrorStatus Data::dwgInFieldsVersioned(OxDbDwgFiler* filer, int version) {
    VyreDbTreeNode::dwgInFieldsVersioned(filer, version);
    return file(FieldReader(filer));
}

// --- the viewport editors of a drawing ---

static Manager* managerOf(OxDbDatabase* drawing) {
    auto* const data = VyreDatabaseDataVyreBase::of(drawing);
    return data ? &data->parts.get<Manager>() : nullptr;
}
static Manager* managerOf(OxDbObjectId key) {
    return key.isNull() ? nullptr : managerOf(key.database());
}

ErrorStatus Manager::find(OxDbObjectId key, OxDbObjectId& data) const {
    const auto found = editors_.find(key);
    // Undo may have erased the data. Redo restores them, so the entry isn't removed.
    if (found == editors_.end() || found->second.isErased()) return Quarn::eInvalidKey;
    data = found->second;
    return Quarn::eOk;
}

void Manager::collectChangedViewports(std::set<OxDbObjectId>& deleted, std::set<OxDbObjectId>& renumbered) const {
    for (const auto& [key, id] : editors_) {
        const SmartObject<Data> data(id);
        if (!data) continue;
        const OxDbObjectId recordId = data->getViewportRecordId();
        const SmartObject<OxDbViewportTableRecord> record(recordId);
        if (recordId.isNull() || record.status() == Quarn::eWasErased || (record && !record->number()))
            deleted.insert(recordId);
        else if (record && record->number() != data->getViewportNumber())
            renumbered.insert(recordId);
    }
}

ErrorStatus Manager::addEditorData(OxDbObjectId key, OxDbObjectId data) {
    Manager* const manager = data.isNull() ? nullptr : managerOf(key);
    if (!manager) return Quarn::eNullObjectId;
    if (OxDbObjectId present; !manager->find(key, present)) return Quarn::eInvalidKey;
    manager->editors_[key] = data;
    return Quarn::eOk;
}
ErrorStatus Manager::removeEditorData(OxDbObjectId key) {
    Manager* const manager = managerOf(key);
    return manager ? manager->remove(key) : Quarn::eNullObjectPointer;
}
ErrorStatus Manager::findEditorData(OxDbObjectId key, OxDbObjectId& data) {
    data.setNull();
    const Manager* const manager = managerOf(key);
    return manager ? manager->find(key, data) : Quarn::eNullObjectPointer;
}
ErrorStatus Manager::collectFromDatabase(OxDbDatabase* drawing, std::set<OxDbObjectId>& deleted,
                                         std::set<OxDbObjectId>& renumbered) {
    const Manager* const manager = managerOf(drawing ? drawing : oxdbWorkingDatabase());
    if (!manager) return Quarn::eNullObjectPointer;
    manager->collectChangedViewports(deleted, renumbered);
    return Quarn::eOk;
}

// --- viewports with an editor ---

ErrorStatus Manager::getViewportEditorIds(OxDbDatabase* drawing, std::set<OxDbObjectId>& ids) {
    const Manager* const manager = managerOf(drawing);
    if (!manager) return Quarn::eNullObjectPointer;
    for (const auto& [viewport, data] : manager->editors_)
        if (!data.isErased()) ids.insert(viewport);
    return Quarn::eOk;
}

OxDbObjectId Manager::getFirstViewportEditorId(OxDbDatabase* drawing) {
    std::set<OxDbObjectId> ids;
    getViewportEditorIds(drawing, ids);
    return ids.empty() ? OxDbObjectId() : *ids.begin();
}

bool Manager::findViewportEditorOfContext(const OxRxObject* context, OxDbObjectId& viewport) {
    viewport.setNull();
    if (!context || CString(context->isA()->name()).CompareNoCase(u"KivStreamGS") == 0) return false;
    const auto* const stream = dynamic_cast<const KivStreamQuarn*>(context);
    OxDbDatabase* const shown = stream ? getShowingDrawing(stream->database()) : nullptr;
    OxDbDatabase* const drawing = shown ? shown : oxdbWorkingDatabase();
    std::set<OxDbObjectId> ids;
    if (getViewportEditorIds(drawing, ids) || ids.empty() || !stream || !stream->viewportDraw()) return false;
    OxDbObjectId found = stream->viewportId();
    if (found.isNull()) findViewportRecordByNumber(drawing, stream->viewportNumber(), found);
    if (!ids.contains(found)) return false;
    viewport = found;
    return true;
}

// --- viewports and linetypes of the host ---

ErrorStatus findViewportRecordByNumber(OxDbDatabase* drawing, std::int32_t number, OxDbObjectId& found) {
    found.setNull();
    if (!drawing) return Quarn::eNoDatabase;
    const SmartObject<OxDbSymbolTable> table(drawing->viewportTableId());
    if (!table) return table.status();
    for (const auto& entry : table->records()) {
        const SmartObject<OxDbViewportTableRecord> record(entry.id);
        if (!record || record->number() != number) continue;
        found = entry.id;
        break;
    }
    return Quarn::eOk;
}

std::uint32_t getCurrentViewport(OxDbObjectId& record, bool& searched) {
    record.setNull();
    searched = false;
    OxDbDatabase* const drawing = oxdbWorkingDatabase();
    const auto* const data = VyreDatabaseDataVyreBase::of(drawing);
    if (!data) return 0x7FFFFFFF;
    record = data->getViewportId();
    searched = record.isNull();
    if (searched) findViewportRecordByNumber(drawing, static_cast<std::int32_t>(data->getViewportNumber()), record);
    return data->getViewportNumber();
}

OxDbObjectId getLinetypeId(const CString& name, OxDbDatabase* drawing, bool load) {
    OxDbObjectId id;
    if (!drawing) return id;
    const auto find = [&] {
        const SmartObject<OxDbSymbolTable> table(drawing->linetypeTableId());
        return table && !table->getAt(name, id);
    };
    if (!find() && load && !drawing->loadLineTypeFile(name, u"quarn.lin")) find();
    return id;
}
