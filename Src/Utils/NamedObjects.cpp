#include "Utils/NamedObjects.h"

Quarn::ErrorStatus visitNamedObjects(const OxRxClass* oxClass, const NamedObjectVisitor& visit, bool flag,
                                     const OxDbDatabase* drawing) {
    std::vector<CString> names;
    std::vector<OxDbObjectId> ids;
    const Quarn::ErrorStatus status = kivNamedObjects(oxClass, names, ids, flag, drawing);
    for (std::size_t i = 0; i < names.size(); ++i)
        if (!names[i].IsEmpty()) visit(names[i], ids[i]);
    return status;
}

Quarn::ErrorStatus collectNamedObjectIds(const OxRxClass* oxClass, std::vector<OxDbObjectId>& ids, bool flag,
                                         const OxDbDatabase* drawing) {
    return visitNamedObjects(
        oxClass, [&](const CString&, OxDbObjectId id) { ids.push_back(id); }, flag, drawing);
}
