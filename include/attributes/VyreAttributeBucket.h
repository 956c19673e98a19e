#pragma once

#include <memory>
#include <set>

#include "Utils/NumberedEntries.h"
#include "attributes/VyreAttributeBin.h"

class VyreAttributeDatabase;

// A bin in memory: values by id, each with a flag, and tables of keyed values once one is stored.
//
// An entry may have a flag and no value: it is counted and filed, but there is no such attribute. Copies get the values
// alone, neither flags nor tables. Ids are listed in the order in which their type infos were registered.
//
// The bucket counts how many values there are of each user-defined attribute, in the attribute's type info.
class VyreAttributeBucket : public VyreAttributeBin {
public:
    explicit VyreAttributeBucket(OxDbDatabase* drawing = nullptr);
    VyreAttributeBucket(const VyreAttributeBucket& other);
    explicit VyreAttributeBucket(const IVyreAttributeBin& bin, const Key& key = vyreDefaultAttributeKey);
    VyreAttributeBucket& operator=(const VyreAttributeBucket& other);
    VyreAttributeBucket& operator=(const IVyreAttributeBin& bin);
    ~VyreAttributeBucket() override;

    std::uint32_t getAttributes(KivULongList& ids, std::vector<VyreAttribute>& found,
                                const Key& key = vyreDefaultAttributeKey) const override;
    // Before the first keyed value is stored, every key reads the attribute itself.
    bool getAttribute(VyreAttribute& attribute, const Key& key = vyreDefaultAttributeKey) const override;
    // The attribute itself where it lies, until the next change; null without a value.
    const VyreAttribute* find(std::uint32_t id) const {
        const Entry* const entry = entries_.find(id);
        return entry && entry->hasValue ? &entry->attribute : nullptr;
    }
    bool setAttribute(const VyreAttribute& attribute, const Key& key = vyreDefaultAttributeKey) override;
    using VyreAttributeBin::getAttrIds;
    // Also the ids of all tables, whatever the key.
    void getAttrIds(KivULongList& ids, const Key& key = vyreDefaultAttributeKey) const override;
    bool hasAttribute(std::uint32_t id) const override;
    // With its flag.
    bool removeAttribute(std::uint32_t id) override;
    void clearValuesKeepFlags() override;
    bool getEntryFlag(std::uint32_t id) const override;
    void setEntryFlag(std::uint32_t id, bool flag) override;
    void clearEntryFlags() override;
    void removeAll() override;
    // The working drawing when it has none of its own.
    OxDbDatabase* database() const override;

    // Of entries, also those that are only a flag.
    virtual std::uint32_t numAttributes() const;
    // These four store by `setAttribute`, so that the target decides what it takes. `copyFrom` reads the values of the
    // key.
    virtual void copyFrom(const IVyreAttributeBin& bin, const Key& key);
    virtual void copyAttributesFrom(const VyreAttributeBucket& other);
    virtual void copyTo(IVyreAttributeBin& target, const Key& key) const;
    virtual void copyTo(IVyreAttributeBin& target) const;
    virtual void removeAttributes(const KivULongList& ids);
    // Of all entries, in no order.
    virtual void appendAllIds(KivULongList& ids) const;
    // Those of them that the filter accepts.
    template <class Filter>
    std::vector<std::uint32_t> idsBy(const Filter& filter) const {
        std::vector<std::uint32_t> ids;
        for (const Entry& entry : entries_)
            if (filter.accept(entry.number())) ids.push_back(entry.number());
        return ids;
    }

    // Reading adds to what is there. After a failure the entries read so far stay.
    virtual Quarn::ErrorStatus dwgInAttributes(OxDbDwgFiler* filer, int version, std::uint32_t count);
    virtual Quarn::ErrorStatus dwgIn(OxDbDwgFiler* filer, int version);
    virtual Quarn::ErrorStatus dwgOut(OxDbDwgFiler* filer, int version, const KivULongList* exclusions = nullptr) const;
    // Also tells readers the names of these user-defined attributes, whether they have a value or not.
    Quarn::ErrorStatus dwgOutNaming(const std::set<std::uint32_t>& ids, OxDbDwgFiler* filer, int version,
                                    const KivULongList* exclusions = nullptr) const;
    virtual Quarn::ErrorStatus reserved51() { return Quarn::eNotImplementedYet; }
    virtual Quarn::ErrorStatus reserved52() { return Quarn::eNotImplementedYet; }

    // No entries and no keyed values.
    virtual bool isEmpty() const;
    virtual OxDbDatabase* ownDatabase() const { return drawing_; }
    // Its owner is now in the drawing: there the values count as uses from now on.
    void enterDrawing(OxDbDatabase* drawing);

    // A bucket that its owner may not have.
    static Quarn::ErrorStatus readOptionalBucket(OxDbDwgFiler* filer, int version, OxDbDatabase* drawing,
                                                 std::unique_ptr<VyreAttributeBucket>& bucket);
    static Quarn::ErrorStatus writeOptionalBucket(OxDbDwgFiler* filer, int version, const VyreAttributeBucket* bucket,
                                                  const KivULongList* exclusions = nullptr);

protected:
    OxDbDatabase* drawing_ = nullptr;

private:
    struct Entry {
        Entry(const VyreAttribute& attribute, bool hasValue) : attribute(attribute), hasValue(hasValue) {}
        std::uint32_t number() const { return attribute.id(); }

        VyreAttribute attribute;  // always with its id
        bool hasValue;            // else only the flag
        bool flag = false;
    };

    void countUse(std::uint32_t id, int change) const;
    void dropEmptyEntries();

    // Sorted when they are written, so that the same attributes always give the same record.
    mutable NumberedEntries<Entry> entries_;
    std::unique_ptr<VyreAttributeDatabase> tables_;

    friend std::uint64_t memoryUsage(const VyreAttributeBucket& bucket, bool includeSelf);
};
