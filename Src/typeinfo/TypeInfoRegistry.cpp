#include "typeinfo/TypeInfoRegistry.h"

#include <algorithm>
#include <cmath>
#include <unordered_map>

#include "Utils/MemoryUsage.h"
#include "Utils/NumberedEntries.h"
#include "attributes/AttributeTypeInfos.h"
#include "database/OxDbObject.h"
#include "frame/base/VyreDatabaseDataVyreBase.h"
#include "runtime/UnloadingModule.h"
#include "settings/base/SettingIds.h"
#include "typeinfo/VyreAttributeTypeInfoDouble.h"
#include "units/VyreUnitConverter.h"

namespace {

// Contains the type info of each attribute id, and holds one reference to the type info for each id.
class TypeInfoMap {
public:
    TypeInfoMap() = default;
    explicit TypeInfoMap(VyreDatabaseDataVyreBase&) {}
    TypeInfoMap(const TypeInfoMap&) = delete;
    TypeInfoMap& operator=(const TypeInfoMap&) = delete;
    ~TypeInfoMap() {
        for (const Entry& entry : infos_) release(entry.info);
        for (const Entry& entry : replaced_) release(entry.info);
    }

    VyreAttributeTypeInfo* find(std::uint32_t id) const {
        const Entry* const entry = infos_.find(id);
        return entry ? entry->info : nullptr;
    }

    void set(std::uint32_t id, VyreAttributeTypeInfo& info, const void* module) {
        Entry* entry = infos_.find(id);
        if (entry && entry->module != module) {
            replaced_.push_back(*entry);
            entry->info->addReference();
        }
        if (!entry) entry = &infos_.add(Entry{id});
        // Add the reference only now, when nothing can fail any more. If a later step failed, the caller would delete
        // the type info while the registry still uses it.
        info.addReference();  // before releasing the old type info, because it may be the same object
        info.setRegistrationNumber(VyreAttributeTypeInfo::incrementRegistrationCounter());
        VyreAttributeTypeInfo* const former = std::exchange(*entry, {id, &info, module}).info;
        if (const auto uses = uses_.find(id); uses != uses_.end()) {
            if (former) former->addToUseCount(-uses->second);
            info.addToUseCount(uses->second);
        }
        release(former);
    }
    bool remove(std::uint32_t id) {
        Entry* const entry = infos_.find(id);
        if (!entry) return false;
        VyreAttributeTypeInfo* const info = entry->info;
        infos_.remove(entry);
        release(info);
        return true;
    }
    // Removes the type infos of a module. If they had replaced type infos of other modules, the replaced ones are
    // restored.
    void removeAllOf(const void* module) {
        const auto isOfModule = [module](const Entry& entry) { return entry.module == module; };
        std::vector<Entry> removed;
        std::ranges::copy_if(replaced_, std::back_inserter(removed), isOfModule);
        std::erase_if(replaced_, isOfModule);
        for (Entry& entry : infos_) {
            if (!isOfModule(entry)) continue;
            removed.push_back(entry);
            const auto former = std::ranges::find(replaced_.rbegin(), replaced_.rend(), entry.id, &Entry::id);
            if (former == replaced_.rend()) {
                entry.info = nullptr;
                continue;
            }
            entry = *former;
            replaced_.erase(std::next(former).base());
            if (const auto uses = uses_.find(entry.id); uses != uses_.end()) entry.info->addToUseCount(uses->second);
        }
        infos_.removeWhere([](const Entry& entry) { return !entry.info; });
        for (const Entry& entry : removed) release(entry.info);
    }
    void forget(const UnloadingModule& module) {
        for (const Entry& entry : infos_) entry.info->forget(module);
        for (const Entry& entry : replaced_) entry.info->forget(module);
    }
    void countUse(std::uint32_t id, int change) {
        // If `change` is negative, a destructor may be calling this function. Don't allocate memory then, because a
        // destructor must not throw.
        if (change < 0 && !uses_.contains(id)) return;
        int& uses = uses_[id];
        if (uses + change < 0) return;
        uses += change;
        if (VyreAttributeTypeInfo* const info = find(id)) info->addToUseCount(change);
    }
    std::uint64_t memoryUsage() const {
        std::uint64_t sum = 24 * infos_.size();
        for (const Entry& entry : infos_) sum += ::memoryUsage(entry.info, false);
        return sum;
    }

private:
    struct Entry {
        std::uint32_t number() const { return id; }
        std::uint32_t id = 0;
        VyreAttributeTypeInfo* info = nullptr;
        const void* module = nullptr;
    };

