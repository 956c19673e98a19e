/*
 * Keeps an object's extended data as one chain of nodes, in which a node with code 1001 names an
 * application and opens its group, which runs up to the next such node. Reading returns a copy of
 * the whole chain or of one group. Writing checks the new chain, registers its application names
 * in the drawing, and then replaces the groups with those names while keeping the others.
 */
#include "database/ObjectUndo.h"
#include "database/OxDbDatabase.h"
#include "database/OxDbSymbolTable.h"

namespace {

constexpr int applicationCode = 1001;

// Returns a copy of the group that begins at `first`.
ResbufChain copyOfGroup(const resbuf* first) {
    ResbufChain group;
    const resbuf* node = first;
    do {
        // The node is copied with its link cut, because `copyOf` would otherwise copy the rest of
        // the chain too.
        resbuf single = *node;
        single.rbnext = nullptr;
        group.append(ResbufChain::copyOf(&single).release());
        node = node->rbnext;
    } while (node && node->restype != applicationCode);
    return group;
}

// Calls `visit` with the first node of each application's group.
template <class Visit>
void forEachGroup(const resbuf* chain, Visit&& visit) {
    for (; chain; chain = chain->rbnext)
        if (chain->restype == applicationCode) visit(*chain);
}

bool names(const resbuf* chain, std::u16string_view application) {
    bool found = false;
    forEachGroup(chain, [&](const resbuf& group) { found = found || application == group.resval.rstring; });
    return found;
}

// Adds the names of the applications to the drawing's table if they aren't there yet.
Quarn::ErrorStatus registerApplications(const OxDbDatabase* drawing, const resbuf* groups) {
    if (!drawing || drawing->regAppTableId().isNull()) return Quarn::eOk;
    const SmartObject<OxDbSymbolTable> table(drawing->regAppTableId());
    if (!table) return table.status();
    Quarn::ErrorStatus status = Quarn::eOk;
    forEachGroup(groups, [&](const resbuf& group) {
        // After the first failure the remaining groups are skipped, and `status` keeps that first
        // error.
        if (status || table->has(group.resval.rstring)) return;
        const accessOxDbObjectForWrite access(table.get());
        OxDbObjectId id;
        status = addNewRecord<OxDbRegAppTableRecord>(*table, group.resval.rstring, id);
    });
    return status;
}

}  // namespace

resbuf* OxDbObject::xData(const char16_t* application) const {
    assertReadEnabled();
    if (!application) return ResbufChain::copyOf(xData_.get()).release();
    ResbufChain found;
    forEachGroup(xData_.get(), [&](const resbuf& group) {
        if (!found && std::u16string_view(application) == group.resval.rstring) found = copyOfGroup(&group);
    });
    return found.release();
}

Quarn::ErrorStatus OxDbObject::setXData(const resbuf* groups) {
    // Nodes before the first application name would belong to no group, so such a chain is
    // refused.
    if (!groups || groups->restype != applicationCode) return Quarn::eInvalidInput;
    // The names are later read as strings without another test of their kind.
    for (const resbuf* node = groups; node; node = node->rbnext)
        if (node->restype == applicationCode && node->kind != resbuf::Kind::Text) return Quarn::eInvalidInput;
    beginChange(true);
    if (const auto status = registerApplications(database(), groups)) return status;

    ResbufChain merged;
    // Old groups survive only if the new chain doesn't name their application. If the object has A
    // and B, and B and C are set, the result is A, then the new B and C.
    forEachGroup(xData_.get(), [&](const resbuf& group) {
        if (!names(groups, group.resval.rstring)) merged.append(copyOfGroup(&group).release());
    });
    merged.append(ResbufChain::copyOf(groups).release());
    change(&ObjectAccess::xData, std::unique_ptr<resbuf, ResbufFree>(merged.release()));
    return Quarn::eOk;
}
