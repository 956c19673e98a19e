#include "resources/KivResMgr.h"

#include <optional>
#include <system_error>
#include <vector>

#include "resources/StringTable.h"

namespace {

struct ResourceModule {
    CString name;
    std::filesystem::path file;
    std::optional<StringTable> table;  // read at the first use
};

// The modules whose tables lie in the folder. Only these are ever opened: a module's name is compared, never made into
// a path.
class ResourceFolder {
public:
    explicit ResourceFolder(const std::filesystem::path& folder) : path(folder) {
        std::error_code error;
        for (std::filesystem::directory_iterator entry(folder, error), end; !error && entry != end;
             entry.increment(error))
            if (entry->path().extension() == ".strings")
                modules_.push_back({CString(entry->path().stem().u16string()), entry->path(), {}});
    }

    StringTable* table(std::u16string_view name) {
        for (ResourceModule& module : modules_) {
            if (module.name.CompareNoCase(name) != 0) continue;
            if (!module.table) module.table.emplace(module.file);
            return &*module.table;
        }
        return nullptr;
    }

    StringTable& add(std::u16string_view name) {
        return *modules_.emplace_back(ResourceModule{CString(name), {}, StringTable()}).table;
    }

    std::filesystem::path path;

private:
    std::vector<ResourceModule> modules_;
};

// Never destroyed: modules ask for texts until the process ends.
ResourceFolder& resourceFolder() {
    static auto& folder = *new ResourceFolder(VYRE_RESOURCE_FOLDER);
    return folder;
}

bool hasInserts(std::u16string_view text) {
    for (std::size_t i = 0; i + 2 < text.size(); ++i) {
        if (text[i] != u'%') continue;
        if (text[i + 1] >= u'1' && text[i + 1] <= u'9' && text[i + 2] == u'!') return true;
        if (text[i + 1] == u'%') ++i;
    }
    return false;
}

}  // namespace

CString KivResMgr::load(std::u16string_view module, std::uint32_t id) {
    const StringTable* table = resourceFolder().table(module);
    return table ? table->at(id) : CString();
}

void KivResMgr::setFolder(const std::filesystem::path& folder) {
    resourceFolder() = ResourceFolder(folder.empty() ? VYRE_RESOURCE_FOLDER : folder);
}

const std::filesystem::path& KivResMgr::folder() {
    return resourceFolder().path;
}

void KivResMgr::setText(std::u16string_view module, std::uint32_t id, const CString& text) {
    StringTable* table = resourceFolder().table(module);
    (table ? *table : resourceFolder().add(module)).set(id, text);
}

CString KivResMgr::fill(const CString& text, std::initializer_list<FormatArgument> arguments) {
    const std::span<const FormatArgument> list(arguments.begin(), arguments.size());
    return hasInserts(text) ? formatInserts(text, list) : formatText(text, list);
}
