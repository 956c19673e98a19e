#include "atoms/AtomTable.h"

AtomTable& AtomTable::current() {
    static AtomTable table;
    return table;
}

bool AtomTable::add(VyreAtom atom, const CString& globalName, const CString& localName) {
    if (names(atom)) return false;
    namesById_.add(atom.id(), &names_.emplace_back(Names{globalName, localName}));
    return true;
}

const VyreAtom* AtomTable::find(const CString& name) const {
    for (auto* binding = bindingsByHash_.get(hashOf(name)); binding;
         binding = static_cast<Binding*>(bindingsByHash_.get_next(true)))
        if (binding->name == name) return &binding->atom;
    return nullptr;
}

bool AtomTable::bind(const CString& name, VyreAtom atom) {
    if (find(name)) return false;
    bindingsByHash_.add(hashOf(name), &bindings_.emplace_back(Binding{name, atom}), true);
    return true;
}

VyreAtom AtomTable::create(const CString& name, VyreAtom kindTemplate) {
    std::uint32_t& lastNumber = lastNumbers_[kindTemplate.id() >> 24 & 0x7F];
    if (lastNumber == mostNumbers_) return {};
    const VyreAtom atom = (kindTemplate.id() & 0xFF000000) | ++lastNumber | 0x80000000;
    bind(name, atom);
    add(atom, name, name);
    return atom;
}
