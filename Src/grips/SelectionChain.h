#pragma once

#include "runtime/resbuf.h"

// The types of the values in the chain in which the host describes a selection.
enum SelectionElement : std::int16_t {
    kInt16 = 5003,
    kEntityName = 5006,
    kPoint = 5009,
    kLong = 5010,
    kListBegin = 5016,
    kListEnd = 5017,
};

inline bool isElement(const resbuf* element, SelectionElement type) {
    return element && element->restype == type;
}

// If the value at the cursor has this type, moves the cursor past it and returns true.
inline bool takeElement(const resbuf*& cursor, SelectionElement type) {
    if (!isElement(cursor, type)) return false;
    cursor = cursor->rbnext;
    return true;
}
