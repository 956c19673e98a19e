#pragma once

#include "Utils/EditorClassIds.h"
#include "dbobject/VyreDbBridgeImpl.h"
#include "editor/PropertyPalette.h"
#include "frame/base/VyreBaseServices.h"
#include "properties/VyreAttrPropertySource.h"
#include "properties/VyreFeatureParameter.h"
#include "support/DrawingTest.h"
#include "support/PrintText.h"
#include "typeinfo/VyreAttributeTypeInfo.h"

// An entity whose properties a test can choose: `shown` lists its attributes, and `parameters` its feature parameters.
class Post : public VyreDbBridgeImpl<VyreDbEntity, VyreImpEnt> {
    VYRE_DECLARE_CLASS(Post);

    void getAttributeIds(KivULongList& ids, const Key&) const override {
        for (const std::uint32_t id : shown) ids.add_tail(id);
    }
    void getFeatureParameters(std::vector<VyreFeatureParameter>& list) const override { list = parameters; }

    // If `isFinished` is set, all attributes are read-only.
    VyreAttributeTypeInfo* getTypeInfoCopy(std::uint32_t id) const override {
        VyreAttributeTypeInfo* const copy = VyreDbEntity::getTypeInfoCopy(id);
        if (isFinished) copy->setReadOnly(true);
        return copy;
    }

    static inline bool isFinished = false;
    static inline std::vector<std::uint32_t> shown;
    static inline std::vector<VyreFeatureParameter> parameters;
};

// A test with a palette and a drawing that contains one `Post`. The destructor checks that no COM objects, strings or
// arrays are left.
class PaletteTest : public DrawingTest {
protected:
    PaletteTest() {
        Post::rxInit();
        VyreAttrPropertySource::registerForClass(Post::desc(), u"Posts");
        setUiModuleLoaded(true);
        getVyreBaseServices()->setHook([](const char16_t* text, const char16_t*, std::uint32_t) {
            message = text;
            return std::uint32_t{1};
        });
        message.Empty();
        id = add(new Post);
    }
    ~PaletteTest() override {
        palette.close();
        getVyreBaseServices()->setPropertyValuesAsText(false);
        getVyreBaseServices()->setHook(nullptr);
        setUiModuleLoaded(false);
        VyreAttrPropertySource::unregisterForClass(Post::desc());
        Post::isFinished = false;
        Post::shown.clear();
        Post::parameters.clear();
        EXPECT_EQ(ComObjectCount::living, livingObjects_);
        EXPECT_EQ(livingBstrs(), livingTexts_);
        EXPECT_EQ(SafeArray::living(), livingArrays_);
    }

    static void store(OxDbObjectId post, const VyreAttribute& attribute) {
        const SmartObject<Post> opened(post, OxDb::kForWrite);
        EXPECT_TRUE(opened->setAttribute(attribute));
    }
    template <class T>
    void store(std::uint32_t attributeId, const std::type_identity_t<T>& value) {
        VyreAttribute attribute(attributeId);
        attribute.setValue<T>(value);
        store(id, attribute);
    }
    void show(std::vector<std::uint32_t> ids) {
        Post::shown = std::move(ids);
        palette.select(std::vector{id});
    }
    const PropertyPalette::Row& onlyRow() const { return palette.rows().at(0); }

    static inline CString message;
    PropertyPalette palette;
    OxDbObjectId id;

private:
    // How many COM objects, strings and arrays exist at the start of the test, including those of the palette.
    const int livingObjects_ = ComObjectCount::living, livingTexts_ = livingBstrs(),
              livingArrays_ = SafeArray::living();
};

template <class T>
OwnedVariant variantOf(VARTYPE type, T VARIANT::*member, std::type_identity_t<T> value) {
    OwnedVariant made;
    made.out()->vt = type;
    VARIANT copy = *made;
    copy.*member = value;
    *made.out() = copy;
    return made;
}
