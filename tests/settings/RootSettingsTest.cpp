/*
 * Checks the root settings of a drawing: their defaults, where their values are kept, and how
 * audits and upgrades treat them. Some values live in the node itself, others in the drawing's
 * set-up variables, its coordinate system or its geographic data, and the node passes reads and
 * writes on to those. The fixture creates the root node before each test. Tests of older drawings
 * write the node in the layout of a version, read it back as an older or newer one, and run the
 * upgrade as a separate step. Values put in with setOwn stay in the node.
 */
#include "settings/tree/VyreDbRootSettingsNode.h"

#include <functional>
#include <numbers>

#include "database/OxDbAuditInfo.h"
#include "database/OxDbGeoData.h"
#include "database/OxTransactionManager.h"
#include "dbobject/VyreDbEntity.h"
#include "filers/DwgPlayer.h"
#include "filers/DwgRecorder.h"
#include "framework/KivSetupVars.h"
#include "geometry/OxGeMatrix3d.h"
#include "machine/Machine.h"
#include "machine/ModuleTable.h"
#include "runtime/ScopedValue.h"
#include "settings/base/DrawingSettings.h"
#include "settings/base/SettingIds.h"
#include "settings/tree/RootSettingsSources.h"
#include "settings/tree/TreeById.h"
#include "settings/tree/VyreSettingsNodeInitializer.h"
#include "support/DrawingTest.h"
#include "typeinfo/VyreAttributeTypeInfo.h"
#include "units/VyreUnitConverter.h"

using Part = VyreFormatPart;
using Root = VyreDbRootSettingsNode;

namespace {

class RootSettingsTest : public DrawingTest {
protected:
    static OxDbObjectId rootOf(OxDbDatabase& of) { return Root::getRootSettingsNode(&of, true); }
    static SmartObject<Root> open(OxDbObjectId id, OxDb::OpenMode mode = OxDb::kForWrite) {
        return SmartObject<Root>(id, mode);
    }
    // Reads the record as if it came from a drawing of the given version.
    static void readAs(int version, VyreDbSettingsNode& target, const DwgRecord& record, OxDbDatabase* drawing) {
        DwgPlayer filer(record, OxDbDwgFiler::kFileFiler, drawing);
        EXPECT_EQ(target.dwgInFieldsVersioned(&filer, version), Quarn::eOk);
    }
    static DwgRecord written(const VyreDbSettingsNode& node, int version, OxDbDatabase* drawing) {
        DwgRecord record;
        DwgRecorder filer(record, OxDbDwgFiler::kFileFiler, drawing);
        EXPECT_EQ(node.dwgOutFieldsVersioned(&filer, version), Quarn::eOk);
        return record;
    }

    const OxDbObjectId rootId = rootOf(drawing);
};

// An id joins a group of settings with the part of the format that it controls.
constexpr std::uint32_t distanceUnit = kDistanceSettings | Part::Unit, angleUnit = kAngleSettings | Part::Unit,
                        angleFormat = kAngleSettings | Part::Format;

}  // namespace

TEST_F(RootSettingsTest, NewDrawingsHaveTheDefaultsForTheirUnit) {
    const auto metric = open(rootId, OxDb::kForRead);
    ASSERT_TRUE(metric);
    EXPECT_FALSE(metric->isImperialDrawingUnit());
    OxDbDatabase feet;
    // Must come before the root node is created, since the defaults depend on the unit that the
    // drawing has then.
    feet.setInsunits(2);
    const auto imperial = open(rootOf(feet), OxDb::kForRead);
    EXPECT_TRUE(imperial->isImperialDrawingUnit());
    // Here unit 2 is the metre and 30 the foot. Values such as the precision don't depend on the
    // drawing's unit.
    const struct {
        std::uint32_t id;
        std::int32_t metric, imperial;
    } cases[] = {
        {distanceUnit, 2, 30},
        {kAreaSettings | Part::Unit, 55, 56},
        {kVolumeSettings | Part::Unit, 96, 153},
        {kDistanceSettings | Part::Precision, 3, 3},
        {kAngleSettings | Part::DropLeadZeros, 2708, 2708},
        {kStationSettings | Part::DropLeadZeros, 2707, 2707},
        {kSettingsFootToMeterConversion, 0x20000000, 0x20000000},
        {kSettingsShowTooltips, 1, 1},
        {kSettingsCoordScaleEstimationMth, 0, 0},
    };
    for (const auto& [id, inMetres, inFeet] : cases) {
        EXPECT_EQ(metric->getInt(id), inMetres) << std::hex << id;
        EXPECT_EQ(imperial->getInt(id), inFeet) << std::hex << id;
    }
    EXPECT_EQ(metric->getDouble(kSettingsUnitChordLength), 30);
    EXPECT_EQ(metric->getString(kSettingsCoordZone), u".");
    EXPECT_EQ(metric->getInt64(0x130343E7), -1);
    OxDbObjectId geo;
    EXPECT_NE(oxdbGetGeoDataObjId(&drawing, geo), Quarn::eOk) << "no geographic data must be created";

    KivULongList ids;
    metric->getAttrIds(ids);
    const std::vector<std::uint32_t> all(ids.begin(), ids.end());
    // Ends the test here if the list is too short, as the subtraction below would wrap around.
    ASSERT_GE(all.size(), 134u);
    EXPECT_EQ(all[all.size() - 134], kSettingsDrawingUnit);
    EXPECT_EQ(all.back(), kSettingsUnitArcLength);
}

