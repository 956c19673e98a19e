/*
 * Follows one property set from its definition through a change of that definition and a save. A
 * line gets the set, a value is stored, the definition is extended, and attaching it again brings
 * the set up to date. The results are then read both from the open drawing and from the saved
 * file, since both must agree.
 */
#include "framework/KivPropertySets.h"

#include <gtest/gtest.h>

#include "database/OxDbDatabase.h"
#include "database/OxDbLine.h"
#include "machine/TestMachine.h"
#include "palette/ComObject.h"

using Quarn::eOk;

namespace {

VARIANT number(std::int32_t value) {
    VARIANT variant;
    VariantInit(&variant);
    variant.vt = VT_I4;
    variant.lVal = value;
    return variant;
}

OwnedVariant text(const char16_t* value) {
    OwnedVariant variant;
    putText(*variant.out(), value);
    return variant;
}

// Adds properties with the default "none". A name that the definition already has, whatever its
// case, updates that property and keeps its id.
void define(KivPropertySetDefinition& definition, std::initializer_list<const char16_t*> names) {
    for (const char16_t* const name : names) {
        auto property = std::make_unique<KivPropertyDefinition>();
        property->name = name;
        property->defaultValue = text(u"none");
        EXPECT_EQ(definition.add(std::move(property)), eOk);
    }
}

const KivValueContext context(nullptr, 1);

}  // namespace

TEST(KivPropertySets, KeepValuesWhenTheirDefinitionGrows) {
    TestMachine machine;
    OxDbDatabase drawing;
    KivDict definitions(u"KIV_PROPERTY_SET_DEFS", KivPropertySetDefinition::desc(), 0, false, &drawing);
    auto* const definition = static_cast<KivPropertySetDefinition*>(definitions.newRecord());
    ASSERT_EQ(definitions.add(u"Pipes", definition), eOk);
    const OxDbObjectId definitionId = definition->objectId();
    define(*definition, {u"A", u"B"});
    // Closed here because it is opened again below, once for writing.
    definition->close();

    auto* const line = new OxDbLine;
    OxDbObjectId lineId, setId;
    ASSERT_EQ(drawing.addOxDbObject(lineId, line), eOk);
    std::vector<OxDbObjectId> sets;
    // A line without sets gives an error, not an empty list.
    EXPECT_EQ(kivPropertySetIds(*line, sets), Quarn::eKeyNotFound);
    EXPECT_EQ(kivAttachPropertySet(*line, lineId), Quarn::eWrongObjectType);
    EXPECT_EQ(kivAttachPropertySet(*line, definitionId), eOk);
    ASSERT_EQ(kivPropertySetOf(*line, definitionId, setId), eOk);
    {
        const OpenedObject<KivPropertySet> set(setId, OxDb::kForWrite);
        EXPECT_EQ(set->at(0)->set(number(5), context), eOk);
        // Only the type is changed to an array, which is enough for the value to be refused.
        VARIANT array = number(0);
        array.vt = VT_ARRAY | VT_I4;
        EXPECT_EQ(set->at(1)->set(array, context), Quarn::eInvalidInput);
    }

    // Define the same properties again, one of them in another case, and a new one.
    {
        const OpenedObject<KivPropertySetDefinition> updated(definitionId, OxDb::kForWrite);
        const std::int32_t id = updated->at(0)->id();
        // "a" takes the place of "A" under the same id and "B" stays, so two properties and three
        // names make a count of 3, not 5.
        define(*updated, {u"a", u"B", u"C"});
        EXPECT_EQ(updated->count(), 3);
        EXPECT_EQ(updated->at(0)->id(), id);
        EXPECT_EQ(updated->at(0)->name, u"a");
    }
    // Attaching a definition a second time updates the set that is there. The line still has one
    // set, with the same id.
    EXPECT_EQ(kivAttachPropertySet(*line, definitionId), eOk);
    EXPECT_EQ(kivPropertySetIds(*line, sets), eOk);
    EXPECT_EQ(sets, std::vector{setId});
    line->close();

    ASSERT_EQ(drawing.saveAs(u"C:\\sets.dwg"), eOk);
    OxDbDatabase again(false);
    ASSERT_EQ(again.readDwgFile(u"C:\\sets.dwg"), eOk);
    for (OxDbDatabase* const owner : {&drawing, &again}) {
        OxDbObjectId id;
        // An object id belongs to one open database, but the handle is saved with the object, so
        // it finds the set in both.
        ASSERT_EQ(owner->getOxDbObjectId(id, false, setId.handle()), eOk);
        const OpenedObject<KivPropertySet> set(id);
        const OpenedObject<KivPropertySetDefinition> read(set->definitionId());
        OwnedVariant value;
        ASSERT_EQ(set->count(), 3);
        EXPECT_EQ(set->at(0)->get(*value.out(), context), eOk);
        EXPECT_EQ(value->lVal, 5);
        EXPECT_EQ(set->indexOf(read->at(2)->id()), 2);
        // The set was made before "C" existed, so this value can only come from the default.
        EXPECT_EQ(set->at(2)->get(*value.out(), context), eOk);
        EXPECT_EQ(viewOfBstr(value->bstrVal), u"none");
    }
}
