/*
 * Checks the built-in atoms against the lookup by name, their localized names against the
 * resources, and the map from atoms to string numbers.
 */
#include "atoms/BuiltInAtoms.h"

#include "machine/Desktop.h"
#include "machine/Machine.h"
#include "resources/KivResMgr.h"
#include "support/DrawingTest.h"
#include "support/PrintText.h"

TEST(BuiltInAtomsTest, AllHaveNamesAndMostCanBeFoundByThem) {
    int named = 0, found = 0;
    // An atom counts as found only if its global and its localized name both lead back to it.
    const auto count = [&](VyreAtom atom, const CString& name) {
        named += atom.name(false) == name && *atom.name(true);
        VyreAtom byName, byLocalName;
        found += VyreAtom::lookup(name, byName) && byName == atom && VyreAtom::lookup(atom.name(true), byLocalName) &&
                 byLocalName == atom;
    };
    count(1, u"root");
    for (const VyreAtomDefinition& definition : builtInAtoms()) count(definition.atom, definition.name);
    // One more than the list, for the root atom counted before the loop.
    EXPECT_EQ(named, std::ssize(builtInAtoms()) + 1);
    EXPECT_EQ(named - found, 29) << "atoms share a name or a string with another atom";

    // The search relies on the wording of the conflict reports and must follow if that wording
    // changes.
    for (const CString& text : Machine::current().desktop.debugOutput)
        EXPECT_LT(text.Find(u"must be unique"), 0) << utf8Of(text);
}

TEST(BuiltInAtomsTest, LocalizedNamesComeFromTheResources) {
    EXPECT_EQ(CString(VyreAtom(2).name(false)), u"parcels");
    EXPECT_EQ(CString(VyreAtom(2).name(true)), KivResMgr::load(u"VyrevBase130", 19991));
    EXPECT_EQ(CString(VyreAtom(2385).name(true)), u"P0");
    EXPECT_EQ(CString(VyreAtom(1).name(true)), u"Root");
    // Two atoms are named "-", so neither can be found by this name.
    EXPECT_EQ(CString(VyreAtom(2023).name(false)), VyreAtom(2026).name(false));
    VyreAtom minus;
    EXPECT_FALSE(VyreAtom::lookup(u"-", minus));
}

TEST(BuiltInAtomsTest, SomeAreShownToUsersByTheirOwnString) {
    const auto& ids = VyreAtom::resourceIdMap();
    EXPECT_EQ(ids.size(), 343);
    // This is the string loaded above as the localized name of atom 2.
    EXPECT_EQ(ids.at(2), 19991);
    EXPECT_EQ(ids.at(4865), 19930) << "another module's atom";
    // Atom 2385 has the localized name "P0" all the same, so a missing entry here doesn't mean a
    // missing name.
    EXPECT_FALSE(ids.contains(2385));
}
