// How properties of the palette read, write and convert the values of attributes.

#include "attributes/IVyreAttributeBin.h"
#include "attributes/ObjectAttributeBin.h"
#include "expressions/ExpressionTypeInfo.h"
#include "framework/KivReferences.h"
#include "properties/ConstExpr.h"
#include "properties/PaletteTarget.h"
#include "properties/PropertySwitches.h"
#include "properties/VyreAttrDynamicProperty.h"
#include "runtime/ScopedValue.h"
#include "settings/base/VyreBaseProtocols.h"
#include "typeinfo/TypeInfoOfBin.h"

using Property = VyreAttrDynamicProperty;

void showPropertyMessage(const CString& text) {
    constexpr std::uint32_t warning = 48;
    if (VyreBaseServices* const services = getVyreBaseServices()) services->callHook(text, nullptr, warning, 1);
}

// --- references ---

OxDbObjectId Property::referencedId(const VyreAttribute& attribute) {
    // A reference is stored either as a KivCrossReference or as a plain object id. Both forms come
    // out as an object id here, and setReferencedId chooses the form by the same test.
    return attribute.isCrossReference() ? attribute.value<KivCrossReference>().objectId()
                                        : attribute.value<OxDbObjectId>();
}

// The holder matters only for cross references, which are built from the id and the holding
// drawing together. A plain id ignores it.
void Property::setReferencedId(VyreAttribute& attribute, OxDbObjectId id, OxDbDatabase* holder) {
    if (attribute.isCrossReference())
        attribute.setValue<KivCrossReference>(KivCrossReference(id, holder));
    else
        attribute.setValue<OxDbObjectId>(id);
}

// --- enabled ---

HRESULT Property::IsPropertyEnabled(OxDbObjectId id, BOOL* enabled) {
    const PaletteTarget target(id);
    return target ? IsPropertyEnabled(target.object(), target.key(), enabled) : E_FAIL;
}

HRESULT Property::IsPropertyEnabled(IUnknown* object, BOOL* enabled) {
    if (!object || !enabled) return E_POINTER;
    *enabled = 0;
    const PaletteTarget target(object);
    // An object that can't be resolved counts as a disabled property, not as an error. The
    // overload for an object id returns E_FAIL instead.
    return target ? IsPropertyEnabled(target.object(), target.key(), enabled) : S_OK;
}

HRESULT Property::IsPropertyEnabled(OxDbObject* object, const Key& key, BOOL* enabled) {
    if (!object || !enabled) return E_POINTER;
    VyreBaseProtocols* const protocols = VyreBaseProtocols::of(object);
    if (!protocols) return E_FAIL;
    const VyreBaseServices* const services = getVyreBaseServices();
    // This switch enables the property even if the object's protocols would refuse. The protocols
    // aren't asked then.
    const bool showsAll = services && services->getShowAllProperties();
    *enabled = showsAll || protocols->isPropertyEnabled(object, id_, key) ? -1 : 0;
    return S_OK;
}

// --- reading ---

HRESULT Property::GetCurrentValueType(VARTYPE* type) {
    if (!type) return E_POINTER;
    *type = VT_BSTR;
    // The type stays VT_BSTR for kinds not listed below, such as kBOOL and kENUM. A formula
    // reports the type of its result. A reference is text in quick select and an id elsewhere,
    // matching what GetCurrentValueData delivers.
    if (showsValuesAsText()) return S_OK;
    switch (VyreAttribute::kindOf(id_)) {
        case VyreAttribute::kINT:
            *type = VT_I4;
            break;
        case VyreAttribute::kDOUBLE:
        case VyreAttribute::kEXPRESSION:
            *type = VT_R8;
            break;
        case VyreAttribute::kINT64:
            *type = VT_I8;
            break;
        default:
            if (isReference(id_) && !isInQuickSelect_) *type = VT_UI8;
    }
    return S_OK;
}

HRESULT Property::GetCurrentValueData(OxDbObjectId id, VARIANT* value) {
    const PaletteTarget target(id);
    return target ? GetCurrentValueData(target.object(), target.key(), value) : E_FAIL;
}

