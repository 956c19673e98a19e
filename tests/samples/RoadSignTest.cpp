// Tests the sample entity from the users' point of view, as an example of a product class that is based on this module.

#include "VyreDbRoadSign.h"

#include "RoadSignDisplay.h"
#include "SampleModule.h"
#include "Utils/TransactionHelpers.h"
#include "attributes/GeneralAttributes.h"
#include "attributes/ObjectAttributeBin.h"
#include "attributes/fields/PropertyFieldText.h"
#include "database/OxDbIdMapping.h"
#include "database/OxDbSymbolTable.h"
#include "editor/OxEdGripSession.h"
#include "editor/PalettePE.h"
#include "editor/PropertyPalette.h"
#include "editor/QuickSelect.h"
#include "expressions/ExpressionAttribute.h"
#include "filers/DwgRecorder.h"
#include "framework/KivObjectLists.h"
#include "framework/KivPurge.h"
#include "grips/LineConstraints.h"
#include "properties/VyreAttrPropertySource.h"
#include "settings/base/VyreBaseProtocols.h"
#include "settings/classes/VyreDbClassNode.h"
#include "support/PrintText.h"
#include "typeinfo/DistanceTypeInfos.h"
#include "typeinfo/QuantityTypeInfos.h"
#include "typeinfo/VyreAttributeTypeInfo.h"

namespace {

// A new drawing contains three signs. `id` is the last one.
class RoadSignTest : public DrawingTest {
protected:
    static void SetUpTestSuite() { loadRoadSigns(); }
    // Ends the undo step in which the drawing was filled, so that a test which calls undo() takes
    // back its own changes and not the signs.
    RoadSignTest() { undoMark(&drawing); }

    // The id returned here is passed on when values are parsed, validated and formatted, so that
    // all three follow the same settings.
    static OxDbObjectId settingsOf(OxDbObject& sign) {
        return VyreBaseProtocols::of(&sign)->getDisplayContextId(&sign);
    }

    // Parses the text and sets the attribute, as if a user had typed it.
    bool type(std::uint32_t attribute, const CString& text) {
        const OpenedObject<VyreDbRoadSign> sign(id, OxDb::kForWrite);
        const VyreAttributeTypeInfo& info = *VyreAttribute::getTypeInfo(attribute, &drawing);
        VyreAttribute value(attribute);
        // The chain stops at the first step that fails, so a text such as "high" doesn't change
        // the sign.
        return info.parseValue(text, value, settingsOf(*sign), nullptr) &&
               info.validateValue(value, settingsOf(*sign), nullptr, VyreAttributeTypeInfo::noTyping) &&
               vyreGetAttributeBin(sign.get())->setAttribute(value);
    }
    // Returns an empty text if the sign has no value for the attribute.
    static CString shown(OxDbObjectId id, std::uint32_t attribute) {
        const OpenedObject<VyreDbRoadSign> sign(id);
        VyreAttribute value(attribute);
        CString text;
        if (vyreGetAttributeBin(sign.get())->getAttribute(value)) value.formatValue(text, settingsOf(*sign));
        return text;
    }
    using Texts = std::vector<CString>;
    // The order of the attributes is that of the expected lists in the tests: text, kind, height,
    // width, area.
    static Texts shown(OxDbObjectId id) {
        Texts texts;
        for (const auto attribute : {kSignText, kSignKind, kBoardHeight, kBoardWidth, kBoardArea})
            texts.push_back(shown(id, attribute));
        return texts;
    }
    // Records what the sign would write to a file. References are recorded as handles, which stay
    // the same when a drawing is saved and read, so records from two databases can be compared.
    static DwgRecord recordOf(OxDbObjectId id) {
        DwgRecord record(DwgRecord::Ids::handles);
        DwgRecorder filer(record, OxDbDwgFiler::kFileFiler, id.database());
        EXPECT_EQ(OpenedObject<VyreDbRoadSign>(id)->dwgOutFields(&filer), Quarn::eOk);
        return record;
    }
    // Returns what is drawn for a viewer in front of the sign, in the sign's own coordinates, and the position of their
    // origin.
    static std::pair<std::string, OxGePoint3d> picture(OxDbObjectId id) {
        OxGiRecorder drawn;
        drawn.view.camera = {0, -1, 1};
        drawn.drawForViewport(*OpenedObject<VyreDbRoadSign>(id));
        // The position is taken from the first primitive, so the sign must have drawn something.
        return {drawn.toText(), drawn.primitives()[0].modelToWorld * OxGePoint3d::kOrigin};
    }

