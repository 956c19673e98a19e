#pragma once

#include "framework/KivAnchor.h"

// The anchor of an entity, which may control the entity's place (KivAnchor.h). An entity without an anchor can be moved
// freely.
//
// In a drawing, the entity owns its anchor. While the entity is in no drawing, the anchor is held in memory. It is
// added to the drawing when the entity is closed there.
//
// Two entities never share an anchor. A copied entity first only stores the id of the other entity's anchor. It copies
// that anchor when it needs it.
class GeoAnchor {
public:
    enum class State : std::uint32_t {
        Free = 0,
        InDrawing = 1,
        Held = 2,
        ToBeCopied = 3,  // `id` returns the anchor of the other entity
        // The anchor of an entity that comes from an exploded block. It doesn't control the entity's place, because its
        // references still refer to objects of the block. If the entity is closed in a drawing before the references
        // have been translated, it loses the anchor.
        SwitchedOff = 4,
        // The anchor was switched off, and its references have been translated since then. It is added to the drawing
        // when the entity is closed.
        Translated = 5,
    };

    State state() const { return state_; }
    // Returns the id of the anchor in the drawing. In the state `ToBeCopied`, this is the anchor of the other entity.
    OxDbObjectId id() const { return id_; }

    // Returns null if the anchor is switched off or can't be opened. Otherwise, the caller must call `close`. Returns
    // the default anchor if the entity has none.
    KivAnchor* open();
    // Never throws, because destructors call it.
    void close() noexcept;

    // Takes ownership of the anchor.
    void hold(std::unique_ptr<KivAnchor> anchor, State state = State::Held);
    // Adds an anchor that is held in memory to the drawing of the entity. If this fails, the anchor is deleted.
    void commit(OxDbObject& entity);
    // Removes the anchor from the entity. If the anchor is in the drawing, it isn't erased there.
    void letGo();
    // Calls `finish`, which completes the work after `hold`. If `finish` throws, the anchor is removed from the entity
    // and from the drawing. The anchor isn't deleted: the code that passed it to `hold` owns it again.
    template <class Finish>
    void finishOrReturn(Finish&& finish) {
        try {
            finish();
        } catch (...) {
            returnToCaller();
            throw;
        }
    }
    // Copies the anchor of another entity.
    void copyFrom(const GeoAnchor& other);

    void fileId(OxDbDwgFiler* filer, bool withoutAnchor) const;
    void readId(OxDbDwgFiler* filer);
    // Write and read the ids to which a switched-off anchor refers, so that the host can translate them.
    void writeReferences(OxDbDwgFiler* filer) const;
    void readReferences(OxDbDwgFiler* filer);

private:
    KivObjectAnchor* switchedOff() const;
    void copyFromOtherEntity();
    void returnToCaller();

    State state_ = State::Free;
    OxDbHardOwnershipId id_;
    std::unique_ptr<KivAnchor> held_;
    KivAnchor* opened_ = nullptr;  // the open anchor, if it is in the drawing
};

// Opens the anchor of an entity, and closes it at the end of the scope. Converts to false if the anchor can't be
// opened.
template <class Geo>
class OpenAnchor {
public:
    explicit OpenAnchor(Geo& geo) : geo_(geo), anchor_(geo.openAnchor()) {}
    ~OpenAnchor() { close(); }
    OpenAnchor(const OpenAnchor&) = delete;
    OpenAnchor& operator=(const OpenAnchor&) = delete;
    void close() {
        if (std::exchange(anchor_, nullptr)) geo_.closeAnchor();
    }

    explicit operator bool() const { return anchor_; }
    KivAnchor* get() const { return anchor_; }
    KivAnchor* operator->() const { return anchor_; }
    KivAnchor& operator*() const { return *anchor_; }

private:
    Geo& geo_;
    KivAnchor* anchor_;
};