HRESULT Property::GetCurrentValueData(IUnknown* object, VARIANT* value) {
    if (!object || !value) return E_POINTER;
    const PaletteTarget target(object);
    return target ? GetCurrentValueData(target.object(), target.key(), value) : E_FAIL;
}

HRESULT Property::putTextOf(const VyreAttribute& attribute, VARIANT& value) const {
    if (!info_) return E_FAIL;
    putText(value, info_->formatValueForObject(attribute, context_));
    return S_OK;
}

HRESULT Property::GetCurrentValueData(OxDbObject* object, const Key& key, VARIANT* value) {
    if (!value) return E_POINTER;
    const IVyreAttributeBin* const bin = vyreGetAttributeBin(object);
    if (!bin) return E_FAIL;
    VyreAttribute attribute(id_);
    const bool isThere = bin->getAttribute(attribute, key);
    // A missing attribute is an error unless the property has an entry for no object. In that case
    // `attribute` goes on as it was constructed from id_.
    if (!isThere && !hasNoneEntry_) return E_FAIL;
    if ((isThere && showsValuesAsText()) || (isReference(id_) && isInQuickSelect_)) return putTextOf(attribute, *value);

    // Results are collected here first, so a formula without a result fails without touching the
    // caller's `value`.
    VARIANT read;
    VariantInit(&read);
    if (isReference(id_)) {
        read.vt = VT_UI8;
        read.ullVal = referencedId(attribute).value();
        *value = read;
        return S_OK;
    }
    // Units are converted only for quick select. Elsewhere the number is passed on as the bin
    // returned it.
    if (isInQuickSelect_ && info_) info_->convertUnitsForObject(attribute, context_);
    switch (attribute.kind()) {
        case VyreAttribute::kINT:
            read.vt = VT_I4;
            read.lVal = attribute.value<std::int32_t>();
            break;
        case VyreAttribute::kDOUBLE:
            read.vt = VT_R8;
            read.dblVal = attribute.value<double>();
            break;
        case VyreAttribute::kEXPRESSION: {
            const auto* const formula = VyreAttribute::Expr::of(attribute);
            if (!formula || !formula->getResult(read.dblVal)) return E_FAIL;  // shown as a missing value
            read.vt = VT_R8;
            break;
        }
        case VyreAttribute::kINT64:
            read.vt = VT_I8;
            read.llVal = attribute.value<std::int64_t>();
            break;
        default:
            return putTextOf(attribute, *value) < 0 ? E_OUTOFMEMORY : S_OK;
    }
    *value = read;
    return S_OK;
}

// --- writing ---

HRESULT Property::SetCurrentValueData(OxDbObjectId id, VARIANT value) {
    const PaletteTarget target(id);
    return target ? SetCurrentValueData(target.object(), target.key(), value) : E_FAIL;
}

HRESULT Property::SetCurrentValueData(IUnknown* object, const VARIANT& value) {
    if (!object) return E_POINTER;
    const PaletteTarget target(object);
    return target ? SetCurrentValueData(target.object(), target.key(), value) : E_FAIL;
}

// Sets the attribute if `value` has the attribute's own type. Returns false if `value` must be converted first.
static bool setFromSameType(const VARIANT& value, VyreAttribute& attribute) {
    // Kind and type must match exactly. A VT_I4 of 3 for a kDOUBLE attribute returns false, and
    // convert then goes through the text "3". For kBOOL, any nonzero number means true, so 7 gives
    // kTrue.
    const auto kind = attribute.kind();
    if (kind == VyreAttribute::kINT && value.vt == VT_I4)
        attribute.setValue<std::int32_t>(value.lVal);
    else if (kind == VyreAttribute::kDOUBLE && value.vt == VT_R8)
        attribute.setValue<double>(value.dblVal);
    else if (kind == VyreAttribute::kINT64 && value.vt == VT_I8)
        attribute.setValue<std::int64_t>(value.llVal);
    else if (kind == VyreAttribute::kBOOL && value.vt == VT_I4)
        attribute.setValue<VyreAttribute::Truth>(value.lVal ? VyreAttribute::kTrue : VyreAttribute::kFalse);
    else
        return false;
    return true;
}

