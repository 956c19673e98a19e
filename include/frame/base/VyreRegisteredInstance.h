#pragma once

#include <set>

// Stands in a set of the process while it lives, where the product's other modules find it.
class VyreRegisteredInstance {
public:
    VyreRegisteredInstance() { instances().insert(this); }
    VyreRegisteredInstance(const VyreRegisteredInstance&) : VyreRegisteredInstance() {}
    VyreRegisteredInstance& operator=(const VyreRegisteredInstance&) = default;
    ~VyreRegisteredInstance() { instances().erase(this); }

    static std::set<VyreRegisteredInstance*>& instances();
};
