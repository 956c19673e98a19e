#include "assoc/VyreBaseParameterData.h"

#include "dbobject/base/RecordFields.h"

using Data = VyreBaseParameterData;

void Data::getTargetReferences(std::vector<KivObjectReference>& references) const {
    references.clear();
    for (const VyreLogicalNameMappedTarget& target : targets) references.push_back(target.object);
}

namespace {

template <class Fields, class... T>
void values(Fields& record, T&... fields) {
    (record.value(fields), ...);
}

template <class Fields>
void pointer(Fields& record, OxDbObjectId& id) {
    OxDbSoftPointerId filed(id);
    record.value(filed);
    id = filed;
}

template <class Fields>
void pointer(Fields& record, KivObjectReference& reference) {
    OxDbObjectId id = reference.objectId();
    std::vector<OxDbSoftPointerId> containers(reference.containers().begin(), reference.containers().end());
    pointer(record, id);
    record.value(containers);
    if constexpr (Fields::reading) reference = KivObjectReference(id, {containers.begin(), containers.end()});
}

template <class Fields>
void target(Fields& record, VyreLogicalNameMappedTarget& target) {
    pointer(record, target.object);
    values(record, target.number, target.text);
}

template <class Fields>
Quarn::ErrorStatus file(Fields record, Data& data) {
    if (record.filer->filerType() != OxDbDwgFiler::kUndoFiler) return Quarn::eOk;
    values(record, data.text1, data.text2, data.text2Code, data.text3, data.text3Code);
    values(record, data.realValue, data.integerValue, data.flagValue, data.text4);
    pointer(record, data.object);
    record.value(data.point);

    std::uint64_t count = data.targets.size();
    record.value(count);
    if constexpr (Fields::reading) {
        data.targets.clear();
        for (; count && !record.status(); --count) target(record, data.targets.emplace_back());
    } else {
        for (VyreLogicalNameMappedTarget& each : data.targets) target(record, each);
    }

    values(record, data.number1, data.number2, data.flag1, data.flag2, data.flag3);
    pointer(record, data.objectId1);
    values(record, data.text5, data.number3, data.number4, data.number5, data.number6, data.number7);
    values(record, data.text6, data.text7, data.text8);
    pointer(record, data.objectId2);
    values(record, data.enumList, data.number8, data.flag4);
    return record.status();
}

}  // namespace

Quarn::ErrorStatus Data::dwgInFields(OxDbDwgFiler* filer, int version) {
    return file(VyreRecordFields<FieldReader>(filer, version), *this);
}

Quarn::ErrorStatus Data::dwgOutFields(OxDbDwgFiler* filer, int version) const {
    return file(VyreRecordFields<FieldWriter>(filer, version), const_cast<Data&>(*this));
}
