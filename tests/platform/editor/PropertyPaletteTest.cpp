// Tests the palette alone, with properties that don't belong to any module.
#include <gtest/gtest.h>

#include "database/OxDbDatabase.h"
#include "database/OxDbLine.h"
#include "editor/PaletteObjects.h"
#include "editor/PalettePE.h"
#include "editor/PropertyPalette.h"
#include "host/HostSession.h"
#include "machine/TestMachine.h"

namespace {

// A property that accepts every value that can be converted to its type.
template <class Interface, class Notify, class Object>
class FakeProperty : public ComObject<Interface> {
public:
    // The value is kept by reference, so an edit outlives the property and is seen by the next one
    // made for the same value. The owner of the value must outlive the property.
    FakeProperty(VARTYPE type, OwnedVariant& value) : type_(type), value_(value) {}

    // The type is the first part of the id, so ids differ as long as no type is used twice.
    HRESULT GetGUID(GUID* id) override {
        *id = {type_, 0, 0, {}};
        return S_OK;
    }
    HRESULT GetDisplayName(BSTR* name) override {
        CString text;
        text.Format(u"Type %d", type_);
        *name = newBstr(text);
        return S_OK;
    }
    // Allocates a second string for each property. The minimum at the end of the allocation test
    // counts on this.
    HRESULT GetDescription(BSTR* description) override { return GetDisplayName(description); }
    HRESULT IsPropertyEnabled(Object, BOOL* enabled) override {
        *enabled = 1;
        return S_OK;
    }
    HRESULT IsPropertyReadOnly(BOOL* readOnly) override {
        *readOnly = 0;
        return S_OK;
    }
    HRESULT GetCurrentValueName(BSTR*) override { return E_NOTIMPL; }
    HRESULT GetCurrentValueType(VARTYPE* type) override {
        *type = type_;
        return S_OK;
    }
    // Gives out a copy, so the caller has to clear it, and reading a string value allocates a
    // string.
    HRESULT GetCurrentValueData(Object, VARIANT* value) override { return VariantCopy(value, &*value_); }
    // Converts into a temporary first, so a failed conversion keeps the old value and notifies
    // nobody. After a success, the sink is asked for the notify interface that belongs to this
    // kind of property, so a sink must be connected by then.
    HRESULT SetCurrentValueData(Object, VARIANT value) override {
        OwnedVariant taken;
        if (const HRESULT result = VariantChangeType(taken.out(), &value, 0, type_); result < 0) return result;
        value_ = std::move(taken);
        return sink_.template query<Notify>(Notify::iid)->OnChanged(this);
    }
    HRESULT Connect(IUnknown* sink) override {
        sink_ = ComPointer<IUnknown>(sink);
        return S_OK;
    }
    HRESULT Disconnect() override {
        // Otherwise the reference to the sink would last as long as the property.
        sink_ = {};
        return S_OK;
    }

private:
    const VARTYPE type_;
    OwnedVariant& value_;
    ComPointer<IUnknown> sink_;
};
using ById = FakeProperty<IDynamicProperty, IDynamicPropertyNotify, OxDbObjectId>;
using ByObject = FakeProperty<IDynamicProperty2, IDynamicPropertyNotify2, IUnknown*>;

// Each type may occur only once, because ids and names such as Type 8 are made from its number.
constexpr VARTYPE types[] = {VT_I2, VT_I4,  VT_R4,  VT_R8,  VT_CY, VT_DATE, VT_BSTR, VT_BOOL,
                             VT_I1, VT_UI1, VT_UI2, VT_UI4, VT_I8, VT_UI8,  VT_INT,  VT_UINT};

VARIANT number(std::int32_t value) {
    VARIANT made{};
    made.vt = VT_I4;
    made.lVal = value;
    return made;
}

// Has one property of each type. All values are 1 at first.
class FakeSource : public ComObject<IPropertySource> {
public:
    FakeSource() {
        const VARIANT one = number(1);
        // Converts the same 1 to each type, so that values_[i] has the type types[i].
        for (std::size_t i = 0; i < std::size(types); ++i) VariantChangeType(values_[i].out(), &one, 0, types[i]);
    }
    HRESULT get_Name(BSTR* name) override {
        *name = newBstr(u"Fakes");
        return S_OK;
    }
    // Makes new properties at each call, while their values stay in the source. An edit is
    // therefore still there after the palette asks again.
    HRESULT GetProperties(IUnknown* object, VARIANT* properties) override {
        ComPointer<IPaletteObjectPointer> wrapper;
        // With keepsObjects set, the object is taken out of the wrapper and never given back.
        if (keepsObjects && object->QueryInterface(IPaletteObjectPointer::iid, wrapper.out()) == S_OK)
            wrapper->takeObject(&kept);
        VariantInit(properties);
        properties->vt = VT_ARRAY | VT_UNKNOWN;
        properties->parray = SafeArray::create(VT_UNKNOWN, std::size(types));
        for (std::uint32_t i = 0; i < std::size(types); ++i) {
            // Only the string property gets the interface that names an object by its id; the
            // others get a pointer to the object. One palette thus has to handle both kinds side
            // by side.
            IUnknown* const made = types[i] == VT_BSTR ? static_cast<IUnknown*>(new ById(types[i], values_[i]))
                                                       : new ByObject(types[i], values_[i]);
            properties->parray->put(i, &made);
        }
        return S_OK;
    }

