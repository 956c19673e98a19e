#pragma once

#include <memory>
#include <unordered_set>
#include <vector>

#include "database/OxDbDatabase.h"
#include "database/OxDbIdMapping.h"
#include "filers/DwgRecord.h"

class OxDbBlockReference;

// The work behind an id map: makes clones, finds places for them, translates their ids. When what happens, and who
// hears of it, stands in host/HostSession.cpp.
//
// A clone begins with the fields of its source as they are, so its ids still name objects of the source: its ids are in
// flux. Translation then replaces each id by the map's answer, which listeners may have changed meanwhile.
//
// Nothing here recurses along references: a chain of a million objects needs no deeper stack than one object.
class CloneOperation {
public:
    // What comes along with an object besides what it owns hard.
    struct Rules {
        OxDbDwgFiler::Type filer = OxDbDwgFiler::kDeepCloneFiler;
        bool withPointers = false;   // what it points to hard
        bool withSoftOwned = false;  // else soft ownership reads back null
    };

    CloneOperation(OxDbIdMapping& map, OxDbDatabase& source, OxDbDatabase& target, Rules rules)
        : map_(map), source_(source), target_(target), rules_(rules) {}
    void setDuplicates(OxDb::DuplicateRecordCloning duplicates) { duplicates_ = duplicates; }

    // Each of these answers 0 also for objects that are left out.
    Quarn::ErrorStatus clone(const OxArray<OxDbObjectId>& ids, OxDbObjectId owner);
    // The entries of named dictionaries that both drawings have; other named objects whole.
    Quarn::ErrorStatus cloneNamedObjects();
    // The same, but listeners have their say before any of them is entered under its name.
    Quarn::ErrorStatus cloneNamedObjectsUnplaced();
    // All objects of a drawing into an empty one, with the drawing's own variables.
    Quarn::ErrorStatus cloneDrawing();
    // Transformed copies of a block's entities, for the owner of the reference.
    Quarn::ErrorStatus explode(const OxDbBlockReference& reference);
    // What clones point to hard and nobody has looked at yet. It grows while clones are made.
    const std::vector<OxDbObjectId>& waitingPointers() const { return pointers_; }
    // What the sources point to hard and has no pair yet.
    Quarn::ErrorStatus followPointers();
    // The same for all clones as they are now, those that listeners made too.
    Quarn::ErrorStatus searchClones();
    // For listeners, who can't answer it: the whole copy fails with that status.
    void breakOff(Quarn::ErrorStatus status) { broken_ = status; }
    bool isBrokenOff() const { return broken_; }
    Quarn::ErrorStatus translate();
    // What stood in the drawing where the clone is now, as long as the operation runs. Null for nothing.
    const OxDbObject* replacedBy(OxDbObjectId clone) const;
    // Ends the operation: the replaced objects go, or everything is as it was.
    void finish(bool succeeded) noexcept;

    // The plain way to clone one object, for its `subDeepClone` and `subWblockClone`.
    // `present`: the clone takes the place of that object, with its id and what others have attached to it: extended
    // data and the extension dictionary.
    Quarn::ErrorStatus cloneObject(const OxDbObject& source, OxDbObjectId owner, bool isPrimary, OxDbObject*& clone,
                                   OxDbObjectId present = {});

private:
    struct Made {
        OxDbObjectId source, target;
        std::unique_ptr<OxDbObject> replaced;  // stood behind the target id before
        bool keepsExtensions = false;
    };

    // The target of a source's pair, or null.
    OxDbObjectId targetOf(OxDbObjectId source) const;
    bool hasPair(OxDbObjectId source) const;
    // Tables, the dictionary of named objects and the first spaces: every drawing has them.
    OxDbObjectId counterpartOf(OxDbObjectId source) const;
    // What the container has under the object's name, or null.
    OxDbObjectId namesakeOf(const OxDbObject& source, OxDbObjectId container) const;

    Quarn::ErrorStatus clone(OxDbObjectId source, OxDbObjectId owner);
    Quarn::ErrorStatus cloneEntriesUnplaced(OxDbObjectId from, OxDbObjectId to);
    Quarn::ErrorStatus enterUnplaced();
    Quarn::ErrorStatus make(OxDbObject& source, OxDbObjectId owner, bool isPrimary);
    Quarn::ErrorStatus makeOwned();
    Quarn::ErrorStatus enter(std::unique_ptr<OxDbObject>& made, const OxDbObject& source, OxDbObjectId owner,
                             bool isPrimary, OxDbObject*& clone, OxDbObjectId present);
    // A class always makes objects of the same type, so the first one tells whether they are objects of a drawing.
    std::unique_ptr<OxDbObject> create(const OxRxClass& oxClass);
    Quarn::ErrorStatus fillIn(OxDbObject& clone, const OxDbObject& source);
    Quarn::ErrorStatus place(std::unique_ptr<OxDbObject>& clone, const OxDbObject& source, OxDbObjectId owner,
                             std::unique_ptr<OxDbObject>& replaced);
    Quarn::ErrorStatus follow(OxDbObjectId pointer);
    Quarn::ErrorStatus translate(OxDbObject& object, bool keepsOwner);
    // The clone of a pair while its ids are in flux, else null.
    OxDbObject* cloneOf(const OxDbIdPair& pair) const;
    void takeOut(OxDbObjectId clone) noexcept;
    void takeOutParts(const OxDbObject& replaced, OxDbObjectId clone);

    OxDbIdMapping& map_;
    OxDbDatabase& source_;
    OxDbDatabase& target_;
    const Rules rules_;
    OxDb::DuplicateRecordCloning duplicates_ = OxDb::kKeepPresent;

    // A clone that goes into a dictionary when the ids are translated.
    struct Unplaced {
        OxDbObjectId source, target, dictionary;
        CString name;
    };

    std::vector<Made> made_;
    std::vector<Unplaced> unplaced_;
    std::vector<OxDbObjectId> owned_, pointers_;  // still to be looked at
    std::unordered_set<OxDbObjectId> followed_;
    std::unordered_set<OxDbObjectId> whole_;  // sources that came with what they own softly
    const OxRxClass* tested_ = nullptr;
    Quarn::ErrorStatus broken_ = Quarn::eOk;
    DwgRecord fields_;  // of the object that is copied right now
};