TEST_F(RootSettingsTest, TheDrawingUnitIsStoredInTheSetUpVariables) {
    undoMark(&drawing);
    EXPECT_EQ(VyreUnitConverter::getDrawingLinearUnit(&drawing, true), 2u);
    EXPECT_TRUE(open(rootId)->setInt(kSettingsDrawingUnit, 30) == Quarn::eOk);
    undoMark(&drawing);
    // The value that was set through the node arrives in the set-up variables.
    EXPECT_EQ(SmartObject<KivSetupVars>(KivSetupVars::idIn(&drawing))->linearUnit(), 30u);
    EXPECT_EQ(VyreUnitConverter::getDrawingLinearUnit(&drawing, true), 30u);
    ASSERT_TRUE(undo(&drawing));
    EXPECT_EQ(VyreUnitConverter::getDrawingLinearUnit(&drawing, true), 2u);
    ASSERT_TRUE(redo(&drawing)) << "reading the unit must not add an undo step";
    EXPECT_EQ(VyreUnitConverter::getDrawingLinearUnit(&drawing, true), 30u);
    // Another program may change the drawing's set-up variables without using the settings node.
    SmartObject<KivSetupVars>(KivSetupVars::idIn(&drawing), OxDb::kForWrite)->setLinearUnit(25);
    // The unit is read from the variables each time, so a change made past the node is seen at
    // once.
    EXPECT_EQ(VyreUnitConverter::getDrawingLinearUnit(&drawing, true), 25u);
    open(rootId)->setInt(kSettingsFootToMeterConversion, kSurveyUnits);
    EXPECT_EQ(VyreUnitConverter::getDrawingUnitScheme(&drawing, true), kSurveyUnits);
}

TEST_F(RootSettingsTest, EntitiesAreDrawnAgainIfTheDrawingScaleIsUndone) {
    // Counts how often the entity is closed with changed graphics, which is when it is drawn
    // again, and how often it is told of a changed attribute.
    struct Sign : VyreDbEntity {
        Quarn::ErrorStatus subClose() override {
            timesDrawn += isModifiedGraphics();
            return VyreDbEntity::subClose();
        }
        void attributeChanged(const VyreAttributeChange& change) override {
            ++changes;
            VyreDbEntity::attributeChanged(change);
        }
        int timesDrawn = 0, changes = 0;
    };
    // The drawing takes over the object, but the reference stays in use to read the counters.
    Sign& sign = *new Sign;
    SmartObject<VyreDbEntity>(add(&sign))->subscribeToDrawingSettings();
    undoMark(&drawing);
    // Adding the entity may have counted already.
    sign.timesDrawn = 0;
    open(rootId)->setDouble(kSettingsDrawingScale, 500);
    EXPECT_EQ(sign.timesDrawn, 1);
    undoMark(&drawing);
    EXPECT_TRUE(undo(&drawing));
    EXPECT_EQ(sign.timesDrawn, 2);

    OxTransactionManager& transactions = *drawing.transactionManager();
    OxDbObject* root = nullptr;
    EXPECT_EQ(transactions.startTransaction()->getObject(root, rootId, OxDb::kForWrite), Quarn::eOk);
    oxrxCast<Root>(root)->setDouble(kSettingsDrawingScale, 200);
    EXPECT_EQ(transactions.abortTransaction(), Quarn::eOk);
    // Setting 200 gives the third drawing and the abort the fourth.
    EXPECT_EQ(sign.timesDrawn, 4);
    EXPECT_TRUE(redo(&drawing)) << "drawing an entity again must not delete the redo steps";
    EXPECT_EQ(sign.timesDrawn, 5);
    // The two changes are the settings of 500 and 200. Undo, abort and redo don't call
    // attributeChanged.
    EXPECT_EQ(sign.changes, 2) << "undo also restores what an entity changed in response";
}

