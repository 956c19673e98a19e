/*
 * Checks how a drawing's objects are listed by class and how their names are looked up, using
 * three records in the named objects dictionary, one of them erased.
 */
#include <gtest/gtest.h>

#include "database/OxDbDatabase.h"
#include "database/OxDbDictionary.h"
#include "database/OxDbSymbolTable.h"
#include "database/OxDbXrecord.h"
#include "framework/KivObjectLists.h"
#include "host/OxDbHostApplicationServices.h"

TEST(ClassIndex, ListsObjectsOfDerivedClassesInTheOrderOfCreation) {
    OxDbDatabase drawing(true);
    OxDbDictionary* names = nullptr;
    ASSERT_EQ(drawing.getNamedObjectsDictionary(names, OxDb::kForWrite), Quarn::eOk);
    std::vector<OxDbObjectId> made(3);
    for (int i = 0; i < 3; ++i) {
        auto* record = new OxDbXrecord;
        // The keys run backwards, "c", "b", "a", so that the order of creation differs from the
        // alphabetical order.
        ASSERT_EQ(names->setAt((std::u16string(1, u'c' - i)).c_str(), record, made[i]), Quarn::eOk);
        // The erased record must be missing from both listings below.
        if (i == 1) record->erase();
        record->close();
    }
    names->close();

    EXPECT_EQ(kivObjectsOfClass(&drawing, OxDbXrecord::desc()), (std::vector{made[0], made[2]}));
    EXPECT_GT(kivObjectsOfClass(&drawing, OxDbObject::desc()).size(), 10u);
    EXPECT_EQ(kivObjectName(made[2]), u"a");
    EXPECT_EQ(kivObjectName(drawing.layerZero()), u"0");
    EXPECT_EQ(kivObjectName(OxDbObjectId()), u"");

    std::vector<CString> listed;
    std::vector<OxDbObjectId> ids;
    // This function takes no drawing, so it fails until a working database is set.
    EXPECT_EQ(kivNamedObjects(OxDbXrecord::desc(), listed, ids), Quarn::eNoDatabase);
    oxdbHostApplicationServices()->setWorkingDatabase(&drawing);
    EXPECT_EQ(kivNamedObjects(OxDbXrecord::desc(), listed, ids), Quarn::eOk);
    EXPECT_EQ(listed, (std::vector<CString>{u"c", u"a"}));
}
