/*
 * Walks through vyreUnits and checks that the lookups agree with each entry. The first test goes
 * from codes to units, names and choices and back; the second reads typed lengths. Each pass
 * traces the unit's code, so a failure names its entry.
 */
#include "units/UnitTable.h"

#include <gtest/gtest.h>

#include "atoms/VyreAtom.h"
#include "support/PrintText.h"
#include "typeinfo/FormatEnumerations.h"
#include "units/KivUnit.h"
#include "units/VyreFormatInfo.h"
#include "units/VyreStringLinear.h"

namespace {

// Each code and text of a unit exists, and leads back to the unit.
TEST(UnitTable, HasAllDataForEachUnit) {
    for (const VyreUnit& unit : vyreUnits) {
        SCOPED_TRACE(unit.code);
        EXPECT_EQ(findUnit(unit.code), &unit);
        EXPECT_EQ(VyreFormatInfo::settingsUnitToBuiltinUnit(unit.settingsCode), static_cast<int>(unit.code));
        EXPECT_EQ(VyreFormatInfo::builtinUnitToSettingsUnit(unit.code), unit.settingsCode);
        EXPECT_TRUE(*VyreAtom(unit.settingsCode).name(false)) << "field codes use this name";
        const auto choices = createUnitEnumMap(KivULongList{unit.code}, false);
        // Stops the test before a null result is used below.
        ASSERT_TRUE(choices);
        EXPECT_FALSE(choices->getString(unit.code).IsEmpty());
        // The entry with code 0 is not tried as a KivUnit. For the others only the status counts,
        // not the factor.
        if (!unit.code) continue;
        double factor = 0;
        EXPECT_EQ(KivUnit(unit.standard).factorTo(KivUnit(unit.standard), factor), kKivUnitDone);
    }
}

TEST(UnitTable, ReadsAndShowsEachLength) {
    for (const VyreUnit& unit : vyreUnits) {
        if (!unit.isLength()) continue;
        SCOPED_TRACE(unit.code);
        const VyreDistance length(2, 0, unit.code, kStandardUnits);
        const CString text = u"2" + length.getUnitText(unit.code);
        EXPECT_GT(text.GetLength(), 1);
        // Both the text that the program shows and the unit's first word must be understood.
        // `read` starts at 0, so a unit that was not reported is noticed.
        for (const CString& typed : {text, u"2" + CString(unit.words[0])}) {
            double value = 0;
            std::uint32_t read = 0;
            EXPECT_EQ(length.parseText(typed, &value, &read, nullptr), 0);
            EXPECT_EQ(value, 2);
            EXPECT_EQ(read, unit.code);
        }
    }
}

}  // namespace
