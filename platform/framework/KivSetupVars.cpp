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

// Creates the object, open for write.
KivSetupVars* create(OxDbDatabase& drawing) {
    const SmartObject<OxDbDictionary> named(drawing.namedObjectsDictionaryId(), OxDb::kForWrite);
    if (!named) return nullptr;
    NewObject made(std::make_unique<KivSetupVars>());
    made->setLinearUnit(kivLengthOfInsertion(drawing.insunits()).value_or(metre));
    OxDbObjectId id;
    if (named->setAt(entryName, made.get(), id)) return nullptr;
    drawing.setLunits(2);
    drawing.setLuprec(3);
    drawing.setAunits(0);
    drawing.setAuprec(2);
    drawing.setAngbase(0.5);
    drawing.setInsunits(static_cast<std::int16_t>(kivInsertionUnits(made->linearUnit())));
    return made.release();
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

static KivSetupVars* open(OxDbObjectId id, OxDb::OpenMode mode) {
    OxDbObject* object = nullptr;
    if (oxdbOpenObject(object, id, mode)) return nullptr;
    auto* const vars = dynamic_cast<KivSetupVars*>(object);
    if (!vars) object->close();
    return vars;
}

KivSetupVars* KivSetupVars::find(OxDbDatabase* drawing) {
    return open(idIn(drawing), OxDb::kForRead);
}

KivSetupVars* KivSetupVars::get(OxDbDatabase* drawing, OxDb::OpenMode mode) {
    const OxDbObjectId id = idIn(drawing);
    if (!drawing || !id.isNull()) return open(id, mode);
    KivSetupVars* const made = create(*drawing);
    if (made && mode != OxDb::kForWrite) made->downgradeOpen();
    return made;
}