    static void release(VyreAttributeTypeInfo* info) {
        if (info && info->releaseReference() < 1) delete info;
    }

    NumberedEntries<Entry> infos_;
    std::vector<Entry> replaced_;  // type infos that other modules have replaced; the latest is at the end
    // The number of values of each user-defined attribute. The type info contains this number too, but values may be
    // read before the type info is registered.
    std::unordered_map<std::uint32_t, int> uses_;
};

TypeInfoMap processTypeInfos;

VyreDatabaseDataVyreBase* definingData(std::uint32_t id, OxDbDatabase* drawing) {
    return VyreAttribute::isUserDefined(id) ? VyreDatabaseDataVyreBase::of(drawing) : nullptr;
}

}  // namespace

// --- functions for attributes and bins ---

// Finds the type info of a user-defined attribute. This function isn't inlined, so that the search stays fast for
// built-in attributes, which are far more common.
[[gnu::noinline]] static VyreAttributeTypeInfo* findInDrawing(std::uint32_t id, OxDbDatabase* drawing) {
    const auto* const data = VyreDatabaseDataVyreBase::of(drawing);
    const auto* const infos = data ? data->parts.find<TypeInfoMap>() : nullptr;
    return infos ? infos->find(id) : nullptr;
}

static inline VyreAttributeTypeInfo* findOwn(std::uint32_t id, OxDbDatabase* drawing) {
    if (VyreAttribute::isUserDefined(id))
        if (VyreAttributeTypeInfo* const info = findInDrawing(id, drawing)) return info;
    return processTypeInfos.find(id);
}

VyreAttributeTypeInfo* VyreAttribute::lookupTypeInfo(std::uint32_t id, OxDbDatabase* drawing) {
    return findOwn(id, drawing);
}

VyreAttributeTypeInfo* VyreAttribute::getTypeInfo(std::uint32_t id, OxDbDatabase* drawing) {
    VyreAttributeTypeInfo* const own = findOwn(id, drawing);
    return own || id == kindOf(id) ? own : processTypeInfos.find(kindOf(id));
}

CString& VyreAttribute::formatValue(CString& text, const VyreFormatInfo* format, OxDbDatabase* drawing) const {
    if (const auto* const info = getTypeInfo(id_, drawing))
        text = info->formatValue(*this, format ? *format : VyreFormatInfo(), drawing);
    return text;
}

CString& VyreAttribute::formatValue(CString& text, const OxDbObjectId& settings) const {
    if (const auto* const info = getTypeInfo(id_, settings.database()))
        text = info->formatValueForObject(*this, settings);
    return text;
}

std::uint32_t AttributeTypeInfos::registrationNumber(const VyreAttributeTypeInfo& info) {
    return info.getRegistrationNumber();
}
void AttributeTypeInfos::countUse(std::uint32_t id, OxDbDatabase* drawing, int change) {
    auto* const data = definingData(id, drawing);
    if (data || !drawing) (data ? data->parts.get<TypeInfoMap>() : processTypeInfos).countUse(id, change);
}

// Adds a choice at the end of the list, because objects store the numbers of their choices. Returns its number.
static std::int32_t addChoice(VyreAttributeTypeInfo& info, const VyreEnumMapUserDefined& choices, const CString& name) {
    // The undo record of the attribute's definition contains the choices.
    const SmartObject<OxDbObject> definition(info.getDefinitionNodeId(), OxDb::kForWrite);
    if (definition) definition->assertWriteEnabled();
    std::vector<CString> names;
    for (const VyreEnumMap::Value value : choices.getValues(nullptr)) names.push_back(choices.getString(value));
    names.push_back(name);
    info.setEnumMap(std::make_unique<VyreEnumMapUserDefined>(names));
    return static_cast<std::int32_t>(names.size()) - 1;
}

std::int32_t AttributeTypeInfos::choiceInDrawing(const VyreAttribute& choice, OxDbDatabase* from, OxDbDatabase* to) {
    const auto number = choice.value<std::int32_t>();
    if (from == to) return number;
    const auto* const source = findInDrawing(choice.id(), from);
    auto* const target = findInDrawing(choice.id(), to);
    if (!source || !source->getEnumMap() || !target) return number;
    const CString name = source->getEnumMap()->getString(number);
    const auto* const choices = dynamic_cast<const VyreEnumMapUserDefined*>(target->getEnumMap());
    if (!choices || name.IsEmpty()) return number;
    VyreEnumMap::Value known = 0;
    return choices->findValue(name, known) ? static_cast<std::int32_t>(known) : addChoice(*target, *choices, name);
}

