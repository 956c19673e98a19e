#include "typeinfo/TypeInfoRegistry.h"

#include <algorithm>
#include <unordered_map>

#include "Utils/MemoryUsage.h"
#include "attributes/AttributeTypeInfos.h"
#include "frame/base/VyreDatabaseDataVyreBase.h"
#include "runtime/LeavingModule.h"
#include "typeinfo/VyreAttributeTypeInfo.h"

namespace {

// Type infos by attribute id. Each is counted once for every id that has it.
//
// Every value that is shown is looked up here, so an entry lies in its own slot or in one of the next few, and at least
// half of the slots are free.
class TypeInfoMap {
public:
    TypeInfoMap() = default;
    explicit TypeInfoMap(VyreDatabaseDataVyreBase&) {}
    TypeInfoMap(const TypeInfoMap&) = delete;
    TypeInfoMap& operator=(const TypeInfoMap&) = delete;
    ~TypeInfoMap() {
        for (const auto* const slots : {&slots_, &replaced_})
            for (const Slot& slot : *slots) release(slot.info);
    }

    VyreAttributeTypeInfo* find(std::uint32_t id) const { return slots_[placeOf(id)].info; }

    void set(std::uint32_t id, VyreAttributeTypeInfo& info, const void* module) {
        if (!find(id) && count_ + 1 > slots_.size() / 2) rebuild(shift_ - 1);
        if (const Slot& present = slots_[placeOf(id)]; present.info && present.module != module) {
            replaced_.push_back(present);
            present.info->addReference();
        }
        // Nothing fails from here on.
        info.addReference();  // before the former one is released: it may be the same
        info.setRegistrationNumber(VyreAttributeTypeInfo::incrementRegistrationCounter());
        Slot& slot = slots_[placeOf(id)];
        VyreAttributeTypeInfo* const former = std::exchange(slot, {id, &info, module}).info;
        if (const auto uses = uses_.find(id); uses != uses_.end()) {
            if (former) former->addToUseCount(-uses->second);
            info.addToUseCount(uses->second);
        }
        count_ += !former;
        release(former);
    }
    bool remove(std::uint32_t id) {
        std::size_t gap = placeOf(id);
        VyreAttributeTypeInfo* const info = std::exchange(slots_[gap].info, nullptr);
        if (!info) return false;
        --count_;
        // Entries behind the gap that belong before it or into it move up.
        const std::size_t mask = slots_.size() - 1;
        for (std::size_t place = (gap + 1) & mask; slots_[place].info; place = (place + 1) & mask) {
            if (((place - homeOf(slots_[place].id)) & mask) < ((place - gap) & mask)) continue;
            slots_[gap] = std::exchange(slots_[place], {});
            gap = place;
        }
        release(info);
        return true;
    }
    // What these had replaced comes back.
    void removeAllOf(const void* module) {
        const auto isOfModule = [module](const Slot& slot) { return slot.info && slot.module == module; };
        std::vector<Slot> removed;
        std::ranges::copy_if(replaced_, std::back_inserter(removed), isOfModule);
        std::erase_if(replaced_, isOfModule);
        for (Slot& slot : slots_) {
            if (!isOfModule(slot)) continue;
            removed.push_back(slot);
            const auto former = std::ranges::find(replaced_.rbegin(), replaced_.rend(), slot.id, &Slot::id);
            if (former == replaced_.rend()) {
                slot.info = nullptr;
                --count_;
                continue;
            }
            slot = *former;
            replaced_.erase(std::next(former).base());
            if (const auto uses = uses_.find(slot.id); uses != uses_.end()) slot.info->addToUseCount(uses->second);
        }
        rebuild(shift_);
        for (const Slot& slot : removed) release(slot.info);
    }
    void forget(const LeavingModule& module) {
        for (const auto* const slots : {&slots_, &replaced_})
            for (const Slot& slot : *slots)
                if (slot.info) slot.info->forget(module);
    }
    void countUse(std::uint32_t id, int change) {
        if (change < 0 && !uses_.contains(id)) return;  // a bucket's end needs no memory
        int& uses = uses_[id];
        if (uses + change < 0) return;
        uses += change;
        if (VyreAttributeTypeInfo* const info = find(id)) info->addToUseCount(change);
    }
    std::uint64_t memoryUsage() const {
        std::uint64_t sum = 24 * count_;
        for (const Slot& slot : slots_) sum += ::memoryUsage(slot.info, false);
        return sum;
    }

private:
    struct Slot {
        std::uint32_t id = 0;
        VyreAttributeTypeInfo* info = nullptr;
        const void* module = nullptr;
    };

    std::size_t homeOf(std::uint32_t id) const { return id * 0x9E3779B9u >> shift_; }
    // The id's slot, or the free one that it would get.
    std::size_t placeOf(std::uint32_t id) const {
        std::size_t place = homeOf(id);
        while (slots_[place].info && slots_[place].id != id) place = (place + 1) & (slots_.size() - 1);
        return place;
    }
    void rebuild(int shift) {
        std::vector<Slot> slots(std::size_t{1} << (32 - shift));
        shift_ = shift;
        slots_.swap(slots);
        for (const Slot& slot : slots)
            if (slot.info) slots_[placeOf(slot.id)] = slot;
    }
    static void release(VyreAttributeTypeInfo* info) {
        if (info && info->releaseReference() < 1) delete info;
    }

    int shift_ = 32 - 4;
    std::vector<Slot> slots_ = std::vector<Slot>(16);  // 2 to the power of 32 - shift_
    std::size_t count_ = 0;
    std::vector<Slot> replaced_;  // by other modules, the newest last
    // How many values there are of users' attributes. Some are read before their type infos.
    std::unordered_map<std::uint32_t, int> uses_;
};

TypeInfoMap processTypeInfos;

VyreDatabaseDataVyreBase* definingData(std::uint32_t id, OxDbDatabase* drawing) {
    return VyreAttribute::isUserDefined(id) ? VyreDatabaseDataVyreBase::of(drawing) : nullptr;
}

}  // namespace

// --- what attributes and bins ask ---

// Out of the way of built-in ids, which nearly all questions are about.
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
VyreAttributeTypeInfo* AttributeTypeInfos::duplicate(const VyreAttributeTypeInfo& info) {
    return info.duplicate().release();
}

// --- registering ---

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
    static_cast<void>(info.release());  // the registry's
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
static const WhenModuleLeaves forget([](const LeavingModule& module) {
    releaseTypeInfosOf(module.handle());
    processTypeInfos.forget(module);
});

std::uint64_t typeInfoMemoryUsage() {
    return 56 + processTypeInfos.memoryUsage() + 16 + memoryUsage(VyreAttribute::s_PropertyTextAttrList, false);
}
