/*
 * Changes header variables with undo and notifications, and opens objects through the ids kept in
 * the header. The setters generated from the variable table all go through `change`, while the map
 * coordinate system has its own setter that sends no notification. Undo works on whole headers,
 * not on single variables.
 */
#include "database/DrawingHeader.h"

#include "database/OxDbDatabase.h"
#include "database/OxDbDictionary.h"
#include "database/OxDbSymbolTable.h"
#include "database/UndoLog.h"

namespace {

// The whole header, as it was before a change.
class HeaderRecord : public UndoRecord {
public:
    explicit HeaderRecord(const DrawingHeader& header) : kept_(header) {}
    bool exchange(OxDbDatabase& drawing) override {
        // Swapping makes one record work in both directions. If LUNITS went from 4 to 2, the first
        // call restores 4 and keeps 2, and the next call brings back 2.
        std::swap(drawing.header(), kept_);
        return true;
    }

private:
    DrawingHeader kept_;
};

template <class T>
Quarn::ErrorStatus change(OxDbDatabase& drawing, T DrawingHeader::*variable, const T& value, const char16_t* name) {
    drawing.reactors().notify([&](OxDbDatabaseReactor& r) { r.headerSysVarWillChange(&drawing, name); });
    // Must come before the assignment, because the record copies the header as it is now. Setting
    // an equal value is also recorded and notified.
    drawing.recordHeaderForUndo();
    drawing.header().*variable = value;
    drawing.reactors().notify([&](OxDbDatabaseReactor& r) { r.headerSysVarChanged(&drawing, name, true); });
    return Quarn::eOk;
}

Quarn::ErrorStatus openDictionary(OxDbDictionary*& dictionary, OxDbObjectId id, OxDb::OpenMode mode) {
    dictionary = nullptr;
    OxDbObject* object = nullptr;
    if (const auto status = oxdbOpenObject(object, id, mode)) return status;
    dictionary = oxrxCast<OxDbDictionary>(object);
    if (dictionary) return Quarn::eOk;
    // The caller only receives null and couldn't close the object, so it is closed here.
    object->close();
    return Quarn::eWrongObjectType;
}

}  // namespace

#define OXDB_DEFINE_SETTER(Type, name, setter, text, start)      \
    Quarn::ErrorStatus OxDbDatabase::setter(Type value) {        \
        return change(*this, &DrawingHeader::name, value, text); \
    }
OXDB_DRAWING_VARIABLES(OXDB_DEFINE_SETTER)
#undef OXDB_DEFINE_SETTER

Quarn::ErrorStatus OxDbDatabase::setMapCoordinateSystem(const CString& code) {
    recordHeaderForUndo();
    header_.mapCoordinateSystem = code;
    return Quarn::eOk;
}

void OxDbDatabase::recordHeaderForUndo() {
    // The header is copied only if there is a log that is recording.
    if (UndoLog* log = undoLog().recording()) log->add(std::make_unique<HeaderRecord>(header_));
}

Quarn::ErrorStatus OxDbDatabase::getNamedObjectsDictionary(OxDbDictionary*& dictionary, OxDb::OpenMode mode) {
    return openDictionary(dictionary, namedObjectsDictionaryId(), mode);
}

Quarn::ErrorStatus OxDbDatabase::getMaterialDictionary(OxDbDictionary*& dictionary, OxDb::OpenMode mode) {
    return openDictionary(dictionary, materialDictionaryId(), mode);
}

Quarn::ErrorStatus OxDbDatabase::loadLineTypeFile(const char16_t* name, const char16_t* file) {
    static constexpr const char16_t* patterns[] = {u"Border", u"Center", u"Dashdot", u"Dashed",
                                                   u"Divide", u"Dot",    u"Hidden",  u"Phantom"};
    // No file is read: the name only has to match, ignoring case, and the patterns are the ones
    // listed above. `CompareNoCase` returns 0 for equal strings.
    if (CString(u"quarn.lin").CompareNoCase(viewOf(file))) return Quarn::eFileNotFound;
    const auto pattern = std::ranges::find_if(
        patterns, [&](const char16_t* known) { return !CString(known).CompareNoCase(viewOf(name)); });
    if (pattern == std::end(patterns)) return Quarn::eKeyNotFound;

    OxDbObjectId id;
    // Passes the spelling from the list, so a request for "DASHED" adds "Dashed".
    return addNewRecord<OxDbLinetypeTableRecord>(linetypeTableId(), *pattern, id);
}
