#pragma once

#include <vector>

#include "associative/UniqueIds.h"
#include "database/OpenMode.h"
#include "database/OxDbObject.h"
#include "geometry/OxArray.h"

class OxDbAssocDependency;
class OxDbAssocEvaluationCallback;

// The associative framework. It runs actions again after objects that they read have changed.
//
//     network ── action ── body                    does the work
//                       └─ dependency ── object    reads the object, writes it, or both
//
// When a modified object is closed, the dependencies that read it are marked as changed, and so are their actions and
// the networks above them. The actions run later, when a caller uses `OxDbAssocManager::evaluateTopLevel`. Each changed
// action then runs once, after all actions that write what it reads.
//
// Callers may have any of these objects open for write while the framework uses them. The framework sees their current
// state and leaves them open.
using OxDbObjectIdArray = OxArray<OxDbObjectId>;

enum OxDbAssocStatus : std::int32_t {
    kAssocUpToDate = 0,
    kAssocChanged = 1,  // 2 and 3 have the same meaning
    kAssocFailed = 4,   // isn't run again before the next change
    kAssocErased = 5,   // of a dependency: its object is erased
    kAssocInError = 6,  // of a network: its evaluation was ended by an exception
};
constexpr bool isAssocChanged(std::int32_t status) {
    return status >= 1 && status <= 3;
}

// An action that runs again after objects that it reads have changed. Lists of its dependencies and objects are in the
// order in which these were added, and contain each id once. In all functions with `read` and `write`, `write` selects
// the dependencies that write their object, and `read` selects those that only read it.
class OxDbAssocAction : public OxDbObject {
public:
    OXRX_DECLARE_MEMBERS(OxDbAssocAction);

    explicit OxDbAssocAction(int /*createImplementation*/ = 0) {}

    OxDbAssocStatus status() const;
    // If the new status means "changed" or "erased", the networks above are marked as changed.
    Quarn::ErrorStatus setStatus(std::int32_t status, bool notifyNetwork = true, bool notifyOwnedActions = false);

    // The action owns its body.
    OxDbObjectId actionBody() const;
    Quarn::ErrorStatus setActionBody(OxDbObjectId body);

    Quarn::ErrorStatus dependencies(bool read, bool write, OxDbObjectIdArray& ids) const;
    Quarn::ErrorStatus dependentObjects(bool read, bool write, OxDbObjectIdArray& ids) const;
    // Calls the action's body to evaluate the dependency. The dependency's own body isn't used.
    Quarn::ErrorStatus evaluateDependency(OxDbAssocDependency* dependency);
    static Quarn::ErrorStatus actionsOnObject(OxDbObjectId object, bool read, bool write, OxDbObjectIdArray& ids);

    Quarn::ErrorStatus dwgInFields(OxDbDwgFiler* filer) override;
    Quarn::ErrorStatus dwgOutFields(OxDbDwgFiler* filer) const override;

private:
    friend class OxDbAssocActionBody;

    template <class Fields>
    void fileFields(Fields record);
    // Returns null for the top-level network.
    OxDbObjectId networkAbove() const;

    std::int32_t status_ = kAssocUpToDate;
    OxDbObjectId body_;
    UniqueIds dependencies_;
};

// Does the work of an action. The action owns the body, and both share one status.
class OxDbAssocActionBody : public OxDbObject {
public:
    OXRX_DECLARE_MEMBERS(OxDbAssocActionBody);

    explicit OxDbAssocActionBody(int /*createImplementation*/ = 0) {}

    // --- functions that classes override, in the host's order ---
    // Called once in each evaluation if the action has changed. The body is open for write. By default, evaluates the
    // dependencies and then sets the status to up to date.
    virtual void evaluate();
    // Sets `relevant` to false if the action doesn't have to run because of this change. Called after an object that
    // the dependency reads has changed.
    virtual Quarn::ErrorStatus isDependencyChangeRelevant(OxDbAssocDependency* /*dependency*/, bool& /*relevant*/) {
        return Quarn::eOk;
    }
    virtual Quarn::ErrorStatus evaluateHostDependency(OxDbAssocDependency* dependency);
    // Appends the ids of objects that must be copied together with the body.
    virtual Quarn::ErrorStatus collectOwnerForCopy(void*, OxDbObjectIdArray& ids);
    // Called after a copy, when the ids have been translated. The returned status is ignored.
    virtual Quarn::ErrorStatus removeInvalidDependencies();

    OxDbObjectId parentAction() const { return ownerId(); }
    OxDbAssocStatus status() const;
    Quarn::ErrorStatus setStatus(std::int32_t status, bool notifyNetwork = true, bool notifyOwnedActions = false);

    Quarn::ErrorStatus dependencies(bool read, bool write, OxDbObjectIdArray& ids) const;
    Quarn::ErrorStatus addDependency(OxDbObjectId dependency, bool setOwner);
    // Also detaches the dependency from its object.
    Quarn::ErrorStatus removeDependency(OxDbObjectId dependency, bool erase);
    Quarn::ErrorStatus removeAllDependencies(bool erase);
    // Evaluates all changed dependencies. Returns `eOk` even if one of them fails.
    Quarn::ErrorStatus evaluateDependencies();

    // Returns the callback of the current evaluation. Without an evaluation, returns a callback whose functions do
    // nothing.
    OxDbAssocEvaluationCallback* currentCallback() const;
};

