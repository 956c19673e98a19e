#include "frame/base/VyreChangeCountList.h"

#include "filers/FieldFiler.h"

template <class Fields>
Quarn::ErrorStatus VyreChangeCountList::file(Fields record) {
    auto count = static_cast<std::uint32_t>(entries.size());
    record.value(count);
    for (std::uint32_t i = 0; i < count && !record.status(); ++i) {
        auto [id, changes] = Fields::reading ? std::pair(0u, 0u) : entries[i];
        record.value(id);
        if (!record.value(changes) && Fields::reading) entries.emplace_back(id, changes);
    }
    return record.status();
}

Quarn::ErrorStatus VyreChangeCountList::dwgInFields(OxDbDwgFiler* filer) {
    return file(FieldReader(filer));
}
Quarn::ErrorStatus VyreChangeCountList::dwgOutFields(OxDbDwgFiler* filer) const {
    return const_cast<VyreChangeCountList*>(this)->file(FieldWriter(filer));
}
