/*
 * Keeps, for a property set name, lists of source field and target property pairs, grouped by the
 * name of a host class. Callers fill the lists pair by pair and get them back as copies, and the
 * two filer methods save and restore the whole map. Both filer methods must go through the values
 * in the same order, because the record contains counts but no field names.
 */
#include "datasources/VyreDbMappingClass.h"

#include "Utils/ModuleText.h"
#include "filers/FieldFiler.h"

VYRE_DEFINE_CLASS(VyreDbMappingClass, VyreDbObject, .creator = oxrxCreate<VyreDbMappingClass>,
                  .dxfName = u"VYRE_DATASOURCE_MAPPING", .proxyFlags = VyreProxyFlags::other,
                  .module = vyreResourceModule)

void VyreDbMappingClass::propertySetName(CString& name) const {
    assertReadEnabled();
    name = propertySetName_;
}

void VyreDbMappingClass::setPropertySetName(const CString& name) {
    KivDbObject::assertWriteEnabled();
    propertySetName_ = name;
}

void VyreDbMappingClass::entriesOf(std::vector<Entry>& entries, const OxRxClass* oxClass) const {
    assertReadEnabled();
    entries.clear();
    // A null class and a class without entries give the same result, an empty list.
    const auto found = oxClass ? entries_.find(oxClass->name()) : entries_.end();
    if (found != entries_.end()) entries = found->second;
}

void VyreDbMappingClass::addEntry(const OxRxClass* oxClass, const CString& sourceField, const CString& targetProperty) {
    KivDbObject::assertWriteEnabled();
    // Pairs are appended without a check for duplicates, so their order is the order of the calls.
    // A null class is ignored.
    if (oxClass) entries_[oxClass->name()].push_back({sourceField, targetProperty});
}

Quarn::ErrorStatus VyreDbMappingClass::dwgOutFieldsVersioned(OxDbDwgFiler* filer, int) const {
    FieldWriter record(filer);
    record.value(propertySetName_);
    record.value(static_cast<std::uint32_t>(entries_.size()));
    for (const auto& [className, entries] : entries_) {
        record.value(className);
        // The count goes before the pairs because the reader has no other way to know where a
        // class ends.
        record.value(static_cast<std::uint32_t>(entries.size()));
        for (const Entry& entry : entries) {
            record.value(entry.sourceField);
            record.value(entry.targetProperty);
        }
    }
    return record.status();
}

Quarn::ErrorStatus VyreDbMappingClass::dwgInFieldsVersioned(OxDbDwgFiler* filer, int) {
    FieldReader record(filer);
    entries_.clear();
    record.value(propertySetName_);
    std::uint32_t classes = 0;
    for (record.value(classes); classes && !record.status(); --classes) {
        CString className;
        std::uint32_t count = 0;
        record.value(className);
        std::vector<Entry> entries;
        for (record.value(count); count && !record.status(); --count) {
            Entry entry;
            record.value(entry.sourceField);
            // A nonzero status means failure, so a pair that was read only in part is dropped.
            if (!record.value(entry.targetProperty)) entries.push_back(entry);
        }
        // A class is stored only if its whole list was read. After a failure, the classes before
        // it remain.
        if (!record.status()) entries_[className] = std::move(entries);
    }
    return record.status();
}