    const OxDbObjectId id = kivObjectsOfClass(&drawing, VyreDbRoadSign::desc()).back();
};

}  // namespace

// This test registers further property sources for the class. Each replaces the previous one, until it is unregistered.
TEST_F(RoadSignTest, RestoresItsPropertySourceWhenOthersAreUnregistered) {
    // Uses a new palette for each count, so that the rows come from the source registered at that
    // time.
    const auto countRows = [&] {
        PropertyPalette palette;
        palette.select(std::vector{id});
        return palette.rows().size();
    };
    // Looks up the source in the protocol extension of the database class, under the name that
    // belongs to the signs' class.
    const auto shownSource = [] {
        return dynamic_cast<OPMPerInstancePropertySources&>(
                   *OxDbDatabase::desc()->queryX(OPMPerInstancePropertySources::desc()))
            .at(VyreAttrPropertySource::sourceNameForClass(VyreDbRoadSign::desc()));
    };
    const IPropertySource* const ofModule = shownSource();
    const std::size_t rows = countRows();
    EXPECT_GT(rows, 0u);
    EXPECT_TRUE(VyreAttrPropertySource::registerForClass(VyreDbRoadSign::desc(), u"Others"));
    struct Richer : VyreAttrPropertySource {};
    // The sources include one of a derived class and a null pointer, so registration must succeed
    // for these, too.
    for (auto* const source : std::array<VyreAttrPropertySource*, 3>{new Richer, new VyreAttrPropertySource, nullptr})
        EXPECT_TRUE(VyreAttrPropertySource::registerForClass(VyreDbRoadSign::desc(), u"Others", source));
    // Two calls must be enough to bring back the module's own source and its rows after the four
    // registrations above.
    for (int time = 0; time < 2; ++time)
        EXPECT_TRUE(VyreAttrPropertySource::unregisterForClass(VyreDbRoadSign::desc()));
    EXPECT_EQ(countRows(), rows);
    EXPECT_EQ(shownSource(), ofModule);
}

TEST_F(RoadSignTest, HasTheStandardStyleOfItsDrawing) {
    // The sign is found again by its id in the copy that was read, so the style must survive
    // saving as well.
    const auto again = savedAndRead();
    for (OxDbDatabase* const each : {&drawing, again.get()}) {
        const OpenedObject<VyreDbRoadSign> sign(in(*each, id));
        CString name;
        EXPECT_EQ(sign->getStyleName(name), Quarn::eOk);
        EXPECT_EQ(name, u"Standard");
        OxArray<OxDbObjectId> styles;
        const VyreAtom signs = VyreAtom::findOrCreate(u"Signs", VyreAttribute::kATOM);
        EXPECT_EQ(sign->getStyleIds(styles, nullptr, nullptr, nullptr, signs), Quarn::eOk);
        EXPECT_EQ(styles.length(), 1);
        // An unsuitable atom must give an error and not merely an empty list.
        EXPECT_EQ(sign->getStyleIds(styles, nullptr, nullptr, nullptr, VyreAtom(1234)), Quarn::eInvalidInput);
    }
}

