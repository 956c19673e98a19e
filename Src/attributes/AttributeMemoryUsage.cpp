/*
 * Estimates the bytes used by an attribute or a bucket by adding what the content occupies to the
 * size of the object itself. A bucket calls the attribute version for its entries, and an
 * attribute that holds a list or vector passes the question on to the overload for that container.
 */
#include "attributes/AttributeMemoryUsage.h"

#include "attributes/AttributeContent.h"

std::uint64_t memoryUsage(const VyreAttribute& attribute, bool includeSelf) {
    const std::uint64_t self = includeSelf ? sizeof attribute : 0;
    switch (attribute.kind()) {
        case VyreAttribute::kSTRING:
        case VyreAttribute::kMTEXTWITHPROPERTIES: {
            CString text;
            attribute.getString(text);
            return self + memoryUsage(text, false);
        }
        case VyreAttribute::kULONGLIST:
            return self + memoryUsage(*attribute.value<KivULongList*>(), false);
        case VyreAttribute::kDOUBLEARRAY: {
            // Counts the allocated length, so reserved but unused elements are included.
            const ContentAs<OxArray<double>> array(AttributeContent::of(attribute));
            return self + (*array).physicalLength() * sizeof(double);
        }
        case VyreAttribute::kATTRIBUTEVECTOR:
            return self + memoryUsage(*attribute.value<std::vector<VyreAttribute>*>(), false);
        case VyreAttribute::kEXPRESSION:
            return self + (attribute.value<VyreAttribute::Expr*>() ? sizeof(VyreAttribute::Expr*) : 0);
        default:
            return self;
    }
}

std::uint64_t memoryUsage(const VyreAttributeBucket& bucket, bool includeSelf) {
    // An entry costs 24 even without a value: two empty entries give 48, or 128 with
    // `includeSelf`.
    std::uint64_t sum = 24 * bucket.entries_.size() + (includeSelf ? 80 : 0);
    for (const auto& entry : bucket.entries_)
        if (entry.hasValue) sum += memoryUsage(entry.attribute, true);
    return sum;
}
