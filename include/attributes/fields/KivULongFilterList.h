#pragma once

#include <memory>

#include "attributes/fields/VyreAttributeFilter.h"

// A list that asks a filter before it takes an id. Refused ids are dropped: an insertion at a position answers 0.
// Without a filter it is a plain list. Reading from a drawing and assigning ids don't ask.
//
// A copy has the filter and starts empty; so an assignment from another such list takes over the filter alone.
class KivULongFilterList : public KivULongList {
public:
    using KivULongList::operator=;
    using KivULongList::operator==;

    KivULongFilterList() = default;
    // The filter must live as long as the list.
    explicit KivULongFilterList(const VyreAttributeFilter& filter) : filter_(&filter) {}
    explicit KivULongFilterList(std::unique_ptr<VyreAttributeFilter> filter) { setFilter(std::move(filter)); }
    KivULongFilterList(const KivULongFilterList& other);
    KivULongFilterList& operator=(const KivULongFilterList& other);

    const VyreAttributeFilter* getFilter() const { return filter_; }
    // Null for none. Setting the list's own filter again changes nothing.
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

// Also collects the categories of the ids that it takes, in the order in which users see them.
class KivULongCategoryList : public KivULongFilterList {
public:
    // The bin says what the ids mean; without one the working drawing does.
    KivULongCategoryList(const VyreAttributeFilter* filter, const IVyreAttributeBin* bin) : bin_(bin) {
        setFilter(filter);
    }

    KivULongCategoryList(const KivULongCategoryList&) = delete;

    const KivULongList& getCategories() const { return categories_; }
    // 0 for hidden attributes and those without a type info.
    std::uint32_t getCategory(std::uint32_t id) const;
    // False when it is there already or has no rank: see CategoryOrder.h.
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
