#pragma once

#include "RoadSignDisplay.h"
#include "attributes/VyreAttribute.h"
#include "dbobject/VyreDbGeo.h"
#include "dbobject/VyreOwnAttributes.h"
#include "dbobject/VyreOwnFields.h"

// A sign beside a road: a board with a text on it.
//
// Everything that users see and change is an attribute, so the palette, expressions and texts know a sign without
// knowing its class. Undo, filing and copies of attributes come with them too. VyreOwnAttributes.h says which numbers
// are free.
enum RoadSignAttribute : std::uint32_t {
    kRoadSignCategory = 0x1F1000,
    kSignText = VyreAttribute::kSTRING | 0x1F1001,
    kSignKind = VyreAttribute::kENUM | 0x1F1002,
    kBoardHeight = VyreAttribute::kDOUBLE | 0x1F1003,
    kBoardWidth = VyreAttribute::kDOUBLE | 0x1F1004,      // follows from the text and the height
    kBoardArea = VyreAttribute::kEXPRESSION | 0x1F1005,   // the formula is in RoadSignSettings.cpp
    kSignStyle = VyreAttribute::kHARDPOINTER | 0x1F1007,  // hard, so that the style goes with the sign wherever it goes
};

enum class RoadSignKind : std::int32_t { Information, Warning, Prohibition };

// A sign has a place, which may follow a road: its location is the middle of the board's lower edge, its direction that
// of the edge. It keeps its size wherever it goes.
//
// What users don't see is a field of the implementation: filed, copied and undone by one description.
class RoadSignImp : public VyreOwnFields<RoadSignImp, VyreImpGeo_kiv, 1> {
public:
    template <class Fields>
    void fields(Fields& record, int /*version*/) {
        record.value(fittedText_);
    }
    const CString& fittedText() const { return fittedText_; }
    void setFittedText(const CString& text) {
        beginChange();
        fittedText_ = text;
    }

    // What is taken over from another sign comes without its action, and only that may fit a board to another text.
    Quarn::ErrorStatus copyFrom(const OxRxObject* other) override {
        const CString own = fittedText_;
        const auto status = VyreOwnFields::copyFrom(other);
        fittedText_ = own;
        return status;
    }

    // Property 0 is the sign itself, wherever it stands.
    bool computeFingerprint(std::int32_t property, std::uint64_t& fingerprint) const override;
    // A sign that shows one of another drawing says the same, and stands where it stands.
    bool updateFromDataReferenceSource(OxDbObject* source) override;

private:
    CString fittedText_;
};

class VyreDbRoadSign : public VyreOwnAttributes<VyreDbRoadSign, VyreDbBridgeImpl<VyreDbGeo, RoadSignImp>> {
    VYRE_DECLARE_CLASS(VyreDbRoadSign);

    VyreDbRoadSign();
    VyreDbRoadSign(const CString& text, RoadSignKind kind, const OxGePoint3d& position);
    // A new sign with the standard style, and with it what the drawing still lacks for signs. Null when it fails.
    static OxDbObjectId addTo(OxDbDatabase* drawing, const CString& name, const CString& text, RoadSignKind kind,
                              const OxGePoint3d& position);

    static constexpr std::uint32_t ownAttributes[] = {kSignText, kSignKind, kBoardHeight, kBoardWidth, kBoardArea};
    static constexpr std::uint32_t styleAttribute = kSignStyle;
    // Counts on where a name template asks for the next number: "Sign <[GeneralNextNameCounterValue]>".
    bool getAttribute(VyreAttribute& attribute, const Key& key = vyreDefaultAttributeKey) const override;
    // Makes the board as wide as another text needs it; with an empty one, its own counts again.
    void fitText(const CString& text);
    // The board is as wide as its text. Runs when a changed sign is closed.
    void updateImplementation() override;

    // The board as it stands there. RoadSignDisplay says what is shown in its place in plan.
    bool drawTo(KivStreamQuarn& stream) const override;
    std::uint16_t signColor() const;
    RoadSignCaptions& captions() const { return captions_; }
    void beginRegen(bool) override { captions_.invalidateAll(); }
    Quarn::ErrorStatus collectGripRecords(VyreEntityGrips& grips, double viewUnitSize, int gripSize,
                                          const OxGeVector3d& viewDirection, int flags) const override;

protected:
    Quarn::ErrorStatus subMoveGripPointsAt(const OxArray<void*>& grips, const OxGeVector3d& offset, int flags) override;

private:
    mutable RoadSignCaptions captions_;  // made while the sign is drawn
};
