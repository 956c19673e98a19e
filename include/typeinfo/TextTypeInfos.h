#pragma once

#include "typeinfo/MTextEscape.h"
#include "typeinfo/VyreAttributeTypeInfo.h"

// The characters that a string can contain.
enum VyreCharacterRule : std::uint32_t {
    kAnyCharacter = 0,
    kOnlyLetters = 1,
    kOnlyDigits = 2,
    kOnlyLettersAndDigits = 3,
    kNoBlanks = 4
};

// Strings. The attribute can also contain an atom, which is shown and typed by its name. `parseValue` and
// `validateValue` both check the length, but only `validateValue` checks which characters the string contains.
class VyreAttributeTypeInfoString : public VyreAttributeTypeInfo {
    VYRE_TYPE_INFO(VyreAttributeTypeInfoString);
    VYRE_DECLARE_CLASS(VyreAttributeTypeInfoString);

    explicit VyreAttributeTypeInfoString(std::uint32_t characterRule = kAnyCharacter)
        : VyreAttributeTypeInfoString(characterRule, {.editor = kTextEditor, .callback = kEditText}) {}
    // If the attribute contains an atom and no atom has the typed name, creates an atom with this name.
    bool parseValue(const CString& text, VyreAttribute& value, OxDbObjectId object, CString* message) const override;
    bool validateValue(const VyreAttribute& value, OxDbObjectId object, CString* message,
                       char16_t typed) const override;
    CString formatValue(const VyreAttribute& value, const VyreFormatInfo& format, OxDbDatabase* drawing) const override;
    CString formatValueForObject(const VyreAttribute& value, OxDbObjectId object) const override;
    const VyreEnumMapStatic* getFormatComponentEnumMap() const override {
        return cachedMap(kComponentList, {kCaseComponent});
    }
    // Returns the same format for all objects: upper and lower case are shown as they were typed.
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

// Multiline text with formatting codes. The numbered text properties are data of the text editor. This class stores
// them, but doesn't use them.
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

// Names of objects, with 1 to 128 characters. Characters that the host forbids in names are refused.
class VyreAttributeTypeInfoObjectNameString : public VyreAttributeTypeInfoString {
    VYRE_TYPE_INFO(VyreAttributeTypeInfoObjectNameString);

    VyreAttributeTypeInfoObjectNameString() { setLengthRange(1, 128); }
    bool parseValue(const CString& text, VyreAttribute& value, OxDbObjectId object, CString* message) const override;
    bool validateValue(const VyreAttribute& value, OxDbObjectId object, CString* message,
                       char16_t typed) const override;
    static bool isValidObjectName(const CString& name);
};

// Templates from which names for new objects are made, such as "Road <[Next name counter value]>".
template <VyreHostCallbackIndex callback>
class VyreNameTemplateTypeInfo : public VyreAttributeTypeInfoString {
public:
    VyreNameTemplateTypeInfo()
        : VyreAttributeTypeInfoString(kAnyCharacter, {.editor = kDialogEditor, .callback = callback}) {}
    // Doesn't copy `templateWord`. To copy it too, call `duplicate`.
    VyreNameTemplateTypeInfo(const VyreNameTemplateTypeInfo& other) : VyreAttributeTypeInfoString(other) {}
    std::unique_ptr<VyreAttributeTypeInfo> duplicate() const override {
        auto copy = std::make_unique<VyreNameTemplateTypeInfo>(*this);
        copy->templateWord_ = templateWord_;
        return copy;
    }

    // A number for the template editor. This class stores the number, but doesn't use it.
    const std::uint32_t& templateWord() const { return templateWord_; }
    void setTemplateWord(const std::uint32_t& word) { templateWord_ = word; }

protected:
    std::uint64_t objectSize() const override { return sizeof *this; }

private:
    std::uint32_t templateWord_ = 0;
};
using VyreAttributeTypeInfoNameTemplateString = VyreNameTemplateTypeInfo<kEditNameTemplate>;
using VyreAttributeTypeInfoNameTemplateNoFormatString = VyreNameTemplateTypeInfo<kEditNameTemplateWithoutFormat>;

// A hatch pattern and the way it is drawn. Only the pattern editor knows what the numbers mean.
struct VyreHatchPatternData {
    CString name;
    double reals[3] = {};
    std::int32_t integers[3] = {};
};

// The attribute contains the whole VyreHatchPatternData as text. Users only see the name of the pattern. They choose
// another pattern in a dialog.
class VyreAttributeTypeInfoHatchPattern : public VyreAttributeTypeInfoString {
    VYRE_TYPE_INFO(VyreAttributeTypeInfoHatchPattern);

