// Expressions that are defined for a class of objects: how they are evaluated for one object, and how they are shown.
#include "expressions/ExpressionTypeInfo.h"

#include "Utils/ModuleText.h"
#include "dbobject/VyreDbEntity.h"
#include "expressions/Formulas.h"
#include "support/SettingsTest.h"
#include "typeinfo/DistanceTypeInfos.h"
#include "typeinfo/TypeInfoRegistry.h"
#include "units/UnitTable.h"
#include "units/VyreUnitConverter.h"

namespace {

using Info = VyreAttributeTypeInfoExpression;
using Definition = VyreAttributeTypeInfoExpressionDefString;

VyreAttribute expression(std::uint32_t id, const CString& text) {
    const VyreAttribute attribute = VyreAttributeExpr::makeAttribute(id, text);
    EXPECT_FALSE(VyreAttributeExpr::of(attribute)->code().empty()) << utf8Of(text);
    return attribute;
}

// A test with an entity. Expressions that are stored in `settings` are defined for all objects of the entity's class.
class DefinedExpressionTest : public SettingsTest {
protected:
    DefinedExpressionTest() {
        settingsFinders().classNode = [](OxDbDatabase* of, const OxRxClass*, bool) { return of->layerZero(); };
    }

    // Registers a type info for an expression attribute. If `text` isn't empty, it defines the attribute's expression.
    std::uint32_t define(const CString& name, const CString& text) {
        const std::uint32_t id = idOf(name, VyreAttribute::kEXPRESSION);
        registerAttributeTypeInfo(id, std::make_unique<Info>(), &drawing);
        if (!text.IsEmpty()) settings.setAttribute(expression(id, text));
        return id;
    }

    static inline OxDbObjectId ownNode;

    Outcome outcome(std::uint32_t id) {
        VyreAttribute attribute(id);
        const OpenedObject<VyreDbEntity> opened(entity, OxDb::kForRead);
        if (!opened->getAttribute(attribute)) return Error{99};
        VyreAttribute::Expr::Error error;
        attribute.value<VyreAttribute::Expr*>()->getError(error);
        Outcome outcome(Error{error.code});
        attribute.value<VyreAttribute::Expr*>()->getValue(outcome.value);
        return outcome;
    }

    const OxDbObjectId entity = add(new VyreDbEntity);
};

}  // namespace

TEST_F(DefinedExpressionTest, IsEvaluatedForAnObject) {
    OpenedObject<VyreDbEntity>(entity, OxDb::kForWrite)->setDouble(idOf(u"a"), 3);
    const std::uint32_t square = define(u"square", u"a * a"), sum = define(u"square and more", u"square + a");
    EXPECT_EQ(outcome(square), 9);
    EXPECT_EQ(outcome(sum), 12);
    EXPECT_EQ(outcome(define(u"undefined", u"")), Error{99});
    // No type info was registered for these two attributes, so they use the default one.
    const std::uint32_t plain = idOf(u"plain", VyreAttribute::kEXPRESSION),
                        more = idOf(u"more", VyreAttribute::kEXPRESSION);
    settings.setAttribute(expression(plain, u"a + 1"));
    settings.setAttribute(expression(more, u"plain + 1"));
    EXPECT_EQ(outcome(more), 5);
    // An expression fails with the error of the expression that it uses.
    EXPECT_EQ(outcome(define(u"inverse", u"1 / (a - 3)")), Error{2});
    EXPECT_EQ(outcome(define(u"more than the inverse", u"inverse + 1")), Error{2});
}

