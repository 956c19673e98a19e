#include "frame/VyreDataPurger.h"

#include "associative/OxDbAssoc.h"
#include "database/OxDbBlockTableRecord.h"
#include "database/OxDbDatabase.h"
#include "database/OxDbProxy.h"
#include "dbobject/VyreDbEntity.h"
#include "editor/CommandLine.h"
#include "frame/base/VyreBaseServices.h"
#include "framework/KivRelations.h"
#include "framework/KivSystemTools.h"
#include "references/VyreObjReferencesImp.h"

using Quarn::eOk;
using Quarn::ErrorStatus;
using Ids = OxArray<OxDbObjectId>;

namespace {

constexpr char16_t noDrawing[] = u"ERROR: Database not found. ErrorStatus: %s";
constexpr auto noRelations = static_cast<ErrorStatus>(506);

template <class... T>
void report(bool verbose, std::u16string_view line, const T&... arguments) {
    if (verbose) oxutPrintf(u"\n\t " + std::u16string(line), arguments...);
}
// Writes the status to the report, and returns it.
ErrorStatus report(bool verbose, std::u16string_view line, ErrorStatus status) {
    report(verbose, line, CString(quarnErrorStatusText(status)));
    return status;
}

// Also returns the class name of objects whose module isn't loaded.
constexpr auto classNameOf = OxDbProxy::classNameOf;

// Calls `call` for each block until it returns false.
template <class Call>
ErrorStatus forEachBlock(OxDbDatabase& drawing, Call&& call) {
    const SmartObject<OxDbSymbolTable> blocks(drawing.blockTableId());
    if (!blocks) return blocks.status();
    for (const auto& entry : blocks->records())
        if (!call(SmartObject<OxDbBlockTableRecord>(entry.id))) break;
    return eOk;
}

}  // namespace

// --- objects of the product ---

bool textEquals(const CString& a, const CString& b) {
    return a == b;
}
bool textStartsWithNoCase(const CString& text, const CString& prefix) {
    return text.Left(prefix.GetLength()).CompareNoCase(prefix) == 0;
}
bool isProductClassName(const OxDbObjectId& id) {
    return id.isValid() && classNameOf(id).Left(6) == u"VyreDb";
}
bool isFaceClassName(const OxDbObjectId& id) {
    return id.isValid() && classNameOf(id) == u"VyreDbFace";
}
bool isBlockingProductEntity(const OxDbObjectId& id) {
    return isProductClassName(id) && !isFaceClassName(id) && classNameOf(id) != u"VyreDbCSVGrid";
}

static bool isProductEntry(const CString& name) {
    static constexpr const char16_t* names[] = {
        u"Root",
        u"__VYRE_CLONE_HELPER_NODE__",
        u"VYREMARKERMAP",
        u"SCRIPT_STRING_POOL",
        u"VyreDbUsedPropertySetPathHost_baa91332-5602-4cca-994a-81510809577b",
        u"VyreDbReferencedTemplateSetDefaultsHost_998baa4b-2985-4db4-89e7-f513102f67bb",
        u"VyreDbReferencedTemplateHost_51e7ff0b-b588-458c-adf3-03d89840dbcd",
    };
    return textStartsWithNoCase(name, u"VYRE_") || textStartsWithNoCase(name, u"Q7R_") ||
           std::ranges::any_of(names, [&](const char16_t* own) { return textEquals(name, own); });
}

// --- finding objects ---

ErrorStatus collectEntities(OxDbDatabase* drawing, Ids& ids, bool (*accept)(const OxDbObjectId&)) {
    if (!drawing) return Quarn::eNoDatabase;
    return forEachBlock(*drawing, [&](const auto& block) {
        if (block)
            for (const OxDbObjectId id : block->entities())
                if (accept(id)) ids.append(id);
        return true;
    });
}

