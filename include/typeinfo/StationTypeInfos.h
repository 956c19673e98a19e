#pragma once

#include "typeinfo/VyreAttributeTypeInfoDouble.h"

// A distance along an alignment, stored in the drawing's linear unit and shown as "1+23.45".
//
// The stations of an alignment may be renumbered by station equations. These belong to another module, which provides
// two functions: see the end of this file. A type info only stores the alignment whose equations apply, which is called
// the equation source.
class VyreAttributeTypeInfoStation : public VyreAttributeTypeInfoDouble {
    VYRE_DECLARE_CLASS(VyreAttributeTypeInfoStation);
    VYRE_TYPE_INFO(VyreAttributeTypeInfoStation);
    explicit VyreAttributeTypeInfoStation(bool picksOtherStation = false, std::uint32_t rangeMode = kWithinBounds,
                                          OxDbObjectId equationSource = {});

    // Ignores text before a blank, such as "BL" in "BL 200".
    bool parseValue(const CString& text, VyreAttribute& value, OxDbObjectId object, CString* message) const override;
    // The text has no prefix and no suffix, even if `formatValueForObject` is called.
    CString formatValue(const VyreAttribute& value, const VyreFormatInfo& format, OxDbDatabase* drawing) const override;
    const VyreEnumMapStatic* getFormatComponentEnumMap() const override;
    const VyreEnumMap* getUnitEnumMap() const override;
    const VyreEnumMap* getUnitFormatEnumMap() const override;
    const VyreEnumMap* getFormatEnumMap2609() const override;

    // If `asksEquations` is set, also calls the function set by `setStationCheckHook`, which checks whether the
    // alignment has such a station and may change the value. This function also gets the last two arguments.
    virtual bool validateStation(VyreAttribute& value, OxDbObjectId object, const OxDbObjectId& equationSource,
                                 CString* message, bool asksEquations, std::uintptr_t word,
                                 const OxDbObjectId& other) const;
    // Returns the text with its suffix. If `inIntervals` is set, uses interval notation, whatever the settings say.
    virtual CString formatStation(const VyreAttribute& value, OxDbObjectId object, bool inIntervals) const;
    virtual void setEquationSource(const OxDbObjectId& source) { equationSource_ = source; }
    virtual void getEquationSource(OxDbObjectId& source) const { source = equationSource_; }
    // Sets the length of major intervals, or -1e20 for none.
    void setStationParameter(double parameter) { parameter_ = parameter; }

private:
    double parameter_ = noParameter;
    OxDbObjectId equationSource_;

    static constexpr double noParameter = -1e20;
};

// A station that is shown and checked with the equations of its alignment.
class VyreAttributeTypeInfoDerivedStation : public VyreAttributeTypeInfoStation {
    VYRE_TYPE_INFO(VyreAttributeTypeInfoDerivedStation);
    using VyreAttributeTypeInfoStation::VyreAttributeTypeInfoStation;

    bool validateValue(const VyreAttribute& value, OxDbObjectId object, CString* message,
                       char16_t typed) const override;
    CString formatValue(const VyreAttribute& value, const VyreFormatInfo& format, OxDbDatabase* drawing) const override;
    CString formatValueForObject(const VyreAttribute& value, OxDbObjectId object) const override;

private:
    VyreAttribute derived(const VyreAttribute& value) const;
};

// Returns whether the alignment has this station. May change `station`. `scratch` is 0 when the function is called, and
// is ignored afterwards.
using VyreStationCheck = bool (*)(const OxDbObjectId& equationSource, double& station, std::uint64_t& scratch,
                                  const OxDbObjectId& object, std::uintptr_t word, const OxDbObjectId& other);
// Returns false if there is nothing to convert.
using VyreStationDerivation = bool (*)(const OxDbObjectId& equationSource, double station, double& derived);

void setStationCheckHook(VyreStationCheck check);
VyreStationCheck getStationCheckHook();
void setStationDerivationHook(VyreStationDerivation derivation);
