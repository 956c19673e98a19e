#pragma once

#include <functional>
#include <type_traits>
#include <typeinfo>
#include <utility>

// An object that is registered somewhere without being owned, together with its class at that time. The class is stored
// because a module that forgets to unregister an object has usually deleted it, so its class can't be found out any
// more. If a constructor of a base class registers the object, that base class is stored.
template <class T>
struct Registered {
    explicit Registered(T* object = nullptr) : object(object), type(object ? &typeid(*object) : nullptr) {}
    operator T*() const { return object; }

    T* object;
    const std::type_info* type;
};

// Each library has its own copy of this variable. Functions use its address as a default argument, which identifies the
// library that calls them.
__attribute__((visibility("hidden"))) inline char thisLibrary = 0;

// A module that is about to be unloaded. It may have forgotten to unregister some of its functions or objects.
//
// Code that stores functions or objects of other modules must remove those of this module. It does so by a static
// object next to the container in which it stores them:
//
//     static const OnModuleUnload forget([&callbacks = allCallbacks()](const UnloadingModule& module) {
//         std::erase_if(callbacks, [&](Callback callback) { return module.has(callback); });
//     });
//
// The static object must be destroyed before the container, because modules may be unloaded after both have been
// destroyed. So if the container is created on first use, access it first, as `allCallbacks()` does here.
//
// At that time, the module has already ended and deleted its application object. Its code and its static objects still
// exist.
class UnloadingModule {
public:
    // `handle` is the library's handle, as returned by `dlopen`.
    explicit UnloadingModule(void* handle);

    const void* handle() const { return handle_; }

    // Returns whether an object belongs to the module. It does if the module defines its class, whoever created the
    // object, or if it is a static object of the module.
    template <class T>
    bool has(const Registered<T>& kept) const {
        return holds(kept.object) || holds(kept.type);
    }
    // The same for an object that certainly still exists.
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
    // Returns whether an address is in the module's code or static data.
    bool holds(const void* address) const { return address >= begin_ && address < end_; }

private:
    const void* const handle_;
    const void *begin_ = nullptr, *end_ = nullptr;
};

// Calls a function whenever a module is unloaded, as described above.
class OnModuleUnload {
public:
    using Forget = std::function<void(const UnloadingModule& module)>;

    // When the function is called: before or after the module's code is unloaded. `AfterCodeIsUnloaded` is for
    // containers whose function for unregistering returns the registered object. The module's static objects may call
    // that function when they are destroyed, so the container must not be cleaned up earlier. Once the code is
    // unloaded, the function must not access any code or object of the module.
    enum Moment { BeforeCodeIsUnloaded, AfterCodeIsUnloaded };

    explicit OnModuleUnload(Forget forget, Moment moment = BeforeCodeIsUnloaded);
    ~OnModuleUnload();
    OnModuleUnload(const OnModuleUnload&) = delete;
    OnModuleUnload& operator=(const OnModuleUnload&) = delete;

    // Calls the functions for this moment, in reverse order of registration. So functions of a module are called before
    // those of the layer below it, because the module knows what else depends on an object. If a function throws, the
    // remaining functions are still called.
    static void callAll(const UnloadingModule& module, Moment moment);

private:
    const Forget forget_;
    const Moment moment_;
};

// Holds a function that other modules may replace. If the module that has replaced it is unloaded, the original
// function is restored; null means that there is none.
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
    const OnModuleUnload forget_{[this](const UnloadingModule& module) {
        if (module.has(hook_)) hook_ = own_;
    }};
};
