#pragma once

#include <functional>
#include <vector>

#include "database/OxTransactionManager.h"

// Follows the transactions of a drawing. When the outermost transaction has ended, it starts the work that was
// postponed until the end of the command (see VyreCommandEndedCallbackMgr). If the transaction was aborted, it starts
// nothing.
//
// Each drawing's data contains an object of this class: `VyreBaseServices::getDatabaseDataObject` returns it.
class VyreBaseTransactionReactor : public OxTransactionReactor {
public:
    enum class State { None = 0, AboutToStart = 1, Started = 2, AboutToEnd = 3, AboutToAbort = 5 };

    explicit VyreBaseTransactionReactor(OxDbDatabase* drawing);
    ~VyreBaseTransactionReactor() override;
    VyreBaseTransactionReactor(const VyreBaseTransactionReactor&) = delete;
    VyreBaseTransactionReactor& operator=(const VyreBaseTransactionReactor&) = delete;

    // The state of the innermost transaction.
    State state() const { return states_.empty() ? State::None : states_.back(); }
    // Returns whether the outermost transaction is being closed. This begins when its end is requested, and lasts until
    // it has ended.
    bool isOutermostEnding() const { return outermostEnding_; }
    // Returns whether new work must not use the current transaction, because the outermost one is being closed or the
    // innermost one is being aborted.
    bool isFinishing() const { return outermostEnding_ || state() == State::AboutToAbort; }

    // Postpones work that can't be done while the outermost transaction is being closed. If any of it throws, the
    // remaining work is still done, and then the first exception is thrown again.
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
    std::vector<State> states_;  // states of all active transactions; the innermost is the last one
    bool outermostEnding_ = false;
    std::vector<std::function<void()>> afterEnd_;
};
