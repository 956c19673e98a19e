/*
 * Draws entities through their display representation. preDraw and postDraw bracket a drawing: the
 * first switches on a cache flag shared through VyreDbTreeNode and may replace the stream's
 * context flag, and the second undoes what the first recorded in the members. drawGraphics passes
 * all graphics items of an entity to findDuplicateGraphics, which removes repeated items and then
 * also draws the remaining ones. Free functions beside the class find the viewport record of a
 * stream, check for texture display and draw a text in place of an entity.
 */
#include "dbobject/display/VyreDbDispRep.h"

#include <algorithm>
#include <numbers>

#include "Utils/BlockHelpers.h"
#include "Utils/CommandState.h"
#include "Utils/ModuleText.h"
#include "database/OxDbDatabase.h"
#include "database/OxDbMText.h"
#include "database/OxDbStyleObjects.h"
#include "database/OxDbSymbolTable.h"
#include "dbobject/DefaultMText.h"
#include "dbobject/VyreDbEntity.h"
#include "docmanagement/base/StovraSlots.h"
#include "host/OxDbHostApplicationServices.h"
#include "projects/base/VyreDataShortcutKey.h"
#include "settings/ViewportEditor.h"
#include "settings/tree/VyreDbTreeNode.h"
#include "typeinfo/MTextEscape.h"

using Quarn::ErrorStatus;

VYRE_DEFINE_CLASS(VyreDbDispRep, KivDbDispRep, .creator = oxrxCreate<VyreDbDispRep>, .dxfName = u"VYRE_DISP_REP",
                  .module = vyreResourceModule)

int VyreDbDispRep::classVersion() const {
    return vyreCurrentObjectVersion();
}

ErrorStatus VyreDbDispRep::displayKindName(int kind, CString& text) {
    // The position in this array is the kind, and the string numbers are deliberately not
    // ascending: kind 1 gives 21020 and kind 2 gives 21019. Sorting them would swap names.
    constexpr std::uint32_t names[] = {21018, 21020, 21019, 21022, 21021, 21017};
    const bool isKnown = kind >= 0 && kind < static_cast<int>(std::size(names));
    text = isKnown ? vyreText(names[kind]) : CString(u"*UNKNOWN*");
    return isKnown ? Quarn::eOk : Quarn::eInvalidInput;
}

// --- before and after drawing ---

ErrorStatus VyreDbDispRep::preDraw(KivStreamQuarn* stream) {
    const ErrorStatus status = KivDbDispRep::preDraw(stream);
    // The cache is allowed only if the base class succeeded. The member remembers that this object
    // switched it on, so that postDraw doesn't clear the flag after a failed preDraw.
    if (!status) VyreDbTreeNode::m_bCanUseCache = switchedCacheOn_ = true;
    auto* const entity = stream ? stream->entity() : nullptr;
    if (entity && getDispRepEntityFilter().orElse(false, entity)) {
        contextFlagChanged_ = true;
        // The saved value has a meaning only while contextFlagChanged_ is true, so both must be
        // set before the flag is replaced.
        savedContextFlag_ = stream->contextFlag();
        stream->setContextFlag(1);
    }
    return status;
}

void VyreDbDispRep::postDraw(KivStreamQuarn* stream) {
    // The exchange resets the marker, so a further postDraw without a successful preDraw leaves
    // the shared flag alone.
    if (std::exchange(switchedCacheOn_, false)) VyreDbTreeNode::m_bCanUseCache = false;
    KivDbDispRep::postDraw(stream);
    if (stream && std::exchange(contextFlagChanged_, false)) stream->setContextFlag(savedContextFlag_);
}

// --- viewports ---

void getCurrentViewportRecordId(const KivStreamQuarn* stream, OxDbObjectId& record) {
    // Cleared first, so the caller gets a null id if there is no drawing, if tilemode is off or if
    // the viewport number is 0.
    record = {};
    OxDbDatabase* const drawing = stream ? getShowingDrawing(stream->database()) : nullptr;
    if (drawing && drawing->tilemode() && stream->viewportNumber())
        findViewportRecordByNumber(drawing, stream->viewportNumber(), record);
}

bool VyreDbDispRep::isViewportSuppressed(OxDbObjectId viewport, const OxDbEntity*) const {
    std::set<OxDbObjectId> edited;
    // getViewportEditorIds returns zero on success, hence the negation. If it fails, or if the id
    // belongs to no database, the viewport counts as not suppressed.
    return viewport.database() && !VyreViewportEditorManager::getViewportEditorIds(viewport.database(), edited) &&
           edited.contains(viewport);
}

