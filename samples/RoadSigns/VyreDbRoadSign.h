#pragma once

#include "RoadSignDisplay.h"
#include "attributes/VyreAttribute.h"
#include "dbobject/VyreDbGeo.h"
#include "dbobject/VyreOwnAttributes.h"
#include "dbobject/VyreOwnFields.h"

// A road sign: a board with a text on it.
//
// Everything that users see and change is an attribute. The property palette, expressions and field codes can therefore
// use signs without knowing their class, and attributes are filed, copied and undone automatically. VyreOwnAttributes.h
// says which attribute ids a new class may use.
enum RoadSignAttribute : std::uint32_t {
    kRoadSignCategory = 0x1F1000,
    kSignText = VyreAttribute::kSTRING | 0x1F1001,
    kSignKind = VyreAttribute::kENUM | 0x1F1002,
    kBoardHeight = VyreAttribute::kDOUBLE | 0x1F1003,
    kBoardWidth = VyreAttribute::kDOUBLE | 0x1F1004,      // computed from the text and the height
    kBoardArea = VyreAttribute::kEXPRESSION | 0x1F1005,   // the formula is in RoadSignSettings.cpp
    kSignStyle = VyreAttribute::kHARDPOINTER | 0x1F1007,  // hard, so that copies to other drawings include the style
};

enum class RoadSignKind : std::int32_t { Information, Warning, Prohibition };

// The data of a sign. Its location is the middle of the board's lower edge, and its direction is the direction of that
// edge. Both can follow a road.
//
// Values that users don't see are fields of this class. `fields` describes them once for filing, copying and undo.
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

    // Keeps this sign's own `fittedText_`: it belongs to the WidthFollower action, which isn't copied along.
    Quarn::ErrorStatus copyFrom(const OxRxObject* other) override {
        const CString own = fittedText_;
        const auto status = VyreOwnFields::copyFrom(other);
        fittedText_ = own;
        return status;
    }

    // Scales the board, because the host scales all entities when a drawing in another unit is inserted.
    Quarn::ErrorStatus applyScaling(const KivScaling& scaling) override;
    // Property 0 stands for the sign's content, without its position.
    bool computeFingerprint(std::int32_t property, std::uint64_t& fingerprint) const override;
    // Updates a reference to a sign of another drawing: it gets the same content, but keeps its own position.
    bool updateFromDataReferenceSource(OxDbObject* source) override;

private:
    CString fittedText_;
};

class VyreDbRoadSign : public VyreOwnAttributes<VyreDbRoadSign, VyreDbBridgeImpl<VyreDbGeo, RoadSignImp>> {
    VYRE_DECLARE_CLASS(VyreDbRoadSign);

    VyreDbRoadSign();
    VyreDbRoadSign(const CString& text, RoadSignKind kind, const OxGePoint3d& position);
    // Adds a sign with the standard style, and creates the settings that signs need if the drawing doesn't have them
    // yet. Returns null if it fails.
    static OxDbObjectId addTo(OxDbDatabase* drawing, const CString& name, const CString& text, RoadSignKind kind,
                              const OxGePoint3d& position);

    static constexpr std::uint32_t ownAttributes[] = {kSignText, kSignKind, kBoardHeight, kBoardWidth, kBoardArea};
    static constexpr std::uint32_t styleAttribute = kSignStyle;
    // Also returns the next free number for name templates such as "Sign <[GeneralNextNameCounterValue]>".
    bool getAttribute(VyreAttribute& attribute, const Key& key = vyreDefaultAttributeKey) const override;
    // Called for each new class node of signs.
    void initGeneralAttributeDisplayNames(IVyreAttributeBin& node, std::int16_t version) override;
    // Makes the board wide enough for another text. If `text` is empty, the sign's own text determines the width again.
    void fitText(const CString& text);
    // Computes the board's width from its text. The host calls this when a changed sign is closed.
    void updateImplementation() override;

    // Draws the board as it stands upright. In plan view, RoadSignDisplay draws the sign instead.
    bool drawTo(KivStreamQuarn& stream) const override;
    std::uint16_t signColor() const;
    RoadSignCaptions& captions() const { return captions_; }
    Quarn::ErrorStatus collectGripRecords(VyreEntityGrips& grips, double viewUnitSize, int gripSize,
                                          const OxGeVector3d& viewDirection, int flags) const override;

protected:
    Quarn::ErrorStatus subMoveGripPointsAt(const OxArray<void*>& grips, const OxGeVector3d& offset, int flags) override;

private:
    mutable RoadSignCaptions captions_;  // created when the sign is drawn
};