TEST_F(RootSettingsTest, TheUnitVariablesOfTheHostAreUpdatedIfSwitchedOn) {
    const auto root = open(rootId);
    const auto before = drawing.insunits();
    root->setInt(kSettingsDrawingUnit, 30);
    // The switch is off by default, so the new unit stays in the settings.
    EXPECT_EQ(drawing.insunits(), before);
    // Switching on copies the present unit at once: feet give 2, and the measurement becomes 0.
    root->setBool(kSettingsSetQuarnUnitVars, true);
    EXPECT_EQ(drawing.insunits(), 2);
    EXPECT_EQ(drawing.measurement(), 0);
    root->setInt(kSettingsFootToMeterConversion, kSurveyUnits);
    // The scheme matters as well: survey feet have a value of their own.
    EXPECT_EQ(drawing.insunits(), 21);
    for (auto [unit, aunits] : {std::pair{178, 3}, {180, 2}, {179, 0}}) {
        root->setInt(angleUnit, unit);
        EXPECT_EQ(drawing.aunits(), aunits) << unit;
        EXPECT_EQ(drawing.angularUnits2(), aunits) << unit;
    }
}

TEST_F(RootSettingsTest, ThePositionOnEarthIsStoredInTheGeographicData) {
    const auto root = open(rootId);
    // These are defaults, as there are no geographic data yet. The first change below creates
    // them.
    EXPECT_EQ(root->getDouble(kSettingsCoordScaleFactor), 1);
    EXPECT_EQ(root->getDouble(kSettingsCoordProjectionRadius), 6367400);
    root->setDouble(kSettingsCoordScaleFactor, 0.9996);
    OxDbObjectId id;
    ASSERT_EQ(oxdbGetGeoDataObjId(&drawing, id), Quarn::eOk);
    const SmartObject<OxDbGeoData> geo(id, OxDb::kForWrite);
    EXPECT_EQ(geo->scaleFactor(), 0.9996);

    // The drawing is in feet, the geographic data in metres.
    geo->setHorizontalUnits(6);
    root->setInt(kSettingsDrawingUnit, 30);
    // The point is converted when it is written and again when it is read: 10 feet are 3.048
    // metres, and 20 comes back as 20.
    root->setPoint2d(kSettingsCoordLocalRefPt, {10, 20});
    EXPECT_NEAR(geo->designPoint().x, 3.048, 1e-9);
    EXPECT_NEAR(root->getPoint2d(kSettingsCoordLocalRefPt).y, 20, 1e-9);
    geo->setHorizontalUnits(21);  // survey feet
    root->setInt(kSettingsDrawingUnit, 2);
    // A metre is 3937/1200 survey feet, so 1200 metres give 3937.
    root->setPoint2d(kSettingsCoordLocalRefPt, {1200, 2400});
    EXPECT_NEAR(geo->designPoint().x, 3937, 1e-9);
    EXPECT_NEAR(root->getPoint2d(kSettingsCoordLocalRefPt).y, 2400, 1e-9);

    // In the geographic data, the angle to grid north is always between 0 and a full turn. The setting must still
    // return the angle that was set.
    constexpr double turn = 2 * std::numbers::pi;
    // The geographic data get a full turn minus 0.5, about 5.783, but the node must return exactly
    // -0.5.
    root->setDouble(kSettingsCoordRotToGridN, -0.5);
    EXPECT_NEAR(geo->northDirection(), turn - 0.5, 1e-12);
    EXPECT_EQ(root->getDouble(kSettingsCoordRotToGridN), -0.5);
    // A direction along the x axis takes the place of the angle set before: the setting follows
    // the geographic data and returns a quarter turn.
    geo->setNorthDirectionVector({1, 0});
    EXPECT_NEAR(root->getDouble(kSettingsCoordRotToGridN), turn / 4, 1e-12);

    // The node must store the new scale factor even if the geographic data already have it. Otherwise, the node would
    // keep an older value and copy it to the geographic data when the drawing is opened again.
    geo->setScaleFactor(1.5);
    root->setDouble(kSettingsCoordScaleFactor, 1.5);
    // getOwn asks for the value stored in the node, while getDouble could take it from the
    // geographic data.
    VyreAttribute stored(kSettingsCoordScaleFactor);
    EXPECT_TRUE(root->getOwn(stored));
    EXPECT_EQ(stored.getNumber(), 1.5);

    EXPECT_EQ(root->setString(kSettingsCoordZone, u"GRID-FT"), Quarn::eOk);
    EXPECT_EQ(drawing.getMapCoordinateSystem(), u"GRID-FT");
    // This unit follows from the coordinate system, which is in feet.
    EXPECT_EQ(root->getInt(kGridCoordinateSettings | Part::Unit), 30);
    // An empty name is accepted and an unknown one refused. Neither changes the coordinate system
    // of the drawing.
    EXPECT_EQ(root->setString(kSettingsCoordZone, u""), Quarn::eOk);
    EXPECT_NE(root->setString(kSettingsCoordZone, u"Elsewhere"), Quarn::eOk);
    EXPECT_EQ(drawing.getMapCoordinateSystem(), u"GRID-FT");
}

