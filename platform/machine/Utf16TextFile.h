#pragma once

#include <optional>

#include "machine/CFile.h"
#include "machine/Files.h"

// A new text file in UTF-16LE with a byte-order mark. Each "\n" is written as CR LF.
//
// The text is written to a file next to the target, and `close` replaces the target with that file. If `close` isn't
// called or anything fails, the target is left unchanged.
class Utf16TextFile {
public:
    explicit Utf16TextFile(TextView path);

    bool isOpen() const { return file_.has_value(); }
    bool write(TextView text);
    // Returns false if anything has failed since the file was opened.
    [[nodiscard]] bool close();

private:
    ReplacementFile replacement_;
    std::optional<CFile> file_;
};
