#pragma once

#include <memory>
#include <vector>

#include "database/OxDbFullSubentPath.h"
#include "palette/ComObject.h"
#include "palette/PaletteInterfaces.h"

class PaletteSink;

// The host's property palette, without its window. It calls properties in the same order as the host does. So it shows
// what users see, and can be used to test properties:
//
//     PropertyPalette palette;
//     palette.select({sign});
//     palette.edit(*palette.row(u"Board Height"), u"2.5ft");
//     palette.row(u"Board Width")->text();  // has changed with the height
//
// The product's properties are read-only until its user interface is loaded. A program without a user interface must
// call `setUiModuleLoaded(true)` (Utils/EditorClassIds.h) to change them. To get values with their units, call
// `getVyreBaseServices()->setPropertyValuesAsText(true)` (frame/base/VyreBaseServices.h). But then, `choose` doesn't
// work for lists of references.
//
// When the drawing of the selected objects is closed, the palette closes too, so that no property outlives the module
// that it belongs to. While the palette shows objects that are in no drawing, modules can't be unloaded.
class PropertyPalette {
public:
    // One property of one selected object.
    struct Part;

    // One line of the palette: a property that one or more of the selected objects have. Properties of different
    // objects are the same property if their ids are equal.
    struct Row {
        CString text() const;

        GUID id;
        CString name, description, category, editor, uniqueId;
        PROPCAT categoryId = 0, parentCategory = 0;
        LONG categoryWeight = 0, weight = 0;
        VARTYPE type = VT_EMPTY;
        OwnedVariant value;  // of the first object
        bool enabled = false, unspecified = false, unspecifiedAllowed = false;
        bool readOnly = false;  // for at least one of the objects
        bool varies = false;    // the objects have different values
        std::vector<Part> parts;
    };

    PropertyPalette();
    ~PropertyPalette();
    PropertyPalette(const PropertyPalette&) = delete;
    PropertyPalette& operator=(const PropertyPalette&) = delete;

    void select(const std::vector<OxDbObjectId>& ids);
    void select(const std::vector<OxDbFullSubentPath>& paths);
    // Selects an object that is in no drawing. It must outlive the selection.
    void select(OxDbObject* object);
    // Reads all rows again.
    void refresh();
    void close();

    // The rows are sorted by the weights of their categories, then by their own weights, then in the order of listing.
    const std::vector<Row>& rows() const { return rows_; }
    // Returns the first row with that name, or null.
    const Row* row(TextView name) const;
    // What the property sources returned when they last listed the properties of the selected objects. E_FAIL stands
    // for an object that a source has taken out of its wrapper and kept.
    const std::vector<HRESULT>& results() const { return results_; }

    // These functions change all selected objects in one undo step, except for those that have been erased. If the
    // change fails for one object, no object is changed, and the error is returned. All rows are read again afterwards,
    // so `row` is no longer valid. If the row is read-only, nothing changes, and E_FAIL is returned.
    HRESULT edit(const Row& row, const VARIANT& value);
    HRESULT edit(const Row& row, TextView text);
    HRESULT choose(const Row& row, LONG index);
    HRESULT setUnspecified(const Row& row);
    // Returns the names of the values that the user can choose from.
    std::vector<CString> choices(const Row& row) const;
    // Returns how many changes the properties have reported since the selection.
    int notifications() const;

private:
    void select(std::vector<ComPointer<IUnknown>> objects);
    void list(const ComPointer<IUnknown>& object);
    void add(Part part);
    template <class Change>
    HRESULT changeEach(const Row& row, Change&& change);

    class ClosingDrawingListener;

    std::unique_ptr<ClosingDrawingListener> drawingsEnd_;
    std::vector<ComPointer<IUnknown>> objects_;
    std::vector<Row> rows_;
    std::vector<HRESULT> results_;
    ComPointer<IUnknown> sinkReference_;
    PaletteSink* sink_;
};

struct PropertyPalette::Part {
    // Calls the property through the interface that it supports.
    template <class Call>
    HRESULT ask(Call&& call) const {
        return byObject ? call(*byObject.get(), object.get()) : call(*byId.get(), id);
    }
    HRESULT readValue(VARIANT* value) const {
        return ask([&](auto& property, auto of) { return property.GetCurrentValueData(of, value); });
    }

    ComPointer<IUnknown> property, object;
    ComPointer<IDynamicProperty> byId;
    ComPointer<IDynamicProperty2> byObject;
    OxDbObjectId id;
};
