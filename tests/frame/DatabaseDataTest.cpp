#include "frame/base/VyreDatabaseDataVyreBase.h"

#include "frame/base/VyreBaseServices.h"
#include "support/DrawingTest.h"

namespace {

class DatabaseDataTest : public DrawingTest {
protected:
    VyreDatabaseDataVyreBase& data = *VyreDatabaseDataVyreBase::of(&drawing);
};

}  // namespace

TEST_F(DatabaseDataTest, TheFirstNewIdStays) {
    EXPECT_EQ(data.findIdRemap(7), 0u);
    EXPECT_EQ(VyreDatabaseDataVyreBase::addIdRemapFor(&drawing, 7, 8), 1);
    EXPECT_EQ(data.addIdRemap(7, 9), 0);
    EXPECT_EQ(data.findIdRemap(7), 8u);
}