    explicit VyreAttributeTypeInfoHatchPattern(std::uint32_t characterRule = kAnyCharacter);
    bool parseValue(const CString&, VyreAttribute&, OxDbObjectId, CString*) const override { return false; }
    CString formatValue(const VyreAttribute& value, const VyreFormatInfo&, OxDbDatabase*) const override {
        return formatValueForObject(value, OxDbObjectId());
    }
    CString formatValueForObject(const VyreAttribute& value, OxDbObjectId object) const override;
    // Sets `text` to the text that an attribute stores for this pattern.
    virtual void formatPatternText(const VyreHatchPatternData& pattern, CString& text) const;
};

// A station that is stored as text, such as "1+23.45".
class VyreAttributeTypeInfoStationFormatted : public VyreAttributeTypeInfoString {
    VYRE_TYPE_INFO(VyreAttributeTypeInfoStationFormatted);

    VyreAttributeTypeInfoStationFormatted() : VyreAttributeTypeInfoString(kNoBlanks) {}
    const VyreEnumMapStatic* getFormatComponentEnumMap() const override { return nullptr; }
};

// A password, always shown as ten asterisks. The attribute contains the password in plain text, so keep the value out
// of logs and exports.
class VyreAttributeTypeInfoPasswordString : public VyreAttributeTypeInfoString {
    VYRE_TYPE_INFO(VyreAttributeTypeInfoPasswordString);

    CString formatValue(const VyreAttribute&, const VyreFormatInfo&, OxDbDatabase*) const override {
        return u"**********";
    }
};

// A list of attributes, shown as "a, 5, c". Each attribute is formatted by its own type info. Users can't type such a
// list.
class VyreAttributeTypeInfoAttributeVector : public VyreAttributeTypeInfoString {
    VYRE_TYPE_INFO(VyreAttributeTypeInfoAttributeVector);

    bool parseValue(const CString&, VyreAttribute&, OxDbObjectId, CString*) const override { return false; }
    bool validateValue(const VyreAttribute&, OxDbObjectId, CString*, char16_t) const override { return false; }
    // Formats the attributes with the drawing's settings. Only the letter case is taken from `format`.
    CString formatValue(const VyreAttribute& value, const VyreFormatInfo& format, OxDbDatabase* drawing) const override;
    CString formatValueForObject(const VyreAttribute& value, OxDbObjectId object) const override;
};

// The name of a file, which users choose in a dialog. `fileWord` and `fileData` are data of this dialog. This class
// stores them, but doesn't use them.
class VyreAttributeTypeInfoFileName : public VyreAttributeTypeInfoString {
    VYRE_TYPE_INFO(VyreAttributeTypeInfoFileName);

    VyreAttributeTypeInfoFileName()
        : VyreAttributeTypeInfoString(kAnyCharacter, {.editor = kDialogEditor, .callback = kChooseFile}) {}
    CString formatValueText(const VyreAttribute& value, const VyreFormatInfo& format,
                            OxDbDatabase* drawing) const override {
        return escapeMTextPath(formatValue(value, format, drawing));
    }
    const std::uint32_t& fileWord() const { return fileWord_; }
    void setFileWord(const std::uint32_t& word) { fileWord_ = word; }
    const std::uint64_t& fileData() const { return fileData_; }
    void setFileData(const std::uint64_t& data) { fileData_ = data; }

private:
    std::uint32_t fileWord_ = 0;
    std::uint64_t fileData_ = 0;
};

// The path of a file with design standards. `fileWord` is like that of VyreAttributeTypeInfoFileName.
class VyreAttributeTypeInfoDesignStandardFile : public VyreAttributeTypeInfoString {
    VYRE_TYPE_INFO(VyreAttributeTypeInfoDesignStandardFile);

    VyreAttributeTypeInfoDesignStandardFile()
        : VyreAttributeTypeInfoString(kAnyCharacter, {.editor = kDialogEditor, .callback = kChooseDesignStandardFile}) {
        setMessageId(21210);
    }
    CString formatValueText(const VyreAttribute& value, const VyreFormatInfo& format,
                            OxDbDatabase* drawing) const override {
        return escapeMTextPath(formatValue(value, format, drawing));
    }
    const std::uint32_t& fileWord() const { return fileWord_; }
    void setFileWord(const std::uint32_t& word) { fileWord_ = word; }

private:
    std::uint32_t fileWord_ = 0;
};
