// Property sets of data references, and functions that give other programs information about entities.

#include "OwnerProperty.h"
#include "ReferenceTest.h"
#include "attributes/GeneralAttributes.h"
#include "database/OxDbDictionary.h"
#include "database/OxDbLine.h"
#include "database/OxDbSymbolTable.h"
#include "datasources/VyreDbMappingClass.h"
#include "dbobject/InteropMetaData.h"
#include "dbobject/PropertyFingerprints.h"
#include "dbobject/VyreFingerprintPE.h"
#include "editor/SystemVariables.h"
#include "framework/KivObjectLists.h"
#include "properties/VyrePropertySetDefSpec.h"
#include "support/DrawingTest.h"

namespace {

// Starts each test with a published sign that belongs to Smith and a new drawing with a reference
// to it. The owner is set before publishing, so that the published source includes it. Tests call
// synchronizeReferences themselves, because they often change the reference or the drawing first.
class PropertySetTest : public ReferenceTest {
protected:
    PropertySetTest() {
        setOwner(*SmartObject<VyreDbRoadSign>(published, OxDb::kForWrite), u"Smith");
        publish(u"Stop");
        drawing = host().newDocument();
        reference = addReference(Form::Flag, *drawing);
    }
    // The system variable outlives the fixture, and one test sets it to 0. Without this reset,
    // property sets would no longer be copied in later tests.
    ~PropertySetTest() override { oxedSetVar(u"SYNCDREFPSETTOSOURCE", OxEd::kInt16, 1); }
    bool hasNote() const {
        OxDbObjectId note;
        const OpenedObject<VyreDbRoadSign> sign(reference);
        // The status is zero on success, so the negation is true if the entry exists.
        return !OpenedObject<OxDbDictionary>(sign->extensionDictionary())->getAt(u"NOTE", note);
    }
};

}  // namespace

TEST_F(PropertySetTest, LocksCopiedAttributesOfAReference) {
    const OpenedObject<VyreDbRoadSign> sign(reference);
    // The sign's text comes from the source and is locked against local changes. The description
    // isn't taken from there and stays editable.
    EXPECT_TRUE(sign->isLocked(kSignText, vyreDefaultAttributeKey));
    EXPECT_FALSE(sign->isLocked(kGeneralDescription, vyreDefaultAttributeKey));
}

TEST_F(PropertySetTest, IsCopiedFromTheSourceOfAReference) {
    // Only the reference gets this note. An update must make the attached data match the source,
    // which includes removing what the source lacks.
    SmartObject<VyreDbRoadSign>(reference, OxDb::kForWrite)->setBinaryData(u"NOTE", "x", 1);
    VyreDataShortcuts::synchronizeReferences(drawing);
    EXPECT_EQ(ownerOf(reference), u"Smith");
    EXPECT_FALSE(hasNote()) << "the source has no such note";
}

TEST_F(PropertySetTest, IsCopiedWhenAnUpdatedReferenceIsAddedToADrawing) {
    VyreDataShortcuts::synchronizeReferences(drawing);  // so that the drawing knows the shortcut
    auto* const sign = new VyreDbRoadSign;
    sign->setDataReferenceFlags(false, true, false);
    sign->setDataShortcutKey(key(), true);
    // The text is there as soon as the key is set, before the sign is in a drawing. The property
    // set is attached through the extension dictionary, so the update below must still copy it
    // although the text is already current.
    EXPECT_EQ(sign->getString(kSignText), u"Stop");
    EXPECT_EQ(transAddToModelSpace(reference, sign, drawing), Quarn::eOk);
    sign->close();
    VyreDataShortcuts::synchronizeReferences(drawing);
    EXPECT_EQ(ownerOf(reference), u"Smith");
}

