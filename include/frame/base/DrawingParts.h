#pragma once

#include <memory>
#include <typeinfo>
#include <vector>

// Objects of many types, one of each, made when first asked for and destroyed in reverse order.
//
// It lets rooms keep an object for each drawing without the base floor knowing them. `Owner&` is what their
// constructors get.
template <class Owner>
class DrawingParts {
public:
    explicit DrawingParts(Owner& owner) : owner_(owner) {}
    ~DrawingParts() {
        while (!parts_.empty()) {
            auto last = std::move(parts_.back());  // while it ends, the others can still be asked for
            parts_.pop_back();
        }
    }
    DrawingParts(const DrawingParts&) = delete;
    DrawingParts& operator=(const DrawingParts&) = delete;

    // Null until it was asked for by `get`.
    template <class T>
    T* find() const {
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
