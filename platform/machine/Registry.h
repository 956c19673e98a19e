#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <span>
#include <string>
#include <vector>

#include "text/CString.h"

enum RegistryRoot : std::uint32_t { HKEY_CURRENT_USER = 0x80000001, HKEY_LOCAL_MACHINE = 0x80000002 };

enum class RegistryAccess : std::uint32_t { Query = 0x1, Write = 0x20006, Read = 0x20019, All = 0xF003F };

enum RegistryType : std::uint32_t {
    REG_SZ = 1,         // text
    REG_EXPAND_SZ = 2,  // text with %NAME% to expand
    REG_DWORD = 4,      // 32-bit number
    REG_MULTI_SZ = 7,   // texts, each ended by a null character, then one more
};

class Registry;

// An open key; false when there is none.
//
// A value is a type and bytes; texts are UTF-16LE. Bytes come out as they were stored: a text may lack its null
// character or have an odd length. Names ignore case and keep the case they were made with. The value "" is the key's
// own.
class RegistryKey {
public:
    RegistryKey() = default;
    explicit operator bool() const { return node_ != nullptr; }

    std::optional<std::uint32_t> querySize(TextView name) const;
    // `size` is the buffer's on the way in and the value's on the way out. Fails when there is no such value, and when
    // the buffer is too small. Without a buffer it only asks.
    bool queryValue(TextView name, std::uint32_t* type, void* buffer, std::uint32_t& size) const;
    bool setValue(TextView name, std::uint32_t type, const void* bytes, std::uint32_t size);
    bool deleteValue(TextView name);

    // In the order of their making.
    std::optional<CString> subKey(int index) const;
    bool hasSubKey(TextView name) const;
    // With everything below it.
    bool deleteKey(TextView name);

    // Ready forms. Reading a text takes both text types as they are stored, up to the first null character.
    std::optional<CString> text(TextView name) const;
    std::optional<std::uint32_t> number(TextView name) const;
    bool setText(TextView name, TextView text);
    bool setNumber(TextView name, std::uint32_t number);
    bool setList(TextView name, std::span<const CString> texts);

private:
    friend class Registry;
    struct Value;
    struct Node;
    RegistryKey(Registry* registry, std::shared_ptr<Node> node, RegistryAccess access);
    const Value* find(TextView name) const;
    bool may(std::uint32_t right) const;

    Registry* registry_ = nullptr;
    std::shared_ptr<Node> node_;
    RegistryAccess access_ = RegistryAccess::Query;
};

// Settings of the machine and of its user: two trees of keys.
//
// It lives in memory. Kept in a file, that file is written anew after each change, together with what other processes
// have changed there.
class Registry {
public:
    Registry();
    ~Registry();
    Registry(const Registry&) = delete;
    Registry& operator=(const Registry&) = delete;

    // Empty elements of a path are skipped.
    RegistryKey openKey(RegistryRoot root, TextView path, RegistryAccess access = RegistryAccess::Read);
    // Opens the key or makes it, with its parents.
    RegistryKey createKey(RegistryRoot root, TextView path);

    // Shorter ways to one value.
    std::optional<CString> text(RegistryRoot root, TextView path, TextView name);
    std::optional<std::uint32_t> number(RegistryRoot root, TextView path, TextView name);

    // Takes over what the file holds, if there is one, and writes all later changes to it. A damaged file is put aside
    // as "….damaged" and changes nothing.
    void keepIn(TextView file);

    // Several changes that are written to the file together: answers whether they are there.
    template <class Changes>
    bool changeTogether(Changes&& changes) {
        {
            struct Together {
                explicit Together(int& count) : count(count) { ++count; }
                ~Together() { --count; }
                int& count;
            } const together(together_);
            changes();
        }
        return save(false);
    }

    // For tests: values of this key can't be set from now on.
    void refuseValues(RegistryRoot root, TextView path);

private:
    friend class RegistryKey;
    std::shared_ptr<RegistryKey::Node> node(RegistryRoot root, TextView path, bool make);
    // Also without a change, when the last one couldn't be written.
    bool save(bool isChanged = true);
    std::string content() const;
    // False, and nothing read, when the content is damaged.
    bool read(const std::string& content);

    std::shared_ptr<RegistryKey::Node> machine_, user_;
    CString file_;
    std::string shared_;  // what the file held when it was last read or written
    bool isSaved_ = true;
    int together_ = 0;  // calls that will save what is changed now
};
