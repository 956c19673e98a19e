#pragma once

#include <exception>
#include <utility>

// Runs several steps, even if some of them throw. `leave` then throws the first exception again.
//
//     FirstException thrown;
//     for (const auto& work : waiting) thrown.during(work);
//     thrown.leave();
class FirstException {
public:
    void during(auto&& step) {
        try {
            step();
        } catch (...) {
            if (!first_) first_ = std::current_exception();
        }
    }
    void leave() {
        if (first_) std::rethrow_exception(std::exchange(first_, nullptr));
    }

private:
    std::exception_ptr first_;
};
