/*
 * Wraps selected objects for the sources of properties, maps runtime classes to COM class ids, and
 * offers a drawing's blocks through COM. A `PaletteObject` holds either an id or a bare pointer,
 * not both at once. The drawing side starts at `comObjectOf`, whose `ComDrawing` hands out a
 * `ComBlock` for a block it has added. Both keep only ids and open the database objects for the
 * length of one call.
 */
#include "editor/PaletteObjects.h"

#include <map>

#include "database/OxDbBlockTableRecord.h"
#include "database/OxDbDatabase.h"
#include "database/OxDbSymbolTable.h"

HRESULT PaletteObject::getObjectId(OxDbObjectId* id) {
    if (!id) return E_POINTER;
    *id = id_;
    return S_OK;
}

HRESULT PaletteObject::detach() {
    id_.setNull();
    object_ = nullptr;
    return S_OK;
}

// Fails with a null result if the wrapper holds an id or is empty, so a second call without
// `giveObject` in between fails too.
HRESULT PaletteObject::takeObject(OxDbObject** object) {
    if (!object) return E_POINTER;
    *object = std::exchange(object_, nullptr);
    return *object ? S_OK : E_FAIL;
}

// Empties the wrapper first, so that a former id can't remain beside a new pointer.
HRESULT PaletteObject::giveObject(OxDbObject*& object) {
    detach();
    if (object && !object->objectId().isNull())
        id_ = object->objectId();
    else
        object_ = object;
    return S_OK;
}

HRESULT PaletteSubentity::getPath(OxDbFullSubentPath* path) {
    if (!path) return E_POINTER;
    *path = path_;
    return S_OK;
}

// --- COM classes of objects ---

static std::map<const OxRxClass*, GUID>& classIds() {
    // Created at the first call, so classes can be registered while other static objects are still
    // being initialized.
    static std::map<const OxRxClass*, GUID> ids;
    return ids;
}

Quarn::ErrorStatus getClassID(const OxDbObject& object, GUID& classId) {
    if (const auto* const own = dynamic_cast<const ObjectWithClassID*>(&object)) return own->subGetClassID(classId);
    // Goes from the object's class towards the root, so the nearest registered class wins over its
    // bases.
    for (const OxRxClass* at = object.isA(); at; at = at->myParent())
        if (const auto found = classIds().find(at); found != classIds().end()) {
            classId = found->second;
            return Quarn::eOk;
        }
    return Quarn::eKeyNotFound;
}
void setClassID(const OxRxClass* objectClass, const GUID& classId) {
    classIds()[objectClass] = classId;
}
void unregisterClassID(const OxRxClass* objectClass) {
    classIds().erase(objectClass);
}

// --- drawings ---

namespace {

class ComBlock : public ComObject<IComBlock> {
public:
    explicit ComBlock(OxDbObjectId id) : id_(id) {}

    HRESULT count(LONG* count) override {
        if (!count) return E_POINTER;
        const SmartObject<OxDbBlockTableRecord> block(id_);
        if (!block) return E_FAIL;
        *count = 0;
        for ([[maybe_unused]] const OxDbObjectId entity : block->entities()) ++*count;
        return S_OK;
    }
    HRESULT deleteItem(LONG index) override {
        OxDbObjectId found;
        {
            const SmartObject<OxDbBlockTableRecord> block(id_);
            if (!block || index < 0) return E_FAIL;
            // Counts `index` down to the match. With index 1 and entities A, B, C it is 1, 0 and
            // -1 at the test, so B is found.
            for (const OxDbObjectId entity : block->entities())
                if (index-- == 0) found = entity;
        }
        // The block's `SmartObject` has ended by now. An index past the last entity leaves `found`
        // null, which ends in E_FAIL.
        const SmartObject<OxDbObject> entity(found, OxDb::kForWrite);
        return entity && !entity->erase() ? S_OK : E_FAIL;
    }
    HRESULT getObjectId(OxDbObjectId* id) override {
        if (!id) return E_POINTER;
        *id = id_;
        return S_OK;
    }

private:
    const OxDbObjectId id_;
};

class ComDrawing : public ComObject<IComDrawing> {
public:
    explicit ComDrawing(OxDbObjectId blockTable) : blockTable_(blockTable) {}

    HRESULT addBlock(VARIANT point, BSTR name, IComBlock** made) override {
        if (!made) return E_POINTER;
        *made = nullptr;
        if (point.vt != (VT_ARRAY | VT_R8) || !point.parray || point.parray->count() != 3) return E_INVALIDARG;
        const SmartObject<OxDbSymbolTable> blocks(blockTable_, OxDb::kForWrite);
        if (!blocks) return E_FAIL;
        double at[3];
        for (int i = 0; i < 3; ++i)
            if (const HRESULT result = point.parray->get(i, at + i); result < 0) return result;
        // `NewObject` keeps ownership until `keep`, so the early return after a failed `add`
        // doesn't leak the block.
        NewObject block(std::make_unique<OxDbBlockTableRecord>());
        block->setName(CString(viewOfBstr(name)));
        block->setOrigin({at[0], at[1], at[2]});
        OxDbObjectId id;
        if (blocks->add(block.get(), id)) return E_FAIL;
        *made = new ComBlock(id);
        (*made)->AddRef();
        block.keep();
        return S_OK;
    }

private:
    const OxDbObjectId blockTable_;  // an id, because the drawing may be closed before this object is destroyed
};

}  // namespace

ComPointer<IUnknown> comObjectOf(OxDbDatabase* drawing) {
    if (!drawing) return {};
    return ComPointer<IUnknown>(new ComDrawing(drawing->blockTableId()));
}
