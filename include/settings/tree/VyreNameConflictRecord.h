#pragma once

#include "runtime/OxDbObjectId.h"
#include "text/CString.h"

// Decides what to do if a node is copied into a drawing that already has a node with the same key.
//
// The code that starts the copy creates an object of this class and sets a callback, which usually asks the user.
// Without a callback, the existing nodes are kept.
class VyreNameConflictRecord {
public:
    enum Answer : std::uint32_t {
        kKeepPresent = 0,
        kAddRenamed = 1,  // add the copy under a new name that begins with `text`, which the callback sets
        kReplace = 2,     // replace the existing node, but keep its children
        kStop = 3         // keep the existing node, and copy nothing further
    };
    // Called if the target already has a node with the key of `source`, the node to be copied. Returns an `Answer`. If
    // the callback sets `applyToAll` to a value other than 0, its answer is also used for all further conflicts.
    using Callback = std::uint32_t (*)(CString name, OxDbObjectId source, std::uintptr_t context, CString& text,
                                       std::uint8_t& applyToAll);

    explicit VyreNameConflictRecord(bool flag = false) : flag_(flag) {}

    void setCallback(Callback callback) { callback_ = callback; }
    void setContext(std::uintptr_t context) { context_ = context; }
    std::uintptr_t getContext() const { return context_; }
    bool getFlag() const { return flag_; }
    bool isApplyToAll() const { return applyToAll_; }
    void setApplyToAll() { applyToAll_ = true; }
    std::uint32_t getLastAnswer() const { return lastAnswer_; }
    void setLastAnswer(std::uint32_t answer) { lastAnswer_ = answer; }

    std::uint32_t ask(const CString& name, OxDbObjectId source, std::uintptr_t context, CString& text,
                      std::uint8_t& applyToAll) const {
        return callback_ ? callback_(name, source, context, text, applyToAll) : std::uint32_t{kKeepPresent};
    }
    // Returns what to do with the node `source`, as an `Answer`. Calls the callback, unless an earlier answer applies
    // to all conflicts.
    std::uint32_t decide(const CString& name, OxDbObjectId source, CString& text) {
        if (applyToAll_) return lastAnswer_;
        std::uint8_t applyToAll = 0;
        lastAnswer_ = ask(name, source, context_, text, applyToAll);
        applyToAll_ = applyToAll != 0;
        return lastAnswer_;
    }

private:
    Callback callback_ = nullptr;
    std::uintptr_t context_ = 0;
    const bool flag_;
    bool applyToAll_ = false;
    std::uint32_t lastAnswer_ = 0;
};
