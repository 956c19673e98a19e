#pragma once

#include "runtime/OxDbObjectId.h"
#include "text/CString.h"

// What becomes of a node that is copied into a drawing which has one with its key already.
//
// A copy of styles makes the record. Whoever starts the copy asks the user; without a callback the answer is 0.
class VyreNameConflictRecord {
public:
    enum Answer : std::uint32_t {
        kKeepPresent = 0,
        kAlongside = 1,  // under a new name, which begins with the text that the callback gives
        kReplace = 2,    // in the place of the present one, whose children stay
        kStop = 3        // the present one stays, and nothing further is copied
    };
    // `source`: the node that is to be copied. A byte other than 0 makes the answer count for all that come after.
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
    // Asks unless an answer counts for all.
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
