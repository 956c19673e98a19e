#pragma once

#include <optional>

#include "machine/CFile.h"
#include "machine/Files.h"

// A new text file in UTF-16LE with a byte-order mark; each "\n" is written as CR LF.
//
// The text is written beside the target, and `close` puts it in the place of what was there. Without it, or after a
// failure, the target stays untouched.
class Utf16TextFile {
public:
    explicit Utf16TextFile(TextView path);

    bool isOpen() const { return file_.has_value(); }
    bool write(TextView text);
    // False when anything went wrong since the opening.
    [[nodiscard]] bool close();

private:
    ReplacementFile replacement_;
    std::optional<CFile> file_;
};
