/*
 * Keeps two trees of nodes in memory and mirrors them in a JSON file once storeIn has named one. A
 * RegistryKey shares ownership of a node, and checks its rights and whether the node was deleted
 * before it reads or changes anything; changes end in Registry::save. There the file is compared
 * with `shared_`, the text last exchanged with it. If another process has written, a three-way
 * merge is read back into the tree before the file is written. Keys hold a plain pointer to their
 * Registry, so it must outlive them.
 */
#include "machine/Registry.h"

#include <algorithm>
#include <cstring>
#include <nlohmann/json.hpp>
#include <stdexcept>
#include <utility>

#include "machine/Files.h"
#include "text/Encodings.h"

using Json = nlohmann::ordered_json;

namespace {

// The bits of RegistryAccess.
enum Right : std::uint32_t { queryValues = 0x1, setValues = 0x2, makeKeys = 0x4, listKeys = 0x8 };

// Limit for the depth of keys, so that recursion can't overflow the stack. Real keys are never that deep.
constexpr int deepestKey = 500;

std::string bytesOf(std::u16string_view text) {
    return {reinterpret_cast<const char*>(text.data()), text.size() * sizeof(char16_t)};
}

// Includes the null character after the text: "ab" gives 6 bytes, and an empty string 2.
std::string bytesWithNull(const CString& text) {
    return bytesOf({text.GetString(), text.GetLength() + std::size_t{1}});
}

// Converts bytes to a string. Stops at the first null character and ignores half a character at the end.
CString textOf(std::string_view bytes) {
    std::u16string text(bytes.size() / sizeof(char16_t), u'\0');
    std::memcpy(text.data(), bytes.data(), text.size() * sizeof(char16_t));
    return CString(text.c_str());
}

// Ends each string and then the list with a null character. "a" and "b" give 10 bytes; an empty
// list gives 2.
std::string bytesOfList(std::span<const CString> texts) {
    std::u16string list;
    for (const CString& text : texts) (list += text.View()) += u'\0';
    return bytesOf(list += u'\0');
}

// Doesn't stop at empty strings, so a list that contains some comes back complete. If the final
// null character is missing, the last real string is dropped instead; jsonOf notices that the
// bytes differ and stores hexadecimal.
std::vector<CString> listOf(std::string_view bytes) {
    std::vector<CString> texts;
    while (bytes.size() >= sizeof(char16_t)) {
        texts.push_back(textOf(bytes));
        // The last string may lack its null character, so its length plus one can exceed what is
        // left.
        bytes.remove_prefix(std::min(bytes.size(), (texts.back().GetLength() + std::size_t{1}) * sizeof(char16_t)));
    }
    if (!texts.empty()) texts.pop_back();  // the null character that ends the list was read as an empty string
    return texts;
}

std::string hexOf(std::string_view bytes) {
    std::string hex;
    for (const unsigned char byte : bytes) (hex += "0123456789abcdef"[byte >> 4]) += "0123456789abcdef"[byte & 15];
    return hex;
}

// Ignores a single digit left at the end. std::stoi throws if it can't convert a pair, and
// Registry::read then reports the content as damaged.
std::string bytesOfHex(std::string_view hex) {
    std::string bytes;
    for (std::size_t at = 0; at + 1 < hex.size(); at += 2)
        bytes += static_cast<char>(std::stoi(std::string(hex.substr(at, 2)), nullptr, 16));
    return bytes;
}

// Some names can't be converted to UTF-8 and back, for example if they contain half a surrogate pair. They are stored
// as this prefix and their bytes in hexadecimal.
constexpr std::string_view hexName = "\\hex:";

// Tries the conversion there and back. A name that itself starts with the prefix is also stored in
// hexadecimal, or nameOfFiled would decode it by mistake. The lone surrogate 0xD800 becomes
// "\hex:00d8".
std::string filedName(const CString& name) {
    std::string text = utf8Of(name);
    const bool comesBack = textOfUtf8(text) == name && !text.starts_with(hexName);
    return comesBack ? text : std::string(hexName) + hexOf(bytesOf(name.View()));
}

CString nameOfFiled(const std::string& filed) {
    return filed.starts_with(hexName) ? textOf(bytesOfHex(std::string_view(filed).substr(hexName.size())))
                                      : textOfUtf8(filed);
}

// The format of the file. A key is {"values": {name: value, …}, "keys": {name: key, …}}. A value is a string, a number,
// a list of strings, or {"expand": string}. If such a form wouldn't restore exactly the same bytes, the value is
// {"type": number, "hex": digits}.

Json jsonOf(std::uint32_t type, const std::string& bytes) {
    if (type == REG_SZ || type == REG_EXPAND_SZ) {
        const std::string text = utf8Of(textOf(bytes));
        // Text must give the same bytes again. An "a" without its null character has 2 bytes but
        // would come back with 4, so it falls through to {"type": 1, "hex": "6100"}.
        if (bytesWithNull(textOfUtf8(text)) == bytes) return type == REG_SZ ? Json(text) : Json{{"expand", text}};
    } else if (type == REG_DWORD && bytes.size() == sizeof(std::uint32_t)) {
        std::uint32_t number;
        std::memcpy(&number, bytes.data(), sizeof number);
        return number;
    } else if (type == REG_MULTI_SZ) {
        Json texts = Json::array();
        std::vector<CString> back;
        for (const CString& text : listOf(bytes)) {
            texts.push_back(utf8Of(text));
            back.push_back(textOfUtf8(texts.back().get_ref<const std::string&>()));
        }
        if (bytesOfList(back) == bytes) return texts;
    }
    return {{"type", type}, {"hex", hexOf(bytes)}};
}

// Reads a value from the file. Throws a JSON exception if it has none of these forms.
std::pair<std::uint32_t, std::string> valueOf(const Json& json) {
    const auto text = [](const Json& item) { return textOfUtf8(item.get_ref<const std::string&>()); };
    if (json.is_string()) return {REG_SZ, bytesWithNull(text(json))};
    if (json.is_array()) {
        std::vector<CString> texts;
        for (const Json& item : json) texts.push_back(text(item));
        return {REG_MULTI_SZ, bytesOfList(texts)};
    }
    if (json.is_number()) {
        const std::uint32_t number = json.get<std::uint32_t>();
        return {REG_DWORD, std::string(reinterpret_cast<const char*>(&number), sizeof number)};
    }
    if (json.contains("expand")) return {REG_EXPAND_SZ, bytesWithNull(text(json.at("expand")))};
    return {json.at("type").get<std::uint32_t>(), bytesOfHex(json.at("hex").get_ref<const std::string&>())};
}

// --- Merging the changes of two processes in the same file ---
//
// `former` is the state before both changes. Null stands for a value or key that doesn't exist. If both processes have
// changed the same value, ours is kept.

Json itemOf(const Json& object, const std::string& name) {
    // Also accepts null or a failed parse as the object, so that the merge can descend into keys
    // that one side lacks.
    return object.is_object() && object.contains(name) ? object.at(name) : Json();
}

// Covers deletions too. If the value was 1, ours 1 and theirs null give null, so it goes; ours 2
// and theirs 3 give 2.
Json mergedValue(const Json& former, const Json& ours, const Json& theirs) {
    return ours == former ? theirs : ours;
}

using Merge = Json (*)(const Json& former, const Json& ours, const Json& theirs);

// Merges each name found on either side; a name on both is merged twice with the same result.
// Theirs come first, so names that we added follow at the end. Returns null if nothing is left.
Json mergedItems(const Json& former, const Json& ours, const Json& theirs, Merge merge) {
    Json items;
    for (const Json* const side : {&theirs, &ours})
        if (side->is_object())
            for (const auto& [name, unused] : side->items())
                if (Json item = merge(itemOf(former, name), itemOf(ours, name), itemOf(theirs, name)); !item.is_null())
                    items[name] = std::move(item);
    return items;
}

// The order of the tests decides conflicts over whole keys. If we changed nothing, theirs is
// taken, even if they deleted the key. If we deleted it, it stays deleted whatever they changed in
// it; if they deleted it but we changed it, ours survives whole. Otherwise values and subkeys are
// merged separately, and mergedItems calls back here for each subkey.
Json mergedKey(const Json& former, const Json& ours, const Json& theirs) {
    if (ours == former) return theirs;
    if (ours.is_null() || theirs.is_null() || theirs == former) return ours;
    // Starts as an object, because a key without values and subkeys still exists, while null would
    // remove it.
    Json key = Json::object();
    for (const auto& [part, merge] :
         std::initializer_list<std::pair<const char*, Merge>>{{"values", mergedValue}, {"keys", mergedKey}})
        if (Json items = mergedItems(itemOf(former, part), itemOf(ours, part), itemOf(theirs, part), merge);
            !items.is_null())
            key[part] = std::move(items);
    return key;
}

}  // namespace

