#pragma once

#include <map>
#include <utility>
#include <vector>

#include "text/CString.h"

// Objects that serve one application of the product each, filed under its name during static initialisation. The
// application puts them to work when it starts and takes them back when it ends. None is owned.
//
// Whoever owns the kind of manager keeps one of these in a function-local static.
template <class Manager>
class ApplicationManagers {
public:
    void add(const CString& application, Manager* manager) { managers_[application].push_back(manager); }

    // One whose application has ended is gone already.
    void remove(const CString& application, Manager* manager) {
        const auto found = managers_.find(application);
        if (found != managers_.end() && std::erase(found->second, manager) && found->second.empty())
            managers_.erase(found);
    }

    // In the order of adding.
    template <class Call>
    void callEach(const CString& application, Call&& call) const {
        const auto found = managers_.find(application);
        if (found == managers_.end()) return;
        for (Manager* manager : std::vector(found->second)) call(*manager);
    }
    // For the last time: they are forgotten. One that throws doesn't keep the others.
    template <class Call>
    void release(const CString& application, Call&& call) {
        const auto released = managers_.extract(application);
        if (!released) return;
        for (Manager* manager : released.mapped()) {
            try {
                call(*manager);
            } catch (...) {
                continue;
            }
        }
    }

private:
    std::map<CString, std::vector<Manager*>> managers_;
};