// While objects are drawn, nodes cache the settings that they inherit. Settings that are stored outside the tree must
// not be cached, because nodes aren't notified when they change.
TEST_F(RootSettingsTest, ValuesStoredOutsideTheTreeAreNeverCached) {
    // Creates two levels below the root, so that a value can be inherited through a chain of
    // nodes.
    const OxDbObjectId leaf = Root::findSettingsNodeByPath(&drawing, u"Roads\\Signs", Root::PathMode::Create);
    open(rootId)->setDouble(kSettingsCoordScaleFactor, 0.5);  // creates the geographic data
    OxDbObjectId geoId;
    ASSERT_EQ(oxdbGetGeoDataObjId(&drawing, geoId), Quarn::eOk);
    // These open the objects for each change and close them again, so that they aren't open when
    // the settings are read.
    const auto vars = [&] { return SmartObject<KivSetupVars>(KivSetupVars::idIn(&drawing), OxDb::kForWrite); };
    const auto geo = [&] { return SmartObject<OxDbGeoData>(geoId, OxDb::kForWrite); };
    // The order counts, because each change must give a new value: GRID-FT is set first, and the
    // next row needs it to see the unit change with GRID-M.
    const struct {
        std::uint32_t id;
        std::function<void()> change;
    } cases[] = {
        {kSettingsDrawingUnit, [&] { vars()->setLinearUnit(kFoot); }},
        {kSettingsKivDbSetupVarsDrawingUnit, [&] { vars()->setLinearUnit(kYard); }},
        {kSettingsDrawingScale, [&] { vars()->setDrawingScale(500); }},
        {kSettingsScaleOnInsert, [&] { vars()->setScaleOnInsert(true); }},
        {kSettingsIndpendentLayerOn, [&] { vars()->setIndependentLayer(true); }},
        {kSettingsCoordZone, [&] { drawing.setMapCoordinateSystem(u"GRID-FT"); }},
        {kGridCoordinateSettings | Part::Unit, [&] { drawing.setMapCoordinateSystem(u"GRID-M"); }},
        {kSettingsCoordScaleFactor, [&] { geo()->setScaleFactor(2); }},
    };
    const auto valuesOf = [&](std::uint32_t id) {
        std::vector<VyreAttribute> values;
        for (const OxDbObjectId node : {leaf, getTreeParentId(leaf), rootId})
            SmartObject<VyreDbSettingsNode>(node)->getAttribute(values.emplace_back(id));
        return values;
    };
    for (const auto& [id, change] : cases) {
        std::vector<VyreAttribute> before, after;
        {
            // Caching is allowed only within this block. The first reading may fill the caches, so
            // a cached value would come back in the second.
            const ScopedMark isShown(VyreDbTreeNode::m_bCanUseCache);
            before = valuesOf(id);
            change();
            after = valuesOf(id);
        }
        // The last reading runs without caching and shows the true values.
        EXPECT_TRUE(after != before && after == valuesOf(id)) << std::hex << id;
    }
}

