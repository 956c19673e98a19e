#pragma once

#include <functional>
#include <type_traits>
#include <typeinfo>
#include <utility>

// An object that its keeper doesn't own, and its class as it was when it was hung in. Who forgets to take it out has
// mostly freed it, so it can't be asked whose it is. One that a base class hangs in from its constructor counts as of
// that class.
template <class T>
struct HungIn {
    explicit HungIn(T* object = nullptr) : object(object), type(object ? &typeid(*object) : nullptr) {}
    operator T*() const { return object; }

    T* object;
    const std::type_info* type;
};

// Each library has its own: as a default argument, its address tells who calls.
__attribute__((visibility("hidden"))) inline char thisLibrary = 0;

// A module that is about to go, and may have forgotten to take out what it hung in somewhere.
//
// Whoever keeps functions or objects of other modules takes out those that this one has, by one static object beside
// the place where he keeps them:
//
//     static const WhenModuleLeaves forget([&callbacks = allCallbacks()](const LeavingModule& module) {
//         std::erase_if(callbacks, [&](Callback callback) { return module.has(callback); });
//     });
//
// That object must end no later than the place, since a static session unloads its modules after both. So a place that
// is made on demand is asked for first, as here.
//
// The module's own end has run and its application has gone; its code and static objects are still there. What it took
// out itself is gone.
class LeavingModule {
public:
    // As `dlopen` gave it: the handle that the module knows itself by.
    explicit LeavingModule(void* handle);

    const void* handle() const { return handle_; }

    // An object is the module's when its class is, whoever made it, and when it is a static one there.
    template <class T>
    bool has(const HungIn<T>& kept) const {
        return holds(kept.object) || holds(kept.type);
    }
    // Only for one that is sure to be alive.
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

    // The later one is for keepers who hand back what is taken out: the module's static objects may still come for it.
    // They mustn't touch anything of the module.
    enum Moment { BeforeItsCodeGoes, AfterItsCodeHasGone };

    explicit WhenModuleLeaves(Forget forget, Moment moment = BeforeItsCodeGoes);
    ~WhenModuleLeaves();
    WhenModuleLeaves(const WhenModuleLeaves&) = delete;
    WhenModuleLeaves& operator=(const WhenModuleLeaves&) = delete;

    // Modules before the layer that they stand on: they know what else hangs on an object. One that throws doesn't keep
    // the others.
    static void callAll(const LeavingModule& module, Moment moment);

private:
    const Forget forget_;
    const Moment moment_;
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
