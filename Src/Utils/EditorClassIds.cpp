#include "Utils/EditorClassIds.h"

#include "framework/KivSystemTools.h"
#include "palette/ClassTable.h"

using Quarn::ErrorStatus;

static constexpr char16_t versionSuffix[] = u".13.6";
static constexpr GUID defaultEditor{0xEE76E4F5, 0x116C, 0x4A4E, {0xA6, 0x29, 0xB4, 0xFF, 0xE2, 0x5E, 0x69, 0xBD}};
static constexpr GUID editorInterface{0xB374D885, 0xEECE, 0x4138, {0x8C, 0x82, 0x3F, 0xB2, 0x0C, 0x53, 0x87, 0x88}};
static constexpr GUID defaultClass{0x375AD5D6, 0x937B, 0x43B3, {0x96, 0xB9, 0x31, 0x1E, 0x71, 0xFD, 0x34, 0x43}};
static constexpr GUID defaultName{0xE89B39BB, 0x5AE4, 0x4C52, {0x90, 0x11, 0xB7, 0x0F, 0xC6, 0x63, 0xF2, 0x49}};

static bool isUiModuleLoaded = false;

void setUiModuleLoaded(std::uint8_t loaded) {
    isUiModuleLoaded = loaded != 0;
}

bool isUiModuleNotLoaded() {
    return !isUiModuleLoaded;
}

// Returns whether an object of the class can be created and has the interface of an editor.
static bool isEditor(const GUID& classId) {
    void* editor = nullptr;
    if (CoCreateInstance(classId, editorInterface, &editor) < 0 || !editor) return false;
    static_cast<IUnknown*>(editor)->Release();
    return true;
}

ErrorStatus getEditorClassId(const CString& programId, GUID& classId) {
    const auto editor = isUiModuleLoaded ? classIdOfText(programId + versionSuffix) : std::nullopt;
    classId = editor && isEditor(*editor) ? *editor : defaultEditor;
    return Quarn::eOk;
}

ErrorStatus getVersionedClassId(const CString& programId, GUID& classId) {
    if (isUiModuleLoaded) return KivSystemTools::versionedClassId(programId + versionSuffix, classId);
    classId = defaultClass;
    return Quarn::eOk;
}

ErrorStatus resolveVersionedName(const CString& programId, GUID& classId) {
    if (isUiModuleLoaded) return KivSystemTools::versionedNameClassId(programId + versionSuffix, classId);
    classId = defaultName;
    return Quarn::eOk;
}