bool VyreDbDispRep::drawWorld(const KivDbEntity& entity, KivStreamQuarn* stream) {
    if (stream) {
        OxDbObjectId viewport;
        getCurrentViewportRecordId(stream, viewport);
        if (isViewportSuppressed(viewport, &entity)) return false;
    }
    return KivDbDispRep::drawWorld(entity, stream);
}

bool VyreDbDispRep::isDwfPublishActive(const KivStreamQuarn* stream) const {
    static constexpr const char16_t* publishing[] = {u"3DDWFPUBLISH", u"_3DDWFPUBLISH"};
    // The command is listed with and without its underscore prefix because both spellings can be
    // the running command. While publishing, only the publish setting decides.
    if ((stream && stream->isPublishing()) || isRunningCommandIn(publishing)) return publishDisplay(1);
    const bool isManaged = stream && dynamic_cast<const KivDbEntity*>(stream->entity());
    // Outside publishing, this still decides whether findDuplicateGraphics draws anything:
    // entities that are not a KivDbEntity always pass, others follow the model setting.
    return !isManaged || modelDisplay(1);
}

bool isTextureDisplayOn() {
    const OxDbDatabase* const drawing = oxdbWorkingDatabase();
    const SmartObject<OxDbViewportTableRecord> viewport(drawing ? drawing->currentViewportId() : OxDbObjectId());
    const SmartObject<OxDbVisualStyle> style(viewport ? OxDbObjectId(viewport->visualStyle()) : OxDbObjectId());
    // The bitwise test binds tighter than the logical one, so the flag is read only if there is a
    // style. A missing drawing, viewport or style each ends here as false.
    return style && style->trait(OxDbVisualStyle::kDisplayStyles) & OxDbVisualStyle::kTextures;
}

// --- graphics items ---

ErrorStatus VyreDbDispRep::drawGraphics(KivStreamQuarn* stream, const OxDbFullSubentPath* markers, void* first,
                                        void* second, bool single) {
    const auto* const entity = stream ? dynamic_cast<const KivDbEntity*>(stream->entity()) : nullptr;
    if (!entity) return Quarn::eInvalidInput;
    return findDuplicateGraphics(stream, markers, first, second, 0, entity->graphicsItemCount(), single);
}

// Two items are repeated if their points differ by no more than the tolerance on each axis and
// their representation, path and content agree. The comparison of the content comes last, so it
// runs only for items that pass the simpler tests.
static bool isRepeated(const KivGraphicsItem& earlier, const KivGraphicsItem& item) {
    const OxGeVector3d apart = item.point - earlier.point;
    const double tolerance = OxGeContext::gTol.equalPoint();
    return std::abs(apart.x) <= tolerance && std::abs(apart.y) <= tolerance && std::abs(apart.z) <= tolerance &&
           item.representation && item.representation == earlier.representation && item.path == earlier.path &&
           item.isSameAs(earlier);
}

// Removes repeated items from the range, and returns its new end. Only items with nearly the same x coordinate are
// compared, because entities may have thousands of items and are drawn often.
static int removeRepeatedItems(KivDbEntity& entity, int begin, int end, const OxRxClass* representation) {
    std::vector<int> byX;
    for (int i = begin; i < end; ++i) {
        KivGraphicsItem& item = *entity.graphicsItemAt(i);
        // isRepeated never matches an item without a representation, so the gap must be filled
        // before items are compared.
        if (!item.representation) item.representation = representation;
        byX.push_back(i);
    }
    const auto x = [&](int index) { return entity.graphicsItemAt(index)->point.x; };
    // Only the indices are sorted. The items stay in place in the entity, so their drawing order
    // doesn't change.
    std::ranges::stable_sort(byX, {}, x);
    std::vector<int> repeated;
    // Because of the sorting, the inner loop can stop at the first item that is too far away. With
    // a tolerance of 0.001 and x values 0, 0.0005 and 5, the first item is compared with the
    // second only.
    for (auto one = byX.begin(); one != byX.end(); ++one)
        for (auto other = one + 1; other != byX.end() && x(*other) - x(*one) <= OxGeContext::gTol.equalPoint();
             ++other) {
            // Sorting by x may put a later item first. Taking the smaller index as the earlier one
            // ensures that the item drawn first is kept.
            const auto [earlier, later] = std::minmax(*one, *other);
            if (isRepeated(*entity.graphicsItemAt(earlier), *entity.graphicsItemAt(later))) repeated.push_back(later);
        }
    // Removing from the highest index down keeps the remaining indices valid. An item can be
    // listed more than once: if items 0, 1 and 2 are all alike, the list is 1, 2, 2, which becomes
    // 2, 1 here. Without dropping the second 2, an unrelated item would be removed.
    std::ranges::sort(repeated, std::greater());
    const auto rest = std::ranges::unique(repeated);
    repeated.erase(rest.begin(), rest.end());
    for (const int index : repeated) entity.removeGraphicsItemAt(index);
    return end - static_cast<int>(repeated.size());
}

