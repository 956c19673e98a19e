#include "framework/KivSetupVars.h"

#include <new>

#include "database/OxDbDatabase.h"
#include "database/OxDbDictionary.h"
#include "runtime/HostRuntime.h"
#include "units/KivUnit.h"

OXRX_DEFINE_MEMBERS(KivSetupVars)

static const HostClasses classes{{u"KivSetupVars", u"KivDbVars", oxrxCreate<KivSetupVars>, u"KIV_SETUP_VARS"}};

OXDB_DEFINE_FILING(KivSetupVars, KivDbVars, record(version_.major), record(version_.minor), record(version_.build),
                   record(version_.revision), record(linearUnit_), record(drawingScale_), record(scaleOnInsert_),
                   record(independentLayer_))

namespace {

constexpr const char16_t* entryName = u"KIV_VARS";

constexpr std::uint32_t metre = 2;

OxDbObjectId create(OxDbDatabase& drawing) {
    const SmartObject<OxDbDictionary> named(drawing.namedObjectsDictionaryId(), OxDb::kForWrite);
    if (!named) return {};
    NewObject made(std::make_unique<KivSetupVars>());
    made->setLinearUnit(kivLengthOfInsertion(drawing.insunits()).value_or(metre));
    OxDbObjectId id;
    if (named->setAt(entryName, made.get(), id)) return {};
    drawing.setLunits(2);
    drawing.setLuprec(3);
    drawing.setAunits(0);
    drawing.setAuprec(2);
    drawing.setAngbase(0.5);
    drawing.setInsunits(static_cast<std::int16_t>(kivInsertionUnits(made->linearUnit())));
    made.keep();
    return id;
}

}  // namespace

bool KivSetupVars::isUnit(std::uint32_t number) {
    return kivInsertionUnits(number) != 0;
}

OxDbObjectId KivSetupVars::idIn(OxDbDatabase* drawing) {
    OxDbObjectId id;
    if (!drawing) return id;
    const SmartObject<OxDbDictionary> named(drawing->namedObjectsDictionaryId());
    if (named) named->getAt(entryName, id);
    return id;
}

SmartObject<KivSetupVars> KivSetupVars::find(OxDbDatabase* drawing) {
    return SmartObject<KivSetupVars>(idIn(drawing));
}

SmartObject<KivSetupVars> KivSetupVars::get(OxDbDatabase* drawing, OxDb::OpenMode mode) {
    const OxDbObjectId present = idIn(drawing);
    return SmartObject<KivSetupVars>(present.isNull() && drawing ? create(*drawing) : present, mode);
}
