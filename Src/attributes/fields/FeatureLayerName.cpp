/*
 * Builds the layer name for a class of features from its settings and makes sure that the layer
 * exists in the drawing. `makeFeatureLayerName` reads the settings, lets `composeSymbolName` join
 * the base name and the affix, and passes the result to `ensureLayer`. That function turns the
 * name into a valid one, then finds the layer or creates it, and hands back both its id and the
 * name actually used.
 */
#include "attributes/fields/FeatureLayerName.h"

#include <memory>

#include "Utils/ModuleText.h"
#include "Utils/NameValidation.h"
#include "Utils/messages/Messages.h"
#include "attributes/GeneralAttributes.h"
#include "attributes/ObjectAttributeBin.h"
#include "attributes/VyreAttributeBin.h"
#include "attributes/fields/PropertyFieldText.h"
#include "database/OxDbDatabase.h"
#include "database/OxDbSymbolTable.h"
#include "database/OxDbSymbolUtilities.h"
#include "host/OxDbHostApplicationServices.h"
#include "settings/base/DrawingSettings.h"

using Quarn::ErrorStatus;

// Each "*" in the affix stands for `star`. With the base "WALL", the affix "*-" placed before it
// and the star "A", the name becomes "A-WALL". For a placement other than before or after, the
// affix is ignored. `name` is set even if the returned status is an error.
ErrorStatus composeSymbolName(CString& name, const CString& base, int placement, CString affix, const CString& star,
                              const CString& charactersToRemove) {
    // Without a base there is no name at all, even if the affix has text.
    if (base.IsEmpty()) {
        name.Empty();
    } else {
        affix.Replace(u"*", star);
        name = placement == kAffixBefore ? affix + base : placement == kAffixAfter ? base + affix : base;
        name.Trim();
    }
    int removed = 0;
    for (const char16_t character : charactersToRemove.View()) removed += name.Remove(character);
    // Removing characters can expose a blank at the end: "WALL ?" without "?" leaves "WALL ".
    if (removed) name.TrimRight();
    const auto* const services = OxDbSymbolUtilities::servicesPtr106();
    return services ? services->validateSymbolName(name, false) : Quarn::eInvalidInput;
}

// Without a drawing, the working database is used. If `text` contains property-field codes, it
// isn't put into the name. Instead, "*" is inserted for it and then removed again, so the affix
// "*-" before "WALL" gives "-WALL". This also removes any other "*" from the name.
ErrorStatus makeFeatureLayerName(const OxRxClass* oxClass, const CString& text, CString& name, OxDbObjectId& layer,
                                 OxDbDatabase* drawing) {
    if (!drawing) drawing = oxdbWorkingDatabase();
    const SmartObject<OxDbObject> node(findClassNode(drawing, oxClass));
    const auto* const settings = dynamic_cast<const VyreAttributeBin*>(vyreGetAttributeBin(node.get()));
    if (!settings) return Quarn::eNullObjectPointer;
    const bool hasFields = !parseFieldCodes(text, VyrePropertyField::kNames).empty();
    // The name may still be invalid here: `ensureLayer` replaces the characters that layer names can't contain.
    static_cast<void>(composeSymbolName(name, settings->getString(kFeatureLayerNameDefault),
                                        settings->getInt(kFeatureLayerDefaultModifier),
                                        settings->getString(kFeatureLayerDefaultModifierValue),
                                        hasFields ? CString(u"*") : text, hasFields ? u"*" : u""));
    return ensureLayer(layer, name, {}, drawing);
}

// Copies only how the layer is displayed, not the data that applications have stored with it.
static void copyLook(const OxDbLayerTableRecord& from, OxDbLayerTableRecord& to) {
    to.setColor(from.color());
    to.setIsFrozen(from.isFrozen());
    to.setIsLocked(from.isLocked());
    to.setIsOff(from.isOff());
    to.setIsPlottable(from.isPlottable());
    to.setLinetypeObjectId(from.linetypeObjectId());
    to.setLineWeight(from.lineWeight());
    to.setPlotStyleNameId(from.plotStyleNameId());
    to.setTransparency(from.transparency());
    to.setIsFrozenInNewViewports(from.isFrozenInNewViewports());
}

// Returns an existing layer as it is; `templateLayer` only affects a new one, and is ignored if no
// such layer is found. `name` receives the valid form of the name once the layer was found or its
// creation was attempted, even if adding it failed. Earlier errors leave `name` unchanged.
ErrorStatus ensureLayer(OxDbObjectId& layer, CString& name, const CString& templateLayer, OxDbDatabase* drawing,
                        bool report) {
    if (!drawing) drawing = oxdbWorkingDatabase();
    if (!drawing) return Quarn::eNoDatabase;
    CString valid = name;
    replaceInvalidNameChars(valid, getInvalidNameCharacters());
    if (valid.IsEmpty()) return Quarn::eRecordNotInTable;
    constexpr int longest = 255;
    // Shortened after the replacement, so that the limit applies to the name that is looked up and
    // stored.
    valid = valid.Left(longest);

    const SmartObject<OxDbSymbolTable> table(drawing->layerTableId(), OxDb::kForWrite);
    if (!table) return table.status();
    auto status = Quarn::eOk;
    // A status other than `eOk` counts as true here, so the layer is created when the lookup
    // doesn't succeed.
    if (table->getAt(valid, layer)) {
        NewObject record(std::make_unique<OxDbLayerTableRecord>());
        if (OxDbObjectId id; !templateLayer.IsEmpty() && !table->getAt(templateLayer, id)) {
            const SmartObject<OxDbLayerTableRecord> model(id);
            if (!model) return model.status();
            copyLook(*model, *record);
        }
        record->setName(valid);
        // Clears the id, so that a failed `add` can't leave an earlier one in `layer`.
        layer.setNull();
        status = table->add(record.get(), layer);
        if (!status)
            record.keep();
        else if (report)
            showErrorMessage(vyreText(19531));  // "The layer can't be created."
    }
    if (valid != name) name = valid;
    return status;
}
