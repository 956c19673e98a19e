#include "SampleEntity.h"

VYRE_DEFINE_CLASS(Pipe, VyreDbEntity, .creator = oxrxCreate<Pipe>, .dxfName = u"TEST_PIPE",
                  .proxyFlags = VyreProxyFlags::entity)

Quarn::ErrorStatus Pipe::dwgOutFields(OxDbDwgFiler* filer) const {
    if (releaseVersion == vyreCurrentObjectVersion()) return VyreDbBridgeImpl::dwgOutFields(filer);
    DwgRecord record;
    DwgRecorder recorder(record, filer->filerType(), database());
    if (const auto status = VyreDbBridgeImpl::dwgOutFields(&recorder)) return status;
    auto values = record.values();
    std::ranges::replace(values, DwgValue(vyreCurrentObjectVersion()), DwgValue(releaseVersion));
    return DwgRecord(values).writeTo(filer, database());
}
