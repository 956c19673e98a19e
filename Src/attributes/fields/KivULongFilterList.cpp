/*
 * Implements lists of attribute ids that take in only what a filter admits, and a variant that
 * also collects the categories of its ids. The insertion methods here ask `admits` first and then
 * use the plain list. The category list builds on them: it lets the filtered insertion run, and
 * adds the category only if the id went in. The filter can be borrowed or owned, and `filter_`
 * points to it in both cases.
 */
#include "attributes/fields/KivULongFilterList.h"

#include <algorithm>

#include "Utils/CategoryOrder.h"
#include "typeinfo/TypeInfoOfBin.h"

KivULongFilterList::KivULongFilterList(const KivULongFilterList& other) : KivULongList() {
    *this = other;
}
// Takes over only the filter, as a clone that this list owns, and not the ids of `other`. A copy
// made by the constructor therefore starts empty.
KivULongFilterList& KivULongFilterList::operator=(const KivULongFilterList& other) {
    if (this != &other) setFilter(other.filter_ ? other.filter_->clone() : nullptr);
    return *this;
}

// The caller keeps ownership, so the filter must outlive its use here. The early return matters if
// the pointer is the owned filter itself: `reset` would delete it while `filter_` still points to
// it.
void KivULongFilterList::setFilter(const VyreAttributeFilter* filter) {
    if (filter == filter_) return;
    filter_ = filter;
    owned_.reset();
}
void KivULongFilterList::setFilter(std::unique_ptr<VyreAttributeFilter> filter) {
    owned_ = std::move(filter);
    filter_ = owned_.get();
}

void KivULongFilterList::add_head(std::uint32_t id) {
    if (admits(id)) KivULongList::add_head(id);
}
void KivULongFilterList::add_tail(std::uint32_t id) {
    if (admits(id)) KivULongList::add_tail(id);
}
// Returns 0 for a refused id, which `withCategory` takes to mean that nothing was inserted.
int KivULongFilterList::add_after_index(std::uint32_t position, std::uint32_t id) {
    return admits(id) ? KivULongList::add_after_index(position, id) : 0;
}
int KivULongFilterList::add_after_value(std::uint32_t anchor, std::uint32_t id) {
    return admits(id) ? KivULongList::add_after_value(anchor, id) : 0;
}
int KivULongFilterList::add_before_index(std::uint32_t position, std::uint32_t id) {
    return admits(id) ? KivULongList::add_before_index(position, id) : 0;
}
int KivULongFilterList::add_before_value(std::uint32_t anchor, std::uint32_t id) {
    return admits(id) ? KivULongList::add_before_value(anchor, id) : 0;
}

// --- KivULongCategoryList ---

std::uint32_t KivULongCategoryList::getCategory(std::uint32_t id) const {
    // An id without type information, or with hidden information, has category 0.
    const auto info = typeInfoOfBin(bin_, id);
    return info && !info->isHidden() ? info->getCategory() : 0;
}

// Keeps the categories in ascending rank by inserting before the first one with a higher rank:
// rank 2 goes between ranks 1 and 3. A category of rank 0 or one that is already listed is
// refused.
bool KivULongCategoryList::addCategory(std::uint32_t category) {
    const std::uint32_t rank = getCategoryRank(category);
    if (!rank || categories_.found(category)) return false;
    const auto next =
        std::ranges::find_if(categories_, [rank](std::uint32_t listed) { return getCategoryRank(listed) > rank; });
    categories_.insert(next, category);
    return true;
}

int KivULongCategoryList::withCategory(int inserted, std::uint32_t id) {
    if (inserted) addCategory(getCategory(id));
    return inserted;
}

void KivULongCategoryList::add_head(std::uint32_t id) {
    KivULongFilterList::add_head(id);
    // The base method returns nothing, so the front of the list shows whether the id is there. A
    // refused id may already have been at the front, but then `addCategory` doesn't list its
    // category twice.
    withCategory(!empty() && front() == id, id);
}
void KivULongCategoryList::add_tail(std::uint32_t id) {
    KivULongFilterList::add_tail(id);
    withCategory(!empty() && back() == id, id);
}
int KivULongCategoryList::add_after_index(std::uint32_t position, std::uint32_t id) {
    return withCategory(KivULongFilterList::add_after_index(position, id), id);
}
int KivULongCategoryList::add_after_value(std::uint32_t anchor, std::uint32_t id) {
    return withCategory(KivULongFilterList::add_after_value(anchor, id), id);
}
int KivULongCategoryList::add_before_index(std::uint32_t position, std::uint32_t id) {
    return withCategory(KivULongFilterList::add_before_index(position, id), id);
}
int KivULongCategoryList::add_before_value(std::uint32_t anchor, std::uint32_t id) {
    return withCategory(KivULongFilterList::add_before_value(anchor, id), id);
}
