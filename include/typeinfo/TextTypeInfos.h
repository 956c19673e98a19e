#pragma once

#include "typeinfo/VyreAttributeTypeInfo.h"

// The characters that a string can contain.
enum VyreCharacterRule : std::uint32_t {
    kAnyCharacter = 0,
    kOnlyLetters = 1,
    kOnlyDigits = 2,
    kOnlyLettersAndDigits = 3,
    kNoBlanks = 4
};

// Strings, and atoms, which are shown and typed by their names. The length is checked when text is read and when a
// value is validated, but the characters are only checked by `validateValue`.
class VyreAttributeTypeInfoString : public VyreAttributeTypeInfo {
    VYRE_TYPE_INFO(VyreAttributeTypeInfoString);
    VYRE_DECLARE_CLASS(VyreAttributeTypeInfoString);

    explicit VyreAttributeTypeInfoString(std::uint32_t characterRule = kAnyCharacter)
        : VyreAttributeTypeInfoString(characterRule, {.editor = kTextEditor, .callback = kEditText}) {}
    // If the attribute is an atom and there is no atom with this name, creates one.
    bool parseValue(const CString& text, VyreAttribute& value, OxDbObjectId object, CString* message) const override;
    bool validateValue(const VyreAttribute& value, OxDbObjectId object, CString* message,
                       char16_t typed) const override;
    CString formatValue(const VyreAttribute& value, const VyreFormatInfo& format, OxDbDatabase* drawing) const override;
    CString formatValueForObject(const VyreAttribute& value, OxDbObjectId object) const override;
    const VyreEnumMapStatic* getFormatComponentEnumMap() const override {
        return cachedMap(kComponentList, {kCaseComponent});
    }
    // The format is the same for all objects: upper and lower case are left unchanged.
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

// Multiline text with formatting codes. The numbered properties belong to the text editor: the type info stores them,
// but doesn't use them.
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

// Names of 1 to 128 characters, all of which the host must allow in names.
class VyreAttributeTypeInfoObjectNameString : public VyreAttributeTypeInfoString {
    VYRE_TYPE_INFO(VyreAttributeTypeInfoObjectNameString);

    VyreAttributeTypeInfoObjectNameString() { setLengthRange(1, 128); }
    bool parseValue(const CString& text, VyreAttribute& value, OxDbObjectId object, CString* message) const override;
    bool validateValue(const VyreAttribute& value, OxDbObjectId object, CString* message,
                       char16_t typed) const override;
    static bool isValidObjectName(const CString& name);
};

// Templates for names, such as "Road <[Next Counter]>".
template <VyreHostCallbackIndex callback>
class VyreNameTemplateTypeInfo : public VyreAttributeTypeInfoString {
public:
    VyreNameTemplateTypeInfo()
        : VyreAttributeTypeInfoString(kAnyCharacter, {.editor = kDialogEditor, .callback = callback}) {}
    // The copy doesn't get the `templateWord`, unlike a copy made by `duplicate`.
    VyreNameTemplateTypeInfo(const VyreNameTemplateTypeInfo& other) : VyreAttributeTypeInfoString(other) {}
    std::unique_ptr<VyreAttributeTypeInfo> duplicate() const override {
        auto copy = std::make_unique<VyreNameTemplateTypeInfo>(*this);
        copy->templateWord_ = templateWord_;
        return copy;
    }

    // A number that belongs to the template editor. The type info stores it, but doesn't use it.
    const std::uint32_t& templateWord() const { return templateWord_; }
    void setTemplateWord(const std::uint32_t& word) { templateWord_ = word; }

protected:
    std::uint64_t objectSize() const override { return sizeof *this; }

private:
    std::uint32_t templateWord_ = 0;
};
using VyreAttributeTypeInfoNameTemplateString = VyreNameTemplateTypeInfo<kEditNameTemplate>;
using VyreAttributeTypeInfoNameTemplateNoFormatString = VyreNameTemplateTypeInfo<kEditNameTemplateWithoutFormat>;

// A hatch pattern and the way it is drawn. The meaning of the numbers is only known to the pattern editor.
struct VyreHatchPatternData {
    CString name;
    double reals[3] = {};
    std::int32_t integers[3] = {};
};

// The attribute contains the whole VyreHatchPatternData as text. Users see the name of the pattern, and choose another
// pattern in a dialog.
class VyreAttributeTypeInfoHatchPattern : public VyreAttributeTypeInfoString {
    VYRE_TYPE_INFO(VyreAttributeTypeInfoHatchPattern);

    explicit VyreAttributeTypeInfoHatchPattern(std::uint32_t characterRule = kAnyCharacter);
    bool parseValue(const CString&, VyreAttribute&, OxDbObjectId, CString*) const override { return false; }
    CString formatValue(const VyreAttribute& value, const VyreFormatInfo&, OxDbDatabase*) const override {
        return formatValueForObject(value, OxDbObjectId());
    }
    CString formatValueForObject(const VyreAttribute& value, OxDbObjectId object) const override;
    // Gets the text to store in the attribute.
    virtual void formatPatternText(const VyreHatchPatternData& pattern, CString& text) const;
};

// A station that is stored as formatted text.
class VyreAttributeTypeInfoStationFormatted : public VyreAttributeTypeInfoString {
    VYRE_TYPE_INFO(VyreAttributeTypeInfoStationFormatted);

    VyreAttributeTypeInfoStationFormatted() : VyreAttributeTypeInfoString(kNoBlanks) {}
    const VyreEnumMapStatic* getFormatComponentEnumMap() const override { return nullptr; }
};

// Always shown as ten asterisks. The value itself is plain text, so keep it out of logs and exports.
class VyreAttributeTypeInfoPasswordString : public VyreAttributeTypeInfoString {
    VYRE_TYPE_INFO(VyreAttributeTypeInfoPasswordString);

    CString formatValue(const VyreAttribute&, const VyreFormatInfo&, OxDbDatabase*) const override {
        return u"**********";
    }
};

// Several values, each shown by its own type info. Users can't type them.
class VyreAttributeTypeInfoAttributeVector : public VyreAttributeTypeInfoString {
    VYRE_TYPE_INFO(VyreAttributeTypeInfoAttributeVector);

    bool parseValue(const CString&, VyreAttribute&, OxDbObjectId, CString*) const override { return false; }
    bool validateValue(const VyreAttribute&, OxDbObjectId, CString*, char16_t) const override { return false; }
    // Uses the settings of the drawing.
    CString formatValue(const VyreAttribute& value, const VyreFormatInfo& format, OxDbDatabase* drawing) const override;
    CString formatValueForObject(const VyreAttribute& value, OxDbObjectId object) const override;
};

// Files, which users choose in a dialog. The type info stores the data of the dialog, but doesn't use them.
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