TEST_F(PropertySetTest, IsKeptByAReferenceIfTheUserWantsThat) {
    setOwner(*SmartObject<VyreDbRoadSign>(reference, OxDb::kForWrite), u"Jones");
    // With 0, updates leave property sets alone, so "Jones" isn't replaced by the source's
    // "Smith".
    oxedSetVar(u"SYNCDREFPSETTOSOURCE", OxEd::kInt16, 0);
    VyreDataShortcuts::synchronizeReferences(drawing);
    EXPECT_EQ(ownerOf(reference), u"Jones");
}

TEST_F(PropertySetTest, IsCopiedWithoutReplacingADefinitionOfTheDrawing) {
    const OxDbObjectId own = addSign(*drawing, u"Own");
    VyrePropertySetDefSpec roads{.name = u"Roads"};  // the source's definition contains only the owner
    roads.addTextProperty(u"Width", u"Wide");
    // Both drawings now have a definition "Roads", with "Width" here and "Owner" in the source.
    // The update must merge them, because replacing this one would lose "Width" and its value.
    roads.writePropertySet(own);
    VyreDataShortcuts::synchronizeReferences(drawing);
    VyreAttribute width;
    CString text;
    EXPECT_TRUE(OpenedObject<VyreDbRoadSign>(own)->getPropertySetValue(u"Roads:Width", width));
    EXPECT_EQ(width.getString(text), Quarn::eOk);
    EXPECT_EQ(text, u"Wide");
    EXPECT_EQ(ownerOf(reference), u"Smith");
    std::vector<OxDbObjectId> sets;
    kivPropertySetIds(*OpenedObject<VyreDbRoadSign>(own), sets);
    EXPECT_EQ(SmartObject<KivPropertySet>(sets.at(0))->count(), 1) << "only the reference has an owner";
    VyreAttribute owner;
    // The set of this sign still stores one property, but the merged definition also knows
    // "Owner", so the lookup succeeds.
    EXPECT_TRUE(OpenedObject<VyreDbRoadSign>(own)->getPropertySetValue(u"Roads:Owner", owner)) << "the default value";
}

// Any object can be in the extension dictionary, also one that refers to a layer.
TEST_F(PropertySetTest, IsCopiedWithoutReplacingALayerOfTheDrawing) {
    const auto addLayer = [](OxDbDatabase& to, int lineWeight) {
        OxDbObjectId id;
        EXPECT_EQ(addNewRecord<OxDbLayerTableRecord>(to.layerTableId(), u"Roads", id), Quarn::eOk);
        SmartObject<OxDbLayerTableRecord>(id, OxDb::kForWrite)->setLineWeight(lineWeight);
        return id;
    };
    NewObject line(std::make_unique<OxDbLine>());
    OxDbObjectId id;
    const OxDbObjectId attached = OpenedObject<VyreDbRoadSign>(published)->extensionDictionary();
    ASSERT_EQ(SmartObject<OxDbDictionary>(attached, OxDb::kForWrite)->setAt(u"LINE", line.get(), id), Quarn::eOk);
    line->setLayer(addLayer(source, 50));
    // The dictionary holds the line from here on, so `line` must give up its ownership.
    line.keep();
    publish(u"Stop");
    // The layer has the same name in both drawings, but the weight 50 in the source and 13 here.
    // The copied line must end up on this layer, and the weight must stay 13.
    const OxDbObjectId own = addLayer(*drawing, 13);
    VyreDataShortcuts::synchronizeReferences(drawing);
    EXPECT_EQ(SmartObject<OxDbLayerTableRecord>(own)->lineWeight(), 13);
    // From here on `id` is the line copied into this drawing, no longer the one in the source.
    ASSERT_EQ(findEntry(OpenedObject<VyreDbRoadSign>(reference)->extensionDictionary(), u"LINE", id), Quarn::eOk);
    EXPECT_EQ(SmartObject<OxDbLine>(id)->layerId(), own);
}

