#pragma once

#include <ctime>
#include <string>

#include "machine/Guid.h"
#include "machine/Times.h"
#include "machine/VyreFilename.h"

// Small things that all who work with projects share.

// In braces; the third group has small letters, the others capital ones. Names of files are made so.
CString guidToBracedString(const GUID& guid);
CString newGuidString();

// As the user's locale writes them: the long date, and the time without seconds.
void tmToSystemTime(SYSTEMTIME& time, const std::tm& calendarTime);
void formatDateText(const std::tm& time, CString& text);
void formatTimeText(const std::tm& time, CString& text);
void formatDateTime(const std::tm& time, CString& text);
// Local date and time; seconds since 1970.
CString formatTimeValue(const std::int64_t* time);

CString getRoamingAppDataFolder();
// Where the installation wants projects to be; empty when it doesn't say.
VyreFilename getDefaultProjectFolder();
// A template that new drawings start from, as the user's profile names it.
CString getNewTemplatePath();
// Part of the name of the folder that the document server's add-in is installed in.
CString getUpiRelease();
std::u16string getComputerName();
std::u16string getParentFolderText(const VyreFilename& path);

// The subfolder with a project's data.
inline const char16_t* getProjectDataFolderName() {
    return u".q7rData";
}
// Of the kinds 1 to 16 (StovraNames.h), in the user's language; empty for others.
CString getProjectFolderName(int kind);

// "C:\Work\P\a.dwg" seen from "c:\work" is "$/P/a.dwg", or "$\P\a.dwg". False, and `documentPath` stays, for a path
// that isn't below the root.
bool makeRelativeProjectPath(const VyreFilename& root, const CString& path, VyreFilename& documentPath,
                             bool useBackslashes);
// Whether it begins with "$/".
bool isSlashDocumentPath(const CString& path);

// 0 unless all characters are hexadecimal digits. `text` moves behind the last one that was looked at.
std::uint32_t parseHexNumber(const char16_t*& text);

// Parts of names and labels.
inline constexpr char16_t stovraBaselinePrefix[] = u"baseline_";
inline constexpr char16_t stovraParentAlignmentLabel[] = u"parent alignment";
inline constexpr char16_t stovraSourceFileLabel[] = u"source file";
inline const char16_t* getBaselinePrefix() {
    return stovraBaselinePrefix;
}
inline const char16_t* getParentAlignmentLabel() {
    return stovraParentAlignmentLabel;
}
inline const char16_t* getSourceFileLabel() {
    return stovraSourceFileLabel;
}
