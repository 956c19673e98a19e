/*
 * Defines a style class and finds its class id by looking up a versioned name at run time.
 */
#include "settings/styles/VyreDbAnnotationFormatStyle.h"

#include "Utils/EditorClassIds.h"
#include "Utils/ModuleText.h"

VYRE_DEFINE_CLASS(VyreDbAnnotationFormatStyle, VyreDbStyle, .creator = oxrxCreate<VyreDbAnnotationFormatStyle>,
                  .dxfName = u"VYRE_ANNOTATION_FORMAT_STYLE", .module = vyreResourceModule, .displayNameId = 20685)

Quarn::ErrorStatus VyreDbAnnotationFormatStyle::subGetClassID(GUID& classId) const {
    // An all-zero value means that no id is known yet. Once found, it is reused by later calls.
    static GUID found{};
    if (found == GUID{}) {
        constexpr std::uint32_t programId = 19500;
        if (const auto status = resolveVersionedName(vyreText(programId), found)) return status;
    }
    classId = found;
    return Quarn::eOk;
}