TEST_F(PropertySetTest, IsCopiedWithoutOtherEntitiesOfTheSourceDrawing) {
    // An object in the extension dictionary that refers to another sign
    NewObject note(std::make_unique<VyreDbRoadSign>());
    OxDbObjectId id, block, next;
    const OxDbObjectId attached = OpenedObject<VyreDbRoadSign>(published)->extensionDictionary();
    ASSERT_EQ(SmartObject<OxDbDictionary>(attached, OxDb::kForWrite)->setAt(u"NEXT", note.get(), id), Quarn::eOk);
    note.keep();
    ASSERT_EQ(addNewRecord<OxDbBlockTableRecord>(source.blockTableId(), u"Crossing", block), Quarn::eOk);
    // Each turn puts a new sign in another place and lets the same note point to it: model space,
    // paper space, then a block.
    for (const OxDbObjectId place : {source.modelSpaceId(), source.paperSpaceId(), block}) {
        NewObject sign(std::make_unique<VyreDbRoadSign>());
        ASSERT_EQ(SmartObject<OxDbBlockTableRecord>(place, OxDb::kForWrite)->appendEntity(next, sign.get()),
                  Quarn::eOk);
        sign.keep();
        // A hard pointer makes cloning follow it, so copying the note could bring the sign it
        // points to into the drawing as well.
        SmartObject<VyreDbRoadSign>(id, OxDb::kForWrite)->setObjectId(kGeneralObjectHardPointerId, next);
        const auto signsAfterUpdate = [&](const char16_t* text) {
            publish(text);
            VyreDataShortcuts::synchronizeReferences(drawing);
            return kivObjectsOfClass(drawing, VyreDbRoadSign::desc()).size();
        };
        // The first update may add signs once, so its count is the baseline. Publishing another
        // text makes the reference outdated again; if each update brought a sign along, the second
        // count would be higher.
        const std::size_t count = signsAfterUpdate(u"Go");  // the drawing gets the block if it has none of this name
        EXPECT_EQ(signsAfterUpdate(u"Stop"), count) << "in " << utf8Of(kivObjectName(place));
    }
}

TEST_F(PropertySetTest, CanBeMappedToAttributes) {
    setOwner(*SmartObject<VyreDbRoadSign>(reference, OxDb::kForWrite), u"Jones");
    auto* const mapping = new VyreDbMappingClass;
    mapping->setPropertySetName(u"Roads");
    // The first three entries write to the sign's text, but only "Owner" has a value. "Nobody"
    // doesn't exist and "Tenant" has no value, so these later entries must leave "Jones" in place
    // instead of clearing it.
    mapping->addEntry(VyreDbRoadSign::desc(), u"Owner", VyreAtom(kSignText).name(false));
    mapping->addEntry(VyreDbRoadSign::desc(), u"Nobody", VyreAtom(kSignText).name(false));
    mapping->addEntry(VyreDbRoadSign::desc(), u"Tenant", VyreAtom(kSignText).name(false));
    mapping->addEntry(VyreDbRoadSign::desc(), u"Owner", VyreAtom(kGeneralName).name(false));
    // The text "Jones" is also mapped to a number and to an object id. Applying the mapping must
    // still succeed as a whole.
    mapping->addEntry(VyreDbRoadSign::desc(), u"Owner", VyreAtom(kBoardHeight).name(false));
    mapping->addEntry(VyreDbRoadSign::desc(), u"Owner", VyreAtom(kGeneralStyleId).name(false));
    OxDbObjectId id;
    ASSERT_EQ(drawing->addOxDbObject(id, mapping), Quarn::eOk);
    mapping->close();
    // The sign has no value for this property, because the definition gets it after the set was attached.
    VyrePropertySetDefSpec roads{.name = u"Roads"};
    roads.addTextProperty(u"Tenant", {});
    OxDbObjectId definition;
    roads.updateDefinition(definition, drawing);
    const OpenedObject<VyreDbRoadSign> sign(reference, OxDb::kForWrite);
    EXPECT_EQ(sign->applyDataSourceMapping(id), Quarn::eOk);
    EXPECT_EQ(sign->getString(kSignText), u"Jones");
    EXPECT_EQ(sign->getAtom(kGeneralName).name(true), CString(u"Jones"));
    // The id has to be that of a mapping; a sign's id is refused.
    EXPECT_EQ(sign->applyDataSourceMapping(reference), Quarn::eInvalidInput);

    std::vector<OxDbObjectId> sets;
    ASSERT_EQ(kivPropertySetIds(*sign, sets), Quarn::eOk);
    VARIANT whole{};
    whole.vt = VT_I4;
    whole.lVal = 3;
    // The owner, the first property of the set, becomes the integer 3. The same mapping now sets
    // the height to 3 and converts the number to the name "3".
    EXPECT_EQ(SmartObject<KivPropertySet>(sets[0], OxDb::kForWrite)->at(0)->set(whole, {nullptr, 0}), Quarn::eOk);
    EXPECT_EQ(sign->applyDataSourceMapping(id), Quarn::eOk);
    EXPECT_EQ(sign->getDouble(kBoardHeight), 3);
    EXPECT_EQ(sign->getAtom(kGeneralName).name(true), CString(u"3"));
    EXPECT_TRUE(sign->getObjectId(kGeneralStyleId).isNull()) << "a number can't be the id of an object";
}

