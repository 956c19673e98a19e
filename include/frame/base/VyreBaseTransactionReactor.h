#pragma once

#include <functional>
#include <vector>

#include "database/OxTransactionManager.h"

// Follows the transactions of one drawing, and starts the work that waits for the end of a command
// (VyreCommandEndedCallbackMgr) when the outermost has ended. An aborted one starts nothing.
//
// The drawing's data hold it: `VyreBaseServices::getDatabaseDataObject`.
class VyreBaseTransactionReactor : public OxTransactionReactor {
public:
    enum class State { None = 0, AboutToStart = 1, Started = 2, AboutToEnd = 3, AboutToAbort = 5 };

    explicit VyreBaseTransactionReactor(OxDbDatabase* drawing);
    ~VyreBaseTransactionReactor() override;
    VyreBaseTransactionReactor(const VyreBaseTransactionReactor&) = delete;
    VyreBaseTransactionReactor& operator=(const VyreBaseTransactionReactor&) = delete;

    // Of the innermost transaction.
    State state() const { return states_.empty() ? State::None : states_.back(); }
    // The outermost is being closed: from its end being called until it has ended.
    bool isOutermostEnding() const { return outermostEnding_; }
    // No work should begin in it: the outermost is being closed, or the innermost taken back.
    bool isFinishing() const { return outermostEnding_ || state() == State::AboutToAbort; }

    // What can't be done while the outermost is being closed. All of it runs; the first exception comes out at the end.
    void runAfterEnd(std::function<void()> work) { afterEnd_.push_back(std::move(work)); }

    void transactionAboutToStart(int& count, OxTransactionManager* manager) override;
    void transactionStarted(int& count, OxTransactionManager* manager) override;
    void transactionAboutToEnd(int& count, OxTransactionManager* manager) override;
    void transactionEnded(int& count, OxTransactionManager* manager) override;
    void transactionAboutToAbort(int& count, OxTransactionManager* manager) override;
    void transactionAborted(int& count, OxTransactionManager* manager) override;
    void endCalledOnOutermostTransaction(int& count, OxTransactionManager* manager) override;

private:
    void change(const OxTransactionManager* manager, State state);
    void keep(int count);

    OxDbDatabase* const drawing_;
    OxTransactionManager* const manager_;
    std::vector<State> states_;  // of the transactions under way, the innermost last
    bool outermostEnding_ = false;
    std::vector<std::function<void()>> afterEnd_;
};
