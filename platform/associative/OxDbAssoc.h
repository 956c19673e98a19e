#pragma once

#include <vector>

#include "associative/UniqueIds.h"
#include "database/OpenMode.h"
#include "database/OxDbObject.h"
#include "geometry/OxArray.h"

class OxDbAssocDependency;
class OxDbAssocEvaluationCallback;

// The associative framework: features of a drawing that are worked out again when what they read has changed.
//
//     network ── action ── body                    does the work
//                       └─ dependency ── object    reads it, writes it, or both
//
// Closing a modified object marks the dependencies that read it, their actions and the networks above. Nothing is
// worked out until somebody asks for it: `OxDbAssocManager::evaluateTopLevel`. Then each changed action runs once,
// after those that write what it reads.
//
// Callers may hold any of these objects open for write while the framework works on them. It uses them as they stand
// and leaves them open.
using OxDbObjectIdArray = OxArray<OxDbObjectId>;

enum OxDbAssocStatus : std::int32_t {
    kAssocUpToDate = 0,
    kAssocChanged = 1,  // 2 and 3 say the same
    kAssocFailed = 4,   // not tried again before the next change
    kAssocErased = 5,   // of a dependency: its object is gone
    kAssocInError = 6,  // of a network: its evaluation was broken off
};
constexpr bool isAssocChanged(std::int32_t status) {
    return status >= 1 && status <= 3;
}

// One feature. Lists of dependencies and objects come in the order of adding, each id once. `write` selects all
// dependencies that write, `read` those that only read.
class OxDbAssocAction : public OxDbObject {
public:
    OXRX_DECLARE_MEMBERS(OxDbAssocAction);

    explicit OxDbAssocAction(int /*createImplementation*/ = 0) {}

    OxDbAssocStatus status() const;
    // A change or a loss makes the networks above changed too; all other statuses stay here.
    Quarn::ErrorStatus setStatus(std::int32_t status, bool notifyNetwork = true, bool notifyOwnedActions = false);

    // The action owns its body.
    OxDbObjectId actionBody() const;
    Quarn::ErrorStatus setActionBody(OxDbObjectId body);

    Quarn::ErrorStatus dependencies(bool read, bool write, OxDbObjectIdArray& ids) const;
    Quarn::ErrorStatus dependentObjects(bool read, bool write, OxDbObjectIdArray& ids) const;
    // Asks the body to, never the dependency's own body.
    Quarn::ErrorStatus evaluateDependency(OxDbAssocDependency* dependency);
    static Quarn::ErrorStatus actionsOnObject(OxDbObjectId object, bool read, bool write, OxDbObjectIdArray& ids);

    Quarn::ErrorStatus dwgInFields(OxDbDwgFiler* filer) override;
    Quarn::ErrorStatus dwgOutFields(OxDbDwgFiler* filer) const override;

private:
    friend class OxDbAssocActionBody;

    template <class Fields>
    void fileFields(Fields record);
    // Null for the network at the top.
    OxDbObjectId networkAbove() const;

    std::int32_t status_ = kAssocUpToDate;
    OxDbObjectId body_;
    UniqueIds dependencies_;
};

// Does the work of an action, which owns it and whose status it shares.
class OxDbAssocActionBody : public OxDbObject {
public:
    OXRX_DECLARE_MEMBERS(OxDbAssocActionBody);

    explicit OxDbAssocActionBody(int /*createImplementation*/ = 0) {}

    // --- what classes override, in the host's order ---
    // Once in an evaluation, when the action has changed; the body is open for write. The base evaluates the
    // dependencies and is up to date then.
    virtual void evaluate();
    // Whether the action must look at the change of an object that the dependency reads.
    virtual Quarn::ErrorStatus isDependencyChangeRelevant(OxDbAssocDependency* /*dependency*/, bool& /*relevant*/) {
        return Quarn::eOk;
    }
    virtual Quarn::ErrorStatus evaluateHostDependency(OxDbAssocDependency* dependency);
    // Adds what must come along when the body is copied.
    virtual Quarn::ErrorStatus collectOwnerForCopy(void*, OxDbObjectIdArray& ids);
    // After a copy, when the ids are those of the copies. What it answers doesn't matter.
    virtual Quarn::ErrorStatus removeInvalidDependencies();

    OxDbObjectId parentAction() const { return ownerId(); }
    OxDbAssocStatus status() const;
    Quarn::ErrorStatus setStatus(std::int32_t status, bool notifyNetwork = true, bool notifyOwnedActions = false);

    Quarn::ErrorStatus dependencies(bool read, bool write, OxDbObjectIdArray& ids) const;
    Quarn::ErrorStatus addDependency(OxDbObjectId dependency, bool setOwner);
    // Also takes it off its object.
    Quarn::ErrorStatus removeDependency(OxDbObjectId dependency, bool erase);
    Quarn::ErrorStatus removeAllDependencies(bool erase);
    // The changed ones. One that fails is no failure of the whole.
    Quarn::ErrorStatus evaluateDependencies();

    // That of the running evaluation. Outside one, it answers 0 to everything.
    OxDbAssocEvaluationCallback* currentCallback() const;
};

// Ties an action, which owns it, to one object.
class OxDbAssocDependency : public OxDbObject {
public:
    OXRX_DECLARE_MEMBERS(OxDbAssocDependency);

    explicit OxDbAssocDependency(int /*createImplementation*/ = 0) {}
    ~OxDbAssocDependency() override;

