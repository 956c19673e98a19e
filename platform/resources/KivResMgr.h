#pragma once

#include <cstdint>
#include <filesystem>
#include <initializer_list>

#include "text/CString.h"

// The resource manager: texts by module and id.
//
// A resource module's texts are one table, `<module>.strings`, in the resource folder. It is read at its first use and
// kept; what is handed out shares its buffer. Nothing needs to be opened or registered before: names of classes and
// data kinds are loaded while the module itself still loads.
//
// Module names ignore case. An unknown module or id gives the empty text, never a failure.
class KivResMgr {
public:
    static CString load(std::u16string_view module, std::uint32_t id);

    // The text with its inserts filled in. A text that holds `%1!` … `%9!` is of the insert language, any other of the
    // printf-like one, so a translator may choose.
    template <class... T>
    static CString format(std::u16string_view module, std::uint32_t id, const T&... arguments) {
        return fill(load(module, id), {FormatArgument(arguments)...});
    }

    // Where the tables lie. Setting it forgets all tables and single texts; an empty path means the build's own folder.
    static void setFolder(const std::filesystem::path& folder);
    static const std::filesystem::path& folder();

    // For tests: one text, until the folder is set again.
    static void setText(std::u16string_view module, std::uint32_t id, const CString& text);

private:
    static CString fill(const CString& text, std::initializer_list<FormatArgument> arguments);
};
