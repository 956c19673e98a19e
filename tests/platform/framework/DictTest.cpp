#include "framework/KivDict.h"

#include <gtest/gtest.h>

#include "database/OxDbDatabase.h"
#include "database/OxDbDictionary.h"
#include "framework/KivSetupVars.h"

using Quarn::eOk;

TEST(KivDict, StoresRecordsByName) {
    OxDbDatabase drawing;
    const auto at = [&](const char16_t* name) { return KivDict(name, KivDbDictRecord::desc(), 0, false, &drawing); };
    KivDict dict = at(u"ROADS");
    std::vector<OxDbObjectId> ids;
    EXPECT_TRUE(dict.isUsable());
    EXPECT_FALSE(dict.has(u"b"));
    EXPECT_EQ(dict.ids(ids), eOk);

    for (const char16_t* const name : {u"b", u"a"}) {
        KivDbDictRecord* const record = dict.newRecord();
        ASSERT_EQ(dict.add(name, record), eOk);
        EXPECT_EQ(record->name(), name);
        record->close();
    }
    EXPECT_EQ(at(u"ROADS").ids(ids), eOk);
    OxDbObjectId a, b;
    EXPECT_EQ(dict.idOf(u"a", a), eOk);
    EXPECT_EQ(dict.idOf(u"b", b), eOk);
    EXPECT_EQ(ids, (std::vector{a, b}));
    EXPECT_EQ(dict.idOf(u"c", a), Quarn::eKeyNotFound);

    const std::unique_ptr<KivDbDictRecord> refused(dict.newRecord());
    EXPECT_EQ(dict.add(u"", refused.get()), Quarn::eInvalidInput);
    EXPECT_EQ(dict.add(u"a", refused.get()), Quarn::eDuplicateKey);
    EXPECT_FALSE(KivDict(u"ROADS").isUsable()) << "no working drawing";
    EXPECT_EQ(openObjectCount(&drawing), 0);

    EXPECT_TRUE(KivSetupVars::get(&drawing, OxDb::kForRead));
    EXPECT_FALSE(at(u"KIV_VARS").isUsable()) << "no dictionary";
}

TEST(KivSetupVars, TakesItsUnitFromTheDrawing) {
    for (const auto& [insunits, unit, back] : {std::tuple{4, 25u, 4}, {21, 30u, 2}, {0, 2u, 6}}) {
        OxDbDatabase drawing;
        drawing.setInsunits(insunits);
        EXPECT_FALSE(KivSetupVars::find(&drawing));
        EXPECT_EQ(drawing.luprec(), 2) << "find creates nothing";

        const auto vars = KivSetupVars::get(&drawing, OxDb::kForWrite);
        EXPECT_EQ(vars->linearUnit(), unit);
        EXPECT_EQ(drawing.luprec(), 3);
        EXPECT_EQ(drawing.insunits(), back);
        EXPECT_EQ(vars->setLinearUnit(32), Quarn::eInvalidInput);
        EXPECT_EQ(vars->setLinearUnit(44), eOk);
        EXPECT_EQ(vars->setDrawingScale(0), Quarn::eInvalidInput);
        EXPECT_TRUE(vars->isAtLeast(8, 1, 0, 0));
        EXPECT_FALSE(vars->isAtLeast(8, 1, 0, 1));
        EXPECT_EQ(KivSetupVars::find(&drawing)->linearUnit(), 44u);
    }
    EXPECT_FALSE(KivSetupVars::get(nullptr, OxDb::kForRead));
}
