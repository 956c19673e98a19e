#include "frame/base/VyreChangeCountList.h"

#include "filers/OxDbDwgFiler.h"

Quarn::ErrorStatus VyreChangeCountList::dwgInFields(OxDbDwgFiler* filer) {
    std::uint32_t count = 0;
    Quarn::ErrorStatus status = filer->readUInt32(count);
    for (std::uint32_t id = 0, changes = 0; count && !status; --count) {
        filer->readUInt32(id);
        status = filer->readUInt32(changes);
        if (!status) entries.emplace_back(id, changes);
    }
    return status;
}

Quarn::ErrorStatus VyreChangeCountList::dwgOutFields(OxDbDwgFiler* filer) const {
    Quarn::ErrorStatus status = filer->writeUInt32(static_cast<std::uint32_t>(entries.size()));
    for (const auto& [id, changes] : entries) {
        filer->writeUInt32(id);
        status = filer->writeUInt32(changes);
    }
    return status;
}
