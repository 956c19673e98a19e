/*
 * Ties a reactor to the drawing of the data object that holds it, which also owns the lookup by
 * drawing, and unregisters it on destruction.
 */
#include "datasources/VyreDataSourceReactor.h"

#include "frame/base/VyreBaseServices.h"
#include "frame/base/VyreDatabaseDataVyreBase.h"

VyreDataSourceReactor::VyreDataSourceReactor(VyreDatabaseDataVyreBase& data) : drawing_(data.database()) {}

VyreDataSourceReactor::~VyreDataSourceReactor() {
    // Without base services there is nothing to unregister from.
    if (VyreBaseServices* const services = getVyreBaseServices()) services->removeClassReactor(this, drawing_, nullptr);
}

VyreDataSourceReactor* VyreDataSourceReactor::getDataSourceReactor(OxDbDatabase* drawing) {
    auto* const data = VyreDatabaseDataVyreBase::of(drawing);
    return data ? &data->parts.get<VyreDataSourceReactor>() : nullptr;
}
