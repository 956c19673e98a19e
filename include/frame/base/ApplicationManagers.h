#pragma once

#include <map>
#include <vector>

#include "text/CString.h"

// Objects that each serve one application of the product. They are registered under the application's name during
// static initialisation. The application activates them when it starts, and deactivates them when it ends. They aren't
// owned.
//
// The room that defines a kind of manager keeps an `ApplicationManagers` in a function-local static variable.
template <class Manager>
class ApplicationManagers {
public:
    void add(const CString& application, Manager* manager) { managers_[application].push_back({manager}); }

    void remove(const CString& application, Manager* manager) {
        std::erase_if(managers_[application], [&](const Filed& filed) { return filed.manager == manager; });
    }

    // Calls `call` for each manager of the application, in the order of registration. Used when the application starts.
    template <class Call>
    void callEach(const CString& application, Call&& call) {
        for (Manager* manager : take(application, false)) call(*manager);
    }
    // Does the same when the application ends. Each manager is called only once until the application starts again,
    // because managers still exist after the end if the program is linked to the module. If a call throws, the
    // remaining managers are still called.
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