TEST_F(DefinedExpressionTest, DetectsCircularDefinitions) {
    const std::uint32_t own = idOf(u"own", VyreAttribute::kEXPRESSION),
                        first = idOf(u"first", VyreAttribute::kEXPRESSION);
    define(u"second", u"first + 1");
    define(u"own", u"own + 1");
    define(u"first", u"second + 1");
    for (const std::uint32_t id : {own, first}) {
        EXPECT_EQ(outcome(id), Error{4});
        EXPECT_EQ(outcome(id), Error{4});  // the first evaluation has no effect on the next one
    }

    // Here, the entity itself contains the definitions of its expressions. To find the definition of `own`, the
    // evaluation needs the value of `own`, so this is circular.
    settingsFinders().classNode = [](OxDbDatabase*, const OxRxClass*, bool) { return ownNode; };
    ownNode = entity;
    EXPECT_EQ(outcome(own), Error{4});
    ownNode = drawing.layerZero();

    // Each expression in this chain uses the previous one. The chain isn't circular, but so long that evaluating it
    // would overflow the stack, so the evaluation must fail.
    CString name = u"link 0";
    define(name, u"1 + 0");
    for (int i = 1; i < 20000; ++i) {
        const CString former = name;
        name.Format(u"link %d", i);
        define(name, u"{" + former + u"} + 1");
        if (i == 50) {
            EXPECT_EQ(outcome(idOf(name, VyreAttribute::kEXPRESSION)), 51);
        }
    }
    EXPECT_EQ(outcome(idOf(name, VyreAttribute::kEXPRESSION)), Error{4});
}

TEST_F(DefinedExpressionTest, IsEvaluatedOnlyOnceWithinAnotherOne) {
    OpenedObject<VyreDbEntity>(entity, OxDb::kForWrite)->setDouble(idOf(u"a"), 3);
    CString name = u"step 0", text;
    std::uint32_t last = define(name, u"a + 0");
    for (int i = 1; i <= 60; ++i) {
        text.Format(u"IF({%s} > 0, {%s}, 0) + 1", name, name);
        name.Format(u"step %d", i);
        last = define(name, text);
    }
    EXPECT_EQ(outcome(last), 63);
    // The results that were stored during the first evaluation must not be used in the next one.
    OpenedObject<VyreDbEntity>(entity, OxDb::kForWrite)->setDouble(idOf(u"a"), 4);
    EXPECT_EQ(outcome(last), 64);
}

TEST_F(DefinedExpressionTest, IsShownAsItsResult) {
    const OxDbObjectId node = drawing.layerZero();
    const std::uint32_t id = define(u"shown", u"");
    const VyreFormatInfo format;
    settings.setInt(kSettingsDrawingUnit, kMetre);
    settings.setInt(kSettingsFootToMeterConversion, kStandardUnits);
    VyreAttribute value = expression(id, u"25 / 2");
    EXPECT_EQ(Info().formatValueForObject(value, node), u"");  // not evaluated yet
    auto& formula = *value.value<VyreAttribute::Expr*>();
    formula.evaluate(&settings, vyreDefaultAttributeKey);

    VyreAttribute number(VyreAttribute::kDOUBLE);
    number.setValue<double>(12.5);
    const Info plain;
    const Info distance(std::make_unique<VyreAttributeTypeInfoDistance>());
    for (const Info* const info : {&plain, &distance}) {
        const VyreAttributeTypeInfo& result = info->getResultTypeInfo();
        settings.setInt(result.getSettingsGroupId() | VyreAttribute::kENUM, kMetre);
        settings.setInt(result.getSettingsGroupId() | VyreAttribute::kINT | 1, 2);
        const CString text = result.formatValueForObject(number, node);
        EXPECT_FALSE(text.IsEmpty());
        EXPECT_EQ(info->formatValueForObject(value, node), text);
        EXPECT_EQ(info->duplicate()->formatValueForObject(value, node), text);
        EXPECT_EQ(info->formatValue(value, format, &drawing), result.formatValue(number, format, &drawing));
        EXPECT_EQ(info->formatValueText(value, format, &drawing), result.formatValueText(number, format, &drawing));
        EXPECT_EQ(info->getPrecisionEnumMap(0), result.getPrecisionEnumMap(0));
        EXPECT_EQ(info->getUnitEnumMap(), result.getUnitEnumMap());
        EXPECT_EQ(info->formatValueForObject(VyreAttribute(id), node), u"");
        EXPECT_FALSE(info->isUserAttribute());
        EXPECT_TRUE(info->validateValue(value, node, nullptr, Info::noTyping));
        EXPECT_FALSE(info->validateValue(VyreAttribute(id), node, nullptr, Info::noTyping));
    }
    struct WholeNumber : VyreAttributeTypeInfoDouble {
        KivULongList getFormatValues(const IVyreAttributeBin*) const override { return {kNoDecimals}; }
    };
    EXPECT_EQ(Info(std::make_unique<WholeNumber>()).getFormatSettings(node), KivULongList{kNoDecimals});

    formula.invalidate();
    EXPECT_EQ(plain.formatValueForObject(value, node), u"");
    settings.setBool(kSettingsShowExpressionErrors, true);
    EXPECT_EQ(plain.formatValueForObject(value, node), vyreText(21028));
    value = expression(id, u"1 / IF(1, 0, 1)");
    value.value<VyreAttribute::Expr*>()->evaluate(&settings, vyreDefaultAttributeKey);
    const CString message = vyreFormattedText(20714, vyreText(21025), u"/");
    EXPECT_EQ(plain.formatValueForObject(value, node), message);
    EXPECT_EQ(plain.formatValue(value, format, &drawing), message);
}

