#pragma once

#include <memory>
#include <typeinfo>
#include <vector>

// A container with at most one object of each type. An object is created at the first access. The objects are destroyed
// in reverse order.
//
// With this class, each room can keep data for a drawing, without VyreDatabaseDataVyreBase knowing the type of that
// data. The constructor of each object is called with the owner.
template <class Owner>
class DrawingParts {
public:
    explicit DrawingParts(Owner& owner) : owner_(owner) {}
    ~DrawingParts() {
        while (!parts_.empty()) {
            auto last = std::move(parts_.back());  // while this part is destroyed, it can still access the other parts
            parts_.pop_back();
        }
    }
    DrawingParts(const DrawingParts&) = delete;
    DrawingParts& operator=(const DrawingParts&) = delete;

    // Returns null if `get` hasn't been called for this type.
    template <class T>
    T* find() const {
        // Comparing types can mean comparing their names, so first look for the same type_info object.
        for (const auto& part : parts_)
            if (&part->type == &typeid(T)) return &static_cast<Part<T>&>(*part).value;
        for (const auto& part : parts_)
            if (part->type == typeid(T)) return &static_cast<Part<T>&>(*part).value;
        return nullptr;
    }
    template <class T>
    T& get() {
        if (T* present = find<T>()) return *present;
        auto part = std::make_unique<Part<T>>(owner_);
        T& value = part->value;
        parts_.push_back(std::move(part));
        return value;
    }

private:
    struct PartBase {
        explicit PartBase(const std::type_info& type) : type(type) {}
        virtual ~PartBase() = default;
        const std::type_info& type;
    };
    template <class T>
    struct Part : PartBase {
        explicit Part(Owner& owner) : PartBase(typeid(T)), value(owner) {}
        T value;
    };

    Owner& owner_;
    std::vector<std::unique_ptr<PartBase>> parts_;
};
