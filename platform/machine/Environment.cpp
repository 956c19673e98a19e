#include "machine/Environment.h"

#include <unistd.h>

#include <string_view>

#include "text/Encodings.h"

std::optional<CString> Environment::get(TextView name) const {
    if (name.empty()) return {};
    CString key(name);
    if (const auto found = overlay_.find(key.MakeLower()); found != overlay_.end()) return found->second;

    for (char** entry = environ; entry && *entry; ++entry) {
        const std::string_view variable = *entry;
        const std::size_t equals = variable.find('=');
        if (equals != variable.npos && compareTextNoCase(textOfUtf8(variable.substr(0, equals)), name) == 0)
            return textOfUtf8(variable.substr(equals + 1));
    }
    return {};
}

void Environment::set(TextView name, std::optional<CString> value) {
    overlay_[CString(name).MakeLower()] = std::move(value);
}

CString Environment::expand(TextView text) const {
    CString expanded;
    std::size_t at = 0;
    for (std::size_t open; (open = text.find(u'%', at)) != text.npos;) {
        const std::size_t close = text.find(u'%', open + 1);
        if (close == text.npos) break;
        expanded += text.substr(at, open - at);
        if (const auto value = get(text.substr(open + 1, close - open - 1))) {
            expanded += *value;
            at = close + 1;
        } else {
            // The name is unknown, but the "%" after it may begin the next name.
            expanded += text.substr(open, close - open);
            at = close;
        }
    }
    return expanded += text.substr(at);
}
