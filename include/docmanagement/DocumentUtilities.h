#pragma once

#include <ctime>
#include <string>

#include "machine/Guid.h"
#include "machine/Times.h"
#include "machine/VyreFilename.h"

// Small functions for all code that works with projects.

// Convert a GUID to text in braces, with lower-case letters in the third group and upper-case letters in the others.
// These strings are used in file names.
CString guidToBracedString(const GUID& guid);
CString newGuidString();

// Format dates and times as the user's locale does: the long date, and the time without seconds. `tmToSystemTime` only
// converts between two types.
void tmToSystemTime(SYSTEMTIME& time, const std::tm& calendarTime);
void formatDateText(const std::tm& time, CString& text);
void formatTimeText(const std::tm& time, CString& text);
void formatDateTime(const std::tm& time, CString& text);
// Returns the local date and time. `time` is in seconds since 1970.
CString formatTimeValue(const std::int64_t* time);

CString getRoamingAppDataFolder();
// Returns the folder for projects that was chosen during installation, or an empty path.
VyreFilename getDefaultProjectFolder();
// Returns the template for new drawings from the user's profile.
CString getNewTemplatePath();
// Returns the release number in the name of the folder where the document server's add-in is installed.
CString getUpiRelease();
std::u16string getComputerName();
std::u16string getParentFolderText(const VyreFilename& path);

// The name of the subfolder that contains a project's data.
inline const char16_t* getProjectDataFolderName() {
    return u".q7rData";
}
// Returns the name of one of a project's folders in the user's language. The kinds 1 to 16 are listed in StovraNames.h;
// for any other kind, the name is empty.
CString getProjectFolderName(int kind);

// Converts a path below `root` to a document path. With the root "c:\work", "C:\Work\P\a.dwg" becomes "$/P/a.dwg", or
// "$\P\a.dwg" if `useBackslashes` is set. If the path isn't below the root, returns false and leaves `documentPath`
// unchanged.
bool makeRelativeProjectPath(const VyreFilename& root, const CString& path, VyreFilename& documentPath,
                             bool useBackslashes);
// Returns whether the path begins with "$/".
bool isSlashDocumentPath(const CString& path);

// Converts hexadecimal digits to a number. Returns 0 if there is any other character. `text` is moved to the first
// character that hasn't been read.
std::uint32_t parseHexNumber(const char16_t*& text);

// A prefix for names, and labels for the files that another file depends on.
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
