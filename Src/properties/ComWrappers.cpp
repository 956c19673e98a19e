#include "properties/ComWrappers.h"

#include "database/OxDbBlockTableRecord.h"
#include "database/OxDbDatabase.h"
#include "framework/KivDbEntity.h"
#include "palette/ClassTable.h"
#include "runtime/UnloadingModule.h"

// --- wrappers ---

static std::map<GUID, ComPointer<IUnknown>>& wrappers() {
    static std::map<GUID, ComPointer<IUnknown>> all;
    return all;
}

// Before a module is unloaded, release the wrappers whose code is in that module.
static const OnModuleUnload forget([&all = wrappers()](const UnloadingModule& module) {
    std::erase_if(all, [&](const auto& entry) { return module.has(entry.second.get()); });
});

HRESULT getComWrapper(OxDbObject* object, const GUID& interfaceId, IUnknown*& wrapper, bool attach) {
    if (!object) return S_OK;
    GUID classId;
    if (!wrappers().contains(interfaceId) && !getClassID(*object, classId)) {
        ComPointer<IUnknown> made, asked;
        if (const HRESULT result = CoCreateInstance(classId, iidUnknown, made.out()); result < 0) return result;
        if (const HRESULT result = made->QueryInterface(interfaceId, asked.out()); result < 0) return result;
        wrapper = asked.get();
        wrappers().emplace(interfaceId, std::move(asked));
    }
    if (!attach) return S_OK;
    const auto found = wrappers().find(interfaceId);
    if (found == wrappers().end()) return E_FAIL;
    wrapper = found->second.get();
    if (const auto former = found->second.query<IPaletteObjectId>(IPaletteObjectId::iid)) former->detach();
    ComPointer<IPaletteObjectPointer> bound;
    const HRESULT result = wrapper->QueryInterface(IPaletteObjectPointer::iid, bound.out());
    return result < 0 ? result : bound->giveObject(object);
}

HRESULT releaseComWrappers() {
    // Empty the list before releasing the wrappers, so that `getComWrapper` can't return a released one.
    auto released = std::exchange(wrappers(), {});
    while (!released.empty()) try {
            released.extract(released.begin());
        } catch (...) {
            // If releasing one wrapper fails, still release the others.
        }
    return S_OK;
}

// --- scratch blocks ---

HRESULT pointToVariant(VARIANT& value, double x, double y, double z) {
    SafeArray* const array = SafeArray::create(VT_R8, 3);
    if (!array) return E_OUTOFMEMORY;
    VariantInit(&value);
    value.vt = VT_ARRAY | VT_R8;
    value.parray = array;
    for (std::uint32_t i = 0; const double coordinate : {x, y, z}) array->put(i++, &coordinate);
    return S_OK;
}

HRESULT createAnonymousBlock(OxDbDatabase* drawing, ComPointer<IComBlock>& block) {
    const auto asked = comObjectOf(drawing).query<IComDrawing>(IComDrawing::iid);
    if (!asked) return E_NOINTERFACE;
    OwnedVariant origin;
    if (const HRESULT result = pointToVariant(*origin.out(), 0, 0, 0); result < 0) return result;
    OwnedBstr name;
    if (!(*name.out() = SysAllocString(u"*U"))) return E_OUTOFMEMORY;
    IComBlock* made = nullptr;
    const HRESULT result = asked->addBlock(*origin, name.get(), &made);
    block = ComPointer<IComBlock>(made);
    if (made) made->Release();
    return result;
}

HRESULT clearComBlock(IComBlock& block) {
    try {
        for (;;) {
            LONG count = 0;
            checkResult(block.count(&count));
            if (count < 1) return S_OK;
            checkResult(block.deleteItem(0));
        }
    } catch (const _com_error& error) {
        return error.Error();
    } catch (...) {
        return E_FAIL;
    }
}

// The scratch block of each drawing: a block for objects that are needed only temporarily. The key is the id of the
// drawing's block table. The drawing's address can't be the key, because a new drawing can have the address of a closed
// one. Each call removes the entries of closed drawings.
static std::map<OxDbObjectId, ComPointer<IComBlock>>& scratchBlocks() {
    static std::map<OxDbObjectId, ComPointer<IComBlock>> blocks;
    std::erase_if(blocks, [](const auto& entry) { return !entry.first.isValid(); });
    return blocks;
}

HRESULT getCachedScratchBlock(OxDbDatabase* drawing, ComPointer<IComBlock>& block) {
    if (!drawing) return S_OK;
    ComPointer<IComBlock>& kept = scratchBlocks()[drawing->blockTableId()];
    OxDbObjectId id;
    if (kept)
        if (const HRESULT result = kept->getObjectId(&id); result < 0) return result;
    if (id.isNull() || id.isEffectivelyErased())
        if (const HRESULT result = createAnonymousBlock(drawing, kept); result < 0) return result;
    block = kept;
    return clearComBlock(*kept.get());
}

HRESULT getScratchBlock(OxDbDatabase* drawing, ComPointer<IComBlock>& block, const OxDbObject* entity) {
    return entity && entity->isKindOf(KivDbEntity::desc()) ? createAnonymousBlock(drawing, block)
                                                           : getCachedScratchBlock(drawing, block);
}

HRESULT passComBlockRecord(ComBlockReceiver* receiver, IComBlock* block) {
    if (!receiver || !block) return S_OK;
    OxDbObjectId id;
    const HRESULT result = block->getObjectId(&id);
    if (result < 0) return result;
    if (const SmartObject<OxDbBlockTableRecord> record(id); record) receiver->setBlock(*record, false);
    return result;
}
