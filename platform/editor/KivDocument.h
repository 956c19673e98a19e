#pragma once

#include <memory>
#include <vector>

#include "runtime/OxDbObjectId.h"

// A drawing in front of the user, with the commands that run in it: the innermost is the last.
class KivDocument {
public:
    explicit KivDocument(OxDbDatabase* drawing) : database_(drawing) {}

    OxDbDatabase* database() const { return database_; }
    // The innermost running command. None running is no failure: the name is empty.
    Quarn::ErrorStatus commandName(CString& name) const;
    // Whether the command is among all that run here, without regard to case.
    bool isCommandActive(const CString& name) const;
    // The current viewport or layout, or null.
    OxDbObjectId viewportOrOwnerId() const { return viewport; }

    void beginCommand(const CString& name) { commands_.push_back(name); }
    void endCommand() {
        if (!commands_.empty()) commands_.pop_back();
    }

    // How many locks hold the document now, and the most that ever did (OxAxDocLock.h).
    int lockCount() const { return locks_; }
    int highestLockCount() const { return mostLocks_; }

    OxDbObjectId viewport;
    // For tests: what `commandName` answers in place of a name.
    Quarn::ErrorStatus commandFailure = Quarn::eOk;

private:
    OxDbDatabase* const database_;
    std::vector<CString> commands_;
    friend class OxApDocManager;
    int locks_ = 0, mostLocks_ = 0;
};

// The way from an application to the current document. Each link may be missing.
class KivAppServices {
public:
    KivDocument* currentDocument() const;
};

// All open documents. The host opens and closes them; tests may set everything else.
class KivDocumentManager {
public:
    // There is always one to work on; `instance` answers null where a test has taken it away from callers.
    static KivDocumentManager& only();
    static KivDocumentManager* instance();

    KivDocument* currentDocument() const { return current_; }
    bool isDocumentBeingSetUp() const { return beingSetUp; }

    // Opened documents become the current one. The manager doesn't own their drawings.
    KivDocument& open(OxDbDatabase* drawing);
    // The newest of the others becomes the current one.
    void close(const OxDbDatabase* drawing);
    void makeCurrent(KivDocument* document) { current_ = document; }
    KivDocument* documentOf(const OxDbDatabase* drawing) const;
    const std::vector<std::unique_ptr<KivDocument>>& documents() const { return documents_; }

    bool beingSetUp = false;
    // For tests: links that callers find missing.
    bool hidden = false, appServicesHidden = false;

private:
    std::vector<std::unique_ptr<KivDocument>> documents_;
    KivDocument* current_ = nullptr;
};

// A command that runs in the current document while the scope lasts.
class RunningCommandScope {
public:
    explicit RunningCommandScope(const CString& name);
    ~RunningCommandScope();
    RunningCommandScope(const RunningCommandScope&) = delete;
    RunningCommandScope& operator=(const RunningCommandScope&) = delete;

private:
    const OxDbDatabase* drawing_ = nullptr;
};
