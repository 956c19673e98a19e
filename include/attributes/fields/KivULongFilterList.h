#pragma once

#include <memory>

#include "attributes/fields/VyreAttributeFilter.h"

// A list of ids that ignores an id unless its filter accepts it. Functions that insert an id at a position return 0 in
// that case. A list without a filter accepts all ids. Ids that are assigned or read from a drawing aren't filtered.
//
// A copy of the list has the same filter, but is empty. Likewise, assigning another filtered list only replaces the
// filter.
class KivULongFilterList : public KivULongList {
public:
    using KivULongList::operator=;

    KivULongFilterList() = default;
    // The filter must live as long as the list.
    explicit KivULongFilterList(const VyreAttributeFilter& filter) : filter_(&filter) {}
    explicit KivULongFilterList(std::unique_ptr<VyreAttributeFilter> filter) { setFilter(std::move(filter)); }
    KivULongFilterList(const KivULongFilterList& other);
    KivULongFilterList& operator=(const KivULongFilterList& other);

    const VyreAttributeFilter* getFilter() const { return filter_; }
    // Pass null to remove the filter. Setting the current filter again changes nothing.
    void setFilter(const VyreAttributeFilter* filter);
    void setFilter(std::unique_ptr<VyreAttributeFilter> filter);

    void add_head(std::uint32_t id) override;
    void add_tail(std::uint32_t id) override;
    int add_after_index(std::uint32_t position, std::uint32_t id) override;
    int add_after_value(std::uint32_t anchor, std::uint32_t id) override;
    int add_before_index(std::uint32_t position, std::uint32_t id) override;
    int add_before_value(std::uint32_t anchor, std::uint32_t id) override;

private:
    bool admits(std::uint32_t id) const { return !filter_ || filter_->accept(id); }

    const VyreAttributeFilter* filter_ = nullptr;
    std::unique_ptr<const VyreAttributeFilter> owned_;
};

// A filtered list that also collects the categories of its ids, in the order in which users see them.
class KivULongCategoryList : public KivULongFilterList {
public:
    // The type infos come from `bin` or, if it is null, from the working drawing.
    KivULongCategoryList(const VyreAttributeFilter* filter, const IVyreAttributeBin* bin) : bin_(bin) {
        setFilter(filter);
    }

    KivULongCategoryList(const KivULongCategoryList&) = delete;

    const KivULongList& getCategories() const { return categories_; }
    // Returns 0 if the attribute is hidden or has no type info.
    std::uint32_t getCategory(std::uint32_t id) const;
    // Returns false if the category is already in the list or has no rank: see Utils/CategoryOrder.h.
    bool addCategory(std::uint32_t category);

    void add_head(std::uint32_t id) override;
    void add_tail(std::uint32_t id) override;
    int add_after_index(std::uint32_t position, std::uint32_t id) override;
    int add_after_value(std::uint32_t anchor, std::uint32_t id) override;
    int add_before_index(std::uint32_t position, std::uint32_t id) override;
    int add_before_value(std::uint32_t anchor, std::uint32_t id) override;

private:
    int withCategory(int inserted, std::uint32_t id);

    const IVyreAttributeBin* bin_;
    KivULongList categories_;
};