TEST_F(RoadSignTest, ShowsTypedValuesAndTheValuesComputedFromThem) {
    const Texts first{u"Caution: school", u"Warning", u"0.50m", u"3.50m", u"1.75sq.m"};
    EXPECT_EQ(shown(id), first);
    const struct {
        std::uint32_t attribute;
        const char16_t* typed;
        Texts then;
    } edits[] = {{kBoardHeight, u"2.5ft", {u"Caution: school", u"Warning", u"0.76m", u"5.33m", u"4.06sq.m"}},
                 {kSignKind, u"Information", {u"Caution: school", u"Information", u"0.76m", u"5.33m", u"4.06sq.m"}},
                 {kSignText, u"School", {u"School", u"Information", u"0.76m", u"2.59m", u"1.97sq.m"}}};
    // records[0] is the state before the edits, and records[i + 1] the state after edit i. The
    // loops for undo and redo below rely on this.
    std::vector<DwgRecord> records{recordOf(id)};
    for (const auto& [attribute, typed, then] : edits) {
        EXPECT_TRUE(type(attribute, typed));
        // Makes each edit an undo step of its own.
        undoMark(&drawing);
        EXPECT_EQ(shown(id), then);
        records.push_back(recordOf(id));
    }
    // Refused texts must not leave an undo step, because the loop below expects exactly one step
    // for each accepted edit.
    for (const auto& [attribute, typed] :
         {std::pair{kBoardHeight, u"-1"}, {kBoardHeight, u"high"}, {kSignKind, u"Detour"}})
        EXPECT_FALSE(type(attribute, typed)) << utf8Of(typed);

    // Counts from 2 down to 0. Undoing edit i must restore records[i], the state before it.
    for (std::size_t i = std::size(edits); i-- > 0;) {
        EXPECT_TRUE(undo(&drawing));
        EXPECT_EQ(recordOf(id), records[i]);
    }
    // Starts at 1, because the first redo() leads from records[0] to records[1].
    for (std::size_t i = 1; i < records.size(); ++i) {
        EXPECT_TRUE(redo(&drawing));
        EXPECT_EQ(recordOf(id), records[i]);
    }
    // Show a formula in a label, in the unit that the settings say.
    CString label;
    VyreFormatInfo::makeFieldCodeForObject(label, kBoardArea, id, false);
    // The area is 1.974. The field with 2387 shows it like the one without a number, as 1.97, and
    // the field with 2386 shows it as 2.0.
    label += u" <[RoadSignBoardArea]> <[RoadSignBoardArea(2387)]> <[RoadSignBoardArea(2386)]>";
    // The temporary keeps the sign open until the whole call has ended, so the bin remains usable
    // while the fields are resolved.
    VyreAttributeBin::resolveFieldText(*vyreGetAttributeBin(OpenedObject<VyreDbRoadSign>(id).get()), label, {});
    EXPECT_EQ(label, u"1.97 1.97 1.97 2.0");

    const auto again = savedAndRead();
    EXPECT_EQ(recordOf(in(*again, id)), records.back());
    EXPECT_EQ(shown(in(*again, id)), edits[2].then);
}

// Another release of the module may have computed another width.
TEST_F(RoadSignTest, IsNotChangedByOpeningItAfterReading) {
    VyreAttribute width(kBoardWidth);
    width.setValue<double>(9);
    // Writes to the object behind the sign. The width of 9 doesn't fit the height and the text, so
    // computing it again would be noticed.
    OpenedObject<VyreDbRoadSign>(id, OxDb::kForWrite)->impForWrite()->setAttribute(width);
    const auto again = savedAndRead();
    // Opens the sign twice, because the first opening could change what the second one finds.
    for (int time = 0; time < 2; ++time)
        EXPECT_EQ(OpenedObject<VyreDbRoadSign>(in(*again, id))->getDouble(kBoardWidth), 9);
    // Nothing to undo means that neither reading nor opening has recorded a change.
    EXPECT_FALSE(undo(again.get()));
}

