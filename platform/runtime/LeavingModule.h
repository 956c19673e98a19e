#pragma once

#include <functional>
#include <type_traits>
#include <typeinfo>
#include <utility>

// A module that is about to go, and may have forgotten to take out what it hung in somewhere.
//
// Whoever keeps functions or objects of other modules takes out those that this one has, by one static object beside
// the place where he keeps them:
//
//     static const WhenModuleLeaves forget([](const LeavingModule& module) {
//         std::erase_if(callbacks, [&](Callback callback) { return module.has(callback); });
//     });
//
// The module's own end has run, and its code and static objects are still there. What it took out itself is gone.
class LeavingModule {
public:
    // As `dlopen` gave it: the handle that the module knows itself by.
    explicit LeavingModule(void* handle);

    const void* handle() const { return handle_; }

    // An object is the module's when its class is, whoever made it, and when it is a static one there.
    template <class T>
    requires std::is_polymorphic_v<T>
    bool has(const T* object) const { return object && (holds(object) || holds(&typeid(*object))); }
    template <class R, class... A>
    bool has(R (*function)(A...)) const {
        return holds(reinterpret_cast<const void*>(function));
    }
    template <class R, class... A>
    bool has(const std::function<R(A...)>& function) const {
        const auto* const plain = function.template target<R (*)(A...)>();
        return plain ? has(*plain) : function && holds(&function.target_type());
    }
    // An address in the module's code or static data.
    bool holds(const void* address) const { return address >= begin_ && address < end_; }

private:
    const void* const handle_;
    const void *begin_ = nullptr, *end_ = nullptr;
};

class WhenModuleLeaves {
public:
    using Forget = std::function<void(const LeavingModule& module)>;

    explicit WhenModuleLeaves(Forget forget);
    ~WhenModuleLeaves();
    WhenModuleLeaves(const WhenModuleLeaves&) = delete;
    WhenModuleLeaves& operator=(const WhenModuleLeaves&) = delete;

    // Modules before the layer that they stand on: they know what else hangs on an object. One that throws doesn't keep
    // the others.
    static void callAll(const LeavingModule& module);

private:
    const Forget forget_;
};

// A place for one function, which other modules may fill in. The keeper's own function is there again when the module
// that filled it in has gone; null for none.
template <class Function>
class ModuleHook {
public:
    ModuleHook(Function own = nullptr) : own_(own), hook_(std::move(own)) {}
    ModuleHook& operator=(Function hook) {
        hook_ = std::move(hook);
        return *this;
    }

    operator Function() const { return hook_; }
    explicit operator bool() const { return bool(hook_); }
    template <class... A>
    decltype(auto) operator()(A&&... arguments) const {
        return hook_(std::forward<A>(arguments)...);
    }

private:
    const Function own_;
    Function hook_;
    const WhenModuleLeaves forget_{[this](const LeavingModule& module) {
        if (module.has(hook_)) hook_ = own_;
    }};
};