namespace {

class CountedDouble : public VyreAttributeTypeInfoDouble {
public:
    CountedDouble() { ++alive; }
    ~CountedDouble() override { --alive; }
    static inline int alive = 0;
};

}  // namespace

TEST_F(DefinedExpressionTest, SharesItsResultTypeInfo) {
    const std::uint32_t id = idOf(u"shared");
    {
        Info info(std::make_unique<CountedDouble>());
        info.setResultTypeInfo(info.getResultTypeInfo());
        EXPECT_EQ(CountedDouble::alive, 1);
        auto registered = std::make_unique<CountedDouble>();
        CountedDouble& shared = *registered;
        registerAttributeTypeInfo(id, std::move(registered), &drawing);
        info.setResultTypeInfo(shared);
        EXPECT_EQ(CountedDouble::alive, 1);
    }
    // The registry still owns the type info.
    EXPECT_EQ(CountedDouble::alive, 1);
    EXPECT_TRUE(VyreAttribute::unregisterTypeInfo(id, &drawing));
    EXPECT_EQ(CountedDouble::alive, 0);

    EXPECT_TRUE(Info::isValidResultClass(VyreAttributeTypeInfoDistance::desc()));
    EXPECT_FALSE(Info::isValidResultClass(Info::desc()));
    EXPECT_FALSE(Info::isValidResultClass(nullptr));
}

TEST_F(DefinedExpressionTest, IsDefinedByItsText) {
    Definition info;
    info.setAttributeIdList({idOf(u"a")});
    VyreAttribute value(idOf(u"own definition", VyreAttribute::kEXPRESSIONDEF)), number(idOf(u"a"));
    CString message;
    const auto isParsed = [&](const char16_t* text, VyreAttribute& attribute) {
        return info.parseValue(text, attribute, {}, &message);
    };
    EXPECT_FALSE(info.validateValue(value, {}, nullptr, Info::noTyping));
    EXPECT_TRUE(isParsed(u"a * 2", value));
    EXPECT_TRUE(info.validateValue(value, {}, nullptr, Info::noTyping));
    EXPECT_EQ(info.formatValue(value, {}, &drawing), u"a * 2");

    // `b` isn't permitted, not even by a copy of the type info. The text can't be compiled, but is stored nevertheless.
    idOf(u"b");
    EXPECT_FALSE(info.duplicate()->parseValue(u"a * b", value, {}, &message));
    EXPECT_EQ(message, u"Error: attempting to validate 'kEXPRESSIONDEF' attribute type for attribute 'own definition'");
    EXPECT_EQ(info.formatValueForObject(value, {}), u"a * b");
    EXPECT_EQ(info.formatValue(value, {}, &drawing), u"a * b");
    EXPECT_TRUE(VyreAttributeExpr::of(value)->code().empty());
    EXPECT_FALSE(isParsed(u"1", number));
    EXPECT_EQ(message, u"Error: attempting to validate non-'kEXPRESSIONDEF' attribute type for attribute 'a'");

    // No type info was registered for these attributes, so they use the default one.
    const auto infoOf = [&](std::uint32_t kind) { return VyreAttribute::getTypeInfo(kind | 0x1234, &drawing); };
    EXPECT_TRUE(dynamic_cast<const Info*>(infoOf(VyreAttribute::kEXPRESSION)));
    EXPECT_TRUE(dynamic_cast<const Definition*>(infoOf(VyreAttribute::kEXPRESSIONDEF)));
}
