/*
 * Stores a chain as the number of its nodes, followed by the type, kind and value of each node,
 * and rebuilds the chain from that form. `fileValue` serves both directions for the kinds other
 * than text, so writing and reading can't differ in the order of the fields. Reading ends at the
 * first bad status.
 */
#include "filers/ResbufFiling.h"

#include "filers/FieldFiler.h"

namespace {

// Reads or writes the value of a node. For reading, the node must already have the right kind.
template <class Fields>
void fileValue(Fields& record, resbuf& node) {
    using enum resbuf::Kind;
    if (node.kind == Integer) record.value(node.resval.mnInt64);
    if (node.kind == Real) record.value(node.resval.rreal);
    if (node.kind == Point)
        for (double& coordinate : node.resval.rpoint) record.value(coordinate);
    if (node.kind == Name) {
        OxDbSoftPointerId id = OxDbObjectId(node.resval.rlname[0]);
        record.value(id);
        node.resval.rlname[0] = id.value();
    }
}

resbuf* readNode(FieldReader& record) {
    std::int16_t type = 0;
    std::uint8_t kind = 0;
    record.value(type);
    record.value(kind);
    // Checked before the cast, because a larger number would match no branch of `fileValue`.
    if (kind > static_cast<std::uint8_t>(resbuf::Kind::Name)) record.filer->setFilerStatus(Quarn::eFileInternalErr);
    if (record.status()) return nullptr;

    if (static_cast<resbuf::Kind>(kind) == resbuf::Kind::Text) {
        CString text;
        record.value(text);
        return resbufNew(type, text.GetString());
    }
    resbuf* node = resbufNew(type, 0);
    if (!node) return nullptr;
    // Must be set before the call of `fileValue`, which chooses the member to read by the kind.
    node->kind = static_cast<resbuf::Kind>(kind);
    fileValue(record, *node);
    return node;
}

}  // namespace

Quarn::ErrorStatus writeResbuf(OxDbDwgFiler* filer, const resbuf* chain) {
    FieldWriter record(filer);
    std::uint32_t count = 0;
    for (const resbuf* node = chain; node; node = node->rbnext) ++count;
    record.value(count);
    for (const resbuf* node = chain; node; node = node->rbnext) {
        record.value(node->restype);
        record.value(static_cast<std::uint8_t>(node->kind));
        // `fileValue` needs a node that it may change, so it gets a copy and the chain stays
        // constant.
        resbuf value = *node;
        if (node->kind == resbuf::Kind::Text)
            record.value(CString(node->resval.rstring));
        else
            fileValue(record, value);
    }
    return record.status();
}

Quarn::ErrorStatus readResbuf(OxDbDwgFiler* filer, ResbufChain& chain) {
    chain.reset();
    FieldReader record(filer);
    std::uint32_t count = 0;
    record.value(count);
    for (std::uint32_t i = 0; i < count && !record.status(); ++i) {
        resbuf* node = readNode(record);
        // If there is no node although the status is good, `resbufNew` has failed.
        if (!node && !record.status()) filer->setFilerStatus(Quarn::eOutOfMemory);
        chain.append(node);
    }
    return record.status();
}
