#pragma once

#include "typeinfo/VyreAttributeTypeInfo.h"

// Which characters a text may have.
enum VyreCharacterRule : std::uint32_t {
    kAnyCharacter = 0,
    kOnlyLetters = 1,
    kOnlyDigits = 2,
    kOnlyLettersAndDigits = 3,
    kNoBlanks = 4
};

// Texts, and atoms, which are shown and typed by their names. The length is checked while reading and validating, the
// characters by `validateValue` alone.
class VyreAttributeTypeInfoString : public VyreAttributeTypeInfo {
    VYRE_TYPE_INFO(VyreAttributeTypeInfoString);
    VYRE_DECLARE_CLASS(VyreAttributeTypeInfoString);

    explicit VyreAttributeTypeInfoString(std::uint32_t characterRule = kAnyCharacter)
        : VyreAttributeTypeInfoString(characterRule, {.editor = kTextEditor, .callback = kEditText}) {}
    // A name that no atom has yet makes a new one.
    bool parseValue(const CString& text, VyreAttribute& value, OxDbObjectId object, CString* message) const override;
    bool validateValue(const VyreAttribute& value, OxDbObjectId object, CString* message,
                       char16_t typed) const override;
    CString formatValue(const VyreAttribute& value, const VyreFormatInfo& format, OxDbDatabase* drawing) const override;
    CString formatValueForObject(const VyreAttribute& value, OxDbObjectId object) const override;
    const VyreEnumMapStatic* getFormatComponentEnumMap() const override {
        return keepMap(kComponentList, {kCaseComponent});
    }
    // The same for all objects: letters stay as they are.
    std::uint32_t getFormatValue(std::uint32_t component, const IVyreAttributeBin*) const override {
        return component == kCaseComponent ? 2449 : 0;
    }

    void setLengthRange(std::uint32_t shortest, std::uint32_t longest) { shortest_ = shortest, longest_ = longest; }
    void getLengthRange(std::uint32_t& shortest, std::uint32_t& longest) const {
        shortest = shortest_, longest = longest_;
    }

protected:
    VyreAttributeTypeInfoString(std::uint32_t characterRule, Traits traits);

private:
    bool hasLength(const CString& text, const VyreAttribute& value, CString* message) const;

    std::uint32_t characterRule_, shortest_ = 0, longest_ = 4096;
};

// Multiline text with its formatting codes. The properties are the text editor's; they are only kept.
class VyreAttributeTypeInfoMTextString : public VyreAttributeTypeInfoString {
    VYRE_TYPE_INFO(VyreAttributeTypeInfoMTextString);

    VyreAttributeTypeInfoMTextString()
        : VyreAttributeTypeInfoString(kAnyCharacter, {.editor = kDialogEditor, .callback = kEditMText}) {}
    CString formatValueText(const VyreAttribute& value, const VyreFormatInfo& format,
                            OxDbDatabase* drawing) const override {
        return formatValue(value, format, drawing);
    }

#define VYRE_TEXT_PROPERTY(number, Type, initialValue) \
public:                                                \
    virtual void setTextProperty##number(Type value) { \
        textProperty##number##_ = value;               \
    }                                                  \
    virtual Type getTextProperty##number() const {     \
        return textProperty##number##_;                \
    }                                                  \
                                                       \
private:                                               \
    Type textProperty##number##_ = initialValue;

    VYRE_TEXT_PROPERTY(1, std::uint32_t, 0)
    VYRE_TEXT_PROPERTY(2, std::uint16_t, 256)
    VYRE_TEXT_PROPERTY(3, std::uint16_t, 256)
    VYRE_TEXT_PROPERTY(4, std::uint16_t, 7)
    VYRE_TEXT_PROPERTY(5, std::uint32_t, 0)
    VYRE_TEXT_PROPERTY(6, std::uint32_t, 0)
    VYRE_TEXT_PROPERTY(7, std::uint32_t, 0)
    VYRE_TEXT_PROPERTY(8, std::uint32_t, 0)
    VYRE_TEXT_PROPERTY(9, std::uint32_t, 0)
    VYRE_TEXT_PROPERTY(10, std::uint32_t, 0)
    VYRE_TEXT_PROPERTY(11, std::uint32_t, 0)
    VYRE_TEXT_PROPERTY(12, std::uint8_t, 0)
#undef VYRE_TEXT_PROPERTY

public:
    void assignTextProperty1(const std::uint32_t& value) {
        textProperty1_ = value;
    }
};

// Names that the host takes, of 1 to 128 characters.
class VyreAttributeTypeInfoObjectNameString : public VyreAttributeTypeInfoString {
    VYRE_TYPE_INFO(VyreAttributeTypeInfoObjectNameString);

    VyreAttributeTypeInfoObjectNameString() { setLengthRange(1, 128); }
    bool parseValue(const CString& text, VyreAttribute& value, OxDbObjectId object, CString* message) const override;
    bool validateValue(const VyreAttribute& value, OxDbObjectId object, CString* message,
                       char16_t typed) const override;
    static bool isValidObjectName(const CString& name);
};

