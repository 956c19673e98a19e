/*
 * Registers the sample class with the host runtime and adds samples to drawings, setting the
 * number while the new object is still open.
 */
#include "SampleObject.h"

#include "database/OxDbDatabase.h"
#include "runtime/HostRuntime.h"

OXRX_DEFINE_MEMBERS(Sample)

static const HostClasses classes{{u"Sample", u"OxDbObject", oxrxCreate<Sample>, u"SAMPLE"}};

OxDbObjectId addSample(OxDbDatabase& drawing, std::int32_t number) {
    auto* sample = new Sample;
    OxDbObjectId id;
    if (drawing.addOxDbObject(id, sample) != Quarn::eOk) return {};
    sample->setNumber(number);
    sample->close();
    return id;
}
