/*
 * Adds a sample object to a drawing, closes it, and checks that its handle leads back to the same
 * id and that this id opens the object with its stored number.
 */
#include <gtest/gtest.h>

#include "SampleObject.h"
#include "database/ObjectHooks.h"
#include "database/OxDbDatabase.h"

TEST(Opening, AnObjectIsFoundByItsHandleAndOpenedByItsId) {
    OxDbDatabase drawing(false);
    OxDbObjectId id, found;
    auto* added = new Sample;
    ASSERT_EQ(drawing.addOxDbObject(id, added), Quarn::eOk);
    EXPECT_TRUE(added->isNewObject());
    added->setNumber(7);
    added->close();

    ASSERT_EQ(drawing.getOxDbObjectId(found, false, added->handle()), Quarn::eOk);
    EXPECT_EQ(found, id);
    EXPECT_EQ(OpenedObject<Sample>(id)->number(), 7);
    EXPECT_EQ(openObjectCount(&drawing), 0);
}
