#pragma once

#include <memory>

#include "projects/base/VyreDataShortcutKey.h"
#include "projects/base/VyreDataShortcutValue.h"

namespace VyreDataSharing {

// A shortcut that modules pass to each other. It is cheap to copy, and remains valid when its collection is destroyed.
//
// Two pairs are equal if they share the same key and value, not if the contents are equal. If a function needs the key
// or the value and it is missing, the function returns an empty value, 0 or false.
struct VyreShortcutPair {
    std::shared_ptr<VyreDataShortcutKey> key;
    std::shared_ptr<VyreDataShortcutValue> value;

    VyreShortcutPair() = default;
    VyreShortcutPair(std::shared_ptr<VyreDataShortcutKey> key, std::shared_ptr<VyreDataShortcutValue> value)
        : key(std::move(key)), value(std::move(value)) {}
    // Copies the key and the value.
    VyreShortcutPair(const VyreDataShortcutKey& key, const VyreDataShortcutValue& value)
        : key(std::make_shared<VyreDataShortcutKey>(key)), value(std::make_shared<VyreDataShortcutValue>(value)) {}

    bool isValid() const { return key && value; }
    std::shared_ptr<VyreDataShortcutKey> getKey() const { return key; }
    std::shared_ptr<VyreDataShortcutValue> getValue() const { return value; }
    void setKey(std::shared_ptr<VyreDataShortcutKey> newKey) { key = std::move(newKey); }
    void setValue(std::shared_ptr<VyreDataShortcutValue> newValue) { value = std::move(newValue); }

    VyreShortcutIdentity getShortcutIdentity() const {
        return isValid() ? VyreShortcutIdentity{key->getShortcutFilePath(), value->handle()} : VyreShortcutIdentity();
    }
    CString getShortcutFilePath() const { return key ? key->getShortcutFilePath() : CString(); }
    CString getType() const { return key ? key->objectType : CString(); }
    bool isSynchronized() const { return key && key->isSynchronized; }

    CString getSourceFileName() const { return value ? value->getSourceFileName() : CString(); }
    CString getName() const { return value ? value->objectName() : CString(); }
    OxDbHandle getHandle() const { return value ? value->handle() : OxDbHandle(); }
    std::int32_t getObjectKind() const { return value ? value->getObjectKind() : 0; }
    bool isSourceValid() const { return value && value->isValid; }
    OxDbHandle getParentHandle() const { return value ? value->parentHandle : OxDbHandle(); }
    CString getParentAlignmentGeometryFileName() const {
        return value ? value->parentAlignmentGeometryFileName : CString();
    }
    OxDbHandle getParentAlignmentGeometryHandle() const {
        return value ? value->parentAlignmentGeometryHandle : OxDbHandle();
    }

    friend bool operator==(const VyreShortcutPair&, const VyreShortcutPair&) = default;
};

// Compares the keys, and then the values. A missing key or value comes first.
bool operator<(const VyreShortcutPair& a, const VyreShortcutPair& b);

}  // namespace VyreDataSharing