HRESULT Property::convert(const VARIANT& value, VyreAttribute& attribute, const VyreAttributeTypeInfo& info,
                          OxDbDatabase* drawing, CString& refusal) const {
    if (isReference(id_) && value.vt == VT_UI8) {
        // The dialog entry is a marker in the list, not an object, so it must not be stored as an
        // id.
        if (value.ullVal == kDialogEntry) return E_FAIL;
        setReferencedId(attribute, OxDbObjectId(value.ullVal), drawing);
        return S_OK;
    }
    if (setFromSameType(value, attribute)) return S_OK;
    // A VT_UI8 is accepted only for references, which were handled above, and a formula can't be
    // set from a value here.
    if (value.vt == VT_UI8 || attribute.kind() == VyreAttribute::kEXPRESSION) return E_FAIL;
    VARIANT copy;
    VariantInit(&copy);
    // VariantChangeType works in place below, so it gets a copy and the caller's value stays
    // unchanged.
    checkResult(VariantCopy(&copy, &value));
    const HRESULT result = VariantChangeType(&copy, &copy, 0, VT_BSTR);
    // The text must be copied out before VariantClear frees the string that copy.bstrVal points
    // to.
    const CString text = result < 0 ? CString() : CString(viewOfBstr(copy.bstrVal));
    VariantClear(&copy);
    if (result < 0) return result;
    return info.parseValue(text, attribute, context_, &refusal) ? S_OK : E_FAIL;
}

HRESULT Property::SetCurrentValueData(OxDbObject* object, const Key& key, const VARIANT& value) {
    const IVyreAttributeBin* const bin = vyreGetAttributeBin(object);
    // The type info comes from the object's own bin, not from info_, so the value is judged by the
    // rules of the object being changed.
    const auto info = bin ? typeInfoOfBin(bin, id_) : nullptr;
    if (!info) return E_FAIL;
    VyreAttribute attribute(id_);
    CString refusal;
    HRESULT result = convert(value, attribute, *info, object->database(), refusal);
    // Conversion, validation and storing run in this order, and each step needs the one before it
    // to succeed. The value is thus stored only after validateValue accepts it.
    if (result >= 0)
        result = info->validateValue(attribute, context_, &refusal, VyreAttributeTypeInfo::noTyping)
                     ? store(*object, attribute, key)
                     : E_FAIL;
    // Both parsing and validation may fill `refusal`. It is shown only on failure, and a failure
    // without text stays silent.
    if (result < 0 && !refusal.IsEmpty()) showPropertyMessage(refusal);
    return result;
}

HRESULT Property::store(OxDbObject& object, const VyreAttribute& attribute, const Key& key, bool forced) {
    // `edit` and `access` live until the function returns, so they cover both the change and the
    // notice. Write access is added only if the palette edit fails and the caller insists with
    // `forced`. Without either, the call fails.
    const PaletteEdit edit(&object);
    std::optional<accessOxDbObjectForWrite> access;
    if (!edit && forced) access.emplace(&object);
    IVyreAttributeBin* const bin = edit || forced ? vyreGetAttributeBin(&object) : nullptr;
    if (!bin) return E_FAIL;
    {
        // The object may call `NotifyChanged` while it stores the value. Ignore these calls, because the palette is
        // notified below.
        const ScopedMark storing(isStoring_);
        if (!bin->setAttribute(attribute, key)) return E_FAIL;
    }
    // This has to stay outside the block above, where the mark would make the call return without
    // telling the sink.
    return NotifyChanged();
}

// --- the palette's sink ---

HRESULT Property::Connect(IUnknown* sink) {
    if (!sink) return E_POINTER;
    ComPointer<IUnknown> asked;
    // COM identifies an object by its IUnknown pointer, so that pointer is kept. Connecting the
    // same object twice succeeds, while a second object is refused until Disconnect.
    if (const HRESULT result = sink->QueryInterface(iidUnknown, asked.out()); result < 0) return result;
    if (sink_) return sink_.get() == sink || sink_.get() == asked.get() ? S_OK : E_FAIL;
    sink_ = asked;
    return S_OK;
}

