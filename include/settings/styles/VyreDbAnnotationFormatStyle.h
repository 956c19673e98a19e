#pragma once

#include "editor/PaletteObjects.h"
#include "machine/Guid.h"
#include "settings/styles/VyreDbStyle.h"

// The format of annotations: a style that differs from others by its class alone.
class VyreDbAnnotationFormatStyle : public VyreDbStyle, public ObjectWithClassID {
    VYRE_DECLARE_CLASS(VyreDbAnnotationFormatStyle);
    using VyreDbStyle::VyreDbStyle;

    // The class that other programs know such styles by. It isn't changed when there is none.
    Quarn::ErrorStatus subGetClassID(GUID& classId) const override;
};

// The tools for styles, which other modules bring. What the operations mean is between them and their callers.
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
    void* data_ = nullptr;  // for the tool
};
