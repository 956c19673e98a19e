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
    REG_EXPAND_SZ = 2,  // text with %NAME% for environment variables
    REG_DWORD = 4,      // 32-bit number
    REG_MULTI_SZ = 7,   // strings that each end with a null character, then another null character
};

class Registry;

// An open key. It converts to false if the key doesn't exist.
//
// A value consists of a type and bytes. Strings are UTF-16LE. Bytes are returned exactly as they were stored, so a
// string may lack its null character or have an odd number of bytes. Names are found regardless of case, and keep the
// case in which they were created. The value with the name "" is the default value of the key.
class RegistryKey {
public:
    RegistryKey() = default;
    explicit operator bool() const { return node_ != nullptr; }

    std::optional<std::uint32_t> querySize(TextView name) const;
    // Reads a value. The caller sets `size` to the size of the buffer; it is changed to the size of the value. Fails if
    // the value doesn't exist or the buffer is too small. If `buffer` is null, only the type and the size are returned.
    bool queryValue(TextView name, std::uint32_t* type, void* buffer, std::uint32_t& size) const;
    bool setValue(TextView name, std::uint32_t type, const void* bytes, std::uint32_t size);
    bool deleteValue(TextView name);

    // Returns the name of a subkey. Subkeys are numbered in the order in which they were created.
    std::optional<CString> subKey(int index) const;
    bool hasSubKey(TextView name) const;
    // Deletes a subkey and everything below it.
    bool deleteKey(TextView name);

    // Read and write values of common types. `text` reads REG_SZ and REG_EXPAND_SZ up to the first null character, and
    // doesn't expand environment variables.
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

// The settings of the machine and of its user, as two trees of keys.
//
// The registry is kept in memory. If it is also kept in a file, each change is written to the file at once, and changes
// that other processes have made to the file are merged.
class Registry {
public:
    Registry();
    ~Registry();
    Registry(const Registry&) = delete;
    Registry& operator=(const Registry&) = delete;

    // Opens an existing key. Empty elements of the path are skipped.
    RegistryKey openKey(RegistryRoot root, TextView path, RegistryAccess access = RegistryAccess::Read);
    // Opens a key. Creates it and its parent keys if they don't exist.
    RegistryKey createKey(RegistryRoot root, TextView path);

    // Read a single value.
    std::optional<CString> text(RegistryRoot root, TextView path, TextView name);
    std::optional<std::uint32_t> number(RegistryRoot root, TextView path, TextView name);

    // Reads the file if it exists, and writes all later changes to it. A damaged file isn't read, but renamed to
    // "….damaged".
    void storeIn(TextView file);

    // Runs a function that makes several changes, then writes them to the file together. Returns whether they were
    // written.
    template <class Changes>
    bool changeTogether(Changes&& changes) {
        {
            struct Together {
                explicit Together(int& count) : count(count) { ++count; }
                ~Together() { --count; }
                int& count;
            } const together(changeTogetherCalls_);
            changes();
        }
        return save(false);
    }

    // For tests: from now on, setting a value of this key fails.
    void refuseValues(RegistryRoot root, TextView path);

private:
    friend class RegistryKey;
    std::shared_ptr<RegistryKey::Node> node(RegistryRoot root, TextView path, bool make);
    // Writes the file. If nothing has changed, this only repeats a write that failed before.
    bool save(bool isChanged = true);
    std::string content() const;
    // Returns false and reads nothing if the content is damaged.
    bool read(const std::string& content);

    std::shared_ptr<RegistryKey::Node> machine_, user_;
    CString file_;
    std::string shared_;  // content of the file when it was last read or written
    bool isSaved_ = true;
    int changeTogetherCalls_ = 0;  // number of running calls of `changeTogether`, which save the changes when they end
};
