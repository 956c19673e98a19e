/*
 * Builds the rows of the property palette for a selection and writes edits back to the selected
 * objects. `select` stores the wrapped objects and calls `refresh`, which lets `list` ask the
 * sources for properties and `add` merge them into rows by GUID. Edits go through `changeEach`,
 * which changes the parts of a row and then refreshes. As `refresh` and `close` clear the rows, a
 * `Row` reference or pointer must not be used after either, nor after an edit that got as far as
 * `changeEach`.
 */
#include "editor/PropertyPalette.h"

#include <algorithm>
#include <tuple>

#include "database/OxDbDatabase.h"
#include "database/OxDbDatabaseReactor.h"
#include "database/OxDbObject.h"
#include "database/OxTransactionManager.h"
#include "editor/KivDocument.h"
#include "editor/PaletteObjects.h"
#include "editor/PalettePE.h"

// Counts the change notifications of connected properties, whichever of the two interfaces they
// use.
class PaletteSink : public ComObject<IDynamicPropertyNotify, IDynamicPropertyNotify2> {
public:
    HRESULT OnChanged(IDynamicProperty*) override { return count(); }
    HRESULT OnChanged(IDynamicProperty2*) override { return count(); }
    int changes = 0;

private:
    HRESULT count() {
        ++changes;
        return S_OK;
    }
};

// Closes the palette when the drawing is closed.
class PropertyPalette::ClosingDrawingListener : public OxDbDatabaseReactor {
public:
    ClosingDrawingListener(PropertyPalette& palette, OxDbDatabase& drawing) : palette_(palette), drawing_(drawing) {
        drawing_.reactors().add(this);
    }
    // Uses the drawing, so the listener has to be destroyed while the drawing still exists;
    // `goodbye` sees to that by closing the palette.
    ~ClosingDrawingListener() override { drawing_.reactors().remove(this); }
    // `close` destroys this listener, so no member may be used after the call.
    void goodbye(const OxDbDatabase*) override { palette_.close(); }

private:
    PropertyPalette& palette_;
    OxDbDatabase& drawing_;
};

