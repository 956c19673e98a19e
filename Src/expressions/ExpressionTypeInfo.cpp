#include "expressions/ExpressionTypeInfo.h"

#include "Utils/ModuleText.h"
#include "atoms/VyreAtom.h"
#include "expressions/ExpressionAttribute.h"
#include "expressions/ExpressionCompiler.h"
#include "expressions/ExpressionEvaluator.h"
#include "settings/base/DrawingSettings.h"
#include "settings/base/SettingIds.h"
#include "typeinfo/VyreAttributeTypeInfoDouble.h"

using Info = VyreAttributeTypeInfoExpression;
using Definition = VyreAttributeTypeInfoExpressionDefString;

VYRE_DEFINE_TYPE_INFO_CLASS(VyreAttributeTypeInfoExpression, VyreAttributeTypeInfo, 21100)

// --- results of expressions ---

Info::VyreAttributeTypeInfoExpression(std::unique_ptr<VyreAttributeTypeInfo> result)
    : result_(result ? std::move(result) : std::make_unique<VyreAttributeTypeInfoDouble>()) {
    incrementRegistrationCounter();
    setUserAttribute(false);
}

Info::VyreAttributeTypeInfoExpression(const Info& other)
    : VyreAttributeTypeInfo(other), result_(other.result_->duplicate()) {}

bool Info::isValidResultClass(const OxRxClass* oxClass) {
    return oxClass && oxClass->isDerivedFrom(VyreAttributeTypeInfoDouble::desc());
}

bool Info::validateValue(const VyreAttribute& value, OxDbObjectId, CString*, char16_t) const {
    return VyreAttribute::Expr::of(value);
}

static CString messageOf(const VyreAttribute::Expr& expression) {
    VyreAttribute::Expr::Error error;
    expression.getError(error);
    const CString reason = [&] {
        switch (error.code) {
            case IVyreAttrExpressionEvaluator::kOverflow:
                return vyreText(21027);
            case IVyreAttrExpressionEvaluator::kDivisionByZero:
                return vyreText(21025);
            case IVyreAttrExpressionEvaluator::kInvalidOperation:
                return vyreText(21026);
            case IVyreAttrExpressionEvaluator::kCircular:
                return vyreText(21028);
            default:
                return vyreText(21029);  // "a value is missing"
        }
    }();
    // If an operation or function failed, the message also contains its name.
    return error.atom ? vyreFormattedText(20714, reason, VyreAtom(error.atom).name(true)) : reason;  // "%1!s!: %2!s!"
}

template <class FormatNumber>
CString Info::format(const VyreAttribute& value, OxDbObjectId settings, FormatNumber&& formatNumber) const {
    const VyreAttribute::Expr* const expression = VyreAttribute::Expr::of(value);
    if (!expression) return {};
    double number = 0;
    if (expression->getResult(number)) {
        VyreAttribute result(VyreAttribute::kDOUBLE);
        result.setValue<double>(number);
        return formatNumber(result);
    }
    return readObjectSetting(settings, kSettingsShowExpressionErrors).value<VyreAttribute::Truth>()
               ? messageOf(*expression)
               : CString();
}

CString Info::formatValue(const VyreAttribute& value, const VyreFormatInfo& format, OxDbDatabase* drawing) const {
    return this->format(value, getRootSettingsNodeId(drawing),
                        [&](const VyreAttribute& number) { return result_->formatValue(number, format, drawing); });
}

CString Info::formatValueText(const VyreAttribute& value, const VyreFormatInfo& format, OxDbDatabase* drawing) const {
    return this->format(value, getRootSettingsNodeId(drawing),
                        [&](const VyreAttribute& number) { return result_->formatValueText(number, format, drawing); });
}

CString Info::formatValueForObject(const VyreAttribute& value, OxDbObjectId object) const {
    return format(value, object,
                  [&](const VyreAttribute& number) { return result_->formatValueForObject(number, object); });
}

// --- definitions ---

static void explain(CString* message, const char16_t* text, const VyreAttribute& value) {
    if (message) message->Format(text, VyreAtom(value.id()).name(true));
}

bool Definition::parseValue(const CString& text, VyreAttribute& value, OxDbObjectId, CString* message) const {
    if (value.kind() != VyreAttribute::kEXPRESSIONDEF) {
        explain(message, u"Error: attempting to validate non-'kEXPRESSIONDEF' attribute type for attribute '%s'",
                value);
        return false;
    }
    value.changeAttrIdTo(value.id());
    value.setValue<VyreAttribute::Expr*>(new VyreAttributeExpr(text));
    VyreAttrExpressionCompiler::ErrorInfo error;
    if (VyreAttrExpressionCompiler::compile(value, permittedIds_, error)) return true;
    explain(message, u"Error: attempting to validate 'kEXPRESSIONDEF' attribute type for attribute '%s'", value);
    return false;
}

bool Definition::validateValue(const VyreAttribute& value, OxDbObjectId, CString*, char16_t) const {
    return VyreAttribute::Expr::of(value);
}

CString Definition::formatValue(const VyreAttribute& value, const VyreFormatInfo&, OxDbDatabase*) const {
    const VyreAttributeExpr* const expression = VyreAttributeExpr::of(value);
    return expression && value.kind() == VyreAttribute::kEXPRESSIONDEF ? expression->source() : CString();
}
