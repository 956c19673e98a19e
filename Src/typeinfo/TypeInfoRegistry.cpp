#include "typeinfo/TypeInfoRegistry.h"

#include "attributes/AttributeTypeInfos.h"
#include "frame/base/VyreDatabaseDataVyreBase.h"
#include "text/CMap.h"
#include "typeinfo/VyreAttributeTypeInfo.h"

namespace {

// Type infos by attribute id. Each is counted once for every id that has it.
class TypeInfoMap {
public:
    TypeInfoMap() = default;
    explicit TypeInfoMap(VyreDatabaseDataVyreBase&) {}
    TypeInfoMap(const TypeInfoMap&) = delete;
    TypeInfoMap& operator=(const TypeInfoMap&) = delete;
    ~TypeInfoMap() {
        for (const auto& [id, info] : infos_) release(info);
    }

    VyreAttributeTypeInfo* find(std::uint32_t id) const {
        VyreAttributeTypeInfo* info = nullptr;
        infos_.Lookup(id, info);
        return info;
    }
    void set(std::uint32_t id, VyreAttributeTypeInfo& info) {
        VyreAttributeTypeInfo*& place = infos_[id];
        info.addReference();  // before the former one is released: it may be the same
        info.setRegistrationNumber(VyreAttributeTypeInfo::incrementRegistrationCounter());
        release(std::exchange(place, &info));
    }
    bool remove(std::uint32_t id) {
        VyreAttributeTypeInfo* const info = find(id);
        if (!info) return false;
        infos_.RemoveKey(id);
        release(info);
        return true;
    }

private:
    static void release(VyreAttributeTypeInfo* info) {
        if (info && info->releaseReference() < 1) delete info;
    }

    CMap<std::uint32_t, const std::uint32_t&, VyreAttributeTypeInfo*, VyreAttributeTypeInfo* const&> infos_;
};

// It never ends: classes of other modules may lie in it, whose code is gone by then.
TypeInfoMap& processTypeInfos = *new TypeInfoMap;

VyreDatabaseDataVyreBase* definingData(std::uint32_t id, OxDbDatabase* drawing) {
    return VyreAttribute::isUserDefined(id) ? VyreDatabaseDataVyreBase::of(drawing) : nullptr;
}

// What values and bins ask.
class Registry : public AttributeTypeInfos {
public:
    Registry() { registry = this; }

    VyreAttributeTypeInfo* find(std::uint32_t id, OxDbDatabase* drawing) const override {
        if (const auto* const data = definingData(id, drawing))
            if (const auto* const own = data->parts.find<TypeInfoMap>())
                if (VyreAttributeTypeInfo* const info = own->find(id)) return info;
        return processTypeInfos.find(id);
    }
    std::uint32_t registrationNumber(const VyreAttributeTypeInfo& info) const override {
        return info.getRegistrationNumber();
    }
    void countUse(VyreAttributeTypeInfo& info, int change) const override {
        change < 0 ? info.decrementUseCount() : info.incrementUseCount();
    }
    VyreAttributeTypeInfo* duplicate(const VyreAttributeTypeInfo& info) const override {
        return info.duplicate().release();
    }
    void format(const VyreAttributeTypeInfo& info, const VyreAttribute& value, const VyreFormatInfo* format,
                OxDbDatabase* drawing, CString& text) const override {
        text = info.formatValue(value, format ? *format : VyreFormatInfo(), drawing);
    }
    void format(const VyreAttributeTypeInfo& info, const VyreAttribute& value, const OxDbObjectId& owner,
                CString& text) const override {
        text = info.formatValueForObject(value, owner);
    }
} registry;

}  // namespace

bool registerAttributeTypeInfo(std::uint32_t id, VyreAttributeTypeInfo& info, OxDbDatabase* drawing) {
    auto* const data = definingData(id, drawing);
    (data ? data->parts.get<TypeInfoMap>() : processTypeInfos).set(id, info);
    return true;
}

bool registerAttributeTypeInfo(std::uint32_t id, std::unique_ptr<VyreAttributeTypeInfo> info, OxDbDatabase* drawing) {
    return info && registerAttributeTypeInfo(id, *info.release(), drawing);
}

bool unregisterAttributeTypeInfo(std::uint32_t id, OxDbDatabase* drawing) {
    const auto* const data = definingData(id, drawing);
    auto* const own = data ? data->parts.find<TypeInfoMap>() : nullptr;
    return own && own->remove(id);
}
