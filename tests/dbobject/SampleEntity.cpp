#include "SampleEntity.h"

VYRE_DEFINE_CLASS(Pipe, VyreDbEntity, .creator = oxrxCreate<Pipe>, .dxfName = u"TEST_PIPE",
                  .proxyFlags = VyreProxyFlags::entity)
