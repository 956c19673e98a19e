/*
 * Files the components of a style. Each class lists its fields once, in the template `file`, which
 * `dwgIn` runs with a reader and `dwgOut` with a writer, so both directions share one order.
 */
#include "framework/KivStyleComponents.h"

#include "filers/FieldFiler.h"

// The order of these calls is the stored format: moving, adding or removing one makes existing
// drawings unreadable unless the reader can tell the formats apart.
template <class Fields>
void KivDisplayComponent::file(Fields& record) {
    record.value(layer_);
    record.value(linetype_);
    record.value(plotStyle_);
    record.value(plotStyleKind_);
    record.value(isVisible);
    record.value(color);
    record.value(lineWeight);
    record.value(linetypeScale);
}

template <class Fields>
void KivSecondaryComponent::file(Fields& record) {
    record.value(kind);
    record.value(angle);
    record.value(scale);
}

#define KIV_FILE_COMPONENT(Class)                                 \
    Quarn::ErrorStatus Class::dwgIn(OxDbDwgFiler* filer) {        \
        FieldReader reader(filer);                                \
        file(reader);                                             \
        return reader.status();                                   \
    }                                                             \
    Quarn::ErrorStatus Class::dwgOut(OxDbDwgFiler* filer) const { \
        FieldWriter writer(filer);                                \
        const_cast<Class*>(this)->file(writer); /* only reads */  \
        return writer.status();                                   \
    }
KIV_FILE_COMPONENT(KivDisplayComponent)
KIV_FILE_COMPONENT(KivSecondaryComponent)
#undef KIV_FILE_COMPONENT
