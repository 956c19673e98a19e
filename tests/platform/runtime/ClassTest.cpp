/*
 * Checks how classes are registered at run time, linked to their parents, deleted and registered
 * again, and how overrules, extensions, clones and casts depend on that. Classes are found by name
 * in a registry shared by the whole process. The fixture ends the runtime after each test, because
 * the tests register the same names with different data. Shape is the C++ side of these classes
 * and looks up its class by name whenever it is asked.
 */
#include <gtest/gtest.h>

#include <variant>

#include "runtime/HostAbort.h"
#include "runtime/HostRuntime.h"
#include "runtime/OxRxDictionary.h"
#include "runtime/OxRxOverrule.h"
#include "runtime/OxRxService.h"

namespace {

// An object whose class is looked up by `name` on each call, so nothing is kept that could outlive
// a deleted class. Changing `name` makes an object act as one of another registered class, which
// the test of extensions uses to get a "Square".
class Shape : public OxRxObject {
public:
    OxRxClass* isA() const override { return oxrxFindOxRxClass(name); }
    Quarn::ErrorStatus copyFrom(const OxRxObject* other) override {
        // A null pointer also gives null here, so it is refused with the same error as an object
        // of another type.
        const auto* shape = dynamic_cast<const Shape*>(other);
        if (!shape) return Quarn::eWrongObjectType;
        sides = shape->sides;
        return Quarn::eOk;
    }
    static OxRxClass* desc() { return oxrxFindOxRxClass(u"Shape"); }

    const char16_t* name = u"Shape";
    int sides = 0;
};

// Each test begins and ends with an empty host. `oxrx_abort` throws an exception.
class ClassTest : public testing::Test {
protected:
    ClassTest() { setHostAbortHandler(throwHostAborted); }
    ~ClassTest() override {
        // Removes the classes of the test. The next one could otherwise register "Shape" with
        // other data and abort with "Class mismatch".
        endRuntime();
        setHostAbortHandler(nullptr);
    }
};

}  // namespace

TEST_F(ClassTest, ClassCanBeRegisteredBeforeItsParent) {
    // The parent "Shape" is still unknown, so the new class waits without one and is reported as
    // such until "Shape" is registered.
    OxRxClass* square = newOxRxClass(u"Square", u"Shape");
    EXPECT_EQ(oxrxClassWithoutParent(), square);
    OxRxClass* shape = newOxRxClass(u"Shape", u"OxRxObject");

    EXPECT_EQ(square->myParent(), shape);
    EXPECT_EQ(oxrxClassWithoutParent(), nullptr);
    EXPECT_TRUE(square->isDerivedFrom(OxRxObject::desc()));
    EXPECT_TRUE(square->isDerivedFrom(square));
    EXPECT_FALSE(square->isDerivedFrom(nullptr));
    EXPECT_FALSE(shape->isDerivedFrom(square));
}

TEST_F(ClassTest, NameCanOnlyBeRegisteredOnce) {
    OxRxClass* shape = newOxRxClass(u"Shape", u"OxRxObject", 1214, oxrxCreate<Shape>);
    // Registering the same data again is allowed and gives the existing class.
    EXPECT_EQ(newOxRxClass(u"Shape", u"OxRxObject", 1214, oxrxCreate<Shape>), shape);
    // A class can't be its own parent. It is refused with null and leaves no entry behind.
    EXPECT_EQ(newOxRxClass(u"Own", u"Own"), nullptr);
    EXPECT_EQ(oxrxFindOxRxClass(u"Own"), nullptr);
    try {
        // The name exists with another parent, so the host aborts. The handler set by the fixture
        // turns this into an exception that the test can catch.
        newOxRxClass(u"Shape", u"OxRxService", 1214, oxrxCreate<Shape>);
        FAIL();
    } catch (const HostAborted& abort) {
        EXPECT_EQ(abort.text, u"Class mismatch");
    }
}

