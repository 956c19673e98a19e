#pragma once

#include <unordered_map>
#include <vector>

#include "database/OxDbSymbolTable.h"
#include "geometry/OxArray.h"

class OxDbEntity;

// A block: entities in one coordinate system. Model space and the paper spaces are the blocks of layouts.
//
// An entity is in the block that owns it. The block's list only keeps their order, so undo hardly has to touch it: an
// entity whose creation was undone is passed over, and is back at its place after a redo.
class OxDbBlockTableRecord : public OxDbSymbolTableRecord {
public:
    OXRX_DECLARE_MEMBERS(OxDbBlockTableRecord);

    OXDB_FIELD(OxGePoint3d, origin, setOrigin);
    OXDB_FIELD(OxDbHardPointerId, layoutId, setLayoutId);  // null for a plain block
    OXDB_FIELD(CString, xrefPath, setXrefPath);            // the file of an attached drawing; empty for other blocks

public:
    bool isLayout() const { return !layoutId().isNull(); }

    // The block becomes the owner; the entity stays open. After a failure it is still the caller's.
    [[nodiscard]] Quarn::ErrorStatus appendEntity(OxDbObjectId& id, OxDbEntity* entity);

    // `for (OxDbObjectId id : block->entities())`: those that aren't erased, in the order of appending. Safe while
    // entities come and go.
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

    // The attached drawing whose model space this block shows; null for others and while it isn't loaded. Undo and redo
    // only change the path, and the drawing counts again when that is back.
    OxDbDatabase* xrefDatabase() const { return xrefPath_.IsEmpty() ? nullptr : xrefDatabase_; }
    // The path becomes that of the drawing's file. No change to undo: it only says where the file was found.
    void setXrefDatabase(OxDbDatabase* drawing);

    // The references that show this block itself, not those to blocks around it.
    Quarn::ErrorStatus getBlockReferenceIds(OxArray<OxDbObjectId>& ids) const;

    Quarn::ErrorStatus dwgInFields(OxDbDwgFiler* filer) override;
    Quarn::ErrorStatus dwgOutFields(OxDbDwgFiler* filer) const override;

    Quarn::ErrorStatus applyPartialUndo(OxDbDwgFiler* filer, OxRxClass* recorder) override;
    Quarn::ErrorStatus subHandOverTo(OxDbObject* newObject) override;

private:
    // Places never shift. One is empty when its entity went to another block and came back to the end.
    struct EntityList {
        static constexpr std::size_t none = ~std::size_t{};
        std::size_t placeOf(OxDbObjectId id);
        void append(OxDbObjectId id);
        void move(std::size_t from, std::size_t to);

        std::vector<OxDbObjectId> ids;
        std::unordered_map<OxDbObjectId, std::size_t> places;  // filled when somebody first asks
    };

    bool holds(OxDbObjectId entity) const;
    // Recorded for undo.
    void moveEntity(std::uint64_t from, std::uint64_t to);

    EntityList entities_;
    OxDbDatabase* xrefDatabase_ = nullptr;
};
