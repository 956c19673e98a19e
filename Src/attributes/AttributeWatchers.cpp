#include "attributes/AttributeWatchers.h"

#include <vector>

#include "attributes/IVyreAttributeBin.h"
#include "attributes/ObjectAttributeBin.h"
#include "database/OxDbObject.h"

void AttributeWatchers::add(std::uint32_t id, OxDbObjectId watcher) {
    if (!watchers_) watchers_ = std::make_unique<std::set<Watcher>>();
    // Files contain the entries in ascending order, so this hint makes reading faster.
    watchers_->emplace_hint(watchers_->end(), id, watcher);
}

void AttributeWatchers::remove(std::uint32_t id, OxDbObjectId watcher) {
    if (!watchers_) return;
    watchers_->erase({id, watcher});
    if (watchers_->empty()) watchers_.reset();
}

const std::set<AttributeWatchers::Watcher>& AttributeWatchers::all() const {
    static const std::set<Watcher> none;
    return watchers_ ? *watchers_ : none;
}

void AttributeWatchers::tell(const IVyreAttributeBin& bin, OxDbObjectId object, const VyreAttribute& oldValue,
                             const VyreAttribute& newValue, OxDb::OpenMode mode) const {
    if (!watchers_) return;
    const std::uint32_t id = newValue.id() ? newValue.id() : oldValue.id();
    // Copy the watchers, because they may be added or removed while their bins are notified.
    const std::vector<Watcher> called(watchers_->lower_bound({id, {}}),
                                      watchers_->upper_bound({id, OxDbObjectId(~std::uint64_t{0})}));
    if (called.empty()) return;

    VyreAttributeChange change{object, oldValue, newValue};
    if (!newValue.id()) {
        change.newValue.changeAttrIdTo(id);
        bin.getAttribute(change.newValue);
    }
    const auto notify = [&](OxDbObject* watcher) {
        if (IVyreAttributeBin* const watching = vyreGetAttributeBin(watcher)) watching->attributeChanged(change);
    };
    for (const auto& [_, watcher] : called) {
        const SmartObject<OxDbObject> opened(watcher, mode);
        if (opened.status() != Quarn::eLayerLocked) {
            notify(opened.get());
            continue;
        }
        // Entities on locked layers are notified too, because they must be drawn with the new value.
        const SmartObject<OxDbObject> locked(watcher);
        const accessOxDbObjectForWrite writing(locked.get());
        notify(locked.get());
    }
}