ErrorStatus VyreDbDispRep::findDuplicateGraphics(KivStreamQuarn* stream, const OxDbFullSubentPath* markers, void*,
                                                 void*, int begin, int end, bool single) {
    auto* const entity = stream ? dynamic_cast<KivDbEntity*>(stream->entity()) : nullptr;
    if (!entity) return Quarn::eInvalidInput;
    const int count = entity->graphicsItemCount();
    // This must come before the range check, because drawGraphics passes the range 0 to 0 for an
    // entity without items, which the check would reject.
    if (!count) return Quarn::eOk;
    if (begin < 0 || begin >= end || end > count) return Quarn::eInvalidInput;
    // Repeated items are removed even if the checks below prevent drawing. The end moves down with
    // them, so the loop doesn't run past the range.
    end = removeRepeatedItems(*entity, begin, end, isA());

    const OxGiViewportDraw* const draw = stream->viewportDraw();
    if (!draw || !isDwfPublishActive(stream) || !entity->mayDraw(*stream)) return Quarn::eOk;
    if (markers && markers->objectIds.isEmpty()) return Quarn::eOk;
    // After markers are announced, endMarkers has to follow, so nothing below may return before
    // it.
    if (markers && !announceMarkers(stream, *markers)) return Quarn::eNotHandled;
    const OxArray<OxDbObjectId> path = draw->drawablePath();
    // Paired with popTransform after the loop. The loop therefore leaves by break or by its
    // condition, never by return.
    stream->pushTransform(entity->explodeTransform());
    ErrorStatus status = Quarn::eOk;
    for (int i = begin; i < end && !status; ++i) {
        KivGraphicsItem& item = *entity->graphicsItemAt(i);
        // In single mode, only the first item whose path equals the path being drawn is drawn; the
        // break below then ends the search.
        if (!item.acceptsStream(stream->isA()) || (single && !(item.path == path))) continue;
        // Set only for the duration of the draw call, so the item doesn't keep a pointer to this
        // object afterwards.
        item.drawnBy = this;
        status = item.draw(*stream, !stream->isDragging());
        item.drawnBy = nullptr;
        if (single) break;
    }
    stream->popTransform();
    if (markers) endMarkers(stream);
    return status;
}

// --- placeholders for entities that can't be drawn ---

ErrorStatus drawPlaceholderText(KivStreamQuarn* stream) {
    if (!stream || !stream->entity()) return Quarn::eOk;
    const auto* const entity = dynamic_cast<const VyreDbEntity*>(stream->entity());
    // Only a data reference has a source file to name. For other entities the second part of the
    // text stays empty.
    const VyreDataShortcutKey* const source = entity && entity->isDataReference() ? entity->dataShortcutKey() : nullptr;
    OxDbMText text;
    // String 20470 is "%1!s! %2!s!".
    text.setContents(formatDefaultMText(vyreFormattedText(
        20470, stream->entity()->isA()->name(), source ? escapeMTextPath(source->getSourceFileName()) : CString())));
    text.setTextHeight(1000);
    text.setWidth(1000);
    text.setAttachment(OxDbMText::kMiddleCenter);
    text.setRotation(2 * std::numbers::pi);
    text.setColorIndex(0);
    text.setLineWeight(OxDb::kLineWeightByBlock);
    // Layer, linetype and text style are ids from the stream's database, so without one the text
    // keeps its defaults.
    if (const OxDbDatabase* const drawing = stream->database()) {
        text.setLayer(drawing->layerZero());
        text.setLinetype(drawing->continuousLinetype());
        text.setTextStyle(drawing->textstyle());
    }
    stream->drawEntity(text);
    return Quarn::eOk;
}