    bool isRead() const;
    bool isWrite() const;
    std::int32_t order() const;
    void setRead(bool read);
    void setWrite(bool write);
    void setOrder(std::int32_t order);
    // Whether its own body leaves the evaluation to the action.
    bool delegates() const;

    OxDbAssocStatus status() const;
    // A change or a loss makes the action changed.
    Quarn::ErrorStatus setStatus(std::int32_t status, bool notifyAction = true);

    // Null when it depends on nothing.
    OxDbObjectId dependsOn() const;
    // Whether the file lacks the object: it was erased where nobody could tell the dependency.
    bool hasLostObject() const;
    Quarn::ErrorStatus attach(OxDbObjectId object);
    Quarn::ErrorStatus detach();
    // Those attached first come first.
    static Quarn::ErrorStatus dependenciesOnObject(OxDbObjectId object, bool read, bool write, OxDbObjectIdArray& ids);

    // Null for none. The dependency owns it.
    OxDbObjectId dependencyBody() const;
    Quarn::ErrorStatus setDependencyBody(OxDbObjectId body);

    // What the object tells. It can be opened for read meanwhile.
    void erased(const OxDbObject* object, bool erasing) override;

    Quarn::ErrorStatus dwgInFields(OxDbDwgFiler* filer) override;
    Quarn::ErrorStatus dwgOutFields(OxDbDwgFiler* filer) const override;

private:
    // Where the dependency stands among those on its object. Later ones have higher numbers, which are filed, so that
    // the order survives files and undo.
    struct Place {
        OxDbObjectId object;
        std::uint64_t number = 0;
        bool operator==(const Place&) const = default;
    };
    friend struct DependencyIndex;

    template <class Fields>
    void fileFields(Fields record, Place& place);
    // Also in the index. Where that has no room, nothing has changed.
    void moveTo(const Place& place);

    bool isRead_ = true, isWrite_ = false, delegates_ = true;
    std::int32_t order_ = 0;
    std::int32_t status_ = kAssocUpToDate;
    Place place_;
    OxDbObjectId body_;
};

// Decides how its dependency, which owns it, is evaluated. It shares the dependency's status.
class OxDbAssocDependencyBody : public OxDbObject {
public:
    OXRX_DECLARE_MEMBERS(OxDbAssocDependencyBody);

    explicit OxDbAssocDependencyBody(int /*createImplementation*/ = 0) {}

    virtual void evaluate();

    OxDbObjectId parentAction() const;
    Quarn::ErrorStatus setStatus(std::int32_t status, bool notifyAction = true);
};

// An action that holds others, which may be networks too. Changed means that some of them are.
class OxDbAssocNetwork : public OxDbAssocAction {
public:
    OXRX_DECLARE_MEMBERS(OxDbAssocNetwork);

    using OxDbAssocAction::OxDbAssocAction;

    // In the order of adding.
    OxDbObjectIdArray actions() const;
    Quarn::ErrorStatus addAction(OxDbObjectId action, bool setOwner);
    // All actions of a network and of the networks in it, each once, networks too. None for a plain action.
    static std::vector<OxDbObjectId> actionsBelow(OxDbObjectId network);

    // An object's network is an entry of its extension dictionary; without a key, the usual one. Null where there is
    // none: then nothing is made, unless `create` asks for it.
    static OxDbObjectId getInstanceFromObject(OxDbObjectId object, bool create, bool addToTopLevelNetwork,
                                              const char16_t* key = nullptr);
    // The one that holds all others.
    static OxDbObjectId topLevelNetwork(OxDbDatabase* drawing, bool create);

    Quarn::ErrorStatus dwgInFields(OxDbDwgFiler* filer) override;
    Quarn::ErrorStatus dwgOutFields(OxDbDwgFiler* filer) const override;

private:
    UniqueIds actions_;
};

// Told about an evaluation, and asked. The order of the operations is part of the interface.
class OxDbAssocEvaluationCallback {
public:
    enum DraggingState : std::int32_t { kNotDragging = 0, kFirstSample = 1, kSample = 2, kLastSample = 3 };

    virtual ~OxDbAssocEvaluationCallback() = default;
    virtual std::int32_t mode() { return 0; }
    virtual void actionStarts(OxDbAssocAction*) {}
    virtual void actionEnds(OxDbAssocAction*) {}
    // Bodies call it. The action may be null.
    virtual void reportEvaluationError(OxDbAssocAction*, Quarn::ErrorStatus, OxDbObjectId, OxDbObject*) {}
    virtual void reserved5() {}
    virtual void reserved6() {}
    virtual void reserved7() {}
    virtual std::int32_t draggingState() { return kNotDragging; }
    // Asked before each action; true ends the run.
    virtual bool shouldStop() { return false; }
    virtual std::int32_t reserved10() { return 0; }
    virtual std::int32_t reserved11() { return 0; }
};

class OxDbAssocManager : public OxRxObject {
public:
    OXRX_DECLARE_MEMBERS(OxDbAssocManager);

    // From then on, drawings tell actions of changes and copy them along with objects. It may be called again.
    static Quarn::ErrorStatus initialize();

    // Runs the changed actions of the drawing, each once, in the order in which they depend on each other; where they
    // don't, or depend on each other in a ring, in the order of adding. What changes after its turn waits for the next
    // call. A body may call it: the actions that are being evaluated then are left out.
    static void evaluateTopLevel(OxDbDatabase* drawing, OxDbAssocEvaluationCallback* callback, int = 0);
};
