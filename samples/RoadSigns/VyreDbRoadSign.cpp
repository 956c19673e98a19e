/*
 * Implements a sign whose content is held in attributes, from which the board's width, the drawing
 * and the fingerprint follow. The constructors set the text, kind and height. The width is
 * computed when the changed sign is closed, and drawTo reads it from there. A text passed to
 * fitText replaces the sign's own text for the width only, never for what is drawn. RoadSignImp
 * scales the lengths, and compares and copies the content between drawings with different units.
 */
#include "VyreDbRoadSign.h"

#include "RoadSignGrip.h"
#include "RoadSignSettings.h"
#include "RoadSignStyle.h"
#include "RoadSignsApp.h"
#include "Utils/TransactionHelpers.h"
#include "attributes/GeneralAttributes.h"
#include "attributes/VyreAttributeBucket.h"
#include "database/OxDbMText.h"
#include "database/ProxyFlags.h"
#include "dbobject/VyreFingerprintBuilder.h"
#include "framework/KivAnchor.h"
#include "framework/KivStreams.h"
#include "settings/VyreDbNameTemplatesNode.h"
#include "typeinfo/MTextEscape.h"
#include "units/VyreUnitConverter.h"

VYRE_DEFINE_CLASS(VyreDbRoadSign, VyreDbGeo, .creator = oxrxCreate<VyreDbRoadSign>, .dxfName = u"ROAD_SIGN",
                  // Lets users copy drawings with signs even if this module isn't loaded.
                  .proxyFlags = VyreProxyFlags::entity | OxDb::kCloningAllowed, .module = roadSignsModule,
                  .displayNameId = 1)

VyreDbRoadSign::VyreDbRoadSign() {
    // The other constructor delegates to this one, so its signs have this height too. The width
    // isn't set here, because it depends on the text.
    setDouble(kBoardHeight, 0.5);
}

VyreDbRoadSign::VyreDbRoadSign(const CString& text, RoadSignKind kind, const OxGePoint3d& position) : VyreDbRoadSign() {
    setString(kSignText, text);
    setInt(kSignKind, static_cast<std::int32_t>(kind));
    setLocation(position);
}

OxDbObjectId VyreDbRoadSign::addTo(OxDbDatabase* drawing, const CString& name, const CString& text, RoadSignKind kind,
                                   const OxGePoint3d& position) {
    makeRoadSignSettings(*drawing);
    NewObject sign(std::make_unique<VyreDbRoadSign>(text, kind, position));
    // If the drawing can't have styles, this id is null, and signColor falls back to the kind of
    // sign.
    sign->setStyleId(RoadSignStyle::standardOf(drawing));
    sign->setName(VyreAtom::findOrCreate(name, VyreAttribute::kATOM));
    OxDbObjectId id;
    // A nonzero status means failure. The sign is kept only once it has been added, because `||`
    // skips keep() after an error.
    if (transAddToModelSpace(id, sign.get(), drawing) || sign.keep()) return {};
    return id;
}

// --- attributes ---

bool VyreDbRoadSign::getAttribute(VyreAttribute& attribute, const Key& key) const {
    if (attribute.id() != kGeneralNextNameCounterValue) return VyreOwnAttributes::getAttribute(attribute, key);
    CString number;
    // Both calls return a status where zero means success, so the result is true only if a number
    // was found and also stored.
    return !VyreDbNameTemplatesRoot::getNextCounterText(databaseOrWorking(), kRoadSignCategory, u"Next", number) &&
           !attribute.setString(number);
}

void VyreDbRoadSign::initGeneralAttributeDisplayNames(IVyreAttributeBin& node, std::int16_t version) {
    VyreOwnAttributes::initGeneralAttributeDisplayNames(node, version);
    addRoadSignFormula(node);
}

void VyreDbRoadSign::fitText(const CString& text) {
    impForWrite()->setFittedText(text);
    // Makes the host call updateImplementation when the sign is closed. Until then, the board
    // keeps its old width.
    markModified();
}

void VyreDbRoadSign::updateImplementation() {
    const CString& fitted = impForRead()->fittedText();
    const int letters = (fitted.IsEmpty() ? getString(kSignText) : fitted).GetLength();
    // The board is one height wide plus 0.4 heights per letter. With "50" and a height of 0.5,
    // that is 0.5 * (1 + 0.4 * 2) = 0.9. Without any text, the board is a square.
    setDouble(kBoardWidth, getDouble(kBoardHeight) * (1 + 0.4 * letters));
}

// Each drawing stores lengths in its own unit.
static std::uint32_t unitOf(const OxDbObject& object) {
    return VyreUnitConverter::getDrawingLinearUnit(object.database(), false);
}

Quarn::ErrorStatus RoadSignImp::applyScaling(const KivScaling& scaling) {
    // The width is scaled along with the height, so the two agree even before the width is
    // computed again. With a factor of 1000, 0.5 and 0.9 become 500 and 900, and
    // updateImplementation would also get 900 from 500.
    for (const std::uint32_t id : {kBoardHeight, kBoardWidth}) {
        VyreAttribute length(id);
        // Skips a missing value instead of storing a scaled zero for it.
        if (!attributes() || !attributes()->getAttribute(length)) continue;
        length.setValue<double>(length.value<double>() * scaling.factor);
        setAttribute(length);
    }
    return VyreOwnFields::applyScaling(scaling);
}