TEST_F(RootSettingsTest, TheGeographicDataGetTheStoredScaleFactor) {
    const auto addGeoData = [](OxDbDatabase& to, double scaleFactor) {
        auto* const made = new OxDbGeoData;
        EXPECT_EQ(made->postToDb(&to), Quarn::eOk);
        made->setScaleFactor(scaleFactor);
        const OxDbObjectId id = made->objectId();
        made->close();
        return id;
    };
    const OxDbObjectId id = addGeoData(drawing, 0.5);
    // The root node has no factor of its own yet, so the geographic data keep theirs.
    syncGeoDataScaleFromSettings(&drawing);
    EXPECT_EQ(SmartObject<OxDbGeoData>(id)->scaleFactor(), 0.5) << "no scale factor is stored";
    VyreAttribute scale(kSettingsCoordScaleFactor);
    scale.setValue<double>(0.9);
    // setOwn changes only the node, so the geographic data still have 0.5 until they are
    // synchronized.
    open(rootId)->setOwn(scale);
    syncGeoDataScaleFromSettings(&drawing);
    EXPECT_EQ(SmartObject<OxDbGeoData>(id)->scaleFactor(), 0.9);

    OxDbDatabase other(true, true);
    const OxDbObjectId ofOther = addGeoData(other, 2);
    // Inserts the first drawing, whose node stores 0.9, into the other one.
    ASSERT_EQ(other.insert(OxGeMatrix3d::kIdentity, &drawing), Quarn::eOk);
    syncGeoDataScaleFromSettings(&other);
    EXPECT_EQ(SmartObject<OxDbGeoData>(ofOther)->scaleFactor(), 2) << "another drawing has its own scale factor";
}

TEST_F(RootSettingsTest, AuditsReportAndRestoreMissingSettings) {
    const auto root = open(rootId);
    OxDbAuditInfo looking(false), fixing(true);
    EXPECT_EQ(root->audit(&looking), Quarn::eOk);
    EXPECT_EQ(looking.numErrors(), 0);
    const auto spoil = [&] {
        // Three settings are missing after this, which is the number of errors and repairs below.
        for (const std::uint32_t id : {distanceUnit, kAreaSettings | Part::Sign, 0x130343E7u}) root->removeOwn(id);
    };
    spoil();
    EXPECT_EQ(root->audit(&looking), Quarn::eLeftErrorsUnfixed);
    EXPECT_EQ(looking.numErrors(), 3);
    // An audit without repairs must not put the setting back.
    EXPECT_FALSE(root->hasAttribute(distanceUnit));
    EXPECT_EQ(root->audit(&fixing), Quarn::eFixedAllErrors);
    EXPECT_EQ(fixing.numFixes(), 3);
    EXPECT_EQ(root->getInt(distanceUnit), 2);

    // An audit restores the missing format, but must not change the unit that the user has chosen.
    root->setInt(kDirectionSettings | Part::Unit, 180);
    root->removeOwn(kDirectionSettings | Part::Format);
    root->audit(&fixing);
    EXPECT_EQ(root->getInt(kDirectionSettings | Part::Unit), 180);
    EXPECT_EQ(root->getInt(kDirectionSettings | Part::Format), 2468);
}

TEST_F(RootSettingsTest, AuditsWithoutRepairsDontRunInitializers) {
    // Registers a function for the key of the root node. It adds a setting that the node doesn't
    // have otherwise, which shows whether the function has run.
    const VyreSettingsNodeInitializer announced(
        u"a", u"", VyreAtom(kRootSettingsKey).name(true), [] { return 1u; },
        [](VyreDbSettingsNode* node) { return node->setInt(0x01004242, 3) == Quarn::eOk; });
    // The audit without repairs must come first, since the added setting would stay.
    for (const bool fix : {false, true}) {
        auditDatabase(drawing, fix);
        EXPECT_EQ(open(rootId)->hasAttribute(0x01004242), fix);
    }
}

