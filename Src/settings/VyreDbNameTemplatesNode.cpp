/*
 * Stores named counters in drawings and turns them into numbered text. A root node below the
 * drawing's root holds one node for each key, and each node maps names to counters. A request for
 * the next text finds or creates the node, opens it for writing, finds or creates the counter,
 * formats its number and advances it. Counters point back to their node, so that a change to a
 * counter reaches the object that is saved.
 */
#include "settings/VyreDbNameTemplatesNode.h"

#include <algorithm>

#include "Utils/ModuleText.h"
#include "attributes/GeneralAttributes.h"
#include "filers/FieldFiler.h"
#include "frame/base/VyreUndoDisabler.h"
#include "settings/tree/TreeById.h"

using Quarn::ErrorStatus;
using Node = VyreDbNameTemplatesNode;
using Counter = VyreNameTemplateCounter;

VYRE_DEFINE_CLASS(VyreDbNameTemplatesNode, VyreDbXTreeNode, .creator = oxrxCreate<VyreDbNameTemplatesNode>,
                  .dxfName = u"VYRE_NAME_TEMPLATES_NODE", .module = vyreResourceModule, .displayNameId = 19969)
VYRE_DEFINE_CLASS(VyreDbNameTemplatesRoot, VyreDbXTreeNode, .creator = oxrxCreate<VyreDbNameTemplatesRoot>,
                  .dxfName = u"VYRE_NAME_TEMPLATES_ROOT", .module = vyreResourceModule, .displayNameId = 19969)

static constexpr std::uint32_t kNameTemplatesKey = 140, kCrossSectionTemplatesKey = 153;

// --- counters ---

void Counter::beginChange() try {
    // A counter without an owner has no database object to prepare for the change.
    if (owner_) owner_->assertWriteEnabled();
} catch (const OxDbAccessError&) {
}

// Returns the number from before the step. With value 7 and increment 5, next(true) returns 7 and
// sets 12, while next(false) returns 7 and changes nothing.
std::int32_t Counter::next(bool advance) {
    const std::int32_t taken = value_;
    // Add unsigned numbers, so that the counter wraps around after the highest number. With signed numbers, the
    // addition would overflow.
    if (advance) setValue(static_cast<std::int32_t>(static_cast<std::uint32_t>(taken) + increment_));
    return taken;
}

// Pads the number with zeros: 4 digits turn 7 into 0007. A longer number isn't cut, and 0 digits
// count as 1.
CString& Counter::format(CString& text, bool advance) {
    // The number of digits may come from a damaged drawing, so limit it.
    text.Format(u"%0*d", static_cast<int>(std::clamp(digits_, 1u, 64u)), next(advance));
    return text;
}

// Reads or writes, depending on the record, so both directions keep the same order of fields.
static ErrorStatus fileCounter(auto record, auto& value, auto& increment, auto& digits) {
    record.value(value);
    record.value(increment);
    return record.value(digits);
}
ErrorStatus Counter::dwgInFields(OxDbDwgFiler* filer) {
    return fileCounter(FieldReader(filer), value_, increment_, digits_);
}
ErrorStatus Counter::dwgOutFields(OxDbDwgFiler* filer) const {
    return fileCounter(FieldWriter(filer), value_, increment_, digits_);
}

// --- the node ---

OxDbObjectId Node::getNameTemplatesNode(OxDbDatabase* drawing, VyreAtom key, bool create) {
    const OxDbObjectId top = getRootNode(drawing, create);
    const VyreUndoDisabler undisturbed(drawing);
    OxDbObjectId root = ::findChildByKey(top, kNameTemplatesKey);
    // The root must be there first, because the node for the key is added below it.
    if (root.isNull() && create) root = addNode(top, std::make_unique<VyreDbNameTemplatesRoot>(kNameTemplatesKey));
    const OxDbObjectId node = ::findChildByKey(root, key);
    return node.isNull() && create ? addNode(root, std::make_unique<Node>(key)) : node;
}

// With `create`, the result is never null, because addCounter() leaves an existing counter alone
// and adds a missing one. Don't keep the pointer after removeCounter() or after the node is read
// again: both destroy counters.
Counter* Node::getCounter(const CString& name, bool create) {
    assertReadEnabled();
    if (create) addCounter(name);
    const auto found = counters_.find(name);
    return found == counters_.end() ? nullptr : &found->second;
}

bool Node::addCounter(const CString& name, const Counter& counter) {
    if (counters_.contains(name)) return false;
    beginChange();
    // The stored counter belongs to this node, whatever owner the passed one had.
    counters_.emplace(name, counter).first->second.owner_ = this;
    return true;
}

bool Node::removeCounter(const CString& name) {
    beginChange();
    return counters_.erase(name);
}

// Returns how many counters had to change: values 1, 5 and 9 give 2.
int Node::resetCounters() {
    int changed = 0;
    for (auto& [name, counter] : counters_)
        if (counter.value() != 1) counter.setValue(1), ++changed;
    return changed;
}

ErrorStatus Node::dwgOutFieldsVersioned(OxDbDwgFiler* filer, int version) const {
    if (const auto status = VyreDbXTreeNode::dwgOutFieldsVersioned(filer, version)) return status;
    // The reader needs the count first, to know how many pairs of name and counter follow.
    filer->writeUInt32(static_cast<std::uint32_t>(counters_.size()));
    for (const auto& [name, counter] : counters_) {
        filer->writeText(name);
        if (const auto status = counter.dwgOutFields(filer)) return status;
    }
    return filer->filerStatus();
}

ErrorStatus Node::dwgInFieldsVersioned(OxDbDwgFiler* filer, int version) {
    VyreDbXTreeNode::dwgInFieldsVersioned(filer, version);
    counters_.clear();
    std::uint32_t count = 0;
    for (filer->readUInt32(count); count; --count) {
        CString name;
        Counter counter(this);
        filer->readText(name);
        // Leaving at the first failure also ends the loop early if the count is larger than the
        // stored data.
        if (const auto status = counter.dwgInFields(filer)) return status;
        counters_.emplace(name, counter);
    }
    constexpr int withCrossSectionCounters = 483;
    // The counters are dropped only after they have been read, so that the filer stands behind
    // them. For this key, version 482 loses its counters and version 483 keeps them.
    if (version < withCrossSectionCounters && getAtom(kGeneralName) == kCrossSectionTemplatesKey) counters_.clear();
    return filer->filerStatus();
}

ErrorStatus VyreDbNameTemplatesRoot::getNextCounterText(OxDbDatabase* drawing, VyreAtom key, const CString& name,
                                                        CString& text) {
    const OxDbObjectId id = Node::getNameTemplatesNode(drawing, key, true);
    if (id.isNull()) return Quarn::eInvalidInput;
    // Taking a number advances the counter, so the node must be open for writing.
    const SmartObject<Node> node(id, OxDb::kForWrite);
    if (!node) return node.status() == Quarn::eWrongObjectType ? Quarn::eNotThatKindOfClass : node.status();
    node->getCounter(name, true)->format(text, true);
    return Quarn::eOk;
}