namespace {

template <class Extension>
Extension* extensionOfDrawings() {
    // Gives null if the extension is absent or of another type.
    return dynamic_cast<Extension*>(OxDbDatabase::desc()->queryX(Extension::desc()));
}

// Converts an object to a VARIANT, which many functions of properties expect as their first argument.
class AsValue {
public:
    explicit AsValue(const ComPointer<IUnknown>& object) { putObject(*value_.out(), object.get()); }
    // The returned VARIANT is a shallow copy that still belongs to `value_`, so the `AsValue` must
    // outlive its use.
    operator VARIANT() const { return *value_; }

private:
    OwnedVariant value_;
};

// Returns a null id for an object in no drawing. For a part of an entity, it is the first id of
// the path.
OxDbObjectId idOf(const ComPointer<IUnknown>& object) {
    OxDbObjectId id;
    if (const auto whole = object.query<IPaletteObjectId>(IPaletteObjectId::iid))
        whole->getObjectId(&id);
    else if (const auto part = object.query<IPaletteSubentity>(IPaletteSubentity::iid)) {
        OxDbFullSubentPath path;
        part->getPath(&path);
        if (!path.objectIds.isEmpty()) id = path.objectIds[0];
    }
    return id;
}

// An object in no drawing can only be reached by taking it out of its wrapper. It is given back at
// once, because the sources get the same wrapper afterwards. Returns null if the wrapper is empty.
const OxRxClass* classOf(const ComPointer<IUnknown>& object) {
    if (const OxDbObjectId id = idOf(object); !id.isNull()) return id.objectClass();
    const auto wrapper = object.query<IPaletteObjectPointer>(IPaletteObjectPointer::iid);
    OxDbObject* free = nullptr;
    if (!wrapper || wrapper->takeObject(&free) < 0) return nullptr;
    wrapper->giveObject(free);
    return free->isA();
}

template <class Call>
CString textFrom(Call&& call) {
    // A failed call yields an empty string, so callers needn't check for errors.
    OwnedBstr text;
    return call(text.out()) < 0 ? CString() : text.text();
}

bool sameValue(const OwnedVariant& a, const OwnedVariant& b) {
    if (a->vt != b->vt) return false;
    // Strings are compared by content, since two equal texts have different BSTR pointers. Other
    // types are compared by the bits of the union.
    return a->vt == VT_BSTR ? viewOfBstr(a->bstrVal) == viewOfBstr(b->bstrVal) : a->llVal == b->llVal;
}

// Fills the row with the data of its first property.
void describe(PropertyPalette::Row& row, const PropertyPalette::Part& part) {
    // Set beforehand, so a property that fails without writing a result counts as disabled and
    // editable.
    BOOL enabled = 0, readOnly = 0;
    part.ask([&](auto& property, auto of) {
        property.GetGUID(&row.id);
        row.name = textFrom([&](BSTR* text) { return property.GetDisplayName(text); });
        row.description = textFrom([&](BSTR* text) { return property.GetDescription(text); });
        property.IsPropertyEnabled(of, &enabled);
        return property.IsPropertyReadOnly(&readOnly);
    });
    row.enabled = enabled;
    row.readOnly = readOnly;
    // This interface and the two queried below are optional. Without them the row keeps its
    // default values.
    if (const auto categories = part.property.query<IOxPiCategorizeProperties>(IOxPiCategorizeProperties::iid)) {
        categories->MapPropertyToCategory(kDynamicPropertyId, &row.categoryId);
        row.category = textFrom([&](BSTR* text) { return categories->GetCategoryName(row.categoryId, 0, text); });
        categories->GetCategoryWeight(row.categoryId, &row.categoryWeight);
        categories->GetParentCategory(row.categoryId, &row.parentCategory);
        row.uniqueId = textFrom([&](BSTR* text) { return categories->GetUniqueID(text); });
    }
    part.ask([&](auto& property, auto) { return property.GetCurrentValueType(&row.type); });
    part.readValue(row.value.out());
    const AsValue object(part.object);
    if (const auto unspecified = part.property.query<IOxPiPropertyUnspecified>(IOxPiPropertyUnspecified::iid)) {
        VARIANT_BOOL is = VARIANT_FALSE, allowed = VARIANT_FALSE;
        unspecified->IsValueUnspecified(object, &is);
        unspecified->IsUnspecifiedAllowed(object, &allowed);
        row.unspecified = is;
        row.unspecifiedAllowed = allowed;
    }
    if (const auto display = part.property.query<IOxPiPropertyDisplay>(IOxPiPropertyDisplay::iid)) {
        row.editor = textFrom([&](BSTR* text) { return display->getCustomEditorProgId(object, 0, text); });
        display->GetPropertyWeight(object, &row.weight);
    }
}

}  // namespace

CString PropertyPalette::Row::text() const {
    // Converts into a separate variant, so the row's value keeps its type for later comparisons in
    // `add`.
    OwnedVariant text;
    if (VariantChangeType(text.out(), &*value, 0, VT_BSTR) < 0) return {};
    return viewOfBstr(text->bstrVal);
}

PropertyPalette::PropertyPalette() : sink_(new PaletteSink) {
    // The sink has two interfaces, hence two `IUnknown` bases, and the cast selects one. This
    // reference keeps `sink_` alive; `sink_` itself is a plain pointer.
    sinkReference_ = ComPointer<IUnknown>(static_cast<IDynamicPropertyNotify*>(sink_));
}
PropertyPalette::~PropertyPalette() {
    // Disconnects the properties while the sink still exists.
    close();
}

// --- listing ---

void PropertyPalette::select(const std::vector<OxDbObjectId>& ids) {
    std::vector<ComPointer<IUnknown>> objects;
    for (const OxDbObjectId id : ids) objects.emplace_back(static_cast<IPaletteObjectId*>(new PaletteObject(id)));
    select(std::move(objects));
}
void PropertyPalette::select(const std::vector<OxDbFullSubentPath>& paths) {
    std::vector<ComPointer<IUnknown>> objects;
    for (const OxDbFullSubentPath& path : paths) objects.emplace_back(new PaletteSubentity(path));
    select(std::move(objects));
}
// The wrapper doesn't own the object, so the caller must keep it alive as long as it is selected.
void PropertyPalette::select(OxDbObject* object) {
    select(std::vector{ComPointer<IUnknown>(static_cast<IPaletteObjectId*>(new PaletteObject(object)))});
}
void PropertyPalette::select(std::vector<ComPointer<IUnknown>> objects) {
    close();
    // Reset after `close`, so notifications sent while the old properties disconnect aren't
    // counted. `refresh` doesn't reset the counter, so it adds up over the edits of one selection.
    sink_->changes = 0;
    objects_ = std::move(objects);
    refresh();
}

