#include "editor/QuickSelect.h"

#include "database/OxDbObject.h"
#include "editor/PaletteObjects.h"
#include "editor/PalettePE.h"
#include "editor/PropertyPalette.h"

namespace {

// A sample object of a class. It is only used to find the properties of the class.
class Sample {
public:
    Sample(const OxRxClass* objectClass, const std::vector<OxDbObjectId>& objects, TextView property) {
        auto* const customization = dynamic_cast<OxDbPropertyFilterCustomizationPE*>(
            objectClass->queryX(OxDbPropertyFilterCustomizationPE::desc()));
        if (!customization || !(customization->filterKindQuery(0) || customization->filterKindQuery(1))) return;
        OxDbObject* made = nullptr;
        OxDbObjectId id;
        if (!customization->makeSampleObject(nullptr, objectClass, made, id)) return;
        own_.reset(made);
        if (made)
            palette_.select(made);
        else if (!id.isNull())
            palette_.select(std::vector{id});
        // A sample that is in no drawing doesn't have the attributes that users have added there. Real objects do.
        if (!palette_.row(property)) {
            const auto real =
                std::ranges::find_if(objects, [&](OxDbObjectId each) { return each.isKindOf(objectClass); });
            if (real != objects.end()) palette_.select(std::vector{*real});
        }
        const PropertyPalette::Row* const row = palette_.row(property);
        if (row) property_ = &row->parts.at(0);
    }

    const PropertyPalette::Part* property() const { return property_; }

private:
    std::unique_ptr<OxDbObject> own_;
    PropertyPalette palette_;
    const PropertyPalette::Part* property_ = nullptr;
};

// Compares as text if the second value is text, otherwise as numbers.
std::partial_ordering compare(const VARIANT& a, const VARIANT& b) {
    OwnedVariant first, second;
    if (b.vt == VT_BSTR) {
        if (VariantChangeType(first.out(), &a, 0, VT_BSTR) < 0) return std::partial_ordering::unordered;
        return viewOfBstr(first->bstrVal) <=> viewOfBstr(b.bstrVal);
    }
    if (VariantChangeType(first.out(), &a, 0, VT_R8) < 0 || VariantChangeType(second.out(), &b, 0, VT_R8) < 0)
        return std::partial_ordering::unordered;
    // Values that were converted to another unit have a rounding error.
    constexpr double relative = 1e-12;
    if (std::abs(first->dblVal - second->dblVal) <= relative * std::abs(second->dblVal))
        return std::partial_ordering::equivalent;
    return first->dblVal <=> second->dblVal;
}

}  // namespace

std::vector<OxDbObjectId> quickSelect(const std::vector<OxDbObjectId>& objects, const OxRxClass* objectClass,
                                      TextView name, FilterComparison comparison, TextView typed) {
    std::vector<OxDbObjectId> found;
    const Sample sample(objectClass, objects, name);
    const PropertyPalette::Part* const property = sample.property();
    const auto asked = property
                           ? property->property.query<IQuickSelectDynmaicProperty>(IQuickSelectDynmaicProperty::iid)
                           : ComPointer<IQuickSelectDynmaicProperty>();
    if (!asked) return found;

    // A typed number is converted to the unit in which the property stores its value. `SupportsQuickSelect` isn't
    // called for numbers: after that, the property would return its values in the user's unit.
    OwnedVariant wanted;
    auto* const conversions = dynamic_cast<FilterConversions*>(property->property.get());
    const bool isNumber = conversions && conversions->SupportsNumericValue();
    if (isNumber) {
        if (!conversions->ValueFromText(nullptr, wanted.out(), CString(typed))) return found;
    } else {
        VARIANT_BOOL supports = VARIANT_FALSE;
        if (asked->SupportsQuickSelect(&supports) < 0 || !supports) return found;
        putText(*wanted.out(), typed);
    }

    for (const OxDbObjectId id : objects) {
        if (!id.isKindOf(objectClass)) continue;
        const ComPointer<IUnknown> object(static_cast<IPaletteObjectId*>(new PaletteObject(id)));
        OwnedVariant value;
        const HRESULT result = property->byObject ? property->byObject->GetCurrentValueData(object.get(), value.out())
                                                  : property->byId->GetCurrentValueData(id, value.out());
        if (result < 0) continue;
        // The user's settings may make all values text. Convert this one back to a number.
        if (isNumber && value->vt == VT_BSTR) {
            const CString shown = viewOfBstr(value->bstrVal);
            if (shown.IsEmpty()) continue;  // the object has no value
            conversions->ValueFromText(object.get(), value.out(), shown);
        }
        const std::partial_ordering order = compare(*value, *wanted);
        if ((comparison == FilterComparison::Equal && order == 0) ||
            (comparison == FilterComparison::Different && order != 0) ||
            (comparison == FilterComparison::Less && order < 0) ||
            (comparison == FilterComparison::Greater && order > 0))
            found.push_back(id);
    }
    return found;
}
