#include "atoms/VyreAtom.h"

#include "Utils/ModuleText.h"
#include "atoms/AtomTable.h"
#include "editor/CommandLine.h"
#include "frame/base/VyreDatabaseDataVyreBase.h"
#include "framework/KivAppMox.h"
#include "framework/KivFiling.h"
#include "framework/KivSettings.h"
#include "machine/Desktop.h"
#include "text/Characters.h"

namespace {

// Constant initialization makes the table usable before the module has started: constructors of global objects may
// already create atoms.
constinit AtomTable atoms;

constexpr const char16_t* globalClash =
    u"\r\n**********\r\nReverse lookup found {0x%08.8X,'%s','%s'}.\r\n"
    u"{0x%08.8X,'%s','%s'} global must be unique.\r\n**********\r\n";
constexpr const char16_t* localClash =
    u"\r\n**********\r\nReverse lookup found: {0x%08.8X,'%s','%s'}.\r\n"
    u"{0x%08.8X,'%s','%s'} local must be unique.\r\n**********\r\n";

void reportClash(const char16_t* clash, VyreAtom first, VyreAtom second, const CString& globalName,
                 const CString& localName) {
    CString text;
    text.Format(clash, first.id(), first.name(false), first.name(true), second.id(), globalName, localName);
    writeDebugOutput(text);
    if (VyreAtom::displayReverseLookupErrors()) oxutPrintf(u"%s", text);
}

VyreAtom create(const CString& name, VyreAtom kindTemplate) {
    const VyreAtom atom = atoms.create(name, kindTemplate);
    if (!atom.isNull()) return atom;
    CString text;
    text.Format(u"No number is left for an atom of kind 0x%02X: '%s'.\r\n", kindOf(kindTemplate), name);
    writeDebugOutput(text);
    return atom;
}

// Names of user-defined attributes begin with a GUID.
bool isUserAttributeName(std::u16string_view name) {
    constexpr std::size_t guidDigits = 32;
    return name.size() > guidDigits &&
           std::ranges::all_of(name.substr(0, guidDigits), [](char16_t c) { return hexDigitValue(c) >= 0; });
}

}  // namespace

bool VyreAtom::lookup(const CString& name, VyreAtom& atom, bool) {
    if (!*name.GetString()) {  // not IsEmpty(), because a damaged name may have characters after its end
        atom = {};
        return true;
    }
    const VyreAtom* const found = atoms.find(name);
    if (found) atom = *found;
    return found;
}

VyreAtom VyreAtom::findOrCreate(const CString& name, VyreAtom kindTemplate, bool) {
    VyreAtom atom;
    if (!lookup(name, atom)) return create(name, kindTemplate);
    const std::uint32_t kind = kindOf(kindTemplate);
    if (!kind || !kindOf(atom) || kind == kindOf(atom) || !isUserAttributeName(name)) return atom;
    const VyreAtom* const other = atoms.findForKind(name, kind);
    return other ? *other : create(name, kindTemplate);
}

const char16_t* VyreAtom::name(bool localized) const {
    const AtomTable::Names* const names = atoms.names(*this);
    if (!names) return u"";
    return (localized ? names->localized : names->global).GetString();
}

bool VyreAtom::registerName(const CString& globalName, const CString& localName, bool reverseLookup) const {
    if (isNull() || globalName.IsEmpty() || localName.IsEmpty()) return true;
    AtomTable& table = atoms;
    table.add(*this, globalName, localName);
    if (!reverseLookup) return true;

    // A module that is loaded again registers the same names for the same atoms. That isn't a conflict.
    const auto clashes = [&](const CString& name) { return !table.bind(name, *this) && *table.find(name) != *this; };
    if (clashes(globalName)) reportClash(globalClash, *table.find(globalName), *this, globalName, localName);
    if (localName != globalName && clashes(localName))
        reportClash(localClash, *table.find(localName), *this, globalName, localName);
    return true;
}

bool VyreAtom::displayReverseLookupErrors() {
    static const bool display = [] {
        const KivAppMox* const application = KivAppMox::find(vyreResourceModule);
        return application && application->settings().readBool(u"VyreAtom", u"DisplayReverseLookupErrors", false);
    }();
    return display;
}

Quarn::ErrorStatus VyreAtom::dwgOut(OxDbDwgFiler* filer, int) const {
    if (!isRuntime()) return filer->writeUInt32(id_);
    filer->writeUInt32(VyreDatabaseDataVyreBase::numberInFile(filer, id_));
    return filer->writeText(name(true));
}

Quarn::ErrorStatus VyreAtom::dwgOutTyped(OxDbDwgFiler* filer, int version) const {
    constexpr std::uint32_t runtimeBit = 0x80000000, numberBits = 0xFFFFFF, firstOfModules = 0x100000;
    const std::uint32_t number = id_ & numberBits;
    const bool isOfModule = !isRuntime() && number >= firstOfModules && number < 2 * firstOfModules;
    if (!isOfModule || !*name(true)) return dwgOut(filer, version);
    filer->writeUInt32(id_ | runtimeBit);
    return filer->writeText(name(true));
}

Quarn::ErrorStatus VyreAtom::dwgIn(OxDbDwgFiler* filer, int version, std::uint32_t* number) {
    std::uint32_t filed = 0;
    if (const auto status = filer->readUInt32(filed)) return status;
    if (number) *number = filed;
    id_ = filed;
    // In these versions, the numbers of the grading style and the slope pattern style were exchanged.
    if (version >= 175 && version <= 229 && (filed == 99 || filed == 100)) id_ = 199 - filed;
    if (!isRuntime()) return Quarn::eOk;

    id_ = 0;
    // Usually, an atom with this number and this name has already been read from the drawing. Then its id in this
    // process is known, and the name needn't be looked up again.
    auto* const data = VyreDatabaseDataVyreBase::ofFileOf(filer);
    const auto* const known = data ? data->fileIdMap().find(filed) : nullptr;
    CString name = known ? known->name : CString();
    if (const auto status = filer->readText(name)) return status;
    if (known && !name.IsEmpty() && name == known->name) {
        id_ = known->id;
        return Quarn::eOk;
    }
    *this = findOrCreate(name, filed);
    // Other objects in the drawing may refer to this atom by its old number only, so record the new one.
    if (const auto* const names = data ? atoms.names(*this) : nullptr) data->addIdRemap(filed, id_, names->localized);
    return Quarn::eOk;
}

int compareAtomNames(VyreAtom a, VyreAtom b) {
    const int order = compareText(viewOf(a.name(true)), viewOf(b.name(true)));
    return (order > 0) - (order < 0);
}

std::uint64_t atomTableMemoryUsage() {
    return atoms.memoryUsage();
}
