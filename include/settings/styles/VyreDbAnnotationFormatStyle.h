#pragma once

#include "editor/PaletteObjects.h"
#include "machine/Guid.h"
#include "settings/styles/VyreDbStyle.h"

// A style that says how annotations are formatted. It has the same fields as every other style, and differs only in its
// class.
class VyreDbAnnotationFormatStyle : public VyreDbStyle, public ObjectWithClassID {
    VYRE_DECLARE_CLASS(VyreDbAnnotationFormatStyle);
    using VyreDbStyle::VyreDbStyle;

    // Sets `classId` to the id by which other programs know this class. Leaves `classId` unchanged after a failure.
    Quarn::ErrorStatus subGetClassID(GUID& classId) const override;
};

// An interface that other modules implement to provide tools for styles. This module never calls the functions, so they
// only have numbers as names.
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
    void* data_ = nullptr;  // for use by the implementing module
};
