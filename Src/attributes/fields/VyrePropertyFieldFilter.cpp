/*
 * Rebuilds the given set from the filter's own ids, leaving out an attribute whose value can't be
 * read.
 */
#include "attributes/fields/VyrePropertyFieldFilter.h"

#include "Utils/KivULongList.h"

void VyrePropertyFieldFilter::getAttributes(VyreAttributeSet& attributes) const {
    attributes.clear();
    KivULongList ids;
    getAttrIds(ids);
    for (const std::uint32_t id : ids)
        if (VyreAttribute attribute(id); getAttribute(attribute)) attributes.insert(std::move(attribute));
}
