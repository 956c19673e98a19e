#pragma once

#include <memory>

#include "projects/base/VyreDataShortcutKey.h"
#include "projects/base/VyreDataShortcutValue.h"

namespace VyreDataSharing {

// A shortcut as modules hand it to each other: cheap to copy, and good when its collection is gone.
//
// Pairs are equal when they share key and value, not when these say the same. Operations that read through an empty
// half answer nothing, 0 or false.
struct VyreShortcutPair {
    std::shared_ptr<VyreDataShortcutKey> key;
    std::shared_ptr<VyreDataShortcutValue> value;

    VyreShortcutPair() = default;
    VyreShortcutPair(std::shared_ptr<VyreDataShortcutKey> key, std::shared_ptr<VyreDataShortcutValue> value)
        : key(std::move(key)), value(std::move(value)) {}
    // Of copies.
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

// By the keys, then by the values. Empty halves come first.
bool operator<(const VyreShortcutPair& a, const VyreShortcutPair& b);

}  // namespace VyreDataSharing
