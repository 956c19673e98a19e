#pragma once

#include "typeinfo/VyreAttributeTypeInfoDouble.h"

// A distance along an alignment, stored in the drawing's linear unit and shown as "1+23.45".
//
// An alignment can have station equations, which renumber its stations. Another module stores these equations and
// provides two functions that apply them: see the end of this file. A type info only knows which alignment's equations
// to use. This alignment is called the equation source.
class VyreAttributeTypeInfoStation : public VyreAttributeTypeInfoDouble {
    VYRE_DECLARE_CLASS(VyreAttributeTypeInfoStation);
    VYRE_TYPE_INFO(VyreAttributeTypeInfoStation);
    explicit VyreAttributeTypeInfoStation(bool picksOtherStation = false, std::uint32_t rangeMode = kWithinBounds,
                                          OxDbObjectId equationSource = {});

    // Reads a station. Text before a blank is ignored, such as "BL" in "BL 200".
    bool parseValue(const CString& text, VyreAttribute& value, OxDbObjectId object, CString* message) const override;
    // Returns the station without its unit. `formatValueForObject` calls this function, so its result has no unit
    // either.
    CString formatValue(const VyreAttribute& value, const VyreFormatInfo& format, OxDbDatabase* drawing) const override;
    const VyreEnumMapStatic* getFormatComponentEnumMap() const override;
    const VyreEnumMap* getUnitEnumMap() const override;
    const VyreEnumMap* getUnitFormatEnumMap() const override;
    const VyreEnumMap* getFormatEnumMap2609() const override;

    // Checks whether the number is valid. If `asksEquations` is set, also checks whether the alignment `equationSource`
    // has this station. This second check calls the function set by `setStationCheckHook`, which gets `word` and
    // `other` and may change the value.
    virtual bool validateStation(VyreAttribute& value, OxDbObjectId object, const OxDbObjectId& equationSource,
                                 CString* message, bool asksEquations, std::uintptr_t word,
                                 const OxDbObjectId& other) const;
    // Returns the station with its unit, such as "1+23.45m". If `inIntervals` is set, the station is shown in interval
    // notation, whatever the settings say. In this notation, the number before the "+" counts major intervals.
    virtual CString formatStation(const VyreAttribute& value, OxDbObjectId object, bool inIntervals) const;
    virtual void setEquationSource(const OxDbObjectId& source) { equationSource_ = source; }
    virtual void getEquationSource(OxDbObjectId& source) const { source = equationSource_; }
    // Sets the length of a major interval, which interval notation needs. -1e20 means that there are no intervals.
    void setStationParameter(double parameter) { parameter_ = parameter; }

private:
    double parameter_ = noParameter;
    OxDbObjectId equationSource_;

    static constexpr double noParameter = -1e20;
};

// A station to which the station equations of its alignment are applied before it is shown. It is only valid if the
// alignment has such a station.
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

// Returns whether the alignment `equationSource` has this station. The function may change `station`, and may use
// `scratch` for any purpose. `object`, `word` and `other` are arguments of `validateStation`.
using VyreStationCheck = bool (*)(const OxDbObjectId& equationSource, double& station, std::uint64_t& scratch,
                                  const OxDbObjectId& object, std::uintptr_t word, const OxDbObjectId& other);
// Applies the equations of the alignment `equationSource` to `station`, and sets `derived` to the result. Returns false
// if no equation applies.
using VyreStationDerivation = bool (*)(const OxDbObjectId& equationSource, double station, double& derived);

void setStationCheckHook(VyreStationCheck check);
VyreStationCheck getStationCheckHook();
void setStationDerivationHook(VyreStationDerivation derivation);