// The module may have been installed after the drawing was created.
TEST_F(RoadSignTest, CreatesMissingSettingsWithTheFirstSign) {
    OxDbDatabase older(true, true);
    // Adds another sign with each call, and this is what must create the missing settings. "Stop"
    // gives a width of 0.5 * (1 + 0.4 * 4) = 1.3, thus an area of 0.65 and a frame length of 2 *
    // (0.5 + 1.3) = 3.6. Three characters are compared, so that the unit and further decimals
    // don't matter.
    const auto areaAndFrame = [&] {
        const OxDbObjectId sign = VyreDbRoadSign::addTo(&older, u"Main", u"Stop", RoadSignKind::Warning, {});
        PropertyPalette palette;
        palette.select(std::vector{sign});
        const PropertyPalette::Row* const frame = palette.row(u"Frame Length");
        return Texts{shown(sign, kBoardArea), frame ? frame->text().Left(3) : u"none"};
    };
    // When a sign is selected that was added in another way, the palette creates settings of its own.
    auto* const other = new VyreDbRoadSign(u"Stop", RoadSignKind::Warning, {});
    OxDbObjectId added;
    ASSERT_EQ(transAddToModelSpace(added, other, &older), Quarn::eOk);
    other->close();
    PropertyPalette().select(std::vector{added});
    EXPECT_EQ(areaAndFrame(), (Texts{u"0.65sq.m", u"3.6"}));
    EXPECT_TRUE(KivDbDispRep::records(&older).has(RoadSignDisplay::name));

    // An older release may have left a class node without formulas.
    const OxDbObjectId node = VyreDbClassNode::getClassNode(&older, VyreDbRoadSign::desc());
    OpenedObject<VyreDbClassNode>(node, OxDb::kForWrite)->removeAttribute(kBoardArea);
    // The next sign must restore the formula that was removed, in a node that already exists.
    EXPECT_EQ(areaAndFrame(), (Texts{u"0.65sq.m", u"3.6"}));

    // Changes by users are kept.
    OpenedObject<VyreDbClassNode>(node, OxDb::kForWrite)
        ->setAttribute(VyreAttributeExpr::makeAttribute(kBoardArea, u"7"));
    // The area is now the user's constant, while the frame length still comes from the module's
    // formula.
    EXPECT_EQ(areaAndFrame(), (Texts{u"7.00sq.m", u"3.6"}));

    // A purge removes the class node, but not the object that draws signs.
    ASSERT_EQ(kivPurgeManager()->purge(&older, false), Quarn::eOk);
    // The user's formula has gone with the class node. The next sign creates the node again with
    // the module's formulas, so the area is back at 0.65. The id in `node` must not be used after
    // the purge.
    EXPECT_EQ(areaAndFrame(), (Texts{u"0.65sq.m", u"3.6"}));
}

TEST_F(RoadSignTest, ShowsItsFormulasWhenCopiedToADocumentWithoutSigns) {
    const SmartObject<VyreDbClassNode> node(VyreDbClassNode::getClassNode(&drawing, VyreDbRoadSign::desc()),
                                            OxDb::kForWrite);
    VyreDbTreeOidList attributes;
    node->getDefinitions(attributes);
    // Takes the first definition as the frame length. This works as long as the module adds a
    // single definition to the class node.
    const std::uint32_t frameLength = SmartObject<VyreDbUserDefinedAttribute>(*attributes.begin())->attributeId();
    node->setAttribute(VyreAttributeExpr::makeAttribute(frameLength, u"100"));  // as users can do

    OxDbDatabase older(true, true);
    VyreDbClassNode::getClassNode(&older, VyreDbRoadSign::desc(), true);  // documents have nodes for all classes
    OxArray<OxDbObjectId> signs;
    signs.append(id);
    OxDbIdMapping map;
    // The target already has a class node, and kKeepPresent lets existing objects win. The
    // formulas must reach this node all the same, including the one that a user has changed.
    ASSERT_EQ(drawing.wblockCloneObjects(signs, older.modelSpaceId(), map, OxDb::kKeepPresent), Quarn::eOk);
    const OxDbObjectId copy = kivObjectsOfClass(&older, VyreDbRoadSign::desc()).at(0);
    EXPECT_EQ(shown(copy, kBoardArea), shown(id, kBoardArea));
    EXPECT_EQ(shown(copy, frameLength), u"100.000m");
    // addTo() supplies missing settings. It must not replace the user's formula, which has come
    // with the copy, by that of the module.
    VyreDbRoadSign::addTo(&older, u"Main", u"Stop", RoadSignKind::Warning, {});
    EXPECT_EQ(shown(copy, frameLength), u"100.000m");
}

TEST_F(RoadSignTest, HasTheSameSizeAsItsSourceInADrawingWithAnotherUnit) {
    OxDbDatabase inFeet(true, true);
    // 2 stands for feet in INSUNITS, whereas the drawing of the fixture is in metres. The height
    // of 10 ft must arrive as 10 * 0.3048 = 3.048.
    inFeet.setInsunits(2);
    const OxDbObjectId source = VyreDbRoadSign::addTo(&inFeet, u"Main", u"Stop", RoadSignKind::Warning, {});
    SmartObject<VyreDbRoadSign>(source, OxDb::kForWrite)->setDouble(kBoardHeight, 10);
    const SmartObject<VyreDbRoadSign> reference(id, OxDb::kForWrite);
    EXPECT_TRUE(reference->updateFromDataReferenceSource(SmartObject<VyreDbRoadSign>(source).get()));
    EXPECT_DOUBLE_EQ(reference->getDouble(kBoardHeight), 3.048);
}

