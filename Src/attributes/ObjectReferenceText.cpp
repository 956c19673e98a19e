/*
 * Builds the display text of an object reference from the name in the object's attribute bin and
 * the text stored in the reference.
 */
#include "attributes/ObjectReferenceText.h"

#include "Utils/ModuleText.h"
#include "attributes/GeneralAttributes.h"
#include "attributes/IVyreAttributeBin.h"
#include "attributes/ObjectAttributeBin.h"
#include "database/OxDbObject.h"

CString getObjectReferenceDisplayText(const VyreObjectReference* reference) {
    if (!reference || reference->text.IsEmpty() || !reference->object.isValid() ||
        reference->object.isEffectivelyErased())
        return {};
    const SmartObject<OxDbObject> object(reference->object);
    const IVyreAttributeBin* const bin = vyreGetAttributeBin(object.get());
    if (!bin) return {};
    VyreAttribute name(kGeneralName);
    CString text;
    // Without a name, `text` stays empty and the result still has the second part, for example "
    // (A)".
    if (bin->getAttribute(name)) name.getString(text);
    return vyreFormattedText(21015, text, reference->text);  // "%1!s! (%2!s!)"
}
