#include "database/DrawingHeader.h"
#include "database/OxDbBlockTableRecord.h"
#include "database/OxDbDatabase.h"
#include "database/OxDbDictionary.h"
#include "database/OxDbLayout.h"
#include "database/OxDbStyleObjects.h"

namespace {

// Makes the objects of a new drawing one by one, each closed again when it is in its place.
class Builder {
public:
    explicit Builder(OxDbDatabase& database) : database_(database), header_(database.header()) {}

    void build() {
        auto* named = new OxDbDictionary;
        header_.namedObjectsDictionaryId = add(named);
        buildTables();
        buildNamedDictionaries(*named);
        named->close();
    }

private:
    using Prepare = void (*)(OxDbObject&);

    OxDbObjectId add(OxDbObject* object) {
        OxDbObjectId id;
        static_cast<void>(database_.addOxDbObject(id, object));
        return id;
    }

    // A table with its first records, whose ids go to `ids` in the same order.
    template <class Record>
    OxDbObjectId table(std::initializer_list<const char16_t*> names = {},
                       std::initializer_list<OxDbHardPointerId*> ids = {}) {
        auto* table = new OxDbSymbolTable;
        const OxDbObjectId id = add(table);
        auto to = ids.begin();
        for (const char16_t* name : names) {
            auto* record = new Record;
            record->setName(name);
            OxDbObjectId recordId;
            static_cast<void>(table->add(record, recordId));
            if (to != ids.end()) **to++ = recordId;
            record->close();
        }
        table->close();
        return id;
    }

    void buildTables() {
        DrawingHeader& h = header_;
        h.linetypeTableId = table<OxDbLinetypeTableRecord>(
            {u"ByBlock", u"ByLayer", u"Continuous"}, {&h.byBlockLinetype, &h.byLayerLinetype, &h.continuousLinetype});
        h.layerTableId = table<OxDbLayerTableRecord>({u"0"}, {&h.layerZero});
        h.textStyleTableId = table<OxDbTextStyleTableRecord>({u"Standard"}, {&h.textstyle});
        h.viewportTableId = table<OxDbViewportTableRecord>({u"*Active"}, {&h.currentViewportId});
        h.regAppTableId = table<OxDbRegAppTableRecord>({u"QUARN"});
        h.viewTableId = table<OxDbViewTableRecord>();
        h.ucsTableId = table<OxDbUCSTableRecord>();
        h.blockTableId =
            table<OxDbBlockTableRecord>({u"*Model_Space", u"*Paper_Space"}, {&h.modelSpaceId, &h.paperSpaceId});
    }

    template <class T>
    OxDbObjectId enter(OxDbDictionary& dictionary, const char16_t* name, T* object) {
        OxDbObjectId id;
        static_cast<void>(dictionary.setAt(name, object, id));
        object->close();
        return id;
    }

    void layout(OxDbDictionary& layouts, const char16_t* name, OxDbObjectId blockId) {
        auto* layout = new OxDbLayout;
        layout->setModelType(blockId == header_.modelSpaceId);
        layout->setBlockTableRecordId(blockId);
        const OxDbObjectId id = enter(layouts, name, layout);
        OpenedObject<OxDbBlockTableRecord>(blockId, OxDb::kForWrite)->setLayoutId(id);
    }

    void buildNamedDictionaries(OxDbDictionary& named) {
        DrawingHeader& h = header_;
        const auto dictionary = [&](const char16_t* name, OxDbHardPointerId& id, auto&& fill) {
            auto* made = new OxDbDictionary;
            OxDbObjectId madeId;
            static_cast<void>(named.setAt(name, made, madeId));
            id = madeId;
            fill(*made);
            made->close();
        };
        dictionary(u"OX_LAYOUT", h.layoutDictionaryId, [&](OxDbDictionary& layouts) {
            layout(layouts, u"Model", h.modelSpaceId);
            layout(layouts, u"Layout1", h.paperSpaceId);
        });
        dictionary(u"OX_MATERIAL", h.materialDictionaryId, [&](OxDbDictionary& materials) {
            h.byBlockMaterial = enter(materials, u"ByBlock", new OxDbMaterial);
            h.byLayerMaterial = enter(materials, u"ByLayer", new OxDbMaterial);
            enter(materials, u"Global", new OxDbMaterial);
        });
        dictionary(u"OX_PLOTSTYLENAME", h.plotStyleNameDictionaryId,
                   [&](OxDbDictionary& styles) { enter(styles, u"Normal", new OxDbPlotStylePlaceholder); });
        dictionary(u"OX_VISUALSTYLE", h.visualStyleDictionaryId, [&](OxDbDictionary& styles) {
            const OxDbObjectId wireframe = enter(styles, u"Wireframe", new OxDbVisualStyle);
            const OpenedObject<OxDbViewportTableRecord> viewport(h.currentViewportId, OxDb::kForWrite);
            viewport->setNumber(2);
            viewport->setVisualStyle(wireframe);
        });
    }

    OxDbDatabase& database_;
    DrawingHeader& header_;
};

}  // namespace

void buildDefaultContents(OxDbDatabase& database) {
    const bool recordingWasOff = database.isUndoRecordingDisabled();
    database.disableUndoRecording(true);
    Builder(database).build();
    database.disableUndoRecording(recordingWasOff);
}
