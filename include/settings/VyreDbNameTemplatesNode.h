#pragma once

#include <map>

#include "settings/tree/VyreDbXTreeNode.h"

class VyreDbNameTemplatesNode;

// Provides consecutive numbers for the names of new objects.
class VyreNameTemplateCounter {
public:
    explicit VyreNameTemplateCounter(VyreDbNameTemplatesNode* owner = nullptr) : owner_(owner) {}

    // Returns the number for the next name. If `advance` is set, also advances the counter; the node must be open for
    // write then.
    std::int32_t next(bool advance);
    // Does the same, but sets `text` to the number, with leading zeros up to the counter's number of digits, as in
    // "007".
    CString& format(CString& text, bool advance);

    std::int32_t value() const { return value_; }
    std::int32_t increment() const { return increment_; }
    std::uint32_t digits() const { return digits_; }
    void setValue(std::int32_t value) { beginChange(), value_ = value; }
    void setIncrement(std::int32_t increment) { beginChange(), increment_ = increment; }
    void setDigits(std::uint32_t digits) { beginChange(), digits_ = digits; }

    Quarn::ErrorStatus dwgInFields(OxDbDwgFiler* filer);
    Quarn::ErrorStatus dwgOutFields(OxDbDwgFiler* filer) const;

private:
    friend class VyreDbNameTemplatesNode;
    // Marks the node as changed. Ignores access errors, so that a caller always gets a number.
    void beginChange();

    std::int32_t value_ = 1, increment_ = 1;
    std::uint32_t digits_ = 1;
    VyreDbNameTemplatesNode* owner_;
};

// Stores the templates for the names of new objects of one kind, as attributes, and the counters that these templates
// use.
class VyreDbNameTemplatesNode : public VyreTypedOpen<VyreDbNameTemplatesNode, VyreDbXTreeNode> {
    VYRE_DECLARE_CLASS(VyreDbNameTemplatesNode);

    using Counter = VyreNameTemplateCounter;

    explicit VyreDbNameTemplatesNode(VyreAtom key = {}) : VyreTypedOpen(key) {}

    // Returns the null id if there is no such node. If `create` is set, a missing node is created if possible.
    static OxDbObjectId getNameTemplatesNode(OxDbDatabase* drawing, VyreAtom key, bool create);

    // Returns null if there is no such counter. If `create` is set, a missing counter is created.
    Counter* getCounter(const CString& name, bool create);
    // Return false if there already is a counter with this name.
    bool addCounter(const CString& name) { return addCounter(name, Counter()); }
    bool addCounter(const CString& name, const Counter& counter);
    bool removeCounter(const CString& name);
    // Sets all counters back to 1. Returns the number of counters that had another value.
    int resetCounters();

    Quarn::ErrorStatus dwgInFieldsVersioned(OxDbDwgFiler* filer, int version) override;
    Quarn::ErrorStatus dwgOutFieldsVersioned(OxDbDwgFiler* filer, int version) const override;

private:
    std::map<CString, Counter> counters_;
};

// The parent of all these nodes. There is one node for each kind of object.
class VyreDbNameTemplatesRoot : public VyreTypedOpen<VyreDbNameTemplatesRoot, VyreDbXTreeNode> {
    VYRE_DECLARE_CLASS(VyreDbNameTemplatesRoot);

    explicit VyreDbNameTemplatesRoot(VyreAtom key = {}) : VyreTypedOpen(key) {}

    // Sets `text` to the next number of a counter, and advances the counter. Creates the counter if necessary. Returns
    // `eInvalidInput` if there is no node for the key and none can be created. `text` is left unchanged after a
    // failure.
    static Quarn::ErrorStatus getNextCounterText(OxDbDatabase* drawing, VyreAtom key, const CString& counter,
                                                 CString& text);
};