TEST_F(RoadSignTest, KeepsItsSizeWhenInsertedIntoADrawingWithAnotherUnit) {
    OxDbDatabase inMillimetres(true, true);
    // 4 stands for millimetres in INSUNITS. The matrix passed to insert() has the matching factor
    // of 1000.
    inMillimetres.setInsunits(4);
    SmartObject<VyreDbRoadSign>(id, OxDb::kForWrite)->setIsLocked(true);  // even locked signs are scaled
    ASSERT_EQ(inMillimetres.insert(OxGeMatrix3d().setToScaling(1000), &drawing), Quarn::eOk);
    const SmartObject<VyreDbRoadSign> copy(kivObjectsOfClass(&inMillimetres, VyreDbRoadSign::desc()).back());
    // The height of 0.5 m becomes 500 mm. The width is compared with that of the source, so it
    // must be scaled by the same factor.
    EXPECT_DOUBLE_EQ(copy->getDouble(kBoardHeight), 500);
    EXPECT_DOUBLE_EQ(copy->getDouble(kBoardWidth), 1000 * SmartObject<VyreDbRoadSign>(id)->getDouble(kBoardWidth));
}

TEST_F(RoadSignTest, KeepsLengthsThatUsersHaveAddedInADrawingWithAnotherUnit) {
    VyreAttributeTypeInfoDistance distance;
    // The range is in metres and includes both ends. It must be converted along with the values,
    // as the check at the end of the test shows.
    distance.setRange(0, 10, true, true);
    const VyreAttributeTypeInfoArea area;
    std::uint32_t depth = 0, surface = 0;
    {
        // The node is open for write in this block alone, so it is closed before signs are changed
        // and copied.
        const SmartObject<VyreDbClassNode> signs(VyreDbClassNode::getClassNode(&drawing, VyreDbRoadSign::desc()),
                                                 OxDb::kForWrite);
        const auto add = [&](const char16_t* name, const VyreAttributeTypeInfo& info) {
            return signs->createUserDefinedAttribute(VyreAttribute::kDOUBLE, name, {}, &info);
        };
        depth = add(u"Depth", distance);
        surface = add(u"Surface", area);
        signs->setDouble(depth, 3);  // for signs without a value of their own
    }
    OxArray<OxDbObjectId> ids;
    for (const OxDbObjectId sign : kivObjectsOfClass(&drawing, VyreDbRoadSign::desc())) ids.append(sign);
    // Only the last sign gets values of its own. The others keep relying on the depth of 3 in the
    // class node.
    for (const std::uint32_t attribute : {depth, surface})
        SmartObject<VyreDbRoadSign>(id, OxDb::kForWrite)->setDouble(attribute, 2);
    // Copies the signs in two ways: by cloning them into a drawing whose class node hasn't been
    // requested, and by inserting the whole drawing into one where it has been created.
    for (const bool isInserted : {false, true}) {
        SCOPED_TRACE(isInserted);
        OxDbDatabase inMillimetres(true, true);
        inMillimetres.setInsunits(4);
        if (isInserted) VyreDbClassNode::getClassNode(&inMillimetres, VyreDbRoadSign::desc(), true);
        OxDbIdMapping map;
        ASSERT_EQ(isInserted ? inMillimetres.insert(OxGeMatrix3d().setToScaling(1000), &drawing)
                             : drawing.wblockCloneObjects(ids, inMillimetres.modelSpaceId(), map, OxDb::kKeepPresent),
                  Quarn::eOk);
        const auto copies = kivObjectsOfClass(&inMillimetres, VyreDbRoadSign::desc());
        // The first sign has no depth of its own, so this checks that the class node's value is
        // converted: 3 m are 3000 mm.
        EXPECT_DOUBLE_EQ(SmartObject<VyreDbRoadSign>(copies.front())->getDouble(depth), 3000);
        const SmartObject<VyreDbRoadSign> copy(copies.back());
        EXPECT_DOUBLE_EQ(copy->getDouble(depth), 2000);
        // An area is scaled by the square of the factor: 2 * 1000 * 1000 = 2e6.
        EXPECT_DOUBLE_EQ(copy->getDouble(surface), 2e6);

        // Users can still type the same depths.
        for (const auto& [typed, isAllowed] : {std::pair{10'000, true}, {10'001, false}}) {
            VyreAttribute value(depth);
            value.setValue<double>(typed);
            CString message;
            EXPECT_EQ(VyreAttribute::getTypeInfo(depth, &inMillimetres)
                          ->validateValue(value, copies.back(), &message, VyreAttributeTypeInfo::noTyping),
                      isAllowed);
        }
    }
}

