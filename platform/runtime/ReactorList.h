#pragma once

#include <algorithm>
#include <vector>

#include "runtime/LeavingModule.h"

// Listeners in the order of adding; adding twice holds one. None is owned.
//
// Both calls are safe during a notification: a removed listener isn't called any more, an added one is called from the
// next notification on.
template <class Reactor>
class ReactorList {
public:
    void add(Reactor* reactor) {
        if (!reactor) return;
        const auto at = std::find(reactors_.begin(), reactors_.end(), reactor);
        if (at == reactors_.end())
            reactors_.emplace_back(reactor);
        else
            *at = HungIn(reactor);  // it may be another one, where a forgotten one was freed
    }
    void remove(Reactor* reactor) {
        const auto at = std::find(reactors_.begin(), reactors_.end(), reactor);
        if (at == reactors_.end()) return;
        if (notifying_)
            *at = HungIn<Reactor>(), holes_ = true;
        else
            reactors_.erase(at);
    }
    void removeAllOf(const LeavingModule& module) {
        const Running running(*this);
        for (const HungIn<Reactor>& reactor : reactors_)
            if (module.has(reactor)) remove(reactor);
    }
    bool holds(const Reactor* reactor) const {
        return std::find(reactors_.begin(), reactors_.end(), reactor) != reactors_.end();
    }
    bool empty() const { return reactors_.empty(); }

    template <class Call>
    void notify(Call&& call) {
        if (reactors_.empty()) return;
        const Running running(*this);
        for (std::size_t i = 0, count = reactors_.size(); i < count; ++i)
            if (Reactor* reactor = reactors_[i]) call(*reactor);
    }
    // When one throws, `takeBack` goes to all that were called before, and the exception to the caller.
    template <class Call, class TakeBack>
    void notify(Call&& call, TakeBack&& takeBack) {
        const Running running(*this);
        std::size_t called = 0;
        try {
            for (const std::size_t count = reactors_.size(); called < count; ++called)
                if (Reactor* reactor = reactors_[called]) call(*reactor);
        } catch (...) {
            for (std::size_t i = 0; i < called; ++i) {
                try {
                    if (Reactor* reactor = reactors_[i]) takeBack(*reactor);
                } catch (...) {  // the first exception is the one that counts
                }
            }
            throw;
        }
    }

private:
    struct Running {
        explicit Running(ReactorList& list) : list(list) { ++list.notifying_; }
        ~Running() {
            if (--list.notifying_ || !list.holes_) return;
            std::erase(list.reactors_, nullptr);
            list.holes_ = false;
        }
        ReactorList& list;
    };

    std::vector<HungIn<Reactor>> reactors_;
    int notifying_ = 0;
    bool holes_ = false;
};