void PropertyPalette::close() {
    // Disconnects before the rows go, because the parts hold the properties that know the sink.
    for (const Row& row : rows_)
        for (const Part& part : row.parts) part.ask([](auto& property, auto) { return property.Disconnect(); });
    rows_.clear();
    results_.clear();
    objects_.clear();
    drawingsEnd_.reset();
}

void PropertyPalette::refresh() {
    // A copy is needed because `close` empties `objects_`.
    const auto objects = objects_;
    close();
    objects_ = objects;
    // Only the drawing of the first object is watched. Objects in no drawing need no listener.
    if (OxDbDatabase* const drawing = objects_.empty() ? nullptr : idOf(objects_[0]).database())
        drawingsEnd_ = std::make_unique<ClosingDrawingListener>(*this, *drawing);
    for (const auto& object : objects_) list(object);
    // Sorts by category weight, then by the property's own weight: (2, 0), (1, 5), (1, 3) becomes
    // (1, 3), (1, 5), (2, 0). Rows with equal weights stay in the order in which the sources
    // listed them.
    std::ranges::stable_sort(rows_, {}, [](const Row& row) { return std::tuple(row.categoryWeight, row.weight); });
    // Some properties don't know the name of their category. Take it from another property of the same category.
    for (Row& row : rows_)
        if (row.category.IsEmpty())
            for (const Row& other : rows_)
                if (other.categoryId == row.categoryId && !other.category.IsEmpty()) row.category = other.category;
}

void PropertyPalette::list(const ComPointer<IUnknown>& object) {
    const auto* const sources = extensionOfDrawings<OPMPerInstancePropertySources>();
    auto* const extensions = extensionOfDrawings<OPMPerInstancePropertyExtensionFactory>();
    if (!sources || !extensions) return;
    std::vector<CString> names;
    const OxRxClass* const objectClass = classOf(object);
    if (!objectClass) results_.push_back(E_FAIL);  // a source has taken the object out of its wrapper and kept it
    // Names of the derived class come before those of its bases, and a name found at several
    // levels is asked only once.
    for (const OxRxClass* at = objectClass; at; at = at->myParent())
        if (const auto* const extension = extensions->create(at))
            for (const CString& name : extension->names())
                if (!std::ranges::count(names, name)) names.push_back(name);
    for (const CString& name : names) {
        IPropertySource* const source = sources->at(name);
        if (!source) continue;
        OwnedVariant listed;
        // The result is recorded even if it is a failure or the source lists nothing.
        results_.push_back(source->GetProperties(object.get(), listed.out()));
        if (listed->vt != (VT_ARRAY | VT_UNKNOWN)) continue;
        for (std::uint32_t i = 0; i < listed->parray->count(); ++i) {
            ComPointer<IUnknown> property;
            listed->parray->get(i, property.out());
            if (!property) continue;
            Part part{.property = property, .object = object, .byId = {}, .byObject = {}, .id = idOf(object)};
            // The object-based interface is preferred; the id-based one is queried only if that is
            // missing. A property with neither is left out.
            part.byObject = property.query<IDynamicProperty2>(IDynamicProperty2::iid);
            if (!part.byObject) part.byId = property.query<IDynamicProperty>(IDynamicProperty::iid);
            if (part.byObject || part.byId) add(std::move(part));
        }
    }
}

