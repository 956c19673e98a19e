#include "runtime/OxRxDictionary.h"

#include <algorithm>

#include "runtime/MakeRoom.h"

OXRX_DEFINE_MEMBERS(OxRxDictionary)

OxRxObject* OxRxDictionary::at(const char16_t* name) const {
    const auto known = ids_.find(viewOf(name));
    return known == ids_.end() ? nullptr : objects_[known->second - 1].object;
}

std::uint32_t OxRxDictionary::idAt(const char16_t* name) const {
    const auto known = ids_.find(viewOf(name));
    return known != ids_.end() && objects_[known->second - 1] ? known->second : 0;
}

std::uint32_t OxRxDictionary::idFor(const char16_t* name) {
    if (const auto known = ids_.find(viewOf(name)); known != ids_.end()) return known->second;
    makeRoomFor(objects_);
    ids_.emplace(name, objects_.size() + 1);
    objects_.emplace_back();
    return static_cast<std::uint32_t>(objects_.size());
}

OxRxObject* OxRxDictionary::atPut(const char16_t* name, OxRxObject* object) {
    return std::exchange(objects_[idFor(name) - 1], Registered(object));
}

OxRxObject* OxRxDictionary::remove(const char16_t* name) {
    const auto known = ids_.find(viewOf(name));
    return known == ids_.end() ? nullptr : std::exchange(objects_[known->second - 1].object, nullptr);
}

void OxRxDictionary::removeAllOf(const UnloadingModule& module) {
    for (Registered<OxRxObject>& entry : objects_)
        if (module.has(entry)) entry = Registered<OxRxObject>();
}

std::vector<std::pair<CString, OxRxObject*>> OxRxDictionary::newIterator() const {
    std::vector<std::pair<CString, OxRxObject*>> entries;
    for (const auto& [name, id] : ids_)
        if (OxRxObject* object = objects_[id - 1]) entries.emplace_back(name, object);
    std::ranges::sort(entries);
    return entries;
}

void OxRxDictionary::clear() {
    std::ranges::fill(objects_, Registered<OxRxObject>());
}

CString oxrxTypeKey(const char16_t* className, bool isStruct) {
    return (isStruct ? u".?AU" : u".?AV") + CString(className) + u"@@";
}
