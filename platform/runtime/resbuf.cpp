#include "runtime/resbuf.h"

#include <cstring>

#include "runtime/OxDbObjectId.h"
#include "runtime/OxHeap.h"

namespace {

resbuf* newNode(int type, resbuf::Kind kind) {
    void* place = oxHeapAlloc(sizeof(resbuf));
    if (!place) return nullptr;
    resbuf* node = new (place) resbuf;
    node->restype = static_cast<std::int16_t>(type);
    node->kind = kind;
    return node;
}

std::size_t bytesOf(const char16_t* text) {
    return (std::char_traits<char16_t>::length(text) + 1) * sizeof(char16_t);
}

}  // namespace

resbuf* resbufNew(int type, std::int64_t value) {
    resbuf* node = newNode(type, resbuf::Kind::Integer);
    if (node) node->resval.mnInt64 = value;
    return node;
}

resbuf* resbufNew(int type, double value) {
    resbuf* node = newNode(type, resbuf::Kind::Real);
    if (node) node->resval.rreal = value;
    return node;
}

resbuf* resbufNew(int type, const char16_t* text) {
    if (!text) text = u"";
    void* copy = oxHeapAlloc(bytesOf(text));
    if (!copy) return nullptr;
    resbuf* node = newNode(type, resbuf::Kind::Text);
    if (!node) {
        oxHeapFree(copy);
        return nullptr;
    }
    node->resval.rstring = static_cast<char16_t*>(std::memcpy(copy, text, bytesOf(text)));
    return node;
}

resbuf* resbufNewPoint(int type, const double (&point)[3]) {
    resbuf* node = newNode(type, resbuf::Kind::Point);
    if (node) std::copy(point, point + 3, node->resval.rpoint);
    return node;
}

resbuf* resbufNewName(int type, OxDbObjectId entity) {
    resbuf* node = newNode(type, resbuf::Kind::Name);
    if (node) node->resval.rlname[0] = static_cast<std::int64_t>(entity.value());
    return node;
}

Quarn::ErrorStatus oxdbGetObjectId(OxDbObjectId& id, const std::int64_t (&name)[2]) {
    id = OxDbObjectId(static_cast<std::uint64_t>(name[0]));
    if (id.isNull()) return Quarn::eNullObjectId;
    if (id.isValid()) return Quarn::eOk;
    id.setNull();
    return Quarn::eInvalidInput;
}

resbuf* resbufAppend(resbuf* chain, resbuf* more) {
    if (!chain) return more;
    resbuf* last = chain;
    while (last->rbnext) last = last->rbnext;
    last->rbnext = more;
    return chain;
}

resbuf* resbufCopy(const resbuf* chain) {
    resbuf* copy = nullptr;
    for (resbuf** next = &copy; chain; chain = chain->rbnext, next = &(*next)->rbnext) {
        if (chain->kind == resbuf::Kind::Text)
            *next = resbufNew(chain->restype, chain->resval.rstring);
        else if ((*next = newNode(chain->restype, chain->kind)))
            (*next)->resval = chain->resval;
        if (*next) continue;
        resbufFree(copy);
        return nullptr;
    }
    return copy;
}

void resbufFree(resbuf* chain) {
    while (chain) {
        resbuf* node = std::exchange(chain, chain->rbnext);
        if (node->kind == resbuf::Kind::Text) oxHeapFree(node->resval.rstring);
        oxHeapFree(node);
    }
}

bool resbufEqual(const resbuf* a, const resbuf* b) {
    const auto sameValue = [](const resbuf& a, const resbuf& b) {
        using enum resbuf::Kind;
        switch (a.kind) {
            case None:
                return true;
            case Integer:
                return a.resval.mnInt64 == b.resval.mnInt64;
            case Real:
                return a.resval.rreal == b.resval.rreal;
            case Text:
                return std::u16string_view(a.resval.rstring) == b.resval.rstring;
            case Point:
                return std::equal(a.resval.rpoint, a.resval.rpoint + 3, b.resval.rpoint);
            case Name:
                return std::equal(a.resval.rlname, a.resval.rlname + 2, b.resval.rlname);
        }
        return false;
    };
    for (; a && b; a = a->rbnext, b = b->rbnext)
        if (a->restype != b->restype || a->kind != b->kind || !sameValue(*a, *b)) return false;
    return a == b;
}
