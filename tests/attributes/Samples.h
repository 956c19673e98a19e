/*
 * Builds attributes for the tests and carries them to lines of text and back. `plain`, `owning`,
 * `text` and `expression` make an attribute; `filed` records what it writes, and `attributeOf`
 * plays such lines to a new one. Both expect success, so a test of an error needs `Replay`.
 */
#pragma once

#include <gtest/gtest.h>

#include <ostream>

#include "attributes/AttributeExpr.h"
#include "attributes/VyreAttributeBin.h"
#include "filers/DwgPlayer.h"
#include "filers/DwgRecorder.h"
#include "support/PrintText.h"

// An expression with a fixed result, as content for attributes.
class FixedExpression : public VyreAttribute::Expr {
public:
    OXRX_DECLARE_MEMBERS(FixedExpression);

    explicit FixedExpression(double value = 0, bool fails = false) : value(value), fails(fails) { ++alive; }
    FixedExpression(const FixedExpression& other) : Expr(other), value(other.value), fails(other.fails) { ++alive; }
    ~FixedExpression() override { --alive; }

    FixedExpression* clone() const override { return new FixedExpression(*this); }
    // Ignores its operand: the value and the failure stay as they are.
    Expr& operator=(const Expr&) override { return *this; }
    // Only the value is filed. `fails` keeps what the constructor has set.
    Quarn::ErrorStatus dwgIn(OxDbDwgFiler* filer, const int&) override { return filer->readDouble(value); }
    Quarn::ErrorStatus dwgOut(OxDbDwgFiler* filer, const int&) const override { return filer->writeDouble(value); }
    bool evaluate(IVyreAttributeBin*, const VyreAttributeTableKey&) override { return !fails; }
    // Sets the result even on failure, so the caller must go by the return value.
    bool getValue(double& result) const override {
        result = value;
        return !fails;
    }
    void invalidate() override { fails = true; }
    void getError(Error& error) const override { error = {}; }

    double value;
    bool fails;
    // Raised by both constructors and lowered by the destructor. If it is the same before and
    // after a test, all copies were deleted.
    static inline int alive = 0;
};

// The type can't be deduced and must be named by the caller. That way `plain<double>(id, 2)`
// stores a double and not an int.
template <class T>
VyreAttribute plain(std::uint32_t id, const std::type_identity_t<T>& value) {
    VyreAttribute attribute(id);
    attribute.setValue<T>(value);
    return attribute;
}
// Fills the object that the attribute already holds for its id instead of setting a pointer. `T`
// must therefore be the content type of that kind.
template <class T>
VyreAttribute owning(std::uint32_t id, const std::type_identity_t<T>& value) {
    VyreAttribute attribute(id);
    *attribute.value<T*>() = value;
    return attribute;
}
inline VyreAttribute text(std::uint32_t id, const char16_t* value) {
    VyreAttribute attribute(id);
    EXPECT_EQ(attribute.setString(value), Quarn::eOk);
    return attribute;
}
inline VyreAttribute expression(std::uint32_t id, double value, bool fails = false) {
    return plain<VyreAttribute::Expr*>(id, new FixedExpression(value, fails));
}
template <class List>
List listOf(std::initializer_list<std::uint32_t> values) {
    List list;
    for (const auto value : values) list.add_tail(value);
    return list;
}

// Returns the fields that `write` writes, one on each line.
template <class Write>
std::string filedBy(Write&& write, OxDbDwgFiler::Type type = OxDbDwgFiler::kFileFiler) {
    DwgRecord record;
    DwgRecorder filer(record, type);
    EXPECT_EQ(write(&filer), Quarn::eOk);
    return record.toText();
}
inline std::string filed(const VyreAttribute& attribute, int version,
                         OxDbDwgFiler::Type type = OxDbDwgFiler::kFileFiler) {
    return filedBy([&](OxDbDwgFiler* filer) { return attribute.dwgOut(filer, version); }, type);
}

// Converts such lines to a record and reads it.
struct Replay {
    explicit Replay(const std::string& lines, OxDbDwgFiler::Type type = OxDbDwgFiler::kFileFiler)
        : record(DwgRecord::fromText(lines).value()), filer(record, type) {}
    // Must stay before `filer`, which is built from it: members are initialized in the order of
    // declaration.
    DwgRecord record;
    DwgPlayer filer;
};
inline VyreAttribute attributeOf(const std::string& lines, int version,
                                 OxDbDwgFiler::Type type = OxDbDwgFiler::kFileFiler) {
    Replay replay(lines, type);
    VyreAttribute attribute;
    EXPECT_EQ(attribute.dwgIn(&replay.filer, version), Quarn::eOk) << lines;
    // Fields left over would mean that whatever follows in a file is read from the wrong place.
    EXPECT_EQ(replay.filer.remaining(), 0u) << lines;
    return attribute;
}
