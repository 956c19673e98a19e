/*
 * Populates a new drawing and writes the ids of its standard objects into the header along the
 * way. The tables come first, because the dictionaries depend on ids stored by them: the layouts
 * refer to the two block records, and the visual style is assigned to the viewport record. `make`
 * creates each object and hands it to its owner; the code that requested the object then fills it
 * and closes it.
 */
#include "database/DrawingHeader.h"
#include "database/OxDbBlockTableRecord.h"
#include "database/OxDbDatabase.h"
#include "database/OxDbDictionary.h"
#include "database/OxDbLayout.h"
#include "database/OxDbStyleObjects.h"

namespace {

// Creates the objects of a new drawing. Each object is closed when it is complete.
class Builder {
public:
    explicit Builder(OxDbDatabase& database) : database_(database), header_(database.header()) {}

    void build() {
        // This dictionary stays open until the end of `build`, because the other named
        // dictionaries are entered through this pointer.
        auto* named = make<OxDbDictionary>([&](OxDbDictionary& dictionary, OxDbObjectId& id) {
            static_cast<void>(database_.addOxDbObject(id, &dictionary));
            header_.namedObjectsDictionaryId = id;
        });
        buildTables();
        buildNamedDictionaries(*named);
        named->close();
    }

private:
    // Returns the new object, open for write. `enter` must add it to the drawing, which then owns it.
    template <class T, class Enter>
    static T* make(Enter&& enter) {
        auto made = std::make_unique<T>();
        OxDbObjectId id;
        enter(*made, id);
        // Ownership has passed to the drawing by now, so the pointer is released without deleting
        // the object. The caller still has to close it.
        return made.release();
    }

    // Creates a table with its first records. The ids of the records are stored in `ids`, in the same order.
    template <class Record>
    OxDbObjectId table(std::initializer_list<const char16_t*> names = {},
                       std::initializer_list<OxDbHardPointerId*> ids = {}) {
        auto* table = make<OxDbSymbolTable>(
            [&](OxDbSymbolTable& made, OxDbObjectId& id) { static_cast<void>(database_.addOxDbObject(id, &made)); });
        auto to = ids.begin();
        for (const char16_t* name : names) {
            auto* record = make<Record>([&](Record& made, OxDbObjectId& id) {
                made.setName(name);
                static_cast<void>(table->add(&made, id));
            });
            // `ids` may be shorter than `names`. The ids of the remaining records are then
            // dropped, as for the table with "QUARN", which passes no ids.
            if (to != ids.end()) **to++ = record->objectId();
            record->close();
        }
        const OxDbObjectId id = table->objectId();
        table->close();
        return id;
    }

    void buildTables() {
        DrawingHeader& h = header_;
        // Names and header fields are matched by position only. Swapping two entries in one list
        // would compile, but store the wrong ids.
        h.linetypeTableId = table<OxDbLinetypeTableRecord>(
            {u"ByBlock", u"ByLayer", u"Continuous"}, {&h.byBlockLinetype, &h.byLayerLinetype, &h.continuousLinetype});
        h.layerTableId = table<OxDbLayerTableRecord>({u"0"}, {&h.layerZero});
        h.textStyleTableId = table<OxDbTextStyleTableRecord>({u"Standard"}, {&h.textstyle});
        h.viewportTableId = table<OxDbViewportTableRecord>({u"*Active"}, {&h.currentViewportId});
        h.regAppTableId = table<OxDbRegAppTableRecord>({u"QUARN"});
        // Without names the loop in `table` doesn't run, so this table starts empty.
        h.viewTableId = table<OxDbViewTableRecord>();
        h.ucsTableId = table<OxDbUCSTableRecord>();
        h.blockTableId =
            table<OxDbBlockTableRecord>({u"*Model_Space", u"*Paper_Space"}, {&h.modelSpaceId, &h.paperSpaceId});
    }

    // Adds a new object to a dictionary.
    template <class T>
    OxDbObjectId enter(OxDbDictionary& dictionary, const char16_t* name, auto&& fill) {
        auto* made =
            make<T>([&](T& object, OxDbObjectId& id) { static_cast<void>(dictionary.setAt(name, &object, id)); });
        // The object is already in the dictionary and still open here. A `fill` for a dictionary
        // can therefore enter further objects into it, which is how the nested levels are built.
        fill(*made);
        const OxDbObjectId id = made->objectId();
        made->close();
        return id;
    }
    template <class T>
    OxDbObjectId enter(OxDbDictionary& dictionary, const char16_t* name) {
        return enter<T>(dictionary, name, [](T&) {});
    }

    void layout(OxDbDictionary& layouts, const char16_t* name, OxDbObjectId blockId) {
        const OxDbObjectId id = enter<OxDbLayout>(layouts, name, [&](OxDbLayout& layout) {
            // Relies on `buildTables` having stored the id of model space: "Model" gets true,
            // "Layout1" gets false.
            layout.setModelType(blockId == header_.modelSpaceId);
            layout.setBlockTableRecordId(blockId);
        });
        // Links the block record back to its layout. `table` closed the record after creating it,
        // so it is opened again here.
        OpenedObject<OxDbBlockTableRecord>(blockId, OxDb::kForWrite)->setLayoutId(id);
    }

    void buildNamedDictionaries(OxDbDictionary& named) {
        DrawingHeader& h = header_;
        const auto dictionary = [&](const char16_t* name, OxDbHardPointerId& id, auto&& fill) {
            // The header field is set only after `fill` has returned. Code inside `fill` must use
            // the dictionary it receives, not the id in the header.
            id = enter<OxDbDictionary>(named, name, fill);
        };
        dictionary(u"OX_LAYOUT", h.layoutDictionaryId, [&](OxDbDictionary& layouts) {
            layout(layouts, u"Model", h.modelSpaceId);
            layout(layouts, u"Layout1", h.paperSpaceId);
        });
        dictionary(u"OX_MATERIAL", h.materialDictionaryId, [&](OxDbDictionary& materials) {
            h.byBlockMaterial = enter<OxDbMaterial>(materials, u"ByBlock");
            h.byLayerMaterial = enter<OxDbMaterial>(materials, u"ByLayer");
            // The header has no field for this material, so it can only be found by its name.
            enter<OxDbMaterial>(materials, u"Global");
        });
        dictionary(u"OX_PLOTSTYLENAME", h.plotStyleNameDictionaryId,
                   [&](OxDbDictionary& styles) { enter<OxDbPlotStylePlaceholder>(styles, u"Normal"); });
        dictionary(u"OX_VISUALSTYLE", h.visualStyleDictionaryId, [&](OxDbDictionary& styles) {
            const OxDbObjectId wireframe = enter<OxDbVisualStyle>(styles, u"Wireframe");
            // The record for "*Active" was created by `buildTables`. The style must exist before
            // this point, because the viewport stores its id.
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
    // The previous state is restored at the end, so recording stays off for a caller that had
    // already disabled it.
    const bool recordingWasOff = database.isUndoRecordingDisabled();
    database.disableUndoRecording(true);
    Builder(database).build();
    database.disableUndoRecording(recordingWasOff);
}