struct RegistryKey::Value {
    CString name;
    std::uint32_t type = 0;
    std::string bytes;
};

// A key in the tree. Its parent and open RegistryKey objects share it, so a deleted node can live
// on after it has left the tree.
struct RegistryKey::Node {
    explicit Node(const CString& name) : name(name) {}

    CString name;
    std::vector<Value> values;
    std::vector<std::shared_ptr<Node>> keys;
    bool deleted = false;
    // Set by refuseValues and checked by setValue. It isn't written to the file.
    bool refusesValues = false;

    std::shared_ptr<Node> key(std::u16string_view wanted) const {
        for (const auto& key : keys)
            if (key->name.CompareNoCase(wanted) == 0) return key;
        return nullptr;
    }

    // The pointer leads into the vector, so adding or erasing values, or reading the file, makes
    // it invalid.
    Value* value(std::u16string_view wanted) {
        for (Value& value : values)
            if (value.name.CompareNoCase(wanted) == 0) return &value;
        return nullptr;
    }

    std::shared_ptr<Node> makeKey(std::u16string_view wanted) {
        if (auto present = key(wanted)) return present;
        return keys.emplace_back(std::make_shared<Node>(CString(wanted)));
    }

    // Marks this key and all keys below it as deleted. RegistryKey objects that still refer to them can no longer read
    // or change anything.
    void markDeleted() {
        deleted = true;
        for (const auto& key : keys) key->markDeleted();
    }