HRESULT Property::Disconnect() {
    sink_ = {};
    return S_OK;
}

HRESULT Property::NotifyChanged() {
    if (isStoring_ || !sink_) return S_OK;
    const ComPointer<IUnknown> sink = sink_;  // the sink may disconnect during the call
    // Text properties and the others report through different interfaces. The first takes `this`,
    // and the second needs the IDynamicProperty2 pointer queried below.
    if (isText()) {
        ComPointer<IDynamicPropertyNotify> notified;
        const HRESULT result = sink->QueryInterface(IDynamicPropertyNotify::iid, notified.out());
        return result < 0 ? result : notified->OnChanged(this);
    }
    ComPointer<IDynamicPropertyNotify2> notified;
    ComPointer<IDynamicProperty2> self;
    if (const HRESULT result = sink->QueryInterface(IDynamicPropertyNotify2::iid, notified.out()); result < 0)
        return result;
    if (const HRESULT result = QueryInterface(IDynamicProperty2::iid, self.out()); result < 0) return result;
    return notified->OnChanged(self.get());
}

// --- objects whose value is unspecified ---

// Checks the arguments of the four functions below, opens the object, and calls `call` with the object's
// `VyreBaseProtocols`.
template <class Call>
static HRESULT withProtocols(const VARIANT& object, const void* out, Call&& call) {
    // The arguments are checked before the object is opened. A null `out` or object pointer gives
    // E_POINTER, a VARIANT of another type gives E_INVALIDARG, and an object without protocols
    // gives E_FAIL.
    if (!out) return E_POINTER;
    if (object.vt != VT_UNKNOWN) return E_INVALIDARG;
    if (!object.punkVal) return E_POINTER;
    const PaletteTarget target(object.punkVal);
    VyreBaseProtocols* const protocols = target.protocols();
    return protocols ? call(*protocols, target) : E_FAIL;
}

HRESULT Property::IsValueUnspecified(const VARIANT& object, VARIANT_BOOL* unspecified) {
    return withProtocols(object, unspecified, [&](VyreBaseProtocols& protocols, const PaletteTarget& target) {
        const bool is = protocols.isPropertyUnspecified(target.object(), id_, target.key());
        *unspecified = is ? VARIANT_TRUE : VARIANT_FALSE;
        return S_OK;
    });
}

HRESULT Property::SetUnspecified(const VARIANT& object, VARIANT_BOOL unspecified) {
    // A request to clear the state succeeds without opening the object or changing anything.
    if (!unspecified) return S_OK;
    // There is no output argument, so `this` is passed to satisfy the null check.
    return withProtocols(object, this, [&](VyreBaseProtocols& protocols, const PaletteTarget& target) {
        if (!target.object()->database()) return E_FAIL;
        const PaletteEdit edit(target.object());
        return edit && protocols.setPropertyUnspecified(target.object(), id_, target.key()) ? S_OK : E_FAIL;
    });
}

HRESULT Property::IsUnspecifiedAllowed(const VARIANT& object, VARIANT_BOOL* allowed) {
    // References never allow an unspecified value, so the answer needs no object to be opened.
    // Incomplete arguments fail this test and go on to withProtocols, which returns the matching
    // error code.
    if (allowed && object.vt == VT_UNKNOWN && object.punkVal && isReference(id_)) {
        *allowed = VARIANT_FALSE;
        return S_OK;
    }
    return withProtocols(object, allowed, [&](VyreBaseProtocols& protocols, const PaletteTarget& target) {
        const bool is = protocols.isUnspecifiedAllowed(target.object(), id_, target.key());
        *allowed = is ? VARIANT_TRUE : VARIANT_FALSE;
        return S_OK;
    });
}

HRESULT Property::GetUnspecifiedString(const VARIANT& object, BSTR* text) {
    return withProtocols(object, text, [&](VyreBaseProtocols& protocols, const PaletteTarget& target) {
        *text = newBstr(protocols.getUnspecifiedText(target.object(), id_, target.key()));
        return S_OK;
    });
}

