#include "grips/SelectionSet.h"

#include <map>

#include "grips/SelectionChain.h"

static OxDbFullSubentPath pathOf(OxDbObjectId entity, std::int64_t marker) {
    constexpr std::int32_t picked = 1;
    return {entity, {picked, marker}};
}

bool VyreImpSelectionSet::add(OxDbObjectId entity, std::int64_t marker, const OxGePoint3d& point) {
    return add(pathOf(entity, marker), point);
}

bool VyreImpSelectionSet::add(OxDbObjectId entity, std::int64_t marker) {
    return add(pathOf(entity, marker));
}

bool VyreImpSelectionSet::add(const OxDbFullSubentPath& path, const OxGePoint3d& point) {
    items_.push_back(std::make_unique<VyrePickPointSelItem>(path, point));
    return true;
}

bool VyreImpSelectionSet::add(const OxDbFullSubentPath& path) {
    items_.push_back(std::make_unique<VyreNonGraphicalSelItem>(path));
    return true;
}

bool VyreImpSelectionSet::add(const OxDbFullSubentPath& path, const resbuf* chain) {
    Items read;
    const bool isRead = readSelectionResult(chain, read);
    if (!read.empty()) read.front()->setPath(path);
    std::ranges::move(read, std::back_inserter(items_));
    return isRead;
}

bool VyreImpSelectionSet::addSelectionResult(const resbuf* chain) {
    return readSelectionResult(chain, items_);
}

// In the chain, a polygon may come after the items that refer to it. So the items get their polygons only at the end.
bool readSelectionResult(const resbuf* cursor, VyreSelSet::Items& items) {
    std::map<std::int32_t, std::shared_ptr<const VyrePointDescriptors>> polygons;
    std::vector<VyrePolygonSelItem*> waiting;
    const auto readPolygon = [&] {
        const std::int32_t id = cursor->rbnext->resval.rint;
        cursor = cursor->rbnext->rbnext;
        const auto polygon = std::make_shared<VyrePointDescriptors>();
        polygons[id] = polygon;
        return readPointDescriptorList(cursor, *polygon) && takeElement(cursor, kListEnd);
    };
    const auto readNext = [&] {
        if (!isElement(cursor, kListBegin) || !isElement(cursor->rbnext, kInt16)) return false;
        if (cursor->rbnext->resval.rint < 0) return readPolygon();
        auto item = VyreSelItem::readSelItem(cursor);
        if (!item) return false;
        if (auto* const byPolygon = dynamic_cast<VyrePolygonSelItem*>(item.get())) waiting.push_back(byPolygon);
        items.push_back(std::move(item));
        return true;
    };
    bool isWhole = true;
    while (cursor && isWhole) isWhole = readNext();
    for (VyrePolygonSelItem* const item : waiting)
        if (const auto polygon = polygons.find(item->polygonId()); polygon != polygons.end())
            item->setPolygon(polygon->second);
    return isWhole;
}
