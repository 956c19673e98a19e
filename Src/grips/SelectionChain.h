#pragma once

#include "runtime/resbuf.h"

// The types of the values in the chain by which the host describes a selection (OxEdSelection.h).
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

// If the value at `cursor` is of the given type, moves `cursor` to the next value and returns true. Otherwise returns
// false.
inline bool takeElement(const resbuf*& cursor, SelectionElement type) {
    if (!isElement(cursor, type)) return false;
    cursor = cursor->rbnext;
    return true;
}
