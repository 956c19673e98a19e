#pragma once

#include <list>
#include <unordered_set>

#include "attributes/VyreAttributeBucket.h"

// A bucket for a fixed set of ids: it stores no others, and lists them all whether or not they have a value.
//
// The set isn't filed. Its owner sets it before reading, or what is read is dropped.
class VyreRestrictedAttributeBucket : public VyreAttributeBucket {
public:
    explicit VyreRestrictedAttributeBucket(OxDbDatabase* drawing = nullptr);
    explicit VyreRestrictedAttributeBucket(const std::list<std::uint32_t>& ids);
    // The ids that the other lists, and its values.
    explicit VyreRestrictedAttributeBucket(const VyreAttributeBucket& other);
    VyreRestrictedAttributeBucket(const VyreRestrictedAttributeBucket&) = default;
    explicit VyreRestrictedAttributeBucket(const IVyreAttributeBin& bin, const Key& key = vyreDefaultAttributeKey);
    VyreRestrictedAttributeBucket& operator=(const VyreAttributeBucket& other);
    VyreRestrictedAttributeBucket& operator=(const VyreRestrictedAttributeBucket& other);
    VyreRestrictedAttributeBucket& operator=(const IVyreAttributeBin& bin);

    bool setAttribute(const VyreAttribute& attribute, const Key& key = vyreDefaultAttributeKey) override;
    using VyreAttributeBucket::getAttrIds;
    // Also into a list that filters: it gets every id. Nothing for a table key.
    void getAttrIds(KivULongList& ids, const Key& key = vyreDefaultAttributeKey) const override;

    // Values whose id is no longer in the set stay, unlisted.
    virtual void setAllowedIds(const std::list<std::uint32_t>& ids);

private:
    std::unordered_set<std::uint32_t> allowedIds_;
};
