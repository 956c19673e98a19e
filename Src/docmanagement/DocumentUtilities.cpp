#include "docmanagement/DocumentUtilities.h"

#include "Utils/ModuleText.h"
#include "Utils/RegistryValues.h"
#include "docmanagement/StovraNames.h"
#include "frame/base/HostProductRegistry.h"
#include "host/OxDbHostApplicationServices.h"
#include "machine/Environment.h"
#include "machine/Locale.h"
#include "machine/Machine.h"
#include "text/Characters.h"

CString guidToBracedString(const GUID& guid) {
    CString text;
    const auto& end = guid.Data4;
    text.Format(u"{%08X-%04X-%04x-%02X%02X-%02X%02X%02X%02X%02X%02X}", guid.Data1, guid.Data2, guid.Data3, end[0],
                end[1], end[2], end[3], end[4], end[5], end[6], end[7]);
    return text;
}

CString newGuidString() {
    return guidToBracedString(newGuid().value_or(GUID()));
}

// --- dates and times ---

void tmToSystemTime(SYSTEMTIME& time, const std::tm& calendarTime) {
    time = toSystemTime(calendarTime);
}

void formatDateText(const std::tm& time, CString& text) {
    const Locale& locale = Machine::current().locale;
    const CString picture = locale.item(LocaleItem::LongDate).value_or(CString());
    text = locale.dateText(toSystemTime(time), picture).value_or(CString());
}

void formatTimeText(const std::tm& time, CString& text) {
    const Locale& locale = Machine::current().locale;
    const bool isTwelveHours = locale.item(LocaleItem::TwentyFourHours) == u"0";
    const bool hasLeadingZero = locale.item(LocaleItem::LeadingZero) == u"1";
    const CString hour(isTwelveHours ? u'h' : u'H', hasLeadingZero ? 2 : 1);
    const CString separator = locale.item(LocaleItem::TimeSeparator).value_or(CString());
    const CString picture = hour + Locale::quoted(separator) + u"mm tt";
    text = locale.timeText(toSystemTime(time), picture).value_or(CString());
}

void formatDateTime(const std::tm& time, CString& text) {
    CString date, timeOfDay;
    formatDateText(time, date);
    formatTimeText(time, timeOfDay);
    text = date + u' ' + timeOfDay;
}

CString formatTimeValue(const std::int64_t* time) {
    CString text;
    if (const auto local = localTime(*time)) formatDateTime(*local, text);
    return text;
}

// --- settings of the installation and of the user's profile ---

CString getNewTemplatePath() {
    CString path;
    readRegistryString(HKEY_CURRENT_USER, getCurrentProfileKey() + u"\\General", u"QNewTemplate", path);
    return Machine::current().environment.expand(path);
}

CString getUpiRelease() {
    const auto* const services = oxdbHostApplicationServices();
    if (!services) return {};
    return readRegistryValueString(HKEY_LOCAL_MACHINE, services->machineRegistryProductRootKey, u"UPIRELEASE");
}

std::u16string getComputerName() {
    return Machine::current().computerName.value_or(CString());
}

// --- paths ---

std::u16string getParentFolderText(const VyreFilename& path) {
    return path.folder().text();
}

CString getProjectFolderName(int kind) {
    const bool isDataFolder = kind >= 1 && kind < std::ssize(stovraFolderKinds);
    return isDataFolder ? vyreText(stovraFolderKinds[kind].nameId) : CString();
}

bool makeRelativeProjectPath(const VyreFilename& root, const CString& path, VyreFilename& documentPath,
                             bool useBackslashes) {
    const CString start = root.folderForm().text();
    const CString whole = VyreFilename(path).normalised().text();
    if (start.IsEmpty() || whole.Left(start.GetLength()).CompareNoCase(start) != 0) return false;
    CString text = u"$\\" + whole.Mid(start.GetLength());
    if (!useBackslashes) text.Replace(u'\\', u'/');
    documentPath = VyreFilename(text);
    return true;
}

bool isSlashDocumentPath(const CString& path) {
    return path.View().starts_with(u"$/");
}

std::uint32_t parseHexNumber(const char16_t*& text) {
    std::uint32_t number = 0;
    while (*text) {
        const int digit = hexDigitValue(*text++);
        if (digit < 0) return 0;
        number = number * 16 + digit;
    }
    return number;
}
