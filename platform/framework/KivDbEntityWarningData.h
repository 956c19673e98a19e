#pragma once

#include <memory>

#include "geometry/OxGePoint3d.h"
#include "graphics/OxCmColor.h"
#include "runtime/OxRxClass.h"

class OxDbDatabase;

// What a warning says.
struct KivWarningMessage {
    CString title;
    CString text;
};

// Something wrong with an entity that people should see: a small sign at a point of it. The entity owns its warnings
// (`KivDbEntity::addWarning`); they aren't filed.
class KivDbEntityWarningData : public OxRxObject {
public:
    OXRX_DECLARE_MEMBERS(KivDbEntityWarningData);

    const KivWarningMessage* message() const { return message_.get(); }
    void setMessage(std::unique_ptr<KivWarningMessage> message) { message_ = std::move(message); }

    // In the entity's own coordinates.
    OxGePoint3d location;
    // Selects the part of the entity that the warning is about; -1: none.
    std::int64_t marker = -1;
    std::uint32_t kind = 0;
    OxCmColor color;
    double glyphSize = 16;  // pixels
    // Null for a warning of an entity that is in no drawing.
    OxDbDatabase* database = nullptr;

private:
    std::unique_ptr<KivWarningMessage> message_;
};
