#pragma once

#include "typeinfo/VyreAttributeTypeInfo.h"

// True or false, shown as one of two words, such as "Yes" and "No". The words are the translated names of two atoms
// (VyreAtom). Users can type either word in upper or lower case. They can also type a number: 0 is false, any other
// number is true.
class VyreAttributeTypeInfoBool : public VyreAttributeTypeInfo {
    VYRE_TYPE_INFO(VyreAttributeTypeInfoBool);
    VYRE_DECLARE_CLASS(VyreAttributeTypeInfoBool);

    VyreAttributeTypeInfoBool();
    bool parseValue(const CString& text, VyreAttribute& value, OxDbObjectId object, CString* message) const override;
    bool validateValue(const VyreAttribute& value, OxDbObjectId object, CString* message,
                       char16_t typed) const override;
    CString formatValue(const VyreAttribute& value, const VyreFormatInfo&, OxDbDatabase*) const override {
        return formatValueForObject(value, OxDbObjectId());
    }
    CString formatValueForObject(const VyreAttribute& value, OxDbObjectId object) const override;
    // Sets the words for false and true. Each attribute must contain an atom whose name is the word. Returns false if
    // the atoms are the same.
    bool setRangeFromAttributes(const VyreAttribute& falseWord, const VyreAttribute& trueWord, const bool*,
                                const bool*) override;
    // Sets the two attributes to the values false and true. This function doesn't return the words for these values.
    bool getRangeAsAttributes(VyreAttribute& falseValue, VyreAttribute& trueValue, bool*, bool*) const override;

    // A list of attribute ids that other modules can store here. This class doesn't use the list.
    virtual void setLinkedAttributeIds(const KivULongList& ids) { linkedIds_ = ids; }
    virtual KivULongList& getLinkedAttributeIds() { return linkedIds_; }

    void setBoolStrings(std::uint32_t trueAtom, std::uint32_t falseAtom);
    // Return null if `setEnumMap` has replaced the two words by another list of choices.
    const char16_t* getTrueString() const;
    const char16_t* getFalseString() const;

protected:
    // Sets the words to two strings from the resource module. Creates the atoms with these names if they don't exist.
    void setBoolTexts(std::uint32_t trueTextId, std::uint32_t falseTextId);
    std::uint64_t ownMemory() const override;

private:
    KivULongList linkedIds_;
};

// Type infos with other words than "True" and "False". `trueWord` and `falseWord` are the ids of two atoms or, for
// `VyreWordSource::Text`, of two strings in the resource module.
enum class VyreWordSource { Atom, Text };
template <VyreWordSource by, std::uint32_t trueWord, std::uint32_t falseWord>
class VyreBoolTypeInfo : public VyreAttributeTypeInfoBool {
    VYRE_TYPE_INFO(VyreBoolTypeInfo);

    VyreBoolTypeInfo() {
        if constexpr (by == VyreWordSource::Atom)
            setBoolStrings(trueWord, falseWord);
        else
            setBoolTexts(trueWord, falseWord);
    }
};
// clang-format off
using VyreAttributeTypeInfoBoolNoYes                 = VyreBoolTypeInfo<VyreWordSource::Atom, 3754, 3755>;
using VyreAttributeTypeInfoBoolDisabledEnabled       = VyreBoolTypeInfo<VyreWordSource::Atom, 3756, 3757>;
using VyreAttributeTypeInfoBoolOffOn                 = VyreBoolTypeInfo<VyreWordSource::Atom, 3758, 3759>;
using VyreAttributeTypeInfoBoolRightLeft             = VyreBoolTypeInfo<VyreWordSource::Atom, 3760, 3761>;
using VyreAttributeTypeInfoBoolDecimalFractional     = VyreBoolTypeInfo<VyreWordSource::Text, 20717, 20488>;
using VyreAttributeTypeInfoBoolInOutCurve            = VyreBoolTypeInfo<VyreWordSource::Text, 19577, 19578>;
using VyreAttributeTypeInfoBoolStackedText           = VyreBoolTypeInfo<VyreWordSource::Text, 20693, 20692>;
using VyreAttributeTypeInfoBoolStraightSpline        = VyreBoolTypeInfo<VyreWordSource::Text, 20694, 20695>;
using VyreAttributeTypeInfoBoolLabelTag              = VyreBoolTypeInfo<VyreWordSource::Text, 20192, 19924>;
using VyreAttributeTypeInfoBoolClockwise             = VyreBoolTypeInfo<VyreWordSource::Text, 21074, 21075>;
using VyreAttributeTypeInfoBoolGreaterThan180        = VyreBoolTypeInfo<VyreWordSource::Text, 21418, 21419>;
using VyreAttributeTypeInfoBoolSpiralByLengthOrAValue = VyreBoolTypeInfo<VyreWordSource::Text, 21416, 21417>;
using VyreAttributeTypeInfoBoolAutomaticUserSpecified = VyreBoolTypeInfo<VyreWordSource::Text, 21119, 20463>;
using VyreAttributeTypeInfoBoolNewAddToExisting      = VyreBoolTypeInfo<VyreWordSource::Text, 19540, 20982>;
using VyreAttributeTypeInfoBoolUpdateMode            = VyreBoolTypeInfo<VyreWordSource::Text, 21438, 21439>;
// clang-format on

// Creates a type info for other modules, which identify the two words by a code: 1 yes or no, 2 tag or label, 3 spline
// or straight, 4 stacked text, 5 enabled or disabled, 6 on or off, 7 left or right, 8 fractional or decimal, 9 incurve
// or outcurve. Any other code stands for true or false.
std::unique_ptr<VyreAttributeTypeInfo> createBoolTypeInfo(std::uint32_t kindCode);