    // Empty parts are left out, so a key without content is {}. The recursion is bounded because
    // Registry::node and `read` refuse keys deeper than `deepestKey`.
    Json json() const {
        Json object = Json::object();
        for (const Value& value : values) object["values"][filedName(value.name)] = jsonOf(value.type, value.bytes);
        for (const auto& key : keys) object["keys"][filedName(key->name)] = key->json();
        return object;
    }

    // Replaces the content, but keeps the nodes of keys that still exist, so that open keys remain valid.
    void read(const Json& json, int depth = 0) {
        // The root has depth 0, so 500 levels below it are accepted, as many as Registry::node
        // creates.
        if (depth > deepestKey) throw std::length_error("registry keys too deep");
        values.clear();
        const auto isGone = [&](const auto& key) {
            const bool isHere = json.contains("keys") && json.at("keys").contains(filedName(key->name));
            if (!isHere) key->markDeleted();
            return !isHere;
        };
        std::erase_if(keys, isGone);
        if (json.contains("values"))
            for (const auto& [name, value] : json.at("values").items()) {
                // This can throw after the old values are gone, so Registry::read must try the
                // content on spare nodes first.
                auto [type, bytes] = valueOf(value);
                values.push_back({nameOfFiled(name), type, std::move(bytes)});
            }
        if (json.contains("keys"))
            for (const auto& [name, key] : json.at("keys").items()) makeKey(nameOfFiled(name))->read(key, depth + 1);
    }
};

RegistryKey::RegistryKey(Registry* registry, std::shared_ptr<Node> node, RegistryAccess access)
    : registry_(registry), node_(std::move(node)), access_(access) {}

// False for a missing or deleted key, whatever its rights. RegistryAccess::Read, 0x20019, contains
// the bits 0x1 and 0x8, so it may query values and list keys but change neither.
bool RegistryKey::may(std::uint32_t right) const {
    return node_ && !node_->deleted && (static_cast<std::uint32_t>(access_) & right);
}

const RegistryKey::Value* RegistryKey::find(TextView name) const {
    return may(queryValues) ? node_->value(name) : nullptr;
}

std::optional<std::uint32_t> RegistryKey::querySize(TextView name) const {
    const Value* value = find(name);
    if (!value) return {};
    return static_cast<std::uint32_t>(value->bytes.size());
}