bool RoadSignImp::computeFingerprint(std::int32_t property, std::uint64_t& fingerprint) const {
    const VyreAttributeBucket* const values = attributes();
    // A sign without attributes has no fingerprint. `fingerprint` is left unchanged then.
    if (property != 0 || !values) return false;
    VyreFingerprintBuilder builder;
    // These are the values that updateFromDataReferenceSource copies. If that function copies
    // another one, add it here too, or a change to it won't alter the fingerprint. The width is
    // left out because it is computed.
    builder.add(values->getString(kSignText));
    builder.add(values->getInt(kSignKind));
    builder.add(values->getDouble(kBoardHeight));
    // Equal numbers are different lengths in different units: a height of 0.5 in metres isn't the
    // same as 0.5 in feet.
    builder.add(unitOf(*dbObject()));
    fingerprint = builder.hash();
    return true;
}

static void convertLength(VyreAttribute& length, const OxDbObject& from, const OxDbObject& to) {
    // The value is converted in place, so it has to be filled in first. A height of 0.5 in a
    // drawing in metres becomes 500 in one in millimetres.
    double converted = length.value<double>();
    VyreUnitConverter::convertSettingsUnits(unitOf(from), kStandardUnits, unitOf(to), converted);
    length.setValue<double>(converted);
}

bool RoadSignImp::updateFromDataReferenceSource(OxDbObject* source) {
    const auto* const shown = dynamic_cast<const VyreDbRoadSign*>(source);
    // The cast gives null for a null source or an object of another class. Nothing is copied then,
    // and only the base class handles the source.
    if (shown && shown->impForRead()->attributes()) {
        for (const std::uint32_t id : {kSignText, kSignKind, kBoardHeight}) {
            VyreAttribute value(id);
            // If the source lacks a value, this sign keeps its own.
            if (!shown->impForRead()->attributes()->getAttribute(value)) continue;
            // Only the height is a length. The text and the kind are the same in every unit.
            if (id == kBoardHeight) convertLength(value, *shown, *dbObject());
            setAttribute(value);
        }
        // The width wasn't copied, so it has to be computed again from the new text and height.
        static_cast<VyreDbRoadSign*>(dbObject())->markModified();
        allowUpdateFromSource();
    }
    return VyreImpEnt::updateFromDataReferenceSource(source);
}

// --- grip ---

Quarn::ErrorStatus VyreDbRoadSign::collectGripRecords(VyreEntityGrips& grips, double, int, const OxGeVector3d&,
                                                      int) const {
    grips.emplace_back(makeRoadSignGrip(location(), direction(), *this));
    return Quarn::eOk;
}

Quarn::ErrorStatus VyreDbRoadSign::subMoveGripPointsAt(const OxArray<void*>&, const OxGeVector3d& offset, int) {
    // The sign has only one grip, so the list of grips doesn't matter and the whole sign moves.
    return transformBy(OxGeMatrix3d().setToTranslation(offset));
}

// --- drawing ---

std::uint16_t VyreDbRoadSign::signColor() const {
    constexpr std::uint16_t red = 1, yellow = 2, blue = 5, byLayer = 256;
    // A colour set in the style comes first, and the kind decides only if there is no style, no
    // component or the colour is "ByLayer". A stored kind outside the enum gives blue, like
    // Information.
    const SmartObject<RoadSignStyle> style(getStyleId());
    const KivDisplayComponent* const board =
        style ? style->getComponentA(RoadSignStyle::kBoard, RoadSignStyle::kPlanView) : nullptr;
    if (board && board->color != byLayer) return static_cast<std::uint16_t>(board->color);
    switch (static_cast<RoadSignKind>(getInt(kSignKind))) {
        case RoadSignKind::Warning:
            return yellow;
        case RoadSignKind::Prohibition:
            return red;
        default:
            return blue;
    }
}

// Draws the outline of the board in the colour of the sign, and the text inside it.
bool VyreDbRoadSign::drawTo(KivStreamQuarn& stream) const {
    const double height = getDouble(kBoardHeight), right = getDouble(kBoardWidth) / 2;
    // From here to popTransform, coordinates are relative to the sign: x runs along the lower edge
    // from its middle, and y runs up the board.
    stream.pushTransform(ecs());

    stream.properties().setColor(signColor());
    const OxGePoint3d corners[] = {{-right, 0, 0}, {right, 0, 0}, {right, height, 0}, {-right, height, 0}};
    // The remainder closes the outline: the last line goes from corner 3 back to corner 0.
    for (int i = 0; i < 4; ++i) stream.drawLine(corners[i], corners[(i + 1) % 4]);

    OxDbMText text;
    // Without escaping, backslashes and braces in the text would be read as MText formatting
    // codes.
    text.setContents(escapeMText(getString(kSignText)));
    text.setTextHeight(height / 2);
    // Together with the attachment, this centres the text on the board. A height of 0.5 gives
    // letters of 0.25 around y = 0.25.
    text.setLocation({0, height / 2, 0});
    text.setAttachment(OxDbMText::kMiddleCenter);
    text.setLayer(layerId());
    stream.drawEntity(text);

    stream.popTransform();
    return true;
}
