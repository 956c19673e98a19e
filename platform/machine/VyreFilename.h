#pragma once

#include <compare>
#include <optional>
#include <vector>

#include "text/CString.h"

// A path, with a number for its kind. The kind is only stored and has no effect here.
//
// The path keeps its exact spelling, and paths are sorted and compared by it: $\P and $\p are different keys. A path
// that begins with "$" names a document on a server; "$" is its first element.
//
// Normalising a path turns "/" into "\" and resolves doubled separators, "." and "..". It doesn't look at the disk and
// never leads above the drive or "$". It changes neither the letter case nor URLs.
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
    // Returns whether the path must be stored unchanged. Documents and URLs are never made relative.
    bool isKeptAsGiven() const { return form() == Form::Document || form() == Form::Url; }

    // Adds an element after a single "\". An empty path becomes the element.
    VyreFilename& append(TextView element);
    // Make the path end with exactly one "\", or with none.
    VyreFilename& ensureTrailingBackslash();
    VyreFilename& removeTrailingBackslash();
    VyreFilename& slashesToBackslashes();

    // Returns the elements of the path: "$", "P" and "a" for "$/P\a".
    std::vector<CString> split() const;
    CString first() const;
    CString last() const;
    VyreFilename withoutFirst() const;
    VyreFilename withoutLast() const;

    // Returns the part before the last separator, without changing its separators: "$/P/a.dwg" → "$/P", "C:\a" → "C:\",
    // "a" → "".
    VyreFilename folder() const;
    CString fileName() const;
    // Returns the file name without its extension: "b.c.dwg" → "b.c".
    CString stem() const;
    VyreFilename& setExtension(TextView extension);

    // Returns the normalised path. It has no "\" at the end, except for "C:\" and "$\".
    VyreFilename normalised() const;
    // Returns the normalised path, with a "\" at the end if this path ends with a separator.
    VyreFilename normalisedKeepingEnd() const;
    // Returns the normalised path with a "\" at the end. This is the form for comparing the beginnings of paths:
    // "$\P10\" doesn't begin with "$\P1\".
    VyreFilename folderForm() const;

    // Compare normalised paths regardless of case; "\x" is the same as "Z:\x". A folder is below itself. Nothing is
    // below the empty path.
    bool isSamePath(const VyreFilename& other) const;
    bool isBelow(const VyreFilename& folder) const;

    // Returns the path relative to a folder: "..\..\b", or "." for the folder itself. If the result would begin with
    // "$", it gets ".\" in front, so that it isn't taken for a document. Returns an empty path if the two are on
    // different drives or this path is relative.
    VyreFilename relativeTo(const VyreFilename& folder) const;
    // Replaces the path with `relativeTo(folder)`. Returns false and changes nothing if there is no relative path.
    bool makeRelativeTo(const VyreFilename& folder);
    // Joins a folder and a relative path, and normalises the result. An absolute path is returned unchanged. Returns no
    // value if either path is empty.
    static std::optional<VyreFilename> absolute(const VyreFilename& relative, const VyreFilename& folder);
    // Converts a file URL: "file:///C:/a%20b.dwg" → "C:\a b.dwg". Any other string becomes the path as it is.
    static VyreFilename ofUrl(TextView text);

    bool exists() const;
    bool canReadWrite() const;
    bool createFolderTree() const;
    // Creates the file's folder with its parent folders, and makes an existing file writable if it is read-only.
    bool prepareForWriting() const;

    friend bool operator==(const VyreFilename& a, const VyreFilename& b) { return a.text_ == b.text_; }
    friend std::strong_ordering operator<=>(const VyreFilename& a, const VyreFilename& b) {
        return a.text_ <=> b.text_;
    }

private:
    CString text_;
    int kind_ = 2;
};
