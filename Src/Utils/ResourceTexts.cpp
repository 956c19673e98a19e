/*
 * Replaces a text of digits by the string with that id from a module file; for id 0, an empty path
 * or an empty result, the text is returned unchanged.
 */
#include "Utils/ResourceTexts.h"

#include "resources/KivResMgr.h"
#include "text/Characters.h"
#include "text/Numbers.h"

CString loadStringFromModuleFile(const CString& moduleFile, std::uint32_t id) {
    return KivResMgr::loadFromFile(moduleFile, id);
}

CString resolveResourceTextFromFile(const CString& moduleFile, const CString& text) {
    const int id = isAllDigits(text) ? toInt(text) : 0;
    if (!id || moduleFile.IsEmpty()) return text;
    const CString loaded = loadStringFromModuleFile(moduleFile, static_cast<std::uint32_t>(id));
    return loaded.IsEmpty() ? text : loaded;
}
