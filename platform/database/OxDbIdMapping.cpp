#include "database/OxDbIdMapping.h"

#include <bit>

#include "database/IdHash.h"
#include "runtime/MakeRoom.h"

// The slot that names the source, or the free one where it belongs.
std::size_t OxDbIdMapping::slotOf(OxDbObjectId source) const {
    const std::size_t mask = slots_.size() - 1;
    std::size_t at = hashOf(source) & mask;
    while (slots_[at] && pairs_[slots_[at] - 1].source != source) at = slotAfter(at, mask);
    return at;
}

bool OxDbIdMapping::compute(OxDbIdPair& pair) const {
    const std::uint32_t place = slots_[slotOf(pair.source)];
    if (place) pair = pairs_[place - 1];
    return place;
}

void OxDbIdMapping::assign(const OxDbIdPair& pair) {
    if (const std::uint32_t place = slots_[slotOf(pair.source)]) {
        pairs_[place - 1] = pair;
        return;
    }
    if (2 * pairs_.size() >= slots_.size()) grow(4 * slots_.size());
    pairs_.push_back(pair);
    slots_[slotOf(pair.source)] = static_cast<std::uint32_t>(pairs_.size());
}

void OxDbIdMapping::reserve(std::size_t count) {
    makeRoomFor(pairs_, count);
    const std::size_t slots = 2 * (pairs_.size() + count);
    if (slots > slots_.size()) grow(std::bit_ceil(slots));
}

void OxDbIdMapping::grow(std::size_t slots) {
    slots_ = std::vector<std::uint32_t>(slots);
    for (std::uint32_t place = 0; place < pairs_.size(); ++place) slots_[slotOf(pairs_[place].source)] = place + 1;
}

Quarn::ErrorStatus OxDbIdMapping::destination(OxDbDatabase*& drawing) const {
    drawing = destination_;
    return drawing ? Quarn::eOk : Quarn::eNoDatabase;
}

void OxDbIdMapping::begin(std::shared_ptr<CloneOperation> operation, int deepCloneContext, OxDbDatabase* destination) {
    operation_ = std::move(operation);
    deepCloneContext_ = deepCloneContext;
    destination_ = destination;
}
