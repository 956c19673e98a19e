#pragma once

#include <list>
#include <unordered_set>

#include "attributes/VyreAttributeBucket.h"

// A bucket that only accepts certain ids. It lists all of them, whether or not they have a value.
//
// These ids aren't filed. The owner of the bucket must set them before reading the bucket, otherwise the values are
// dropped.
class VyreRestrictedAttributeBucket : public VyreAttributeBucket {
public:
    explicit VyreRestrictedAttributeBucket(OxDbDatabase* drawing = nullptr);
    explicit VyreRestrictedAttributeBucket(const std::list<std::uint32_t>& ids);
    // Accepts the ids that the other bucket or bin lists, and copies its values.
    explicit VyreRestrictedAttributeBucket(const VyreAttributeBucket& other);
    VyreRestrictedAttributeBucket(const VyreRestrictedAttributeBucket&) = default;
    explicit VyreRestrictedAttributeBucket(const IVyreAttributeBin& bin, const Key& key = vyreDefaultAttributeKey);
    VyreRestrictedAttributeBucket& operator=(const VyreAttributeBucket& other);
    VyreRestrictedAttributeBucket& operator=(const VyreRestrictedAttributeBucket& other);
    VyreRestrictedAttributeBucket& operator=(const IVyreAttributeBin& bin);

    bool setAttribute(const VyreAttribute& attribute, const Key& key = vyreDefaultAttributeKey) override;
    using VyreAttributeBucket::getAttrIds;
    // Appends nothing if the key selects a value in a table. Lists that filter their ids get all of them, without
    // filtering.
    void getAttrIds(KivULongList& ids, const Key& key = vyreDefaultAttributeKey) const override;

    // Values whose ids are no longer accepted are kept, but not listed.
    virtual void setAllowedIds(const std::list<std::uint32_t>& ids);

private:
    std::unordered_set<std::uint32_t> allowedIds_;
};
