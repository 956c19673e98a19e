/*
 * Checks that database objects read back exactly what they write, using a recorder that stores the
 * written values and a player that hands them out again. The first test runs over the registered
 * classes with altered values. The second fills objects that hold lists and makes the reading fail
 * at each value in turn. Both compare records rather than objects, so a field that is not written
 * goes unnoticed.
 */
#include <gtest/gtest.h>

#include "database/OxDb2dPolyline.h"
#include "database/OxDbBlockTableRecord.h"
#include "database/OxDbDatabase.h"
#include "database/OxDbDictionary.h"
#include "database/OxDbLine.h"
#include "database/OxDbPolyline.h"
#include "database/OxDbStyleObjects.h"
#include "database/OxDbXrecord.h"
#include "filers/DwgPlayer.h"
#include "filers/DwgRecorder.h"
#include "runtime/OxRxDictionary.h"
#include "text/Encodings.h"

namespace {

DwgRecord recordOf(const OxDbObject& object) {
    DwgRecord record;
    DwgRecorder filer(record);
    EXPECT_EQ(object.dwgOutFields(&filer), Quarn::eOk);
    return record;
}

// Returns null if the class creates nothing or the result is not an OxDbObject.
std::unique_ptr<OxDbObject> newLike(const OxRxClass* oxClass) {
    return std::unique_ptr<OxDbObject>(dynamic_cast<OxDbObject*>(oxClass->create()));
}

// Returns another value of the same kind. Unsigned numbers remain unchanged, because they may be counts of the values
// that follow.
DwgValue changed(const DwgValue& value, int place) {
    switch (value.kind()) {
        case DwgKind::Bool:
            return !value.as<bool>();
        case DwgKind::Int16:
            return static_cast<std::int16_t>(place + 100);
        case DwgKind::Int32:
            return std::int32_t{place + 100};
        case DwgKind::Double:
            return place + 0.5;
        case DwgKind::Point3d:
            return OxGePoint3d(place, 1, 2);
        case DwgKind::Vector3d:
            return OxGeVector3d(place, 1, 2);
        case DwgKind::Text:
            return CString(u'x', place + 1);
        case DwgKind::HardPointerId:
            return OxDbHardPointerId(OxDbObjectId(place + 1000));
        default:
            return value;
    }
}

}  // namespace

TEST(Filing, EachHostClassReadsEveryFieldThatItWrites) {
    int classes = 0;
    for (const auto& [name, entry] : oxrxClassDictionary()->newIterator()) {
        const auto* oxClass = dynamic_cast<const OxRxClass*>(entry);
        // Find() returns 0 only for names that begin with "OxDb". A later match and -1 for no
        // match both count as true and skip the class.
        if (!oxClass || !oxClass->isDerivedFrom(OxDbObject::desc()) || name.Find(u"OxDb")) continue;
        const auto object = newLike(oxClass);
        // Classes that cannot create an object are left out and not counted.
        if (!object) continue;
        ++classes;
        const std::string utf8 = utf8Of(name);
        std::vector<DwgValue> values = recordOf(*object).values();
        // With unaltered values, a field that is written but never stored on reading would still
        // hold its default and pass.
        for (std::size_t i = 0; i < values.size(); ++i) values[i] = changed(values[i], static_cast<int>(i));
        const DwgRecord other(values);
        DwgPlayer filer(other);
        EXPECT_EQ(object->dwgInFields(&filer), Quarn::eOk) << utf8;
        // Values left over mean that the class reads fewer than it writes.
        EXPECT_EQ(filer.remaining(), 0u) << utf8;
        EXPECT_EQ(recordOf(*object), other) << utf8;
    }
    // Guards against a filter or registration change that would let the loop pass without testing
    // much.
    EXPECT_GT(classes, 30);
}

TEST(Filing, ReportsEveryFailureWhileReadingLists) {
    OxDbDatabase drawing;
    OxDbPolyline polyline;
    // One vertex has all its values given and the other relies on defaults.
    polyline.addVertexAt(0, {1, 2}, 0.5, 3, 4);
    polyline.addVertexAt(1, {5, 6});
    OxDb3dPolyline vertices;
    vertices.appendVertex({1, 2, 3});
    vertices.appendVertex({4, 5, 6});
    OxDbCurve* spline = nullptr;
    ASSERT_EQ(vertices.getSpline(spline), Quarn::eOk);
    // The caller owns the spline, which is not in the drawing.
    const std::unique_ptr<OxDbCurve> splineOwner(spline);
    OxDbVisualStyle style;
    style.setTrait(OxDbVisualStyle::kDisplayStyles, OxDbVisualStyle::kTextures);
    OxDbXrecord values;
    // The second value needs more than 32 bits, so cutting it short would change the record.
    values.setData(ResbufChain().add(1, u"a").add(160, std::int64_t{1} << 40).get());
    const OpenedObject<OxDbDictionary> dictionary(drawing.namedObjectsDictionaryId());
    const OpenedObject<OxDbBlockTableRecord> block(drawing.modelSpaceId(), OxDb::kForWrite);
    OxDbObjectId id;
    auto* line = new OxDbLine;
    ASSERT_EQ(block->appendEntity(id, line), Quarn::eOk);
    line->close();

    for (const OxDbObject* object : std::initializer_list<const OxDbObject*>{&polyline, &vertices, spline, &style,
                                                                             &values, dictionary.get(), block.get()}) {
        const DwgRecord record = recordOf(*object);
        const int calls = static_cast<int>(record.values().size());
        // Assumes one read call per value. With five values, n = 1 to 5 must each report the
        // failure, while n = 6 lies past the last call, so the reading succeeds and must reproduce
        // the record.
        for (int n = 1; n <= calls + 1; ++n) {
            // A new object for each n keeps values from an earlier, broken-off reading out of the
            // comparison.
            const auto copy = newLike(object->isA());
            DwgPlayer filer(record);
            filer.failAt(n, Quarn::eFileInternalErr);
            const bool whole = !copy->dwgInFields(&filer);
            EXPECT_EQ(whole, n > calls) << n;
            EXPECT_TRUE(!whole || recordOf(*copy) == record);
        }
    }
}
