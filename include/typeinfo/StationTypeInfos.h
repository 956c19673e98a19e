#pragma once

#include "typeinfo/VyreAttributeTypeInfoDouble.h"

// A distance along an alignment, kept in the drawing's linear unit and shown as "1+23.45".
//
// Alignments may count their stations by equations. These belong to another module, which hands in two functions; the
// type info only knows the alignment to ask about, the equation source.
class VyreAttributeTypeInfoStation : public VyreAttributeTypeInfoDouble {
    VYRE_DECLARE_CLASS(VyreAttributeTypeInfoStation);
    VYRE_TYPE_INFO(VyreAttributeTypeInfoStation);
    explicit VyreAttributeTypeInfoStation(bool picksOtherStation = false, std::uint32_t rangeMode = kWithinBounds,
                                          OxDbObjectId equationSource = {});

    // What stands in front of a blank is the station's leading text and not read.
    bool parseValue(const CString& text, VyreAttribute& value, OxDbObjectId object, CString* message) const override;
    // Without prefix and suffix, for an object too.
    CString formatValue(const VyreAttribute& value, const VyreFormatInfo& format, OxDbDatabase* drawing) const override;
    const VyreEnumMapStatic* getFormatComponentEnumMap() const override;
    const VyreEnumMap* getUnitEnumMap() const override;
    const VyreEnumMap* getUnitFormatEnumMap() const override;
    const VyreEnumMap* getFormatEnumMap2609() const override;

    // `asksEquations`: also whether the station exists there, which may change it. The last two arguments are for the
    // function that is asked.
    virtual bool validateStation(VyreAttribute& value, OxDbObjectId object, const OxDbObjectId& equationSource,
                                 CString* message, bool asksEquations, std::uintptr_t word,
                                 const OxDbObjectId& other) const;
    // With the suffix. Optionally in interval notation, whatever the settings say.
    virtual CString formatStation(const VyreAttribute& value, OxDbObjectId object, bool inIntervals) const;
    virtual void setEquationSource(const OxDbObjectId& source) { equationSource_ = source; }
    virtual void getEquationSource(OxDbObjectId& source) const { source = equationSource_; }
    // The length of major intervals; -1e20 for none.
    void setStationParameter(double parameter) { parameter_ = parameter; }

private:
    double parameter_ = noParameter;
    OxDbObjectId equationSource_;

    static constexpr double noParameter = -1e20;
};

// Shown and checked as its alignment's equations say.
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

// Whether there is such a station; it may change it. `scratch` begins as 0 and isn't read.
using VyreStationCheck = bool (*)(const OxDbObjectId& equationSource, double& station, std::uint64_t& scratch,
                                  const OxDbObjectId& object, std::uintptr_t word, const OxDbObjectId& other);
// False when there is nothing to derive.
using VyreStationDerivation = bool (*)(const OxDbObjectId& equationSource, double station, double& derived);

void setStationCheckHook(VyreStationCheck check);
VyreStationCheck getStationCheckHook();
void setStationDerivationHook(VyreStationDerivation derivation);
