#pragma once

#include "editor/PaletteObjects.h"
#include "machine/Guid.h"
#include "settings/styles/VyreDbStyle.h"

// The format of annotations. This style has no fields of its own; only its class differs.
class VyreDbAnnotationFormatStyle : public VyreDbStyle, public ObjectWithClassID {
    VYRE_DECLARE_CLASS(VyreDbAnnotationFormatStyle);
    using VyreDbStyle::VyreDbStyle;

    // Returns the class id by which other programs know these styles. Leaves `classId` unchanged after a failure.
    Quarn::ErrorStatus subGetClassID(GUID& classId) const override;
};

// An interface that other modules implement to provide tools for styles. This module doesn't call it, so only these
// modules know what the functions do.
class VyreScStyleInterface {
public:
    virtual ~VyreScStyleInterface() = default;
    virtual std::intptr_t reserved1() = 0;
    virtual std::intptr_t reserved2() = 0;
    virtual std::intptr_t reserved3() = 0;
    virtual std::intptr_t reserved4() = 0;
    virtual std::intptr_t reserved5() = 0;
    virtual std::intptr_t reserved6() = 0;
    virtual std::intptr_t reserved7() { return 0; }
    virtual std::intptr_t reserved8() = 0;
    virtual std::intptr_t reserved9() = 0;
    virtual std::intptr_t reserved10() = 0;

protected:
    void* data_ = nullptr;  // for the implementing module
};
