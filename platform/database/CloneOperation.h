#pragma once

#include <memory>
#include <unordered_set>
#include <vector>

#include "database/OxDbDatabase.h"
#include "database/OxDbIdMapping.h"
#include "database/OxDbObject.h"
#include "filers/DwgRecord.h"

class OxDbBlockReference;

// Does the work of an `OxDbIdMapping`: clones objects, adds the clones to the target drawing and translates their ids.
// host/DrawingCopies.cpp contains the order of these steps and of the notifications between them.
//
// At first, a clone has the same fields as its source, so its ids still refer to objects of the source drawing: the ids
// are "in flux". Translation then replaces each id by its target in the id map, which listeners may have changed in the
// meantime.
//
// No function here follows references by recursion, so even a chain of a million objects can't exhaust the stack.
class CloneOperation {
public:
    // Selects which other objects are cloned along with an object. Objects that it owns by hard ownership are always
    // cloned.
    struct Rules {
        OxDbDwgFiler::Type filer = OxDbDwgFiler::kDeepCloneFiler;
        bool withPointers = false;   // objects that it refers to by hard pointers
        bool withSoftOwned = false;  // objects that it owns by soft ownership; if false, their ids become null
    };

    CloneOperation(OxDbIdMapping& map, OxDbDatabase& source, OxDbDatabase& target, Rules rules)
        : map_(map), source_(source), target_(target), rules_(rules) {}
    void setDuplicates(OxDb::DuplicateRecordCloning duplicates) { duplicates_ = duplicates; }
    // Sets the block that gets the contents of the source's model space. The operation fails with `eDuplicateKey` if
    // copied objects refer to another block of the same name. They would otherwise show the wrong block, or a block
    // would even show itself.
    void setFilledBlock(OxDbObjectId block) { filled_ = block; }

    // Objects that don't want to be cloned (`eNotApplicable`) are left out. The functions below don't treat that as a
    // failure.
    Quarn::ErrorStatus clone(const OxArray<OxDbObjectId>& ids, OxDbObjectId owner);
    // Clones the named objects of the source, except layouts. If the target already has a dictionary of the same name,
    // its missing entries are added there.
    Quarn::ErrorStatus cloneNamedObjects();
    // Does the same, but the clones are added to their dictionaries only when ids are translated. Before that,
    // listeners can decide about name conflicts.
    Quarn::ErrorStatus cloneNamedObjectsForLater();
    // Clones all objects of a drawing into an empty drawing, and copies the drawing's variables.
    Quarn::ErrorStatus cloneDrawing();
    // Adds transformed copies of the block's entities to the owner of the reference.
    Quarn::ErrorStatus explode(const OxDbBlockReference& reference);
    // Returns ids that clones refer to by hard pointers and that haven't been examined yet. The list grows while clones
    // are created.
    const std::vector<OxDbObjectId>& waitingPointers() const { return pointers_; }
    // Clones the objects that the sources refer to by hard pointers and that have no pair yet.
    Quarn::ErrorStatus followPointers();
    // Does the same for the ids that all clones contain now, including clones that listeners created.
    Quarn::ErrorStatus searchClones();
    // Clones a single object to which a source refers. For listeners that copy an object's values themselves.
    Quarn::ErrorStatus follow(OxDbObjectId pointer);
    // Makes the whole copy fail with this status. For listeners that can't return a status.
    void failWith(Quarn::ErrorStatus status) { broken_ = status; }
    bool hasFailed() const { return broken_; }
    Quarn::ErrorStatus translate();
    // Returns the object that the clone has replaced in the target drawing, or null. The object exists until `finish`.
    const OxDbObject* replacedBy(OxDbObjectId clone) const;
    // Ends the operation. After a success, the replaced objects are deleted. Otherwise, the target drawing is restored.
    void finish(bool succeeded) noexcept;

    // Clones one object. This is the default implementation of `subDeepClone` and `subWblockClone`. If `present` isn't
    // null, the clone replaces that object: it gets the object's id, extended data and extension dictionary.
    Quarn::ErrorStatus cloneObject(const OxDbObject& source, OxDbObjectId owner, bool isPrimary, OxDbObject*& clone,
                                   OxDbObjectId present = {});

private:
    struct Made {
        OxDbObjectId source, target;
        std::unique_ptr<OxDbObject> replaced;  // had the id `target` before the clone, or null
        bool keepsExtensions = false;
    };

    // Returns the target of the source's pair, or null.
    OxDbObjectId targetOf(OxDbObjectId source) const;
    bool hasPair(OxDbObjectId source) const;
    // Returns the target drawing's counterpart of an object that exists in every drawing: a symbol table, the
    // dictionary of named objects, model space or the first paper space. Returns null for all other objects.
    OxDbObjectId counterpartOf(OxDbObjectId source) const;
    // Returns the container's entry with the same name as the object, or null.
    OxDbObjectId namesakeOf(const OxDbObject& source, OxDbObjectId container) const;

    Quarn::ErrorStatus clone(OxDbObjectId source, OxDbObjectId owner);
    Quarn::ErrorStatus cloneEntriesUnplaced(OxDbObjectId from, OxDbObjectId to);
    Quarn::ErrorStatus addWaitingClones();
    Quarn::ErrorStatus make(OxDbObject& source, OxDbObjectId owner, bool isPrimary);
    Quarn::ErrorStatus makeOwned();
    Quarn::ErrorStatus enter(std::unique_ptr<OxDbObject>& made, const OxDbObject& source, OxDbObjectId owner,
                             bool isPrimary, OxDbObject*& clone, OxDbObjectId present);
    // Returns null if the class doesn't create objects derived from `OxDbObject`. This isn't tested again for the class
    // that was used last.
    std::unique_ptr<OxDbObject> create(const OxRxClass& oxClass);
    Quarn::ErrorStatus fillIn(OxDbObject& clone, const OxDbObject& source);
    Quarn::ErrorStatus place(std::unique_ptr<OxDbObject>& clone, const OxDbObject& source, OxDbObjectId owner,
                             std::unique_ptr<OxDbObject>& replaced);
    Quarn::ErrorStatus keepData(OxDbObject& clone, OxDbObject& present);
    Quarn::ErrorStatus translate(OxDbObject& object, bool keepsOwner);
    // Returns the pair's clone if its ids are still in flux, else null.
    OxDbObject* cloneOf(const OxDbIdPair& pair) const;
    void eraseClone(OxDbObjectId clone) noexcept;
    void erasePartsOfReplaced(const OxDbObject& replaced, OxDbObjectId clone);

    OxDbIdMapping& map_;
    OxDbDatabase& source_;
    OxDbDatabase& target_;
    const Rules rules_;
    OxDb::DuplicateRecordCloning duplicates_ = OxDb::kKeepPresent;
    OxDbObjectId filled_;

    // A clone that is added to a dictionary when the ids are translated.
    struct Unplaced {
        OxDbObjectId source, target, dictionary;
        CString name;
    };

    std::vector<Made> made_;
    std::vector<Unplaced> unplaced_;
    std::vector<OxDbIdPair> kept_;  // named objects that the target keeps unless clones refer to their sources
    std::vector<OxDbObjectId> owned_, pointers_;  // ids that haven't been examined yet
    std::unordered_set<OxDbObjectId> followed_;
    std::unordered_set<OxDbObjectId> whole_;  // sources whose soft-owned objects are cloned too
    const OxRxClass* tested_ = nullptr;
    Quarn::ErrorStatus broken_ = Quarn::eOk;
    DwgRecord fields_;  // fields of the object that is being copied
};