TEST_F(ClassTest, ClassKeepsItsAddressWhenRegisteredAgain) {
    struct Overrule : OxRxOverrule {
        bool isApplicable(const OxRxObject*) const override { return true; }
    } overrule;
    const OxRxClass* root = OxRxObject::desc();
    OxRxClass* shape = newOxRxClass(u"Shape", u"OxRxObject", 25, 0, 0x37D, nullptr, u"SHAPE", u"Draw|a drawing aid");
    OxRxOverrule::addOverrule(shape, &overrule);
    // Deleting the class also drops its overrules. The overrule itself is a local variable and is
    // not touched.
    deleteOxRxClass(shape);
    EXPECT_FALSE(OxRxOverrule::areThereAny());
    EXPECT_EQ(oxrxFindOxRxClass(u"Shape"), nullptr);
    // A different parent is no mismatch now, since the class was deleted. Its address must stay
    // the same, but the old DXF name and proxy flags must be gone.
    EXPECT_EQ(newOxRxClass(u"Shape", u"OxRxService"), shape);
    EXPECT_EQ(shape->dxfName(), nullptr);
    EXPECT_EQ(shape->proxyFlags(), 0u);

    // Ending the runtime removes the classes of the test, while the host's own class is still
    // found at its old address.
    endRuntime();
    EXPECT_EQ(oxrxFindOxRxClass(u"Shape"), nullptr);
    EXPECT_EQ(oxrxFindOxRxClass(u"OxRxObject"), root);
}

// A module may delete an overrule without removing it, and another module's overrule may get the same address.
TEST_F(ClassTest, OverruleIsListedWithItsCurrentClass) {
    struct Freed : OxRxOverrule {
        bool isApplicable(const OxRxObject*) const override { return true; }
    };
    struct Next : Freed {};
    // The alternatives of a variant share the same storage, so the second overrule is certain to
    // get the address of the first. Emplacing it destroys the first without removing it from the
    // class.
    std::variant<Freed, Next> place;
    OxRxClass* const shape = newOxRxClass(u"Shape", u"OxRxObject");
    OxRxOverrule::addOverrule(shape, &place.emplace<Freed>());
    OxRxOverrule::addOverrule(shape, &place.emplace<Next>());
    // The same address is listed once, with the type of the object that lives there now.
    ASSERT_EQ(shape->overrules.size(), 1u);
    EXPECT_EQ(*shape->overrules[0].type, typeid(Next));
    // Takes the overrule off the list before `place` goes out of scope.
    deleteOxRxClass(shape);
}

TEST_F(ClassTest, NearestExtensionIsFound) {
    OxRxClass* shape = newOxRxClass(u"Shape", u"OxRxObject");
    OxRxClass* square = newOxRxClass(u"Square", u"Shape");
    OxRxClass* protocol = newOxRxClass(u"Protocol", u"OxRxObject");
    Shape far, near, object;
    object.name = u"Square";

    EXPECT_EQ(shape->addX(protocol, &far), nullptr);
    // Square has no extension of its own yet, so the search goes on to its parent and finds `far`.
    EXPECT_EQ(square->queryX(protocol), &far);
    // From here on `near` hides `far`, but only for Square. Removing it below makes `far` visible
    // again.
    EXPECT_EQ(square->addX(protocol, &near), nullptr);
    EXPECT_EQ(object.queryX(protocol), &near);
    EXPECT_EQ(shape->queryX(protocol), &far);
    EXPECT_EQ(square->delX(protocol), &near);
    EXPECT_EQ(object.queryX(protocol), &far);
    EXPECT_EQ(object.queryX(shape), nullptr);
}

TEST_F(ClassTest, CloneCopiesContentAndCastChecksBothTypes) {
    newOxRxClass(u"Shape", u"OxRxObject", 0, oxrxCreate<Shape>);
    Shape shape;
    shape.sides = 5;
    // Works only because the class was registered with a create function. The number of sides gets
    // into the new object through copyFrom.
    const std::unique_ptr<OxRxObject> copy(shape.clone());
    ASSERT_NE(oxrxCast<Shape>(copy.get()), nullptr);
    EXPECT_EQ(oxrxCast<Shape>(copy.get())->sides, 5);

    // Registered below Shape, but not derived from it in C++.
    struct Pretender : OxRxObject {
        // The first call registers the class. Later calls pass the same data and so get the same
        // class back.
        OxRxClass* isA() const override { return newOxRxClass(u"Pretender", u"Shape"); }
    } pretender;
    EXPECT_TRUE(pretender.isKindOf(Shape::desc()));
    // The registered classes alone would allow this cast, as the line before shows. The C++ type
    // must match too, since using a Pretender as a Shape would read members it doesn't have.
    EXPECT_EQ(oxrxCast<Shape>(static_cast<OxRxObject*>(&pretender)), nullptr);
    // Pretender is registered without a create function, so there is nothing to make the copy
    // with.
    EXPECT_EQ(pretender.clone(), nullptr);
}
