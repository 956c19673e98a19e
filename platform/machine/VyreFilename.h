#pragma once

#include <compare>
#include <optional>
#include <vector>

#include "text/CString.h"

// A path: a text, and a kind that is only kept.
//
// The text stays exactly as given, and paths are ordered and compared by it: $\P and $\p are two keys. A path that
// begins with "$" names a document on a server; "$" is an ordinary first element.
//
// Normalising turns "/" into "\" and resolves doubled separators, "." and "..", as text, never above the drive or "$".
// It changes neither letter case nor a path that is clean. URLs stay as they are.
class VyreFilename {
public:
    enum class Form { Empty, Relative, Absolute, Network, Document, Url };

    VyreFilename() = default;
    explicit VyreFilename(const CString& text, int kind = 2) : text_(text), kind_(kind) {}
    explicit VyreFilename(TextView text, int kind = 2) : text_(text), kind_(kind) {}
    explicit VyreFilename(const char16_t* text, int kind = 2) : text_(text), kind_(kind) {}

    const CString& text() const { return text_; }
    operator std::u16string_view() const { return text_; }
    int kind() const { return kind_; }
    bool isEmpty() const { return text_.IsEmpty(); }

    Form form() const;
    // Documents and URLs are stored as they are, never made relative.
    bool isKeptAsGiven() const { return form() == Form::Document || form() == Form::Url; }

    // One "\" between; an empty path becomes the element.
    VyreFilename& append(TextView element);
    // Exactly one at the end, or none.
    VyreFilename& ensureTrailingBackslash();
    VyreFilename& removeTrailingBackslash();
    VyreFilename& slashesToBackslashes();

    // "$/P\a" has the elements "$", "P" and "a".
    std::vector<CString> split() const;
    CString first() const;
    CString last() const;
    VyreFilename withoutFirst() const;
    VyreFilename withoutLast() const;

    // Up to the last separator, in the path's own style: "$/P/a.dwg" → "$/P", "C:\a" → "C:\", "a" → "".
    VyreFilename folder() const;
    CString fileName() const;
    // The file name without its extension: "b.c.dwg" → "b.c".
    CString stem() const;
    VyreFilename& setExtension(TextView extension);

    // No "\" at the end, except in "C:\" and "$\".
    VyreFilename normalised() const;
    // A "\" at the end stays.
    VyreFilename normalisedKeepingEnd() const;
    // With a "\" at the end, so that "$\P10" is not below "$\P1".
    VyreFilename folderForm() const;

    // By folder forms, without case; "\x" is "Z:\x". A folder lies below itself; nothing lies below the empty path.
    bool isSamePath(const VyreFilename& other) const;
    bool isBelow(const VyreFilename& folder) const;

    // With ".." where needed, "." for the folder itself, and ".\" only in front of a "$". Empty across drives and for
    // relative paths.
    VyreFilename relativeTo(const VyreFilename& folder) const;
    // Stays as it is, and answers false, where that can't be.
    bool makeRelativeTo(const VyreFilename& folder);
    // Joined and normalised; an absolute path stays itself. Nothing when one of the two is empty.
    static std::optional<VyreFilename> absolute(const VyreFilename& relative, const VyreFilename& folder);
    // "file:///C:/a%20b.dwg" → "C:\a b.dwg". Any other text is taken as it is.
    static VyreFilename ofUrl(TextView text);

    bool exists() const;
    bool canReadWrite() const;
    bool createFolderTree() const;
    // Makes the file's folder tree and clears its read-only mark.
    bool prepareForWriting() const;

    friend bool operator==(const VyreFilename& a, const VyreFilename& b) { return a.text_ == b.text_; }
    friend std::strong_ordering operator<=>(const VyreFilename& a, const VyreFilename& b) {
        return a.text_ <=> b.text_;
    }

private:
    CString text_;
    int kind_ = 2;
};