    bool keepsObjects = false;
    OxDbObject* kept = nullptr;

private:
    OwnedVariant values_[std::size(types)];
};

struct PropertyPaletteTest : testing::Test {
    PropertyPaletteTest() {
        auto* const line = new OxDbLine;
        EXPECT_EQ(drawing.addOxDbObject(id, line), Quarn::eOk);
        line->close();
        OwnedBstr name;
        *name.out() = newBstr(u"Fakes");
        // The source is linked to lines in two steps: it is registered under a name, and the class
        // of lines then lists that name.
        extension<OPMPerInstancePropertySources>().add(name.get(), source.get());
        extension<OPMPerInstancePropertyExtensionFactory>().create(OxDbLine::desc())->addName(name.get());
    }
    template <class Extension>
    static Extension& extension() {
        // The extension has to be registered on the class of drawings by now, or there is no
        // object to refer to.
        return *dynamic_cast<Extension*>(OxDbDatabase::desc()->queryX(Extension::desc()));
    }

    // The order of the members matters: the drawing comes from the host, and the source is
    // destroyed last, after the host.
    const ComPointer<FakeSource> source{new FakeSource};
    TestMachine machine;
    HostSession host;
    OxDbDatabase& drawing = *host.newDocument();
    OxDbObjectId id;
};

}  // namespace

TEST_F(PropertyPaletteTest, ShowsAndChangesValuesOfAllTypes) {
    // Taken outside the block, so that the palette is destroyed before the counts are compared.
    // Editing the string value replaces the source's own string, which leaves the number of
    // strings equal.
    const int objects = ComObjectCount::living, texts = livingBstrs(), arrays = SafeArray::living();
    {
        PropertyPalette palette;
        palette.select(std::vector{id});
        ASSERT_EQ(palette.rows().size(), std::size(types));
        for (std::size_t i = 0; i < std::size(types); ++i) {
            const PropertyPalette::Row& row = palette.rows()[i];
            EXPECT_EQ(row.type, types[i]);
            EXPECT_EQ(row.value->vt, types[i]);
            EXPECT_EQ(palette.edit(row, number(0)), S_OK) << types[i];
            // An edit has to notify exactly once, so the total after edit i is i + 1.
            EXPECT_EQ(palette.notifications(), static_cast<int>(i) + 1);
        }
        // The names hold the numbers of the types: 5 is VT_R8, and 3 is VT_I4, which can't take
        // the word many and keeps its 0.
        EXPECT_EQ(palette.row(u"Type 5")->value->dblVal, 0);
        EXPECT_EQ(palette.edit(*palette.row(u"Type 3"), u"many"), DISP_E_TYPEMISMATCH);
        EXPECT_EQ(palette.row(u"Type 3")->text(), u"0");
    }
    EXPECT_EQ(ComObjectCount::living, objects);
    EXPECT_EQ(livingBstrs(), texts);
    EXPECT_EQ(SafeArray::living(), arrays);
}

TEST_F(PropertyPaletteTest, ReportsObjectsThatASourceKeeps) {
    OxDbLine line;
    PropertyPalette palette;
    palette.select(&line);
    EXPECT_EQ(palette.results(), std::vector{S_OK});
    source->keepsObjects = true;
    // Each refresh asks the source again. The results are replaced, not added, so a single failure
    // is left after two of them.
    palette.refresh();
    palette.refresh();
    EXPECT_EQ(source->kept, &line);
    EXPECT_EQ(palette.results(), std::vector{E_FAIL});
    // An object that the source doesn't give back costs all its rows, even though GetProperties
    // itself returned S_OK.
    EXPECT_TRUE(palette.rows().empty());
}

TEST_F(PropertyPaletteTest, LeaksNothingIfAStringCantBeAllocated) {
    int failures = 0;
    for (bool failed = true; failed;) {
        const int objects = ComObjectCount::living, texts = livingBstrs(), arrays = SafeArray::living();
        // Lets the first string allocation fail, in the next round the second, and so on.
        failBstrAt(failures + 1);
        try {
            PropertyPalette palette;
            palette.select(std::vector{id});
            palette.edit(*palette.row(u"Type 8"), u"2");
        } catch (const _com_error& error) {
            EXPECT_EQ(error.Error(), E_OUTOFMEMORY);
        }
        // True means that the planned failure was never reached. The round then ran through with
        // fewer allocations than that, and the loop ends.
        failed = !failBstrAt(0);
        failures += failed;
        EXPECT_EQ(ComObjectCount::living, objects) << failures;
        EXPECT_EQ(livingBstrs(), texts) << failures;
        EXPECT_EQ(SafeArray::living(), arrays) << failures;
    }
    // Each of the 16 properties can allocate a display name and a description, which makes 32
    // strings before any value is read or edited.
    EXPECT_GT(failures, 2 * static_cast<int>(std::size(types)));
}