TEST_F(RoadSignTest, DoesNotDuplicateAttributesWhenCopiedToADrawing) {
    // Each drawing gets its own definition of the same attribute when its first sign is added. The
    // target has one already, and after both copies it must still have just this one.
    OxDbDatabase first(true, true), second(true, true);
    for (OxDbDatabase* const other : {&first, &second}) {
        OxArray<OxDbObjectId> signs;
        signs.append(VyreDbRoadSign::addTo(other, u"Main", u"Stop", RoadSignKind::Warning, {}));
        OxDbIdMapping map;
        EXPECT_EQ(other->wblockCloneObjects(signs, drawing.modelSpaceId(), map, OxDb::kKeepPresent), Quarn::eOk);
    }
    VyreDbTreeOidList attributes;
    OpenedObject<VyreDbClassNode>(VyreDbClassNode::getClassNode(&drawing, VyreDbRoadSign::desc()))
        ->getDefinitions(attributes);
    EXPECT_EQ(std::ranges::distance(attributes), 1);
}

TEST_F(RoadSignTest, StaysInANewDrawingWhenTheFirstChangeIsUndone) {
    OxDbDatabase* const made = host().newDocument();
    // Filling a new document must not leave a step that can be undone.
    ASSERT_FALSE(undo(made));
    const auto signs = kivObjectsOfClass(made, VyreDbRoadSign::desc());
    // There is no undo mark before this change, on purpose: undoing it must restore the height and
    // keep the three signs.
    OpenedObject<VyreDbRoadSign>(signs.front(), OxDb::kForWrite)->setDouble(kBoardHeight, 2);
    EXPECT_TRUE(undo(made));
    EXPECT_EQ(kivObjectsOfClass(made, VyreDbRoadSign::desc()).size(), 3u);
    EXPECT_EQ(shown(signs.front(), kBoardHeight), u"0.50m");
    host().closeDocument(made);
}

TEST_F(RoadSignTest, IsFoundByTheResultOfAFormula) {
    const auto signs = kivObjectsOfClass(&drawing, VyreDbRoadSign::desc());
    using enum FilterComparison;
    // A number without a unit is taken in the drawing's unit. 20 sq.ft are 1.86 sq.m, so the area
    // of 2.35 is greater, while 0.45 and 1.75 are less. The areas are expected in the order of the
    // signs.
    for (const auto& [comparison, typed, areas] : std::initializer_list<std::tuple<FilterComparison, CString, Texts>>{
             {Equal, u"1.75", {u"1.75sq.m"}},
             {Greater, u"20sq.ft", {u"2.35sq.m"}},
             {Less, u"20sq.ft", {u"0.45sq.m", u"1.75sq.m"}},
             {Different, u"0.45sq.m", {u"2.35sq.m", u"1.75sq.m"}}}) {
        Texts found;
        for (const OxDbObjectId sign : quickSelect(signs, VyreDbRoadSign::desc(), u"Board Area", comparison, typed))
            found.push_back(shown(sign, kBoardArea));
        EXPECT_EQ(found, areas) << utf8Of(typed);
    }
}

TEST_F(RoadSignTest, IsFoundByAnAttributeThatUsersHaveAdded) {
    const auto signs = kivObjectsOfClass(&drawing, VyreDbRoadSign::desc());
    const auto find = [&](const char16_t* length) {
        return quickSelect(signs, VyreDbRoadSign::desc(), u"Frame Length", FilterComparison::Less, length);
    };
    // The last sign has a frame of 2 * (0.5 + 3.5) = 8 m. It is therefore missing below 5 m but
    // found below 9, where the text has no unit.
    EXPECT_EQ(find(u"5m"), std::vector{signs[1]});
    EXPECT_EQ(find(u"9").size(), 2u);
}