namespace {

// Collects objects in such an order that owned objects come before their owners. Doesn't use recursion, because a file
// may nest objects to any depth.
class OwnedObjects {
public:
    explicit OwnedObjects(Ids& ids) : ids_(ids) {
        for (const OxDbObjectId id : ids) note(id);
    }

    void add(OxDbObjectId owner) {
        waiting_.push_back({owner, false});
        while (!waiting_.empty()) {
            const auto [id, isEntered] = waiting_.back();
            waiting_.pop_back();
            if (isEntered)
                ids_.append(id);
            else if (!id.isNull() && note(id))
                enter(id);
        }
    }

private:
    struct Waiting {
        OxDbObjectId id;
        bool isEntered;  // everything that it owns has already been added
    };

    void enter(OxDbObjectId id) {
        waiting_.push_back({id, true});
        references_.fill(id);
        for (const auto* const owned : {&references_.softOwnershipIds, &references_.hardOwnershipIds})
            for (auto next = owned->rbegin(); next != owned->rend(); ++next) waiting_.push_back({*next, false});
    }
    // Returns false if the object was already visited or isn't in the same drawing.
    bool note(OxDbObjectId id) {
        const OxDbDatabase* const drawing = id.database();
        if (!drawing || (drawing_ && drawing != drawing_)) return false;
        drawing_ = drawing;
        const std::size_t place = ObjectStore::placeOf(id);
        if (place >= met_.size()) met_.resize(std::max(place + 1, drawing->objects().size()));
        if (met_[place]) return false;
        met_[place] = true;
        return true;
    }

    Ids& ids_;
    const OxDbDatabase* drawing_ = nullptr;
    std::vector<bool> met_;  // by the object's position in the drawing
    std::vector<Waiting> waiting_;
    VyreObjReferencesImp references_;
};

}  // namespace

ErrorStatus collectOwnedObjects(OxDbObjectId id, Ids& ids) {
    OwnedObjects(ids).add(id);
    return eOk;
}
ErrorStatus collectOwnedObjectsOfAll(const Ids& owners, Ids& ids) {
    OwnedObjects objects(ids);
    for (const OxDbObjectId id : owners) objects.add(id);
    return eOk;
}

ErrorStatus collectProductObjectsInDictionary(OxDbDatabase* drawing, OxDbDictionary* dictionary, Ids& ids,
                                              bool stopAtFirst, bool verbose) {
    if (!drawing || !dictionary) return noRelations;
    std::set<OxDbObjectId> entered{dictionary->objectId()};
    std::vector<OxDbObjectId> waiting;  // the last one is visited next
    const auto enter = [&](const OxDbDictionary& opened) {
        std::vector<OxDbObjectId> entries;
        for (const auto& entry : opened.entries()) entries.push_back(entry.id);
        waiting.insert(waiting.end(), entries.rbegin(), entries.rend());
    };
    for (enter(*dictionary); !waiting.empty() && !(stopAtFirst && !ids.isEmpty());) {
        const OxDbObjectId id = waiting.back();
        waiting.pop_back();
        if (!entered.insert(id).second) continue;
        const SmartObject<OxDbObject> object(id);
        if (!object) continue;
        if (const SmartObject<OxDbDictionary> inner(id); inner)
            enter(*inner);
        else if (isProductClassName(id))
            ids.append(id);
        else if (const SmartObject<OxDbDictionary> extension(object->extensionDictionary()); extension)
            enter(*extension);
    }
    if (!ids.isEmpty()) report(verbose, u"%i Geoforma Object(s) found in a dictionary", ids.length());
    return eOk;
}

