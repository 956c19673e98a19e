/*
 * Keeps the names of atoms under their ids, and the atoms themselves under the hash of a name.
 * `create` counts up a number for each kind, binds the new atom if its name is still free, puts it
 * among `others_` if not, and records its names either way.
 */
#include "atoms/AtomTable.h"

#include "Utils/MemoryUsage.h"

bool AtomTable::add(VyreAtom atom, const CString& globalName, const CString& localName) {
    if (names(atom)) return false;
    names_.add(atom, globalName, localName);
    return true;
}

static std::uint32_t hashOf(const CString& name) {
    return static_cast<std::uint32_t>(std::hash<CString>()(name));
}

const VyreAtom* AtomTable::find(const CString& name) const {
    // Different names can have the same hash, so the name itself is compared too.
    const Binding* const binding =
        bindings_.find(hashOf(name), [&](const Binding& binding) { return binding.name == name; });
    return binding ? &binding->atom : nullptr;
}

const VyreAtom* AtomTable::findForKind(const CString& name, std::uint32_t kind) const {
    const Binding* const binding = others_.find(
        hashOf(name), [&](const Binding& binding) { return kindOf(binding.atom) == kind && binding.name == name; });
    return binding ? &binding->atom : nullptr;
}

bool AtomTable::bind(const CString& name, VyreAtom atom) {
    if (find(name)) return false;
    bindings_.add(name, hashOf(name), atom);
    return true;
}

VyreAtom AtomTable::create(const CString& name, VyreAtom kindTemplate) {
    std::uint32_t& lastNumber = lastNumbers_[kindOf(kindTemplate)];
    if (lastNumber == maxNumber_) return {};
    // The top byte of the template gives the kind, and the highest bit marks an atom made at run
    // time. With template 0x02000000 and a last number of 4, the result is 0x82000005.
    const VyreAtom atom = (kindTemplate.id() & 0xFF000000) | ++lastNumber | 0x80000000;
    if (!bind(name, atom)) others_.add(name, hashOf(name), atom);
    add(atom, name, name);
    return atom;
}

std::uint64_t AtomTable::memoryUsage() const {
    std::uint64_t sum = 72 + 72;
    for (const Names& names : names_) sum += 24 + ::memoryUsage(std::pair(&names.global, &names.localized), true);
    for (const auto* const bindings : {&bindings_, &others_})
        for (const Binding& binding : *bindings) sum += 16 + ::memoryUsage(binding.name, true);
    return sum;
}
