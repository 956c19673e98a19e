/*
 * Checks the look-up of coordinate systems by code and their storage in a drawing. The fixture
 * gets the service from getCoordSysService, and the tests ask it as well as the free functions and
 * the base services, which must agree on the same answers. The first test also extends the known
 * systems, while the second works on the fixture's drawing, where it reads, replaces and clears
 * the code before it turns to the geo data.
 */
#include "database/OxDbGeoData.h"
#include "datasources/base/VyreCoordSysService.h"
#include "frame/base/VyreBaseServices.h"
#include "runtime/OxRxDictionary.h"
#include "support/DrawingTest.h"

namespace {

class CoordSysServiceTest : public DrawingTest {
protected:
    VyreCoordSysService& service = *getCoordSysService();
};

}  // namespace

TEST_F(CoordSysServiceTest, FindsCoordinateSystemsByCode) {
    // `grid-sft` is in lower case on purpose, because codes are matched without regard to case.
    const struct {
        const char16_t* code;
        int kind;
        std::int32_t unit;
        std::uint32_t scheme;
    } cases[] = {
        {u"GRID-M", 2, 2, 0x20000000},     {u"grid-sft", 3, 30, 0x40000000},  {u"GRID-FT", 4, 30, 0x20000000},
        {u"GRID-DEG", 6, 179, 0x20000000}, {u"GRID-SYD", 16, 33, 0x40000000},
    };
    for (const auto& [code, kind, expectedUnit, expectedScheme] : cases) {
        const VyreCoordSysPtr system = service.getCoordSys(code);
        ASSERT_TRUE(system);
        EXPECT_EQ(system->unitKind(), kind);
        std::int32_t unit = 0;
        std::uint32_t scheme = 0;
        EXPECT_TRUE(service.getUnitCodes(system, unit, scheme));
        EXPECT_EQ(unit, expectedUnit);
        EXPECT_EQ(scheme, expectedScheme);
        EXPECT_EQ(getCoordSysUnitClass(code), expectedScheme);
        EXPECT_EQ(getVyreBaseServices()->getCoordSysUnit(code), expectedUnit);
        // The mapped variant turns unit 179 of GRID-DEG into 2 and returns the other units as they
        // are, for example 33.
        EXPECT_EQ(getVyreBaseServices()->getCoordSysUnitMapped(code), expectedUnit == 179 ? 2 : expectedUnit);
    }
    for (const char16_t* const none : {u"", u".", u"nowhere"}) {
        EXPECT_FALSE(service.getCoordSys(none));
        // An unknown code isn't an error here. It gets the same class as GRID-M.
        EXPECT_EQ(getCoordSysUnitClass(none), 0x20000000u);
    }
    EXPECT_TRUE(addCoordSys(u"of a test", 99));
    // The code is already taken, since the two spellings differ only in case.
    EXPECT_FALSE(addCoordSys(u"OF A TEST", 2));
    // The system with kind 99 is found but has no unit codes. The 7 shows whether the failed call
    // has written to `unit`.
    std::int32_t unit = 7;
    std::uint32_t scheme = 7;
    EXPECT_FALSE(service.getUnitCodes(service.getCoordSys(u"of a test"), unit, scheme));
    EXPECT_EQ(unit, 7);
}

TEST_F(CoordSysServiceTest, StoresTheCoordinateSystemOfADrawing) {
    VyreCoordSysPtr system;
    CString code;
    EXPECT_EQ(service.getDrawingCoordSys(nullptr, system), Quarn::eNoDatabase);
    EXPECT_EQ(service.getDrawingCoordSys(&drawing, system), Quarn::eNullHandle);
    EXPECT_EQ(service.setDrawingCoordSysByName(&drawing, u"grid-m"), Quarn::eOk);
    // A refused code must leave the stored one in place, as the next two checks show.
    EXPECT_EQ(service.setDrawingCoordSysByName(&drawing, u"nowhere"), Quarn::eInvalidInput);
    EXPECT_EQ(service.getDrawingCoordSys(&drawing, system), Quarn::eOk);
    EXPECT_EQ(system->getCode(), u"GRID-M");
    getVyreBaseServices()->getDrawingCoordSysCode(code, nullptr);
    EXPECT_EQ(code, u"GRID-M") << "null must select the working drawing";
    for (const char16_t* const none : {u"", u"."}) {
        // Each round stores a code first, so that there is something to clear.
        EXPECT_EQ(service.setDrawingCoordSysByName(&drawing, u"grid-m"), Quarn::eOk);
        EXPECT_EQ(getVyreBaseServices()->setDrawingCoordSysCode(none, &drawing), Quarn::eOk);
        EXPECT_EQ(service.getDrawingCoordSysCode(&drawing, code), Quarn::eNullHandle);
    }

    OxDbObjectId id;
    // With false, the call must not create geo data, so the id stays null.
    service.ensureGeoData(id, &drawing, false);
    EXPECT_TRUE(id.isNull());
    service.ensureGeoData(id, &drawing, true);
    EXPECT_TRUE(OpenedObject<OxDbGeoData>(id));
}
