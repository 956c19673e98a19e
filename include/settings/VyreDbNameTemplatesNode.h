#pragma once

#include <map>

#include "settings/tree/VyreDbXTreeNode.h"

class VyreDbNameTemplatesNode;

// Counts new objects, so that each gets a different number in its name.
class VyreNameTemplateCounter {
public:
    explicit VyreNameTemplateCounter(VyreDbNameTemplatesNode* owner = nullptr) : owner_(owner) {}

    // Returns the number for the next name. If `advance` is set, the counter then moves on to the following number. In
    // this case, the node that contains the counter must be open for write.
    std::int32_t next(bool advance);
    // Sets `text` to the number for the next name, with leading zeros up to the counter's number of digits, as in
    // "007". If `advance` is set, the counter then moves on to the following number.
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
    // Marks the node that contains the counter as changed. If the node isn't open for write, the error is ignored, so
    // that the caller always gets a number.
    void beginChange();

    std::int32_t value_ = 1, increment_ = 1;
    std::uint32_t digits_ = 1;
    VyreDbNameTemplatesNode* owner_;
};

// Stores the templates from which the names of new objects are made, and the counters for the numbers in these names.
// There is one such node for each kind of object. The templates are attributes of the node.
//
// To name a new object, pass its template to `VyreDbEntity::applyNameTemplate`. Names must be unique, so a template
// needs a number, as in "Road <[Next name counter value]>". This code stands for the object's attribute
// kGeneralNextNameCounterValue. Override `getAttribute` in the class of the object, and return the text from
// `VyreDbNameTemplatesRoot::getNextCounterText` for this attribute.
class VyreDbNameTemplatesNode : public VyreTypedOpen<VyreDbNameTemplatesNode, VyreDbXTreeNode> {
    VYRE_DECLARE_CLASS(VyreDbNameTemplatesNode);

    using Counter = VyreNameTemplateCounter;

    explicit VyreDbNameTemplatesNode(VyreAtom key = {}) : VyreTypedOpen(key) {}

    // Returns the node with the name templates for one kind of object. `key` is the key of this node. Returns the null
    // id if there is no such node. If `create` is set, a missing node is created if possible.
    static OxDbObjectId getNameTemplatesNode(OxDbDatabase* drawing, VyreAtom key, bool create);

    // Returns the counter with this name, or null if there is none. If `create` is set, a missing counter is created.
    Counter* getCounter(const CString& name, bool create);
    // Return false if the node already has a counter with this name. The existing counter is then left unchanged.
    bool addCounter(const CString& name) { return addCounter(name, Counter()); }
    bool addCounter(const CString& name, const Counter& counter);
    bool removeCounter(const CString& name);
    // Sets all counters back to 1. Returns how many of them had another value.
    int resetCounters();

    Quarn::ErrorStatus dwgInFieldsVersioned(OxDbDwgFiler* filer, int version) override;
    Quarn::ErrorStatus dwgOutFieldsVersioned(OxDbDwgFiler* filer, int version) const override;

private:
    std::map<CString, Counter> counters_;
};

// The parent of all nodes with name templates. It has one child for each kind of object.
class VyreDbNameTemplatesRoot : public VyreTypedOpen<VyreDbNameTemplatesRoot, VyreDbXTreeNode> {
    VYRE_DECLARE_CLASS(VyreDbNameTemplatesRoot);

    explicit VyreDbNameTemplatesRoot(VyreAtom key = {}) : VyreTypedOpen(key) {}

    // Sets `text` to the next number of a counter, and advances the counter. `key` is the key of the node that contains
    // the counter: there is one such node for each kind of object. A missing node or counter is created. Returns
    // `eInvalidInput` and leaves `text` unchanged if the node can't be created.
    static Quarn::ErrorStatus getNextCounterText(OxDbDatabase* drawing, VyreAtom key, const CString& counter,
                                                 CString& text);
};
