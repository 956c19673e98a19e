#pragma once

#include <vector>

#include "filers/DwgFilerState.h"

// Collects the ids that an object writes, separated by kind and in the order of writing. Null ids and all other values
// are ignored.
class DwgIdCollector : public OxDbDwgFiler {
public:
    explicit DwgIdCollector(Type type = kIdCollector, OxDbDatabase* database = nullptr)
        : database_(database), type_(type) {}

    std::vector<OxDbObjectId> softPointerIds, hardPointerIds, softOwnershipIds, hardOwnershipIds;
    void clear() {
        for (auto* ids : {&softPointerIds, &hardPointerIds, &softOwnershipIds, &hardOwnershipIds}) ids->clear();
    }

    Type filerType() const override { return type_; }
    Quarn::ErrorStatus filerStatus() const override { return Quarn::eOk; }
    void setFilerStatus(Quarn::ErrorStatus) override {}
    OxDbDatabase* database() const override { return database_; }

#define OXDB_COLLECT_FIELD(Type, Name)                                 \
    Quarn::ErrorStatus write##Name(DwgArgument<Type> value) override { \
        collect(value, Type());                                        \
        return Quarn::eOk;                                             \
    }                                                                  \
    Quarn::ErrorStatus read##Name(DwgVariable<Type>&) override {       \
        return Quarn::eNotImplementedYet;                              \
    }
    OXDB_FIELD_TYPES(OXDB_COLLECT_FIELD)
#undef OXDB_COLLECT_FIELD
    Quarn::ErrorStatus writeBytes(const void*, std::size_t) override {
        return Quarn::eOk;
    }
    Quarn::ErrorStatus readBytes(void*, std::size_t) override {
        return Quarn::eNotImplementedYet;
    }
    Quarn::ErrorStatus writeAddress(const void*) override {
        return Quarn::eOk;
    }
    Quarn::ErrorStatus readAddress(void*&) override {
        return Quarn::eNotImplementedYet;
    }

private:
    template <class T>
    void collect(const T&, const T&) {}
    void collect(const OxDbObjectId& id, OxDbSoftPointerId) {
        keep(softPointerIds, id);
    }
    void collect(const OxDbObjectId& id, OxDbHardPointerId) {
        keep(hardPointerIds, id);
    }
    void collect(const OxDbObjectId& id, OxDbSoftOwnershipId) {
        keep(softOwnershipIds, id);
    }
    void collect(const OxDbObjectId& id, OxDbHardOwnershipId) {
        keep(hardOwnershipIds, id);
    }
    static void keep(std::vector<OxDbObjectId>& ids, const OxDbObjectId& id) {
        if (!id.isNull()) ids.push_back(id);
    }

    OxDbDatabase* const database_;
    const Type type_;
};