ErrorStatus collectProductObjectsInBlock(OxDbDatabase* drawing, OxDbBlockTableRecord* block, Ids& ids, bool stopAtFirst,
                                         bool verbose) {
    if (!drawing || !block) return noRelations;
    for (const OxDbObjectId id : block->entities()) {
        const SmartObject<OxDbObject> entity(id);
        if (!entity) {
            KivSystemTools::reportStatus(entity.status());
            continue;
        }
        if (const SmartObject<OxDbDictionary> extension(entity->extensionDictionary()); extension)
            collectProductObjectsInDictionary(drawing, extension.get(), ids, stopAtFirst, verbose);
        if (isProductClassName(id)) ids.append(id);
        if (stopAtFirst && !ids.isEmpty()) break;
    }
    if (!ids.isEmpty()) report(verbose, u"%i Geoforma Object(s) found under block: %s", ids.length(), block->getName());
    return eOk;
}

ErrorStatus findLeftoverObjects(OxDbDatabase* drawing, Ids& ids, bool verbose) {
    if (!drawing) return report(verbose, noDrawing, Quarn::eNoDatabase);
    KivRelationManager* const manager = KivRelationManager::instance();
    const KivRelations* const relations = manager ? manager->of(drawing) : nullptr;
    if (!relations) return report(verbose, u"ERROR: could not get RelGraph. ErrorStatus: %s", noRelations);
    std::vector<OxDbObjectId> found;
    relations->objectsOfKind(VyreDbEntity::desc(), found);
    for (const char16_t* const other : {u"VyreDbObject", u"VyreDbTreeNode"})
        if (found.empty()) relations->objectsOfKind(oxrxFindOxRxClass(other), found);
    for (const OxDbObjectId id : found) ids.append(id);
    if (ids.isEmpty()) collectEntities(drawing, ids);
    return eOk;
}

// --- what blocks a purge ---

bool layoutsHoldProductEntities(OxDbDatabase* drawing, bool verbose) {
    if (!drawing) {
        report(verbose, u"ERROR: Database not found. %s", Quarn::eNoDatabase);
        return false;
    }
    bool isFound = false;
    forEachBlock(*drawing, [&](const auto& block) {
        if (!block) report(verbose, u"ERROR: getRecord %s", block.status());
        if (!block || !block->isLayout()) return true;
        for (const OxDbObjectId id : block->entities()) {
            if (!isBlockingProductEntity(id)) continue;
            report(verbose, u"Geoforma entity %s found in Block Table Record %s", classNameOf(id), block->getName());
            isFound = true;
            break;
        }
        return !isFound;
    });
    return isFound;
}

int blockDefinitionsHoldProductObjects(OxDbDatabase* drawing, bool verbose) {
    if (!drawing) {
        report(verbose, noDrawing, Quarn::eNoDatabase);
        return 0;
    }
    bool isFound = false;
    forEachBlock(*drawing, [&](const auto& block) {
        if (!block) {
            report(verbose, u"ERROR: Could not open Block Definition. ErrorStatus: %s", block.status());
            return true;
        }
        Ids references, objects;
        const auto status = collectProductObjectsInBlock(drawing, block.get(), objects, true, verbose);
        block->getBlockReferenceIds(references);
        isFound = !status && !objects.isEmpty() && !references.isEmpty();
        if (isFound) report(verbose, u"Block definition in use and contains KIV entity: %s", block->getName());
        return !isFound;
    });
    return isFound;
}

// --- purging ---

ErrorStatus eraseProductObject(OxDbObjectId id, bool verbose) {
    const SmartObject<OxDbObject> object(id);
    ErrorStatus status = object.status();
    if (object) {
        const accessOxDbObjectForWrite writing(object.get());
        status = object->erase();
    }
    if (!status || status == Quarn::eWasErased) return eOk;
    report(verbose, u"ERROR: object erase failed - cannot erase an object whose class name is %s. ErrorStatus: %s",
           classNameOf(id), CString(quarnErrorStatusText(status)));
    return status;
}