// Connects an action to a single object. The action owns the dependency.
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
    // Says how the dependency's body evaluates the dependency. If this is true, the body calls `evaluateDependency` of
    // the action. Otherwise, it only marks the dependency as up to date.
    bool delegates() const;

    OxDbAssocStatus status() const;
    // If the new status means "changed" or "erased", the action is marked as changed.
    Quarn::ErrorStatus setStatus(std::int32_t status, bool notifyAction = true);

    // Returns null if the dependency isn't attached to an object.
    OxDbObjectId dependsOn() const;
    // Returns whether the dependency's object is missing from the file. This happens if the object was erased when the
    // dependency couldn't be notified.
    bool isObjectMissing() const;
    Quarn::ErrorStatus attach(OxDbObjectId object);
    Quarn::ErrorStatus detach();
    // Returns the dependencies in the order in which they were attached.
    static Quarn::ErrorStatus dependenciesOnObject(OxDbObjectId object, bool read, bool write, OxDbObjectIdArray& ids);

    // Returns null if there is no body. The dependency owns its body.
    OxDbObjectId dependencyBody() const;
    Quarn::ErrorStatus setDependencyBody(OxDbObjectId body);

    // Called after the object has been erased or restored. The object can be opened for read.
    void erased(const OxDbObject* object, bool erasing) override;

    Quarn::ErrorStatus dwgInFields(OxDbDwgFiler* filer) override;
    Quarn::ErrorStatus dwgOutFields(OxDbDwgFiler* filer) const override;

private:
    // The object to which the dependency is attached, and the dependency's number. Dependencies that are attached later
    // have higher numbers. The numbers are filed, so that the order is preserved by files and undo.
    struct Place {
        OxDbObjectId object;
        std::uint64_t number = 0;
        bool operator==(const Place&) const = default;
    };
    friend struct DependencyIndex;

    template <class Fields>
    void fileFields(Fields record, Place& place);
    // Also updates the index. If memory runs out, nothing changes.
    void moveTo(const Place& place);

    bool isRead_ = true, isWrite_ = false, delegates_ = true;
    std::int32_t order_ = 0;
    std::int32_t status_ = kAssocUpToDate;
    Place place_;
    OxDbObjectId body_;
};

// Decides how a dependency is evaluated. The dependency owns the body, and both share one status.
class OxDbAssocDependencyBody : public OxDbObject {
public:
    OXRX_DECLARE_MEMBERS(OxDbAssocDependencyBody);

    explicit OxDbAssocDependencyBody(int /*createImplementation*/ = 0) {}

    virtual void evaluate();

    OxDbObjectId parentAction() const;
    Quarn::ErrorStatus setStatus(std::int32_t status, bool notifyAction = true);
};

// An action that contains other actions, which may also be networks. It is marked as changed if any of them are.
class OxDbAssocNetwork : public OxDbAssocAction {
public:
    OXRX_DECLARE_MEMBERS(OxDbAssocNetwork);

    using OxDbAssocAction::OxDbAssocAction;

    // Returns the actions in the order in which they were added.
    OxDbObjectIdArray actions() const;
    Quarn::ErrorStatus addAction(OxDbObjectId action, bool setOwner);
    // Returns all actions in the network and in the networks below it, including these networks themselves. Each action
    // is returned once. For an action that isn't a network, the result is empty.
    static std::vector<OxDbObjectId> actionsBelow(OxDbObjectId network);

    // Returns an object's network, which is stored in its extension dictionary under the given key or a default key. If
    // there is none, creates it if `create` is set, and otherwise returns null.
    static OxDbObjectId getInstanceFromObject(OxDbObjectId object, bool create, bool addToTopLevelNetwork,
                                              const char16_t* key = nullptr);
    // Returns the network that contains all other networks.
    static OxDbObjectId topLevelNetwork(OxDbDatabase* drawing, bool create);

    Quarn::ErrorStatus dwgInFields(OxDbDwgFiler* filer) override;
    Quarn::ErrorStatus dwgOutFields(OxDbDwgFiler* filer) const override;

private:
    UniqueIds actions_;
};

// Is notified during an evaluation, and can end it. The order of the virtual functions is part of the interface.
class OxDbAssocEvaluationCallback {
public:
    enum DraggingState : std::int32_t { kNotDragging = 0, kFirstSample = 1, kSample = 2, kLastSample = 3 };

    virtual ~OxDbAssocEvaluationCallback() = default;
    virtual std::int32_t mode() { return 0; }
    virtual void actionStarts(OxDbAssocAction*) {}
    virtual void actionEnds(OxDbAssocAction*) {}
    // Called by action bodies. The action may be null.
    virtual void reportEvaluationError(OxDbAssocAction*, Quarn::ErrorStatus, OxDbObjectId, OxDbObject*) {}
    virtual void reserved5() {}
    virtual void reserved6() {}
    virtual void reserved7() {}
    virtual std::int32_t draggingState() { return kNotDragging; }
    // Called before each action. Returning true ends the evaluation.
    virtual bool shouldStop() { return false; }
    virtual std::int32_t reserved10() { return 0; }
    virtual std::int32_t reserved11() { return 0; }
};

class OxDbAssocManager : public OxRxObject {
public:
    OXRX_DECLARE_MEMBERS(OxDbAssocManager);

    // From now on, actions are notified of changes in drawings, and are copied together with objects. May be called
    // again.
    static Quarn::ErrorStatus initialize();

    // Runs the changed actions of the drawing, each of them once. An action that writes an object runs before the
    // actions that read it. Independent actions run in the order in which they were added, and so do actions that
    // depend on each other in a ring. If an action is marked as changed again after its turn, it waits for the next
    // call. An action may call this function too; actions that are already running are then left out.
    static void evaluateTopLevel(OxDbDatabase* drawing, OxDbAssocEvaluationCallback* callback, int = 0);
};