TEST_F(RoadSignTest, GetsTheNextFreeNumberFromItsNameTemplate) {
    // The name is read from the sign after the template has been applied, so the test sees what
    // was stored and not the text that the call returns. The temporary in the line before has
    // closed the sign by then.
    const auto name = [&](const OxDbObjectId sign, const char16_t* nameTemplate) {
        CString text;
        OpenedObject<VyreDbRoadSign>(sign, OxDb::kForWrite)->applyNameTemplate(text, nameTemplate, true);
        return OpenedObject<VyreDbRoadSign>(sign)->getString(kGeneralName);
    };
    const auto signs = kivObjectsOfClass(&drawing, VyreDbRoadSign::desc());
    EXPECT_EQ(name(signs[0], u"Sign 2"), u"Sign 2");
    // Sign 2 is taken, but 1 is still free, so the counter starts there. The next sign must skip
    // both and gets 3.
    EXPECT_EQ(name(signs[1], u"Sign <[GeneralNextNameCounterValue]>"), u"Sign 1");
    EXPECT_EQ(name(signs[2], u"Sign <[GeneralNextNameCounterValue]>"), u"Sign 3");
    EXPECT_EQ(name(signs[2], u"Sign 2"), u"Sign 3") << "the name is taken, and the template has no counter";
}

TEST_F(RoadSignTest, LeavesItsPiecesOnItsLayerWhenExploded) {
    OxDbObjectId layer;
    ASSERT_EQ(addNewRecord<OxDbLayerTableRecord>(drawing.layerTableId(), u"Signs", layer), Quarn::eOk);
    OpenedObject<VyreDbRoadSign>(id, OxDb::kForWrite)->setLayer(layer);
    OxArray<void*> pieces;
    EXPECT_EQ(OpenedObject<VyreDbRoadSign>(id)->explode(pieces), Quarn::eOk);
    EXPECT_EQ(pieces.length(), 5);
    for (void* const each : pieces) {
        // explode() hands over the pieces as plain pointers. The caller owns them, so each is
        // deleted at the end of its pass.
        const std::unique_ptr<OxDbEntity> piece(static_cast<OxDbEntity*>(each));
        EXPECT_EQ(piece->layerId(), layer);
    }
}

TEST_F(RoadSignTest, IsDrawnWhereItsGripWasDragged) {
    // The picture is in the sign's own coordinates, so it must be the same before and after the
    // drag. The position is compared separately.
    const std::string board =
        "polyline (-1.75, 0, 0) (1.75, 0, 0) color 2\n"
        "polyline (1.75, 0, 0) (1.75, 0.5, 0) color 2\n"
        "polyline (1.75, 0.5, 0) (-1.75, 0.5, 0) color 2\n"
        "polyline (-1.75, 0.5, 0) (-1.75, 0, 0) color 2\n"
        "text (0, 0.25, 0) 0.25 1 0 \"Caution: school\" along (1, 0, 0)\n";
    EXPECT_EQ(picture(id), std::pair(board, OxGePoint3d(310, 4, 0)));
    OxGiRecorder sink;
    OxEdGripSession session(sink);
    ASSERT_EQ(session.open(id), Quarn::eOk);
    // The sign has a single grip, so index 0 refers to it here and in the tests below.
    ASSERT_EQ(session.count(), 1);
    EXPECT_EQ(session.pointOf(0), OxGePoint3d(310, 4, 0));
    session.pick(0);
    EXPECT_TRUE(session.moveTo({300, 5, 0}));
    EXPECT_EQ(session.drop(), Quarn::eOk);
    EXPECT_EQ(picture(id), std::pair(board, OxGePoint3d(300, 4, 0))) << "the grip only moves along the board's edge";
}