ErrorStatus purgeGraphicalObjects(OxDbDatabase* drawing, bool verbose) {
    if (!drawing) return report(verbose, noDrawing, Quarn::eNoDatabase);
    Ids ids(1024);
    collectEntities(drawing, ids);
    int erased = 0;
    for (const OxDbObjectId id : ids) {
        const SmartObject<OxDbObject> object(id);
        if (object.status() == Quarn::eWasErased) continue;  // it was erased together with a previous object
        if (!object)
            return report(verbose, u"ERROR: could not open and erase object. ErrorStatus: %s", object.status());
        const accessOxDbObjectForWrite writing(object.get());
        if (const auto status = object->erase())
            return report(verbose, u"ERROR: object erase failed. ErrorStatus: %s", status);
        ++erased;
    }
    report(verbose, u"Number of Geoforma objects purged: %i", erased);
    return eOk;
}

ErrorStatus purgeNamedObjects(OxDbDatabase* drawing, bool verbose) {
    if (!drawing) return report(verbose, noDrawing, Quarn::eNoDatabase);
    Ids entries, ids;
    // Actions aren't in the dictionary of named objects, but in the host's associative networks.
    for (const OxDbObjectId id : OxDbAssocNetwork::actionsBelow(OxDbAssocNetwork::topLevelNetwork(drawing, false)))
        if (isProductClassName(id)) entries.append(id);
    {
        const SmartObject<OxDbDictionary> named(drawing->namedObjectsDictionaryId(), OxDb::kForWrite);
        if (!named) return named.status();
        for (const auto& entry : named->entries())
            if (isProductEntry(CString(entry.name))) entries.append(entry.id);
    }
    collectOwnedObjectsOfAll(entries, ids);
    for (const OxDbObjectId id : ids)
        if (const auto status = eraseProductObject(id, verbose)) return status;
    report(verbose, u"Number of Geoforma objects purged: %i\n", ids.length());
    return eOk;
}

namespace {

// Prevents new product objects from being created in the drawing while it is purged.
class PurgeRunning {
public:
    PurgeRunning() : services_(getVyreBaseServices()) {
        if (!services_) return;
        madeVariables_ = services_->getDrawingVarsFallback();
        services_->setDrawingVarsFallback(false);
        services_->setPurgeRunning(true);
    }
    ~PurgeRunning() {
        if (!services_) return;
        services_->setDrawingVarsFallback(madeVariables_);
        services_->setPurgeRunning(false);
    }
    PurgeRunning(const PurgeRunning&) = delete;
    PurgeRunning& operator=(const PurgeRunning&) = delete;

private:
    VyreBaseServices* const services_;
    bool madeVariables_ = false;
};

}  // namespace

int VyreDataPurger::findBlockingContent(OxDbDatabase* drawing, int, bool verbose) {
    if (!drawing) return 3;
    return layoutsHoldProductEntities(drawing, verbose) ? 2 : blockDefinitionsHoldProductObjects(drawing, verbose);
}

ErrorStatus VyreDataPurger::purgeDrawing(OxDbDatabase* drawing, int, bool verbose) {
    if (!drawing) return report(verbose, u"ERROR: Database not found. %s", Quarn::eNoDatabase);
    const PurgeRunning running;
    if (const auto status = purgeGraphicalObjects(drawing, verbose)) return status;
    report(verbose, u"Completed Purge Geoforma graphical objects");
    if (const auto status = purgeNamedObjects(drawing, verbose)) return status;
    report(verbose, u"Completed Purge Geoforma non-graphical objects");
    Ids leftovers(1024);
    if (const auto status = findLeftoverObjects(drawing, leftovers, verbose)) return status;
    if (leftovers.isEmpty()) return eOk;
    report(verbose, u"Geoforma entities/objects left over after Purge");
    return Quarn::eContainerNotEmpty;
}

bool VyreDataPurger::confirmPurge(OxDbDatabase* drawing, int content) {
    const int code = KivSystemTools::purgeQuestion(this, drawing, content);
    return code == 3 || code == 7 || code == 11 ? KivSystemTools::purgeAnswer() : true;
}

bool VyreDataPurger::collectFaceEntities(OxDbDatabase* drawing, Ids& ids) {
    collectEntities(drawing, ids, isFaceClassName);
    return true;
}