TEST_F(PropertySetTest, CanHavePropertiesWithColonsInTheirNames) {
    VyrePropertySetDefSpec sheets{.name = u"Sheets"};
    sheets.addTextProperty(u"Plan 1:500", u"A3");
    sheets.writePropertySet(reference);
    VyreAttribute value;
    CString text;
    // The path is split at its first colon, into "Sheets" and "Plan 1:500". Splitting at the last
    // one would look for a property "500" in a set "Sheets:Plan 1".
    EXPECT_TRUE(OpenedObject<VyreDbRoadSign>(reference)->getPropertySetValue(u"Sheets:Plan 1:500", value));
    EXPECT_EQ(value.getString(text), Quarn::eOk);
    EXPECT_EQ(text, u"A3");
}

TEST_F(PropertySetTest, ReturnsAttributesToOtherPrograms) {
    {
        // The scope closes the sign before its attributes are read by id below.
        const SmartObject<VyreDbRoadSign> sign(reference, OxDb::kForWrite);
        sign->setString(kGeneralDescription, u"By the school");
        sign->setName(VyreAtom::findOrCreate(u"Main", VyreAttribute::kATOM));
    }
    OxArray<VyreInteropMetaData> records;
    EXPECT_FALSE(vyreInterop_getMetaData(nullptr, records));
    ASSERT_TRUE(vyreInterop_getMetaData(&reference, records));
    const auto find = [&](std::uint32_t id) {
        for (const VyreInteropMetaData& record : records)
            if (record.attributeId == id) return record;
        // An attribute that wasn't returned gives an empty record, so the comparisons below report
        // it.
        return VyreInteropMetaData();
    };
    for (const auto& [id, name, text] :
         {std::tuple{kGeneralDescription, u"Description", u"By the school"}, {kGeneralName, u"Name", u"Main"}}) {
        const VyreInteropMetaData record = find(id);
        EXPECT_EQ(record.name, name);
        EXPECT_EQ(record.valueType, VyreInteropMetaData::kText);
        EXPECT_EQ(record.textValue, text);
        EXPECT_EQ(record.formattedValue, text);
    }

    // The class of signs adds attributes of its own. The value of a formula is its result.
    const VyreInteropMetaData area = find(kBoardArea);
    EXPECT_EQ(area.valueType, VyreInteropMetaData::kDouble);
    EXPECT_NEAR(area.doubleValue, 0.35, 0.001);

    // No attribute is returned twice, even if a derived class appends it again.
    struct Board : VyreDbRoadSign {
        // Ids and keys are parallel lists, so the extra id needs a key too, here an empty one. The
        // area is now listed twice.
        void collectAttributeValues(KivULongList& ids, std::vector<Key>& keys) const override {
            VyreDbRoadSign::collectAttributeValues(ids, keys);
            ids.add_tail(kBoardArea);
            keys.emplace_back();
        }
    };
    auto* const board = new Board;
    OxDbObjectId id;
    ASSERT_EQ(transAddToModelSpace(id, board, drawing), Quarn::eOk);
    board->close();
    // A multiset keeps duplicates: the count would be 2 if the area were returned twice.
    std::multiset<std::uint32_t> returned;
    OxArray<VyreInteropMetaData> results;
    ASSERT_TRUE(vyreInterop_getMetaData(&id, results));
    for (const VyreInteropMetaData& record : results) returned.insert(record.attributeId);
    EXPECT_EQ(returned.count(kBoardArea), 1u);
}

