#pragma once

#include <set>

// Base class of objects that the product's other modules can find. As long as an object exists, it is in `instances`.
class VyreRegisteredInstance {
public:
    VyreRegisteredInstance() { instances().insert(this); }
    VyreRegisteredInstance(const VyreRegisteredInstance&) : VyreRegisteredInstance() {}
    VyreRegisteredInstance& operator=(const VyreRegisteredInstance&) = default;
    ~VyreRegisteredInstance() { instances().erase(this); }

    static std::set<VyreRegisteredInstance*>& instances();
};
