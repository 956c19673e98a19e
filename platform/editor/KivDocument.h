#pragma once

#include <memory>
#include <vector>

#include "runtime/OxDbObjectId.h"

// A drawing that is open as a document, and the commands that are running in it. The innermost command is the last one.
class KivDocument {
public:
    explicit KivDocument(OxDbDatabase* drawing) : database_(drawing) {}

    OxDbDatabase* database() const { return database_; }
    // Sets `name` to the innermost running command. If no command is running, the name is empty. That isn't an error.
    Quarn::ErrorStatus commandName(CString& name) const;
    // Returns whether the command is running in this document, even if it isn't the innermost one. Ignores case.
    bool isCommandActive(const CString& name) const;
    // Returns the current viewport or layout, or null.
    OxDbObjectId viewportOrOwnerId() const { return viewport; }

    void beginCommand(const CString& name) { commands_.push_back(name); }
    void endCommand() {
        if (!commands_.empty()) commands_.pop_back();
    }

    // The number of locks on the document now, and the highest number that it has had so far (OxAxDocLock.h).
    int lockCount() const { return locks_; }
    int highestLockCount() const { return mostLocks_; }

    OxDbObjectId viewport;
    // For tests: if this isn't 0, `commandName` returns it and sets no name.
    Quarn::ErrorStatus commandFailure = Quarn::eOk;

private:
    OxDbDatabase* const database_;
    std::vector<CString> commands_;
    friend class OxApDocManager;
    int locks_ = 0, mostLocks_ = 0;
};

// Gives applications access to the current document. Both the services and the document may be null.
class KivAppServices {
public:
    KivDocument* currentDocument() const;
};

// Holds all open documents. The host opens and closes them; tests may change all public variables.
class KivDocumentManager {
public:
    // `only` always returns the manager. `instance` returns null if a test has set `hidden`.
    static KivDocumentManager& only();
    static KivDocumentManager* instance();

    KivDocument* currentDocument() const { return current_; }
    bool isDocumentBeingSetUp() const { return beingSetUp; }

    // Opens a document for the drawing and makes it the current one. The manager doesn't own the drawing.
    KivDocument& open(OxDbDatabase* drawing);
    // If this closes the current document, the newest of the remaining documents becomes the current one.
    void close(const OxDbDatabase* drawing);
    void makeCurrent(KivDocument* document) { current_ = document; }
    KivDocument* documentOf(const OxDbDatabase* drawing) const;
    const std::vector<std::unique_ptr<KivDocument>>& documents() const { return documents_; }

    bool beingSetUp = false;
    // For tests: hide the manager or the application services from callers, which then get null.
    bool hidden = false, appServicesHidden = false;

private:
    std::vector<std::unique_ptr<KivDocument>> documents_;
    KivDocument* current_ = nullptr;
};

// Runs a command in the current document until the end of the scope.
class RunningCommandScope {
public:
    explicit RunningCommandScope(const CString& name);
    ~RunningCommandScope();
    RunningCommandScope(const RunningCommandScope&) = delete;
    RunningCommandScope& operator=(const RunningCommandScope&) = delete;

private:
    const OxDbDatabase* drawing_ = nullptr;
};