bool RegistryKey::queryValue(TextView name, std::uint32_t* type, void* buffer, std::uint32_t& size) const {
    const Value* value = find(name);
    if (!value) return false;
    if (type) *type = value->type;
    // The needed size is stored even if the buffer is too small: with room for 4 and a value of 6
    // bytes, `size` becomes 6 and the call fails. A missing value leaves the arguments untouched.
    const std::uint32_t room = std::exchange(size, static_cast<std::uint32_t>(value->bytes.size()));
    if (!buffer) return true;
    if (room < size) return false;
    std::memcpy(buffer, value->bytes.data(), size);
    return true;
}

// A false result can also mean that the file wasn't written. The value is then changed in memory
// all the same.
bool RegistryKey::setValue(TextView name, std::uint32_t type, const void* bytes, std::uint32_t size) {
    if (!may(setValues) || node_->refusesValues) return false;
    std::string content(static_cast<const char*>(bytes), size);
    Value* value = node_->value(name);
    // Setting the same content again doesn't rewrite the file, unless an earlier write failed.
    if (value && value->type == type && value->bytes == content) return registry_->save(false);
    if (!value) value = &node_->values.emplace_back(Value{.name = CString(name), .type = type, .bytes = {}});
    value->type = type;
    value->bytes = std::move(content);
    return registry_->save();
}

bool RegistryKey::deleteValue(TextView name) {
    Value* value = may(setValues) ? node_->value(name) : nullptr;
    if (!value) return false;
    node_->values.erase(node_->values.begin() + (value - node_->values.data()));
    return registry_->save();
}

std::optional<CString> RegistryKey::subKey(int index) const {
    if (!may(listKeys) || index < 0 || index >= std::ssize(node_->keys)) return {};
    return node_->keys[index]->name;
}

bool RegistryKey::hasSubKey(TextView name) const {
    return may(listKeys) && node_->key(name);
}

bool RegistryKey::deleteKey(TextView name) {
    // Deleting needs the right to make keys. This shared pointer keeps the node alive while it is
    // marked and removed.
    const std::shared_ptr<Node> key = may(makeKeys) ? node_->key(name) : nullptr;
    if (!key) return false;
    key->markDeleted();
    std::erase(node_->keys, key);
    return registry_->save();
}

std::optional<CString> RegistryKey::text(TextView name) const {
    const Value* value = find(name);
    if (!value || (value->type != REG_SZ && value->type != REG_EXPAND_SZ)) return {};
    return textOf(value->bytes);
}

std::optional<std::uint32_t> RegistryKey::number(TextView name) const {
    const Value* value = find(name);
    std::uint32_t number;
    if (!value || value->type != REG_DWORD || value->bytes.size() != sizeof number) return {};
    std::memcpy(&number, value->bytes.data(), sizeof number);
    return number;
}

bool RegistryKey::setText(TextView name, TextView text) {
    const std::string bytes = bytesWithNull(CString(text));
    return setValue(name, REG_SZ, bytes.data(), static_cast<std::uint32_t>(bytes.size()));
}

bool RegistryKey::setNumber(TextView name, std::uint32_t number) {
    return setValue(name, REG_DWORD, &number, sizeof number);
}

bool RegistryKey::setList(TextView name, std::span<const CString> texts) {
    const std::string bytes = bytesOfList(texts);
    return setValue(name, REG_MULTI_SZ, bytes.data(), static_cast<std::uint32_t>(bytes.size()));
}

// These names are also the top members of the JSON file, and `read` rejects content that lacks one
// of them.
Registry::Registry()
    : machine_(std::make_shared<RegistryKey::Node>(u"HKEY_LOCAL_MACHINE")),
      user_(std::make_shared<RegistryKey::Node>(u"HKEY_CURRENT_USER")) {}

Registry::~Registry() = default;