// Returns 1 for lengths, 2 for areas, 3 for volumes, and 0 for other numbers.
static int powerOfDrawingUnit(const VyreAttributeTypeInfo& info) {
    switch (info.getSettingsGroupId()) {
        case kDistanceSettings:
        case kDimensionSettings:
        case kCoordinateSettings:
        case kElevationSettings:
        case kStationSettings:
            return 1;
        case kAreaSettings:
            return 2;
        case kVolumeSettings:
            return 3;
        default:
            return 0;
    }
}

static double convertedForDrawing(double number, const VyreAttributeTypeInfo& info, OxDbDatabase* from,
                                  OxDbDatabase* to) {
    const int power = powerOfDrawingUnit(info);
    if (!power || !from || from == to) return number;
    const auto [unit, scheme] = VyreUnitConverter::getDrawingUnits(from, false);
    const auto [unitThere, schemeThere] = VyreUnitConverter::getDrawingUnits(to, false);
    // Feet remain the same number even if the drawings define the foot differently. Coordinates would otherwise no
    // longer match the geometry.
    if (unit != unitThere)
        VyreUnitConverter::convertBuiltinUnits(VyreUnitConverter::toBuiltinUnit(unit, scheme), power,
                                               VyreUnitConverter::toBuiltinUnit(unitThere, schemeThere), power, number);
    return number;
}

double AttributeTypeInfos::numberInDrawing(const VyreAttribute& attribute, OxDbDatabase* from, OxDbDatabase* to) {
    constexpr double missing = -1e20;
    const auto number = attribute.value<double>();
    if (from == to || number == missing) return number;
    const auto* info = findInDrawing(attribute.id(), from);
    // Objects keep their values even if users have removed the attribute from the class.
    if (!info) info = findInDrawing(attribute.id(), to);
    return info ? convertedForDrawing(number, *info, from, to) : number;
}

void AttributeTypeInfos::convertRange(VyreAttributeTypeInfo& info, OxDbDatabase* from, OxDbDatabase* to) {
    auto* const ofNumbers = dynamic_cast<VyreAttributeTypeInfoDouble*>(&info);
    if (!ofNumbers || ofNumbers->getRangeMode() != kWithinBounds || !powerOfDrawingUnit(info)) return;
    double minimum = 0, maximum = 0;
    bool withMinimum = false, withMaximum = false;
    ofNumbers->getRange(minimum, maximum, withMinimum, withMaximum);
    for (double* const bound : {&minimum, &maximum})
        if (std::abs(*bound) < vyreNumberLimit)  // a range can be open at one end
            *bound = convertedForDrawing(*bound, info, from, to);
    ofNumbers->setRange(minimum, maximum, withMinimum, withMaximum);
}

VyreAttributeTypeInfo* AttributeTypeInfos::duplicate(const VyreAttributeTypeInfo& info) {
    return info.duplicate().release();
}

// --- registration ---

bool registerAttributeTypeInfo(std::uint32_t id, VyreAttributeTypeInfo& info, OxDbDatabase* drawing,
                               const void* module) {
    auto* const data = definingData(id, drawing);
    if (data)
        data->parts.get<TypeInfoMap>().set(id, info, nullptr);
    else
        processTypeInfos.set(id, info, module);
    return true;
}

bool registerAttributeTypeInfo(std::uint32_t id, std::unique_ptr<VyreAttributeTypeInfo> info, OxDbDatabase* drawing,
                               const void* module) {
    if (!info) return false;
    registerAttributeTypeInfo(id, *info, drawing, module);
    static_cast<void>(info.release());  // the registry owns it now
    return true;
}

bool VyreAttribute::unregisterTypeInfo(std::uint32_t id, OxDbDatabase* drawing) {
    const auto* const data = definingData(id, drawing);
    auto* const own = data ? data->parts.find<TypeInfoMap>() : nullptr;
    return own && own->remove(id);
}

void releaseTypeInfosOf(const void* module) {
    processTypeInfos.removeAllOf(module);
}
static const OnModuleUnload forget([](const UnloadingModule& module) {
    releaseTypeInfosOf(module.handle());
    processTypeInfos.forget(module);
});

std::uint64_t typeInfoMemoryUsage() {
    return 56 + processTypeInfos.memoryUsage() + 16 + memoryUsage(VyreAttribute::s_PropertyTextAttrList, false);
}
