#pragma once

#include "atoms/VyreAttributeTableKey.h"
#include "palette/ComObject.h"
#include "palette/PaletteInterfaces.h"

class IVyreAttributeBin;
class VyreAttrDynamicProperty;

// Lists the attributes of the objects of a class for the property palette. One line enters it:
//
//     VyreAttrPropertySource::registerForClass(RoadSign::desc(), u"RoadSigns");
//
// The product's attributes come as the object lists them, those of users behind them by their names. Of two with the
// same name the first one counts.
class VyreAttrPropertySource : public ComObject<IPropertySource> {
public:
    static constexpr char16_t namePrefix[] = u"VyreAttrPropertySource_";
    static CString sourceNameForClass(const OxRxClass* objectClass);

    // `settings`: the path of the settings node that says how values are shown. It should be there: a listing makes
    // what is missing. Without a source of the caller's a plain one is made. False where the host has no palette.
    static bool registerForClass(const OxRxClass* objectClass, const CString& settings,
                                 VyreAttrPropertySource* source = nullptr);
    static bool unregisterForClass(const OxRxClass* objectClass);

    HRESULT get_Name(BSTR* name) override;
    HRESULT GetProperties(IUnknown* object, VARIANT* properties) override;
    // Without references yet; null when there is nothing to make it of. References get richer ones. `readOnly`: while
    // there is no user-interface module.
    virtual VyreAttrDynamicProperty* createProperty(IVyreAttributeBin* attributes, std::uint32_t id,
                                                    const VyreAttributeTableKey& key, bool readOnly,
                                                    OxDbObjectId selected, OxDbObjectId context);

private:
    CString name_, settings_;
};
