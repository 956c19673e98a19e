#pragma once

#include <unordered_map>
#include <vector>

#include "database/OxDbSymbolTable.h"
#include "geometry/OxArray.h"

class OxDbEntity;

// A block: entities in a common coordinate system. Model space and the paper spaces are the blocks of layouts.
//
// An entity belongs to the block that owns it. The block's list only stores the order of the entities, so undo rarely
// has to change the list: after the creation of an entity has been undone, a loop skips the entity, and after a redo
// the entity is in its old position again.
class OxDbBlockTableRecord : public OxDbSymbolTableRecord {
public:
    OXRX_DECLARE_MEMBERS(OxDbBlockTableRecord);

    OXDB_FIELD(OxGePoint3d, origin, setOrigin);
    OXDB_FIELD(OxDbHardPointerId, layoutId, setLayoutId);  // null if the block isn't a layout
    OXDB_FIELD(CString, xrefPath, setXrefPath);            // file of an attached drawing; empty for other blocks

public:
    bool isLayout() const { return !layoutId().isNull(); }

    // Makes the block the owner of the entity, which remains open. After a failure, the entity still belongs to the
    // caller.
    [[nodiscard]] Quarn::ErrorStatus appendEntity(OxDbObjectId& id, OxDbEntity* entity);

    // The entities that aren't erased, in the order in which they were appended, for loops such as `for (OxDbObjectId
    // id : block->entities())`. Entities may be added and removed during the loop.
    class Entities {
    public:
        class Iterator {
        public:
            explicit Iterator(const OxDbBlockTableRecord& block) : block_(block) { skip(); }
            OxDbObjectId operator*() const { return block_.entities_.ids[at_]; }
            Iterator& operator++() {
                ++at_;
                skip();
                return *this;
            }
            bool operator==(std::default_sentinel_t) const { return at_ >= block_.entities_.ids.size(); }

        private:
            void skip() {
                while (at_ < block_.entities_.ids.size() && !block_.holds(block_.entities_.ids[at_])) ++at_;
            }
            const OxDbBlockTableRecord& block_;
            std::size_t at_ = 0;
        };

        explicit Entities(const OxDbBlockTableRecord& block) : block_(block) {}
        Iterator begin() const { return Iterator(block_); }
        std::default_sentinel_t end() const { return {}; }

    private:
        const OxDbBlockTableRecord& block_;
    };
    Entities entities() const;

    // Returns the attached drawing whose model space this block shows. Returns null for other blocks, and while the
    // attached drawing isn't loaded. Undo and redo only change the path. Once they restore the path, this function
    // returns the drawing again.
    OxDbDatabase* xrefDatabase() const { return xrefPath_.IsEmpty() ? nullptr : xrefDatabase_; }
    // Also sets the path to the drawing's file. This isn't recorded for undo, because the user hasn't changed anything.
    void setXrefDatabase(OxDbDatabase* drawing);
    // After an attached drawing was bound: returns the copy of the object that had this handle there, or the null id.
    // Files don't contain the handles of that drawing: references to its objects are saved as references to the copies.
    OxDbObjectId boundObject(OxDbHandle handle) const;
    void setBoundObjects(std::unordered_map<std::uint64_t, OxDbObjectId> copies) { boundObjects_ = std::move(copies); }

    // Appends the references that show this block directly. References to blocks that contain such a reference aren't
    // included.
    Quarn::ErrorStatus getBlockReferenceIds(OxArray<OxDbObjectId>& ids) const;

    Quarn::ErrorStatus dwgInFields(OxDbDwgFiler* filer) override;
    Quarn::ErrorStatus dwgOutFields(OxDbDwgFiler* filer) const override;

    Quarn::ErrorStatus applyPartialUndo(OxDbDwgFiler* filer, OxRxClass* recorder) override;
    Quarn::ErrorStatus subHandOverTo(OxDbObject* newObject) override;

private:
    // The order of the entities. The index of an entity never shifts. If an entity moves to another block and back, it
    // goes to the end and leaves a null id at its former index.
    struct EntityList {
        static constexpr std::size_t none = ~std::size_t{};
        std::size_t placeOf(OxDbObjectId id);
        void append(OxDbObjectId id);
        void move(std::size_t from, std::size_t to);

        std::vector<OxDbObjectId> ids;
        std::unordered_map<OxDbObjectId, std::size_t> places;  // filled by the first search
    };

    bool holds(OxDbObjectId entity) const;
    // Moves an entity to another index in the list, and records this for undo.
    void moveEntity(std::uint64_t from, std::uint64_t to);

    EntityList entities_;
    OxDbDatabase* xrefDatabase_ = nullptr;
    std::unordered_map<std::uint64_t, OxDbObjectId> boundObjects_;
};
