#include "grips/SelectionItem.h"

#include "grips/SelectionChain.h"

// --- creating items ---

template <class Item>
static std::unique_ptr<VyreSelItem> make() {
    return std::make_unique<Item>();
}

std::unique_ptr<VyreSelItem> VyreSelItem::createSelItem(int method) {
    constexpr std::unique_ptr<VyreSelItem> (*makers[])() = {make<VyreNonGraphicalSelItem>,
                                                            make<VyrePickPointSelItem>,
                                                            make<VyreWindowSelItem>,
                                                            make<VyreCrossingSelItem>,
                                                            make<VyreFenceSelItem>,
                                                            make<VyreNonGraphicalSelItem>,
                                                            nullptr,
                                                            nullptr,
                                                            make<VyreNonGraphicalSelItem>};
    if (method < 0 || method >= static_cast<int>(std::size(makers)) || !makers[method]) return nullptr;
    return makers[method]();
}

std::unique_ptr<VyreSelItem> VyreSelItem::readSelItem(const resbuf*& cursor) {
    if (!isElement(cursor, kListBegin) || !isElement(cursor->rbnext, kInt16)) return nullptr;
    cursor = cursor->rbnext;
    auto item = createSelItem(cursor->resval.rint);
    cursor = cursor->rbnext;
    const bool endsWithName = cursor && !cursor->rbnext;
    if (!item || !item->readResbuf(cursor)) return nullptr;
    return endsWithName || takeElement(cursor, kListEnd) ? std::move(item) : nullptr;
}

// --- reading ---

// After the entity's name, the chain either ends or continues with the marker of the selected part.
bool VyreSelItem::readResbuf(const resbuf*& cursor) {
    clear();
    if (!isElement(cursor, kEntityName)) return false;
    OxDbObjectId id;
    const bool isKnown = !oxdbGetObjectId(id, cursor->resval.rlname);
    path_.objectIds.append(id);
    cursor = cursor->rbnext;
    if (!isKnown) return false;
    if (!cursor) return true;
    const bool isShort = isElement(cursor, kInt16), hasMarker = isShort || isElement(cursor, kLong);
    path_.subentId = {OxDb::kEdgeSubentType, 0, nullptr};
    if (!hasMarker) return false;
    path_.subentId.index = isShort ? cursor->resval.rint : cursor->resval.mnInt64;
    cursor = cursor->rbnext;
    return true;
}

bool VyrePickPointSelItem::readResbuf(const resbuf*& cursor) {
    if (!VyreSelItem::readResbuf(cursor)) return false;
    pickPoint_ = {};
    return pickPoint_.readResbuf(cursor) && takeElement(cursor, kListEnd);
}

void VyrePickPointSelItem::clear() {
    VyreSelItem::clear();
    transform.reset();
}

bool VyrePolygonSelItem::readResbuf(const resbuf*& cursor) {
    if (!VyreSelItem::readResbuf(cursor) || !isElement(cursor, kInt16)) return false;
    setPolygonId(cursor->resval.rint);
    cursor = cursor->rbnext;
    return true;
}

bool VyreFenceSelItem::readResbuf(const resbuf*& cursor) {
    return VyreSelItem::readResbuf(cursor) && readPointDescriptorList(cursor, fence_);
}

// --- selectors, created on demand ---

void VyrePolygonSelItem::setPolygon(std::shared_ptr<const VyrePointDescriptors> polygon) {
    polygon_ = std::move(polygon);
    selector_.reset();
}

VyreSelector* VyrePolygonSelItem::volumeSelector(bool isCrossing) {
    if (!selector_ && polygon_) selector_ = std::make_unique<VyreVolumeSelector>(*polygon_, isCrossing);
    return selector_.get();
}

VyreSelector* VyreFenceSelItem::selector() {
    if (!selector_) selector_ = std::make_unique<VyreFenceSelector>(fence_);
    return selector_.get();
}
