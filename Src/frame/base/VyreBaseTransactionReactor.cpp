#include "frame/base/VyreBaseTransactionReactor.h"

#include <utility>

#include "database/OxDbDatabase.h"
#include "frame/base/VyreCommandEndedCallbackMgr.h"
#include "runtime/FirstException.h"

VyreBaseTransactionReactor::VyreBaseTransactionReactor(OxDbDatabase* drawing)
    : drawing_(drawing), manager_(drawing ? drawing->transactionManager() : nullptr) {
    if (!manager_) return;
    states_.resize(manager_->numActiveTransactions(), State::Started);
    manager_->addReactor(this);
}

VyreBaseTransactionReactor::~VyreBaseTransactionReactor() {
    if (manager_) manager_->removeReactor(this);
}

void VyreBaseTransactionReactor::change(const OxTransactionManager* manager, State state) {
    if (manager == manager_ && !states_.empty()) states_.back() = state;
}

// If the start of a transaction has failed, there may be no state for it.
void VyreBaseTransactionReactor::keep(int count) {
    if (static_cast<int>(states_.size()) > count) states_.resize(count);
}

void VyreBaseTransactionReactor::transactionAboutToStart(int&, OxTransactionManager* manager) {
    if (manager == manager_) states_.push_back(State::AboutToStart);
}

void VyreBaseTransactionReactor::transactionStarted(int&, OxTransactionManager* manager) {
    change(manager, State::Started);
}

void VyreBaseTransactionReactor::transactionAboutToEnd(int&, OxTransactionManager* manager) {
    change(manager, State::AboutToEnd);
}

void VyreBaseTransactionReactor::transactionEnded(int& count, OxTransactionManager* manager) {
    if (manager != manager_) return;
    struct Popping {
        ~Popping() { reactor.keep(count); }
        VyreBaseTransactionReactor& reactor;
        const int count;
    } const popping{*this, count};
    if (count || !std::exchange(outermostEnding_, false)) return;
    FirstException thrown;
    for (const auto& work : std::exchange(afterEnd_, {})) thrown.during(work);
    if (auto* const callbacks = getCommandEndedCallbackMgr()) callbacks->runAllPhases(drawing_);
    thrown.leave();
}

void VyreBaseTransactionReactor::transactionAboutToAbort(int&, OxTransactionManager* manager) {
    change(manager, State::AboutToAbort);
}

void VyreBaseTransactionReactor::transactionAborted(int& count, OxTransactionManager* manager) {
    if (manager != manager_) return;
    keep(count);
    if (!count) outermostEnding_ = false;  // its end may have been requested before the abort
}

void VyreBaseTransactionReactor::endCalledOnOutermostTransaction(int&, OxTransactionManager* manager) {
    if (manager == manager_) outermostEnding_ = true;
}
