#pragma once

#include <map>
#include <vector>

#include "text/CString.h"

// Objects that serve one application of the product each, filed under its name during static initialisation. The
// application puts them to work when it starts and takes them back when it ends. None is owned.
//
// Whoever owns the kind of manager keeps one of these in a function-local static.
template <class Manager>
class ApplicationManagers {
public:
    void add(const CString& application, Manager* manager) { managers_[application].push_back({manager}); }

    void remove(const CString& application, Manager* manager) {
        std::erase_if(managers_[application], [&](const Filed& filed) { return filed.manager == manager; });
    }

    // When the application starts, in the order of adding.
    template <class Call>
    void callEach(const CString& application, Call&& call) {
        for (Manager* manager : take(application, false)) call(*manager);
    }
    // When it ends. They are called once, and again only after the next start: those of a module that the program is
    // linked to outlive its end. One that throws doesn't keep the others.
    template <class Call>
    void release(const CString& application, Call&& call) {
        for (Manager* manager : take(application, true)) {
            try {
                call(*manager);
            } catch (...) {
                continue;
            }
        }
    }

private:
    struct Filed {
        Manager* manager;
        bool isReleased = false;
    };

    std::vector<Manager*> take(const CString& application, bool isEnd) {
        std::vector<Manager*> taken;
        const auto found = managers_.find(application);
        if (found == managers_.end()) return taken;
        for (Filed& filed : found->second) {
            if (isEnd && filed.isReleased) continue;
            filed.isReleased = isEnd;
            taken.push_back(filed.manager);
        }
        return taken;
    }

    std::map<CString, std::vector<Filed>> managers_;
};