// Walks down the path one element at a time. An unknown root, a path that is too deep or, without
// `make`, a missing key gives null.
std::shared_ptr<RegistryKey::Node> Registry::node(RegistryRoot root, TextView path, bool make) {
    std::shared_ptr<RegistryKey::Node> node = root == HKEY_LOCAL_MACHINE  ? machine_
                                              : root == HKEY_CURRENT_USER ? user_
                                                                          : nullptr;
    bool changed = false;
    int depth = 0;
    for (std::size_t at = 0; node && at < path.size();) {
        // For the last element, `find` returns npos and substr takes the rest. In "Software\X" the
        // elements start at 0 and 9, and `at` ends at 11, past the size of 10.
        const std::u16string_view element = path.substr(at, path.find(u'\\', at) - at);
        at += element.size() + 1;
        if (element.empty()) continue;
        if (++depth > deepestKey) return nullptr;
        std::shared_ptr<RegistryKey::Node> key = node->key(element);
        if (!key && make) {
            key = node->makeKey(element);
            changed = true;
        }
        node = std::move(key);
    }
    // If the file can't be written, the caller gets no key, although new nodes remain in memory.
    if (make && !save(changed)) return nullptr;
    return node;
}

RegistryKey Registry::openKey(RegistryRoot root, TextView path, RegistryAccess access) {
    return {this, node(root, path, false), access};
}

RegistryKey Registry::createKey(RegistryRoot root, TextView path) {
    return {this, node(root, path, true), RegistryAccess::All};
}

std::optional<CString> Registry::text(RegistryRoot root, TextView path, TextView name) {
    return openKey(root, path).text(name);
}

std::optional<std::uint32_t> Registry::number(RegistryRoot root, TextView path, TextView name) {
    return openKey(root, path).number(name);
}

void Registry::storeIn(TextView file) {
    // If the file doesn't exist, its name is kept, and the next change creates it.
    file_ = CString(file);
    const auto content = readWholeFile(file);
    if (!content) {
        if (exists(file)) file_.Empty();  // the file exists but can't be read, so don't overwrite it
        return;
    }
    // Rename a damaged file, so that the next change doesn't overwrite the user's settings.
    if (!read(*content) && !replaceFile(file, file_ + u".damaged")) file_.Empty();
}

std::string Registry::content() const {
    return Json{{utf8Of(machine_->name), machine_->json()}, {utf8Of(user_->name), user_->json()}}.dump(2);
}

bool Registry::read(const std::string& content) try {
    const Json json = Json::parse(content);
    // A trial on spare nodes comes first. If it throws, the real trees and their open keys are
    // untouched.
    for (const auto& root : {machine_, user_}) RegistryKey::Node(root->name).read(json.at(utf8Of(root->name)));
    for (const auto& root : {machine_, user_}) root->read(json.at(utf8Of(root->name)));
    shared_ = content;
    return true;
} catch (const std::bad_alloc&) {
    // Lack of memory says nothing about the content, so it mustn't count as damage.
    throw;
} catch (const std::exception&) {
    return false;
}

void Registry::refuseValues(RegistryRoot root, TextView path) {
    if (const auto key = node(root, path, true)) key->refusesValues = true;
}

bool Registry::save(bool isChanged) {
    if (file_.IsEmpty() || (isSaved_ && !isChanged)) return true;
    // Cleared before anything can fail, so that a later save(false) tries the write again.
    isSaved_ = false;
    // Within changeTogether, the change is just noted. The outermost call writes it when the count
    // has returned to 0.
    if (changeTogetherCalls_) return true;
    // Held from reading to writing, so that a process that takes the same lock can't write in
    // between.
    const FolderLock lock(file_);
    std::string ours = content();
    const auto theirs = readWholeFile(file_);
    // Equal text means that nobody else has written, so parsing and merging can be skipped.
    // Otherwise, if the file held A=1, we set A=2 and another process added B=3, the result is A=2
    // and B=3.
    if (theirs && *theirs != shared_) {
        const Json present = Json::parse(*theirs, nullptr, false);
        // Before the first exchange `shared_` is empty and gives a discarded value instead of an
        // exception. It isn't an object, so the merge treats both sides as newly added.
        const Json former = Json::parse(shared_, nullptr, false);
        const bool isDamaged =
            present.is_discarded() || !read(mergedItems(former, Json::parse(ours), present, mergedKey).dump(2));
        // A file that can't be merged is moved aside before ours takes its place. If that fails,
        // it isn't overwritten.
        if (isDamaged && !replaceFile(file_, file_ + u".damaged")) return false;
        // The merge has put the other process's changes into the tree, so the text must be made
        // again.
        ours = content();
    }
    if (!writeWholeFile(file_, ours)) return false;
    shared_ = std::move(ours);
    return isSaved_ = true;
}
