#pragma once

#include "typeinfo/VyreAttributeTypeInfo.h"

// True or false, shown as one of two words in the user's language. The words are the names of two atoms. Users can type
// either word in upper or lower case. They can also type a number: 0 is false, any other number is true.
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
    // The range consists of the two words. They are given as atoms, which must differ.
    bool setRangeFromAttributes(const VyreAttribute& falseWord, const VyreAttribute& trueWord, const bool*,
                                const bool*) override;
    // Gets the attribute values for false and true, not the words that stand for them.
    bool getRangeAsAttributes(VyreAttribute& falseValue, VyreAttribute& trueValue, bool*, bool*) const override;

    // Ids of attributes that are linked to this attribute. The type info only stores them for other modules.
    virtual void setLinkedAttributeIds(const KivULongList& ids) { linkedIds_ = ids; }
    virtual KivULongList& getLinkedAttributeIds() { return linkedIds_; }

    void setBoolStrings(std::uint32_t trueAtom, std::uint32_t falseAtom);
    // Return null if the enum map has been replaced by one that doesn't have two words.
    const char16_t* getTrueString() const;
    const char16_t* getFalseString() const;

protected:
    // Uses the atoms that have these two strings as their names. Creates them if necessary.
    void setBoolTexts(std::uint32_t trueTextId, std::uint32_t falseTextId);
    std::uint64_t ownMemory() const override;

private:
    KivULongList linkedIds_;
};

// Type infos with other words, which are given by the ids of atoms or of strings in the module.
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

// Returns the type info for a code: 1 yes or no, 2 tag or label, 3 spline or straight, 4 stacked text, 5 enabled or
// disabled, 6 on or off, 7 left or right, 8 fractional or decimal, 9 incurve or outcurve. Any other code stands for
// true or false.
std::unique_ptr<VyreAttributeTypeInfo> createBoolTypeInfo(std::uint32_t kindCode);
