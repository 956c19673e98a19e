#pragma once

#include <map>

#include "settings/tree/VyreDbXTreeNode.h"

class VyreDbNameTemplatesNode;

// Gives the running numbers in the names of new objects.
class VyreNameTemplateCounter {
public:
    explicit VyreNameTemplateCounter(VyreDbNameTemplatesNode* owner = nullptr) : owner_(owner) {}

    // The number that the next name gets. `advance`: the one after it will get another; the node is open for write.
    std::int32_t next(bool advance);
    // In at least so many digits: 007.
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
    // Whoever takes a number gets one, whatever the node has to say.
    void beginChange();

    std::int32_t value_ = 1, increment_ = 1;
    std::uint32_t digits_ = 1;
    VyreDbNameTemplatesNode* owner_;
};

// The templates that new objects of one kind are named by, as attributes, with the counters that they use.
class VyreDbNameTemplatesNode : public VyreTypedOpen<VyreDbNameTemplatesNode, VyreDbXTreeNode> {
    VYRE_DECLARE_CLASS(VyreDbNameTemplatesNode);

    using Counter = VyreNameTemplateCounter;

    explicit VyreDbNameTemplatesNode(VyreAtom key = {}) : VyreTypedOpen(key) {}

    // The null id when there is none and none can be made.
    static OxDbObjectId getNameTemplatesNode(OxDbDatabase* drawing, VyreAtom key, bool create);

    // Null when there is none.
    Counter* getCounter(const CString& name, bool create);
    // False when there is one of that name.
    bool addCounter(const CString& name) { return addCounter(name, Counter()); }
    bool addCounter(const CString& name, const Counter& counter);
    bool removeCounter(const CString& name);
    // All begin at 1 again; answers how many didn't stand there.
    int resetCounters();

    Quarn::ErrorStatus dwgInFieldsVersioned(OxDbDwgFiler* filer, int version) override;
    Quarn::ErrorStatus dwgOutFieldsVersioned(OxDbDwgFiler* filer, int version) const override;

private:
    std::map<CString, Counter> counters_;
};

// Holds the nodes of all kinds.
class VyreDbNameTemplatesRoot : public VyreTypedOpen<VyreDbNameTemplatesRoot, VyreDbXTreeNode> {
    VYRE_DECLARE_CLASS(VyreDbNameTemplatesRoot);

    explicit VyreDbNameTemplatesRoot(VyreAtom key = {}) : VyreTypedOpen(key) {}

    // Takes the next number of that counter, which is made when it is missing. `eInvalidInput` without a node for the
    // key; then, and when the node can't be written, the text stays.
    static Quarn::ErrorStatus getNextCounterText(OxDbDatabase* drawing, VyreAtom key, const CString& counter,
                                                 CString& text);
};
