#pragma once

#include <memory>
#include <vector>

#include "database/OxDbFullSubentPath.h"
#include "palette/ComObject.h"
#include "palette/PaletteInterfaces.h"

class PaletteSink;

// The host's property palette, without its window. It asks as the real one does, and in the same order, so this is the
// way to see what users see, and to test properties:
//
//     PropertyPalette palette;
//     palette.select({sign});
//     palette.edit(*palette.row(u"Board Height"), u"2.5ft");
//     palette.row(u"Board Width")->text();  // has followed
//
// The product's properties are read-only until its user interface is there. A program without one calls
// `setUiModuleLoaded(true)` (Utils/EditorClassIds.h). Values come with their units after
// `getVyreBaseServices()->setPropertyValuesAsText(true)` (frame/base/VyreBaseServices.h), but then nobody can choose
// from a list of references.
//
// It closes with the drawing whose objects it shows, so that no property outlives the module whose code it is. While it
// shows objects of no drawing, modules can't be unloaded.
class PropertyPalette {
public:
    // One property of one selected object.
    struct Part;

    // What the selected objects have in common under one id.
    struct Row {
        CString text() const;

        GUID id;
        CString name, description, category, editor, uniqueId;
        PROPCAT categoryId = 0, parentCategory = 0;
        LONG categoryWeight = 0, weight = 0;
        VARTYPE type = VT_EMPTY;
        OwnedVariant value;  // of the first object
        bool enabled = false, unspecified = false, unspecifiedAllowed = false;
        bool readOnly = false;  // for one of the objects at least
        bool varies = false;    // the objects have different values
        std::vector<Part> parts;
    };

    PropertyPalette();
    ~PropertyPalette();
    PropertyPalette(const PropertyPalette&) = delete;
    PropertyPalette& operator=(const PropertyPalette&) = delete;

    void select(const std::vector<OxDbObjectId>& ids);
    void select(const std::vector<OxDbFullSubentPath>& paths);
    // In no drawing; it must outlive the selection.
    void select(OxDbObject* object);
    // Reads all rows again.
    void refresh();
    void close();

    // By the weights of the categories, then by those of the properties, then as they were listed.
    const std::vector<Row>& rows() const { return rows_; }
    // The first of that name, or null.
    const Row* row(TextView name) const;
    // What the sources of the selected objects answered when they were last asked. E_FAIL for an object that a source
    // took out of its wrapper and didn't give back.
    const std::vector<HRESULT>& results() const { return results_; }

    // These change all selected objects in one undo step and read the rows again, so `row` is gone afterwards. Those
    // that were erased meanwhile are passed over. Where one refuses, all keep their values, and its answer is returned.
    HRESULT edit(const Row& row, const VARIANT& value);
    HRESULT edit(const Row& row, TextView text);
    HRESULT choose(const Row& row, LONG index);
    HRESULT setUnspecified(const Row& row);
    // The values to choose from, by their names.
    std::vector<CString> choices(const Row& row) const;
    // How many changes properties have told of since the selection.
    int notifications() const;

private:
    void select(std::vector<ComPointer<IUnknown>> objects);
    void list(const ComPointer<IUnknown>& object);
    void add(Part part);
    template <class Change>
    HRESULT changeEach(const Row& row, Change&& change);

    class DrawingsEnd;

    std::unique_ptr<DrawingsEnd> drawingsEnd_;
    std::vector<ComPointer<IUnknown>> objects_;
    std::vector<Row> rows_;
    std::vector<HRESULT> results_;
    ComPointer<IUnknown> sinkReference_;
    PaletteSink* sink_;
};

struct PropertyPalette::Part {
    // By whichever of its interfaces the property answers.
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