// --- conversion for quick select ---

namespace {

// Returns the VARIANT type in which the palette expects a numeric attribute of this kind. Returns VT_EMPTY if
// attributes of this kind aren't numbers.
VARTYPE typeOfNumber(VyreAttribute::Kind kind) {
    switch (kind) {
        case VyreAttribute::kINT:
        case VyreAttribute::kBOOL:
            // A truth value travels as a number here, though SupportsNumericValue doesn't count it
            // as numeric.
            return VT_I4;
        case VyreAttribute::kINT64:
            return VT_I8;
        case VyreAttribute::kDOUBLE:
        case VyreAttribute::kEXPRESSION:
            return VT_R8;
        default:
            return VT_EMPTY;
    }
}

// Parses text that the user has typed in quick select. If the attribute is a formula, the text isn't a formula but a
// result to search for.
bool parseForFilter(const VyreAttributeTypeInfo& info, const CString& text, VyreAttribute& value, OxDbObjectId context,
                    CString& refusal) {
    const auto* const formula = dynamic_cast<const VyreAttributeTypeInfoExpression*>(&info);
    if (!formula) return info.parseValue(text, value, context, &refusal);
    // The formula attribute is replaced by a number, because the result's type info parses a
    // result such as 2.5, not an expression.
    value = VyreAttribute(VyreAttribute::kDOUBLE);
    return formula->getResultTypeInfo().parseValue(text, value, context, &refusal);
}

}  // namespace

bool Property::SupportsNumericValue() const {
    const auto kind = VyreAttribute::kindOf(id_);
    return kind != VyreAttribute::kBOOL && typeOfNumber(kind) != VT_EMPTY;
}

bool Property::ValueFromText(IUnknown* object, VARIANT* value, const CString& text) {
    VyreAttribute attribute(id_);
    const VARTYPE type = typeOfNumber(attribute.kind());
    const auto info = typeInfoOfBin(PaletteTarget(object).attributes(), id_, context_.database());
    // These failures leave `value` untouched. Text that can't be parsed sets it to VT_ERROR
    // instead, so callers must check the returned result before they use the value.
    if (!value || type == VT_EMPTY || !info) return false;
    VariantInit(value);
    CString refusal;
    if (!parseForFilter(*info, text, attribute, context_, refusal)) {
        if (!refusal.IsEmpty()) showPropertyMessage(refusal);
        value->vt = VT_ERROR;
        return false;
    }
    value->vt = type;
    // VT_R8 covers plain numbers and formulas, and for a formula `attribute` is now the kDOUBLE
    // made by parseForFilter. A truth value becomes 1 unless it is kFalse.
    if (type == VT_R8)
        value->dblVal = attribute.getNumber();
    else if (type == VT_I8)
        value->llVal = attribute.value<std::int64_t>();
    else if (attribute.kind() == VyreAttribute::kBOOL)
        value->lVal = attribute.value<VyreAttribute::Truth>() != VyreAttribute::kFalse;
    else
        value->lVal = attribute.value<std::int32_t>();
    return true;
}

bool Property::TextFromValue(IUnknown* object, const VARIANT& value, CString& text) {
    VyreAttribute attribute(id_);
    const VARTYPE type = typeOfNumber(attribute.kind());
    const auto info = typeInfoOfBin(PaletteTarget(object).attributes(), id_, context_.database());
    OwnedVariant converted;
    // Converting to the type for this kind first makes the exact match in setFromSameType certain,
    // so its result isn't checked below. A VT_BSTR "12" for a kINT attribute becomes a VT_I4 of
    // 12.
    if (type == VT_EMPTY || !info || VariantChangeType(converted.out(), &value, 0, type) < 0) return false;
    // The attribute is still a formula here, so the number is wrapped in a constant expression
    // before it is formatted.
    if (attribute.kind() == VyreAttribute::kEXPRESSION)
        attribute.setValue<VyreAttribute::Expr*>(new ConstExpr(converted->dblVal));
    else
        setFromSameType(*converted, attribute);
    text = info->formatValueForObject(attribute, context_);
    return true;
}