// Adds the property of one object. If the property already has a row, the object is added to that row.
void PropertyPalette::add(Part part) {
    // Connected for every object, also when the row exists already, so that `close` can disconnect
    // every part alike.
    part.ask([&](auto& property, auto) { return property.Connect(sinkReference_.get()); });
    GUID id;
    part.ask([&](auto& property, auto) { return property.GetGUID(&id); });
    const auto found = std::ranges::find(rows_, id, &Row::id);
    if (found == rows_.end()) {
        describe(rows_.emplace_back(), part);
        rows_.back().parts.push_back(std::move(part));
        return;
    }
    OwnedVariant value;
    part.readValue(value.out());
    // The row keeps the value of its first object. For values 5, 5 and 7 it holds 5, and the third
    // object sets `varies`.
    if (!sameValue(value, found->value)) found->varies = true;
    BOOL readOnly = 0;
    part.ask([&](auto& property, auto) { return property.IsPropertyReadOnly(&readOnly); });
    // One read-only object makes the whole row read-only; a later writable one doesn't undo this.
    if (readOnly) found->readOnly = true;
    found->parts.push_back(std::move(part));
}

const PropertyPalette::Row* PropertyPalette::row(TextView name) const {
    const auto found = std::ranges::find(rows_, CString(name), &Row::name);
    return found == rows_.end() ? nullptr : &*found;
}

int PropertyPalette::notifications() const {
    return sink_->changes;
}

// --- editing ---

template <class Change>
HRESULT PropertyPalette::changeEach(const Row& row, Change&& change) {
    // Nothing is changed in a read-only row, but the list is still brought up to date.
    if (row.readOnly) {
        refresh();
        return E_FAIL;
    }
    HRESULT result = S_OK;
    OxDbDatabase* const drawing = row.parts.empty() ? nullptr : row.parts[0].id.database();
    // The marks stand outside the inner block, so the transaction is over before the second one is
    // set.
    if (drawing) undoMark(drawing);
    {
        const RunningCommandScope command(u"PROPERTIES");
        std::optional<TransactionScope> together;  // not used for an object in no drawing
        if (drawing) together.emplace(drawing->transactions());
        // Erased objects are skipped and don't count as failures. If the second of three changes
        // fails, the third isn't tried, `end` isn't called, and the caller gets the error of the
        // second.
        for (const Part& part : row.parts)
            if (!part.id.isErased() && (result = change(part)) < 0) break;
        if (together && result >= 0) together->end();
    }
    if (drawing) undoMark(drawing);
    // Must come last, because it destroys `row` and the parts that the loop uses.
    refresh();
    return result;
}

HRESULT PropertyPalette::edit(const Row& row, const VARIANT& value) {
    return changeEach(row, [&](const Part& part) {
        return part.ask([&](auto& property, auto of) { return property.SetCurrentValueData(of, value); });
    });
}

HRESULT PropertyPalette::edit(const Row& row, TextView text) {
    OwnedVariant value;
    putText(*value.out(), text);
    return edit(row, *value);
}

HRESULT PropertyPalette::choose(const Row& row, LONG index) {
    // The first part's list supplies the value for all objects of the row. If this or the next
    // step fails, the rows aren't refreshed and `row` stays valid.
    const auto list = row.parts.at(0).property.query<IDynamicEnumProperty>(IDynamicEnumProperty::iid);
    OwnedVariant value;
    if (!list) return E_NOINTERFACE;
    if (const HRESULT result = list->GetPropValueData(index, value.out()); result < 0) return result;
    return edit(row, *value);
}

HRESULT PropertyPalette::setUnspecified(const Row& row) {
    return changeEach(row, [](const Part& part) {
        const auto property = part.property.query<IOxPiPropertyUnspecified>(IOxPiPropertyUnspecified::iid);
        // A part without the interface ends the loop in `changeEach` with an error.
        return property ? property->SetUnspecified(AsValue(part.object), VARIANT_TRUE) : E_NOINTERFACE;
    });
}

std::vector<CString> PropertyPalette::choices(const Row& row) const {
    std::vector<CString> names;
    const auto list = row.parts.at(0).property.query<IDynamicEnumProperty>(IDynamicEnumProperty::iid);
    LONG count = 0;
    if (!list || list->GetNumPropertyValues(&count) < 0) return names;
    // A name that can't be read becomes an empty string instead of being left out, so positions
    // here still match the index that `choose` expects.
    for (LONG i = 0; i < count; ++i)
        names.push_back(textFrom([&](BSTR* text) { return list->GetPropValueName(i, text); }));
    return names;
}