// Templates of names, such as "Road <[Next Counter]>".
template <VyreHostCallbackIndex callback>
class VyreNameTemplateTypeInfo : public VyreAttributeTypeInfoString {
public:
    VyreNameTemplateTypeInfo()
        : VyreAttributeTypeInfoString(kAnyCharacter, {.editor = kDialogEditor, .callback = callback}) {}
    // A template word of its own, unlike `duplicate`.
    VyreNameTemplateTypeInfo(const VyreNameTemplateTypeInfo& other) : VyreAttributeTypeInfoString(other) {}
    std::unique_ptr<VyreAttributeTypeInfo> duplicate() const override {
        auto copy = std::make_unique<VyreNameTemplateTypeInfo>(*this);
        copy->templateWord_ = templateWord_;
        return copy;
    }

    // Of the template's editor; only kept.
    const std::uint32_t& templateWord() const { return templateWord_; }
    void setTemplateWord(const std::uint32_t& word) { templateWord_ = word; }

protected:
    std::uint64_t objectSize() const override { return sizeof *this; }

private:
    std::uint32_t templateWord_ = 0;
};
using VyreAttributeTypeInfoNameTemplateString = VyreNameTemplateTypeInfo<kEditNameTemplate>;
using VyreAttributeTypeInfoNameTemplateNoFormatString = VyreNameTemplateTypeInfo<kEditNameTemplateWithoutFormat>;

// A hatch pattern and how it is drawn. The numbers are the pattern editor's.
struct VyreHatchPatternData {
    CString name;
    double reals[3] = {};
    std::int32_t integers[3] = {};
};

// The value is the text of a whole record; users see the pattern's name and choose another in a dialog.
class VyreAttributeTypeInfoHatchPattern : public VyreAttributeTypeInfoString {
    VYRE_TYPE_INFO(VyreAttributeTypeInfoHatchPattern);

    explicit VyreAttributeTypeInfoHatchPattern(std::uint32_t characterRule = kAnyCharacter);
    bool parseValue(const CString&, VyreAttribute&, OxDbObjectId, CString*) const override { return false; }
    CString formatValue(const VyreAttribute& value, const VyreFormatInfo&, OxDbDatabase*) const override {
        return formatValueForObject(value, OxDbObjectId());
    }
    CString formatValueForObject(const VyreAttribute& value, OxDbObjectId object) const override;
    // The text to store.
    virtual void formatPatternText(const VyreHatchPatternData& pattern, CString& text) const;
};

// A station as it was shown.
class VyreAttributeTypeInfoStationFormatted : public VyreAttributeTypeInfoString {
    VYRE_TYPE_INFO(VyreAttributeTypeInfoStationFormatted);

    VyreAttributeTypeInfoStationFormatted() : VyreAttributeTypeInfoString(kNoBlanks) {}
    const VyreEnumMapStatic* getFormatComponentEnumMap() const override { return nullptr; }
};

// Always ten asterisks. The value itself is plain text: keep it out of logs and exports.
class VyreAttributeTypeInfoPasswordString : public VyreAttributeTypeInfoString {
    VYRE_TYPE_INFO(VyreAttributeTypeInfoPasswordString);

    CString formatValue(const VyreAttribute&, const VyreFormatInfo&, OxDbDatabase*) const override {
        return u"**********";
    }
};

// Several values, each shown by its own type info. They can't be typed.
class VyreAttributeTypeInfoAttributeVector : public VyreAttributeTypeInfoString {
    VYRE_TYPE_INFO(VyreAttributeTypeInfoAttributeVector);

    bool parseValue(const CString&, VyreAttribute&, OxDbObjectId, CString*) const override { return false; }
    bool validateValue(const VyreAttribute&, OxDbObjectId, CString*, char16_t) const override { return false; }
    // With the drawing's own settings.
    CString formatValue(const VyreAttribute& value, const VyreFormatInfo& format, OxDbDatabase* drawing) const override;
    CString formatValueForObject(const VyreAttribute& value, OxDbObjectId object) const override;
};

// Files are chosen in a dialog, whose own words are only kept.
class VyreAttributeTypeInfoFileName : public VyreAttributeTypeInfoString {
    VYRE_TYPE_INFO(VyreAttributeTypeInfoFileName);

    VyreAttributeTypeInfoFileName()
        : VyreAttributeTypeInfoString(kAnyCharacter, {.editor = kDialogEditor, .callback = kChooseFile}) {}
    const std::uint32_t& fileWord() const { return fileWord_; }
    void setFileWord(const std::uint32_t& word) { fileWord_ = word; }
    const std::uint64_t& fileData() const { return fileData_; }
    void setFileData(const std::uint64_t& data) { fileData_ = data; }

private:
    std::uint32_t fileWord_ = 0;
    std::uint64_t fileData_ = 0;
};

class VyreAttributeTypeInfoDesignStandardFile : public VyreAttributeTypeInfoString {
    VYRE_TYPE_INFO(VyreAttributeTypeInfoDesignStandardFile);

    VyreAttributeTypeInfoDesignStandardFile()
        : VyreAttributeTypeInfoString(kAnyCharacter, {.editor = kDialogEditor, .callback = kChooseDesignStandardFile}) {
        setMessageId(21210);
    }
    const std::uint32_t& fileWord() const { return fileWord_; }
    void setFileWord(const std::uint32_t& word) { fileWord_ = word; }

private:
    std::uint32_t fileWord_ = 0;
};
