#pragma once

#include "attributes/VyreAttributeBucket.h"

// A bucket that belongs to no drawing. It collects the values for the codes in a string, and can return them as a set.
class VyrePropertyFieldFilter : public VyreAttributeBucket {
public:
    VyrePropertyFieldFilter() = default;
    explicit VyrePropertyFieldFilter(const VyreAttributeSet& attributes) { store(attributes); }

    virtual void setAttributes(const VyreAttributeSet& attributes) {
        removeAll();
        store(attributes);
    }
    virtual void getAttributes(VyreAttributeSet& attributes) const;
    using VyreAttributeBucket::getAttributes;

private:
    void store(const VyreAttributeSet& attributes) {
        for (const VyreAttribute& attribute : attributes) VyreAttributeBucket::setAttribute(attribute);
    }
};
