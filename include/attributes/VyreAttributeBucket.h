#pragma once

#include <memory>
#include <set>

#include "Utils/NumberedEntries.h"
#include "attributes/VyreAttributeBin.h"

class VyreAttributeDatabase;

// An attribute bin that keeps attributes in memory.
//
// Each id has a value, a flag, or both. An entry with only a flag is counted and filed, but `hasAttribute` returns
// false for it. Values that are stored with a key are kept in separate tables. Copies of a bucket contain its values,
// but neither its flags nor its tables. Assignment doesn't change the target's tables, so that a changed copy can be
// assigned back. Ids are listed in the order in which their type infos were registered.
//
// The type info of a user-defined attribute counts how many values there are. Buckets keep this number up to date.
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
    // As long as the bucket has no values with keys, the key is ignored and the attribute itself is returned.
    bool getAttribute(VyreAttribute& attribute, const Key& key = vyreDefaultAttributeKey) const override;
    // Returns the stored attribute, or null if it has no value. The pointer is valid until the next change.
    const VyreAttribute* find(std::uint32_t id) const {
        const Entry* const entry = entries_.find(id);
        return entry && entry->hasValue ? &entry->attribute : nullptr;
    }
    bool setAttribute(const VyreAttribute& attribute, const Key& key = vyreDefaultAttributeKey) override;
    using VyreAttributeBin::getAttrIds;
    // Also appends the ids of all tables, whatever the key is.
    void getAttrIds(KivULongList& ids, const Key& key = vyreDefaultAttributeKey) const override;
    bool hasAttribute(std::uint32_t id) const override;
    // Also removes the flag.
    bool removeAttribute(std::uint32_t id) override;
    void clearValuesKeepFlags() override;
    bool getEntryFlag(std::uint32_t id) const override;
    void setEntryFlag(std::uint32_t id, bool flag) override;
    void clearEntryFlags() override;
    void removeAll() override;
    // Returns the working drawing if the bucket belongs to no drawing.
    OxDbDatabase* database() const override;

    // Returns the number of entries, including those with only a flag.
    virtual std::uint32_t numAttributes() const;
    // The following four functions store each value by `setAttribute` of the target, which may refuse it. `copyFrom`
    // reads the values that `bin` has for the key.
    virtual void copyFrom(const IVyreAttributeBin& bin, const Key& key);
    virtual void copyAttributesFrom(const VyreAttributeBucket& other);
    virtual void copyTo(IVyreAttributeBin& target, const Key& key) const;
    virtual void copyTo(IVyreAttributeBin& target) const;
    virtual void removeAttributes(const KivULongList& ids);
    // Appends the ids of all entries, in no particular order.
    virtual void appendAllIds(KivULongList& ids) const;
    // Returns the ids of all entries that the filter accepts.
    template <class Filter>
    std::vector<std::uint32_t> idsBy(const Filter& filter) const {
        std::vector<std::uint32_t> ids;
        for (const Entry& entry : entries_)
            if (filter.accept(entry.number())) ids.push_back(entry.number());
        return ids;
    }

    // The attributes that are read are added to the existing ones. After a failure, the entries read so far are kept.
    virtual Quarn::ErrorStatus dwgInAttributes(OxDbDwgFiler* filer, int version, std::uint32_t count);
    virtual Quarn::ErrorStatus dwgIn(OxDbDwgFiler* filer, int version);
    virtual Quarn::ErrorStatus dwgOut(OxDbDwgFiler* filer, int version, const KivULongList* exclusions = nullptr) const;
    // Also writes the names of the given user-defined attributes, even if they have no value, so that the reader knows
    // them.
    Quarn::ErrorStatus dwgOutNaming(const std::set<std::uint32_t>& ids, OxDbDwgFiler* filer, int version,
                                    const KivULongList* exclusions = nullptr) const;
    virtual Quarn::ErrorStatus reserved51() { return Quarn::eNotImplementedYet; }
    virtual Quarn::ErrorStatus reserved52() { return Quarn::eNotImplementedYet; }

    // Returns whether the bucket has no entries and no values with keys.
    virtual bool isEmpty() const;
    virtual OxDbDatabase* ownDatabase() const { return drawing_; }
    // Call this when the object that owns the bucket has been added to a drawing. From then on, its values count as
    // uses of the attributes that are defined in this drawing.
    void enterDrawing(OxDbDatabase* drawing);

    // Write and read a bucket that may be null.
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

        VyreAttribute attribute;  // its id is always set
        bool hasValue;            // if false, the id has a flag but no value
        bool flag = false;
    };

    void countUse(std::uint32_t id, int change) const;
    void dropEmptyEntries();

    // The entries are sorted when they are written, so that equal content always produces the same record.
    mutable NumberedEntries<Entry> entries_;
    std::unique_ptr<VyreAttributeDatabase> tables_;

    friend std::uint64_t memoryUsage(const VyreAttributeBucket& bucket, bool includeSelf);
};