TEST_F(RoadSignTest, MovesByADistanceThatIsTypedDuringADrag) {
    const DwgRecord before = recordOf(id);
    // Reads the sign itself, so it shows what has been stored and not the preview of the drag.
    const auto place = [&] { return picture(id).second.x; };
    OxGiRecorder sink;
    OxEdGripSession session(sink);
    ASSERT_EQ(session.open(id), Quarn::eOk);
    session.pick(0);
    session.moveTo({317, 9, 0});
    // A typed distance is measured from the start of the drag towards the cursor. With the start
    // at 310 and the cursor at 317, this means 314.
    EXPECT_EQ(session.type(4), Quarn::eOk);
    session.moveTo({300, 4, 0});
    // The cursor is now on the left, so the result is 310 - 2.5 = 307.5. The distance starts at
    // 310 again and not at the 314 typed before.
    EXPECT_EQ(session.type(2.5), Quarn::eOk) << "on the other side";
    // Until the grip is dropped, the sign stays where it was.
    EXPECT_EQ(place(), 310);
    session.drop();
    EXPECT_EQ(place(), 307.5);
    undoMark(&drawing);
    EXPECT_TRUE(undo(&drawing));
    EXPECT_EQ(recordOf(id), before) << "a single undo step";

    session.open(id);
    session.pick(0);
    session.moveTo({312, 4, 0});
    // Takes the first living grip as that of the sign. This requires that no grips remain from the
    // first drag and that the sign has just one.
    auto& grip = static_cast<KivGrip&>(*(*OxDbGripData::alive().begin())->applicationData);
    grip.setConstraint(
        std::make_unique<VyreGripConstrainToLineSegment>(&grip, OxGePoint3d(300, 4, 0), OxGePoint3d(320, 4, 0)));
    // 310 + 30 = 340 lies beyond the segment's end at 320. The refused distance must leave the
    // grip at the cursor, and 3 is accepted, because 313 is on the segment.
    EXPECT_EQ(session.type(30), Quarn::eInvalidInput) << "beyond the end";
    EXPECT_EQ(grip.currentPoint(), OxGePoint3d(312, 4, 0));
    EXPECT_EQ(session.type(3), Quarn::eOk);
}

TEST_F(RoadSignTest, IsUnchangedAfterACancelledDrag) {
    // The pass that erases the sign must be the last, because recordOf() couldn't open the sign
    // afterwards.
    for (const bool isErased : {false, true}) {
        const DwgRecord before = recordOf(id);
        // Noted to show that a cancelled drag leaves no undo step, not even an empty one.
        const std::size_t steps = drawing.undoLog().position();
        OxGiRecorder sink;
        OxEdGripSession session(sink), second(sink);
        session.open(id);
        // Both sessions open the same sign. Cancelling the second must not free grips that the
        // first still needs for its drag.
        second.open(id);
        session.hover(0);
        session.pick(0);
        session.moveTo({317, 9, 0});
        session.type(4);
        second.cancel();
        EXPECT_NE(OxDbGripData::alive().size(), 0u) << "the first session still uses the grips";
        // The sign disappears in the middle of the drag. Cancelling must still release the grips
        // and the records of the dimensions, which is all that can be checked in this pass.
        if (isErased) OpenedObject<VyreDbRoadSign>(id, OxDb::kForWrite)->erase(true);
        session.cancel();
        EXPECT_EQ(OxDbGripData::alive().size(), 0u);
        EXPECT_EQ(OxDbDimRecords::unclaimed().size(), 0u);
        if (isErased) continue;
        EXPECT_EQ(recordOf(id), before);
        EXPECT_EQ(drawing.undoLog().position(), steps);
    }
}

TEST_F(RoadSignTest, IsCopiedWithAllItsValues) {
    OxDbIdMapping map;
    OxArray<OxDbObjectId> ids;
    ids.append(id);
    ASSERT_EQ(drawing.deepCloneObjects(ids, drawing.modelSpaceId(), map), Quarn::eOk);
    // The copy is appended to model space, so it is the last sign now. The assertion below ensures
    // that the source isn't compared with itself.
    const OxDbObjectId copy = kivObjectsOfClass(&drawing, VyreDbRoadSign::desc()).back();
    ASSERT_NE(copy, id);
    EXPECT_EQ(shown(copy), shown(id));
    // Cloning doesn't move the sign, so the position in the pair must be equal, too.
    EXPECT_EQ(picture(copy), picture(id));

    // Opens the copy anew for each value, so that every change made in between is included.
    const auto fingerprint = [&] {
        std::uint64_t value = 0;
        EXPECT_TRUE(OpenedObject<VyreDbRoadSign>(copy)->computeFingerprint(0, value));
        return value;
    };
    const std::uint64_t before = fingerprint();
    OpenedObject<VyreDbRoadSign>(copy, OxDb::kForWrite)->transformBy(OxGeMatrix3d().setToTranslation({1, 0, 0}));
    // The fingerprint describes the content of a sign, not its place: a move keeps it, and another
    // text changes it.
    EXPECT_EQ(fingerprint(), before);
    OpenedObject<VyreDbRoadSign>(copy, OxDb::kForWrite)->setString(kSignText, u"School!");
    EXPECT_NE(fingerprint(), before);
}