TEST_F(PropertySetTest, DetectsChangedPropertiesByFingerprints) {
    // The fingerprint of a line depends on its colour only. Property 9 has no fingerprint.
    struct ColorOfLine : VyreFingerprintPE {
        bool computeFingerprint(const OxRxObject* object, std::int32_t property, std::uint64_t& fingerprint) override {
            fingerprint = dynamic_cast<const OxDbLine*>(object)->colorIndex();
            // False means that there is no fingerprint, even though the parameter was set.
            return property != 9;
        }
        void prepareFingerprintUpdate(OxRxObject* object, std::int32_t, std::uint64_t value) override {
            vyreSetFingerprints(static_cast<OxDbObject*>(object), {{2, value}}, false);
        }
    } extension;
    // The extension applies to the class of lines, not to one line, and it is a local variable. It
    // must be removed again before this test ends.
    OxDbLine::desc()->addX(VyreFingerprintPE::desc(), &extension);
    auto* const line = new OxDbLine;
    OxDbObjectId id;
    ASSERT_EQ(drawing->addOxDbObject(id, line), Quarn::eOk);
    {
        const SmartObject<VyreDbRoadSign> sign(reference, OxDb::kForWrite);
        const auto check = [](OxDbObject* object, std::int32_t property, auto&& change) {
            // Two fingerprints are requested but one is stored, because property 9 has none. A
            // property without a stored fingerprint, such as 5, counts as unchanged.
            vyreRefreshFingerprints(object, {property, 9});
            EXPECT_EQ(vyreGetFingerprints(object).size(), 1u);
            EXPECT_FALSE(vyreIsFingerprintChanged(object, property));
            EXPECT_FALSE(vyreIsFingerprintChanged(object, 5)) << "never stored";
            change();
            EXPECT_TRUE(vyreIsFingerprintChanged(object, property));
            vyreClearFingerprints(object);
            EXPECT_TRUE(vyreGetFingerprints(object).empty());
        };
        check(line, -1, [&] { line->setColorIndex(3); });
        check(sign.get(), 0, [&] { sign->setString(kSignText, u"Other"); });

        vyreRefreshFingerprints(sign.get(), {0});
        // The copy isn't in a drawing, so the pointer owns it. Fingerprints must be copied along
        // with the object.
        const std::unique_ptr<OxRxObject> copy(sign->clone());
        EXPECT_EQ(vyreGetFingerprints(static_cast<OxDbObject*>(copy.get())), vyreGetFingerprints(sign.get()));
    }
    // The line's colour has been 3 since the check above, so property 1 gets the computed 3, not
    // the given 7. The 7 goes to prepareFingerprintUpdate, which stores it for property 2.
    vyreUpdateFingerprint(line, 1, 7, true);
    EXPECT_EQ(vyreGetFingerprints(line), (PropertyFingerprints{{1, 3}, {2, 7}})) << "the extension stores some too";
    line->close();
    OxDbLine::desc()->delX(VyreFingerprintPE::desc());
}