TEST_F(RootSettingsTest, SettingsOfOlderDrawingsAreUpgraded) {
    const auto root = open(rootId);
    VyreAttribute azimuth(kSettingsCoordGridAzimuth), north(kSettingsCoordRotToGridN);
    // Before version 847, angles were stored in degrees. 450 degrees are reduced by a full turn to
    // 90, which is half of pi. A record of 847 keeps the number 450.
    azimuth.setValue<double>(450);
    north.setValue<double>(90);
    root->setOwn(azimuth);
    root->setOwn(north);
    root->setInt(0x0D034445, 1);
    const struct {
        int version;
        double azimuth;
    } cases[] = {{846, std::numbers::pi / 2}, {847, 450}};
    for (const auto& [version, expected] : cases) {
        Root older;
        readAs(version, older, written(*root, version, &drawing), &drawing);
        // Overwrites the two variables, but each round writes the record from root, which keeps
        // its values.
        EXPECT_TRUE(older.getOwn(azimuth) && older.getOwn(north));
        EXPECT_DOUBLE_EQ(azimuth.getNumber(), expected) << version;
        EXPECT_DOUBLE_EQ(north.getNumber(), version < 847 ? std::numbers::pi / 2 : 90) << version;
        EXPECT_FALSE(older.hasAttribute(0x0D034445)) << "this setting doesn't exist any more";
    }
    OxDbObjectId geo;
    EXPECT_NE(oxdbGetGeoDataObjId(&drawing, geo), Quarn::eOk) << "reading must not create geographic data";

    // Before version 484, drawings in metres stored their drawing scale in millimetres. An upgrade must convert it, but
    // only once.
    root->setDouble(kSettingsDrawingScale, 1000);
    const DwgRecord record = written(*root, 483, &drawing);
    // The scale of 1000 millimetres becomes 1. Reading the same record as version 484 must leave 1
    // and not divide it again to 0.001.
    for (auto [version, scale] : {std::pair{483, 1.0}, {484, 1.0}}) {
        readAs(version, *root, record, &drawing);
        root->upgradeAfterOpen();
        EXPECT_EQ(root->getDouble(kSettingsDrawingScale), scale) << version;
    }
    EXPECT_TRUE(root->getBool(kSettingsShowTooltips));

    // The module that has registered this node's key isn't loaded, so the key has no name.
    VyreDbSettingsNode ofMissingModule(VyreAtom(0x1ABCDE));
    readAs(483, ofMissingModule, written(ofMissingModule, 483, &drawing), &drawing);
    EXPECT_EQ(ofMissingModule.ownAttributes(), nullptr) << "settings of the whole drawing don't belong there";
}

// The design point is the point in the drawing whose position on the earth is known. Older releases stored it in the
// drawing's unit instead of the unit of the geographic data.
TEST_F(RootSettingsTest, TheDesignPointIsConvertedOnlyInOlderDrawings) {
    auto* const made = new OxDbGeoData;
    ASSERT_EQ(made->postToDb(&drawing), Quarn::eOk);
    // The z coordinate isn't part of the setting, but is converted with the others.
    made->setDesignPoint({10, 20, 5});
    made->setHorizontalUnits(6);
    const OxDbObjectId id = made->objectId();
    made->close();
    ASSERT_EQ(drawing.setMapCoordinateSystem(u"GRID-FT"), Quarn::eOk);
    const auto root = open(rootId);
    VyreAttribute stored(kSettingsCoordLocalRefPt);
    stored.setValue<OxGePoint2d>({10, 20});
    root->setOwn(stored);
    // The first row needs no conversion because both units are metres, the second because its
    // version is new enough. Only the third converts: 10 becomes 3.048 and 5 becomes 1.524. It
    // comes last because it changes the point that the other rows expect.
    for (auto [version, unit, factor] : {std::tuple{1100, 2, 1.0}, {1214, 30, 1.0}, {1100, 30, 0.3048}}) {
        root->setInt(kSettingsDrawingUnit, unit);
        readAs(version, *root, written(*root, version, &drawing), &drawing);
        root->upgradeAfterOpen();
        const OxGePoint3d point = SmartObject<OxDbGeoData>(id)->designPoint();
        EXPECT_NEAR(point.x, 10 * factor, 1e-9);
        EXPECT_NEAR(point.z, 5 * factor, 1e-9);
    }
}

