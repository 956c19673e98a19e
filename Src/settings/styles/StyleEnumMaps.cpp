/*
 * Offers the styles of a drawing as choices, reading them anew on each request, and keeps the
 * latest list as a shared map from ids to names.
 */
#include "settings/styles/StyleEnumMaps.h"

#include "Utils/VyreStrObjIdList.h"
#include "settings/base/DrawingSettings.h"
#include "settings/styles/VyreDbStyle.h"

KivULongPtrList VyreEnumListStyleIdToStringDynamic::getValues(OxDbDatabase* drawing) const {
    // Don't clear `styles_` here: `getString` still needs the names of the styles that were read last.
    if (!drawing) return {};
    VyreEnumListObjectIdToString::Entries entries;
    OxDbObjectId collection, id;
    getCollectionId(collection, drawing);
    VyreStrObjIdList styles;
    VyreDbStyle::listChildStylesFromTop(&collection, styles, true, true, true);
    CString name;
    for (int i = 0; i < styles.count(); ++i)
        if (styles.get(i, name, id)) entries.emplace_back(id, name);
    // Replaces the previous map only when the new one is complete. Without a drawing, the function
    // returns earlier and the previous map stays.
    styles_ = std::make_shared<VyreEnumListObjectIdToString>(std::move(entries));
    return styles_->getValues(drawing);
}

void VyreEnumListEntityStyleIdToStringDynamic::getCollectionId(OxDbObjectId& id, OxDbDatabase* drawing) const {
    id = findStyleNode(drawing, kind());
}
