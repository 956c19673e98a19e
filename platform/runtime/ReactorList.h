#pragma once

#include <algorithm>
#include <vector>

#include "runtime/UnloadingModule.h"

// Listeners in the order in which they were added. A listener that is added twice is listed once. The list doesn't own
// its listeners.
//
// Listeners can be added and removed during a notification. A removed listener isn't called any more, and a new
// listener is first called in the next notification.
template <class Reactor>
class ReactorList {
public:
    void add(Reactor* reactor) {
        if (!reactor) return;
        const auto at = std::find(reactors_.begin(), reactors_.end(), reactor);
        if (at == reactors_.end())
            reactors_.emplace_back(reactor);
        else
            // If a module deleted its listener without removing it, this may be a new object at the same address.
            *at = Registered(reactor);
    }
    void remove(Reactor* reactor) {
        const auto at = std::find(reactors_.begin(), reactors_.end(), reactor);
        if (at == reactors_.end()) return;
        if (notifying_)
            *at = Registered<Reactor>(), holes_ = true;
        else
            reactors_.erase(at);
    }
    void removeAllOf(const UnloadingModule& module) {
        const Running running(*this);
        for (const Registered<Reactor>& reactor : reactors_)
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
    // If a listener throws, calls `takeBack` for all listeners that were called before it, and then passes the
    // exception on.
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
                } catch (...) {  // only the first exception is passed on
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

    std::vector<Registered<Reactor>> reactors_;
    int notifying_ = 0;
    bool holes_ = false;
};