TEST_F(RootSettingsTest, UnknownCoordinateSystemsDontReplaceTheCurrentOne) {
    const auto root = open(rootId);
    // A known name replaces GRID-M, an unknown one leaves it, and an empty one clears it. Setting
    // an empty name through setString, in contrast, leaves the coordinate system alone.
    for (auto [stored, expected] : {std::pair{u"GRID-FT", u"GRID-FT"}, {u"Elsewhere", u"GRID-M"}, {u"", u""}}) {
        ASSERT_EQ(drawing.setMapCoordinateSystem(u"GRID-M"), Quarn::eOk);
        VyreAttribute zone(kSettingsCoordZone);
        zone.setString(stored);
        // Stores the name in the node without passing it on to the drawing.
        root->setOwn(zone);
        readAs(1032, *root, written(*root, 1032, &drawing), &drawing);
        root->upgradeAfterOpen();
        EXPECT_EQ(drawing.getMapCoordinateSystem(), expected);
    }
}

TEST_F(RootSettingsTest, SettingsHaveNamesAndTypeInfos) {
    EXPECT_EQ(CString(VyreAtom(distanceUnit).name(false)), u"SettingsDistanceUnit");
    VyreAtom found;
    // An id can have a name by which it can't be found, unlike the drawing scale below.
    EXPECT_FALSE(VyreAtom::lookup(u"SettingsDistanceUnit", found));
    EXPECT_TRUE(VyreAtom::lookup(u"SettingsDrawingScale", found));
    EXPECT_EQ(found.id(), kSettingsDrawingScale);
    EXPECT_EQ(CString(VyreAtom(0x130343E7).name(false)), u"");

    // Asks the type info of the setting whether it allows the value. A setting without a type info
    // accepts nothing.
    const auto accepts = [&](std::uint32_t id, auto value) {
        VyreAttribute attribute(id);
        // Texts have a setter of their own, so the branch is chosen when compiling, by the type of
        // the value.
        if constexpr (std::is_same_v<decltype(value), CString>)
            attribute.setString(value);
        else
            attribute.setValue<decltype(value)>(value);
        const auto* const info = VyreAttribute::getTypeInfo(id, &drawing);
        return info && info->validateValue(attribute, rootId, nullptr, VyreAttributeTypeInfo::noTyping);
    };
    constexpr double turn = 2 * std::numbers::pi;
    // Each pair has a value at a limit and one beyond a limit.
    EXPECT_TRUE(accepts(kAngleSettings | Part::Precision, std::int32_t{8}));
    EXPECT_FALSE(accepts(kAngleSettings | Part::Precision, std::int32_t{9}));
    EXPECT_TRUE(accepts(kStationSettings | Part::MinimumDisplayWidth, std::int32_t{32}));
    EXPECT_FALSE(accepts(kStationSettings | Part::MinimumDisplayWidth, std::int32_t{33}));
    EXPECT_TRUE(accepts(kSettingsCoordGridAzimuth, -turn));
    EXPECT_FALSE(accepts(kSettingsCoordGridAzimuth, turn + 0.1));
    EXPECT_TRUE(accepts(0x040440A1, CString(u'a', 255)));
    EXPECT_FALSE(accepts(0x040440A1, CString(u'a', 256)));

    // By default, users can't change these two settings. The root settings node allows changes of the first one: it
    // returns a changed copy of the type info.
    const auto root = open(rootId, OxDb::kForRead);
    for (auto [id, readOnly] : {std::pair{kSettingsPopUpEventViewer, false}, {kSettingsScaleOnInsert, true}}) {
        const std::unique_ptr<VyreAttributeTypeInfo> copy(root->getTypeInfoCopy(id));
        // The shared type info must stay read-only, since only the copy was changed.
        EXPECT_TRUE(VyreAttribute::getTypeInfo(id, &drawing)->isReadOnly(id, {}));
        EXPECT_EQ(copy->isReadOnly(id, {}), readOnly);
    }
}

TEST_F(RootSettingsTest, DrawingsInThePlainHostGetNoSettings) {
    Module& host = Machine::current().modules.host();
    // The path of the host decides whether drawings get settings. It belongs to the current
    // machine and not to this test, so it must be restored below.
    const CString before = std::exchange(host.path, u"C:\\quarn.exe");
    OxDbDatabase other;
    EXPECT_TRUE(Root::getRootSettingsNode(&other, true).isNull());
    EXPECT_FALSE(readDrawingUnits(&other, true));
    host.path = before;
    // Nothing was created while the host was plain.
    EXPECT_TRUE(Root::getRootSettingsNode(&other, false).isNull());
    EXPECT_FALSE(Root::getRootSettingsNode(&other, true).isNull());
}
