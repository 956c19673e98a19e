/*
 * Loads, searches, changes and saves XML through light handles to pugixml nodes. Each handle
 * shares the state that owns the trees, so a node stays usable as long as a handle exists, even
 * after its document has loaded another file. A handle without a node stands for the document
 * itself and follows it to the newest tree. New and removed nodes wait in the attic of their tree,
 * and the functions that search, walk or save must keep it out of their results.
 */
#include "formats/Xml.h"

#include <unicode/ucnv.h>
#include <unicode/ustring.h>

#include <algorithm>
#include <charconv>
#include <pugixml.hpp>

#include "machine/Files.h"
#include "palette/ClassTable.h"
#include "palette/ComObject.h"
#include "text/Characters.h"
#include "text/Encodings.h"
#include "text/Numbers.h"

// All trees that a document has loaded. Earlier trees are kept, because their nodes may still be in use.
//
// A pugixml node can't exist outside a tree. So a tree may end with a hidden element, the attic, which holds new
// elements that aren't in the document yet, and nodes that were removed from it. The attic has no name, so it can't be
// confused with an element from a file. It is never returned to callers and never saved.
struct XmlNode::State {
    // Never empty once `XmlDocumentObject` has created the state. The last tree is the current
    // one. The trees are held by pointer, so they stay in place when the vector grows.
    std::vector<std::unique_ptr<pugi::xml_document>> trees;

    pugi::xml_document& tree() { return *trees.back(); }
};

namespace {

// The greatest depth that `loadText` accepts. The top nodes of a file have depth 1.
constexpr int deepest = 1000;

bool isAttic(pugi::xml_node node) {
    return node.type() == pugi::node_element && !*node.name();
}

// Looks only at the last child, so nothing may ever be added to the document behind the attic.
// `appendChild` takes care of this.
pugi::xml_node atticOf(pugi::xml_node root) {
    const pugi::xml_node last = root.last_child();
    return isAttic(last) ? last : pugi::xml_node();
}

pugi::xml_node makeAttic(pugi::xml_node root) {
    const pugi::xml_node attic = atticOf(root);
    return attic ? attic : root.append_child(pugi::node_element);
}

// Calls `visit(node, depth)` for all nodes below `top` in document order. Doesn't use recursion, so deep files can't
// overflow the stack.
template <class Visit>
void walk(pugi::xml_node top, Visit&& visit) {
    // For <a><b/></a>, the calls are (a, 1) and (b, 2). After a node without children, the inner
    // loop climbs to the nearest ancestor that has a next sibling. If it arrives at `top`,
    // everything has been visited. Stopping at the attic skips nothing else, because the attic is
    // the last child of the document.
    int depth = 1;
    pugi::xml_node node = top.first_child();
    while (node && !isAttic(node)) {
        visit(node, depth);
        if (node.first_child()) {
            node = node.first_child();
            ++depth;
            continue;
        }
        while (node != top && !node.next_sibling()) node = node.parent(), --depth;
        if (node == top) return;
        node = node.next_sibling();
    }
}

bool isText(pugi::xml_node node) {
    return node.type() == pugi::node_pcdata || node.type() == pugi::node_cdata;
}

bool isXmlName(std::u16string_view name) {
    // The first and last characters of the ranges that may begin a name. Surrogates are included.
    static constexpr char16_t starts[][2] = {
        {u':', u':'},     {u'A', u'Z'},     {u'_', u'_'},     {u'a', u'z'},     {0x00C0, 0x00D6},
        {0x00D8, 0x00F6}, {0x00F8, 0x02FF}, {0x0370, 0x037D}, {0x037F, 0x1FFF}, {0x200C, 0x200D},
        {0x2070, 0x218F}, {0x2C00, 0x2FEF}, {0x3001, 0xDFFF}, {0xF900, 0xFDCF}, {0xFDF0, 0xFFFD},
    };
    static constexpr char16_t others[][2] = {
        {u'-', u'.'}, {u'0', u'9'}, {0x00B7, 0x00B7}, {0x0300, 0x036F}, {0x203F, 0x2040}};
    // Both ends of a range belong to it. The first character must be in `starts`, while the later
    // ones may be in either table: "a-1" is a name, but "1a" isn't.
    const auto isIn = [](const auto& ranges, char16_t c) {
        return std::ranges::any_of(ranges, [c](const auto& range) { return range[0] <= c && c <= range[1]; });
    };
    return !name.empty() && isIn(starts, name.front()) &&
           std::ranges::all_of(name, [&](char16_t c) { return isIn(starts, c) || isIn(others, c); });
}

// pugixml accepts names without checking them, so this must happen before a name gets into the
// tree. An element with an empty name would even be taken for the attic.
std::string checkedName(TextView name) {
    if (!isXmlName(name)) throw _com_error(E_INVALIDARG);
    return utf8Of(name);
}

// Calls `look` with the name in UTF-8. This happens for many names of each element, so short names are converted
// without allocating memory.
auto withUtf8Name(std::u16string_view name, auto&& look) {
    // Holds up to 47 ASCII characters and the final null. `look` must not keep the pointer,
    // because both this buffer and the converted string end with the call.
    char bytes[48];
    if (name.size() >= sizeof bytes || !std::ranges::all_of(name, [](char16_t c) { return c && c < 0x80; }))
        return look(utf8Of(name).c_str());
    *std::ranges::copy(name, bytes).out = 0;
    return look(bytes);
}

pugi::xml_attribute findAttribute(pugi::xml_node node, std::u16string_view name) {
    return withUtf8Name(name, [node](const char* wanted) { return node.attribute(wanted); });
}

// Returns whether a path consists only of element names, such as "a/b/c".
bool isPlainPath(std::u16string_view path) {
    // Setting bit 0x20 turns a capital letter into a small one. Names with digits, hyphens or
    // colons don't count as plain, and their paths go through XPath instead.
    const auto isLetter = [](char16_t c) { return (c | 0x20) >= u'a' && (c | 0x20) <= u'z'; };
    return !path.empty() && isLetter(path.front()) && isLetter(path.back()) && path.find(u"//") == path.npos &&
           std::ranges::all_of(path, [&](char16_t c) { return c == u'/' || isLetter(c); });
}

// Returns the first match in document order.
pugi::xml_node findPlainPath(pugi::xml_node from, std::u16string_view path) {
    // For "b/c", `end` is 1, so this call looks for "b" and the nested call for "c". For the last
    // name, `find` returns npos and `end` becomes the length of the path.
    const std::size_t end = std::min(path.find(u'/'), path.size());
    return withUtf8Name(path.substr(0, end), [&](const char* name) {
        pugi::xml_node found;
        // If the rest of the path isn't found below one child, the next child with the same name
        // is tried. The type is checked because processing instructions have names too. The attic
        // can't match, since the names in a plain path aren't empty.
        for (pugi::xml_node child = from.child(name); child && !found; child = child.next_sibling(name))
            if (child.type() == pugi::node_element)
                found = end == path.size() ? child : findPlainPath(child, path.substr(end + 1));
        return found;
    });
}

pugi::xpath_node_set select(pugi::xml_node from, TextView path) {
    try {
        pugi::xpath_node_set found = from.select_nodes(utf8Of(path).c_str());
        // XPath results may be unsorted. `selectSingleNode` relies on document order when it takes
        // the first one.
        found.sort();
        return found;
    } catch (const pugi::xpath_exception&) {
        throw _com_error(E_FAIL);
    }
}

// pugixml reads only Unicode and Latin-1. If the document is in another encoding, such as "windows-1252", returns it in
// UTF-8. Otherwise returns an empty string.
std::string convertToUtf8(std::string_view bytes, const char* encoding) {
    constexpr std::string_view declaration = "<?xml";
    if (!bytes.starts_with(declaration) || !*encoding || !ucnv_compareNames(encoding, "UTF-8")) return {};
    // The buffer below is three times as large as the input, and ICU counts its size in 32 bits.
    if (bytes.size() > INT32_MAX / 3) return {};
    // Some editors save a file in UTF-8 without changing its declaration.
    UErrorCode error = U_ZERO_ERROR;
    // Without a target buffer, this only checks the bytes and calculates the length. It then
    // usually reports that the buffer is too small, so the test looks for the one error that means
    // invalid UTF-8.
    u_strFromUTF8(nullptr, 0, nullptr, bytes.data(), static_cast<int32_t>(bytes.size()), &error);
    if (error != U_INVALID_CHAR_FOUND) return {};
    // ICU functions do nothing if the error variable already contains a failure.
    error = U_ZERO_ERROR;
    if (!ucnv_countAliases(encoding, &error)) return {};  // ICU would look for a file with the name of the encoding
    // A single byte can become three bytes in UTF-8, as the euro sign of windows-1252 does.
    std::string text(bytes.size() * 3, '\0');
    const int32_t size = ucnv_convert("UTF-8", encoding, text.data(), static_cast<int32_t>(text.size()), bytes.data(),
                                      static_cast<int32_t>(bytes.size()), &error);
    // After a failure, `size` may be the length that would have been needed, so it is used only on
    // success.
    text.resize(U_SUCCESS(error) ? size : 0);
    // If a file wrongly names UTF-16, the converter returns meaningless characters.
    return text.starts_with(declaration) ? text : std::string();
}

OwnedVariant variantOfText(std::u16string_view text) {
    OwnedVariant variant;
    VARIANT* const out = variant.out();
    out->bstrVal = SysAllocStringLen(text.data(), static_cast<std::uint32_t>(text.size()));
    if (!out->bstrVal) throw _com_error(E_OUTOFMEMORY);
    // Set last, so that the variant doesn't claim to contain a string before there is one.
    out->vt = VT_BSTR;
    return variant;
}

}  // namespace

// --- nodes ---

pugi::xml_node XmlNode::node() const {
    // An empty handle, such as the result of a search without a match, causes E_POINTER here.
    // Nearly all methods get their node through this function, so they needn't check for it
    // themselves.
    if (!state_) throw _com_error(E_POINTER);
    return node_ ? pugi::xml_node(node_) : state_->tree();
}

// The attic becomes an empty handle. So a new element has no parent until it is appended, and the
// last visible node of a document has no next sibling. The document node is stored as null, which
// `node` turns back into the current tree.
XmlNode XmlNode::wrap(pugi::xml_node node) const {
    if (!node || isAttic(node)) return {};
    return XmlNode(state_, node.type() == pugi::node_document ? nullptr : node.internal_object());
}

CString XmlNode::name() const {
    const pugi::xml_node self = node();
    return textOfUtf8(attribute_ ? pugi::xml_attribute(attribute_).name() : self.name());
}

bool XmlNode::isElement() const {
    return node().type() == pugi::node_element && !attribute_;
}

// An attribute, a text node or a comment returns its own value. An element or the document returns
// all text below it, joined in document order: <a>x<b>y</b></a> gives "xy". Comments and
// processing instructions below it are left out.
CString XmlNode::text() const {
    const pugi::xml_node self = node();
    if (attribute_) return textOfUtf8(pugi::xml_attribute(attribute_).value());
    if (!isElement() && node_) return textOfUtf8(self.value());
    std::string text;
    walk(self, [&](pugi::xml_node below, int) {
        if (isText(below)) text += below.value();
    });
    return textOfUtf8(text);
}

// For an element, the new text replaces all children. They are moved to the attic instead of being
// deleted, because handles may still refer to them. An empty text leaves the element without
// children. The document itself can't have a value, so it causes E_INVALIDARG.
void XmlNode::setText(TextView text) {
    pugi::xml_node self = node();
    const std::string value = utf8Of(text);
    if (attribute_) {
        pugi::xml_attribute(attribute_).set_value(value.c_str());
    } else if (!isElement()) {
        if (!self.set_value(value.c_str())) throw _com_error(E_INVALIDARG);
    } else {
        while (self.first_child()) makeAttic(self.root()).append_move(self.first_child());
        if (!value.empty()) self.append_child(pugi::node_pcdata).set_value(value.c_str());
    }
}

OwnedVariant XmlNode::typedValue() const {
    return variantOfText(text());
}

XmlDocument XmlNode::ownerDocument() const {
    return XmlDocument(state_);
}

// The parent of an attribute is the element that has it, because the handle stores that element as
// its node.
XmlNode XmlNode::parent() const {
    return wrap(attribute_ ? node() : node().parent());
}

XmlNode XmlNode::firstChild() const {
    return attribute_ ? XmlNode() : wrap(node().first_child());
}

XmlNode XmlNode::nextSibling() const {
    return attribute_ ? XmlNode() : wrap(node().next_sibling());
}

// Moves the child from its present place, which for a new element is the attic. pugixml moves
// nodes only within one tree and never into their own descendants; otherwise the result is
// E_INVALIDARG. This also applies to an element that was created before the document loaded
// another file.
XmlNode XmlNode::appendChild(const XmlNode& child) {
    pugi::xml_node self = node();
    const pugi::xml_node moved = child.node();
    // Only the document itself can contain the attic. A new top node is inserted before it, so
    // that the attic remains the last child.
    const pugi::xml_node attic = node_ ? pugi::xml_node() : atticOf(self);
    if (attribute_ || child.attribute_ || !(attic ? self.insert_move_before(moved, attic) : self.append_move(moved)))
        throw _com_error(E_INVALIDARG);
    return child;
}

// Distinguishes a missing attribute from an empty one. The view points into the tree, so it must
// not be used after the attribute has changed.
std::optional<std::string_view> XmlNode::attributeBytes(TextView name) const {
    const pugi::xml_attribute found = findAttribute(node(), name);
    return found ? std::optional<std::string_view>(found.value()) : std::nullopt;
}

std::optional<CString> XmlNode::attributeText(TextView name) const {
    const auto bytes = attributeBytes(name);
    return bytes ? std::optional(textOfUtf8(*bytes)) : std::nullopt;
}

// A missing attribute gives VT_NULL, an empty one an empty string.
OwnedVariant XmlNode::getAttribute(TextView name) const {
    if (const auto text = attributeText(name)) return variantOfText(*text);
    OwnedVariant missing;
    missing.out()->vt = VT_NULL;
    return missing;
}

void XmlNode::setAttribute(TextView name, TextView value) {
    pugi::xml_node self = node();
    // The name is checked before the tree is touched, so a bad name changes nothing.
    const std::string checked = checkedName(name);
    pugi::xml_attribute attribute = self.attribute(checked.c_str());
    if (!attribute) attribute = self.append_attribute(checked.c_str());
    // Also fails if the node can't have attributes: `append_attribute` has then returned a null
    // attribute, which accepts no value.
    if (!attribute.set_value(utf8Of(value).c_str())) throw _com_error(E_INVALIDARG);
}

void XmlNode::setAttribute(TextView name, const VARIANT& value) {
    OwnedVariant text;
    checkResult(VariantChangeType(text.out(), &value, 0, VT_BSTR));
    setAttribute(name, viewOfBstr(text->bstrVal));
}

// Plain paths are followed directly, without compiling an XPath query. Both ways return the first
// match in document order, or an empty handle.
XmlNode XmlNode::selectSingleNode(TextView path) const {
    if (isPlainPath(path)) return wrap(findPlainPath(node(), path));
    const std::vector<XmlNode> found = selectNodes(path);
    return found.empty() ? XmlNode() : found.front();
}

std::vector<XmlNode> XmlNode::selectNodes(TextView path) const {
    const pugi::xml_node self = node();
    // Nodes in the attic are found only if the search begins there.
    const pugi::xml_node attic = atticOf(self.root());
    // Climbs from the match until it meets the attic or the node where the search began. Whichever
    // comes first decides: below a new element, `self` is met before the attic, so its descendants
    // are found although they are in the attic.
    const auto isHidden = [&](pugi::xml_node found) {
        while (found && found != attic && found != self) found = found.parent();
        return found == attic;
    };
    std::vector<XmlNode> nodes;
    for (const pugi::xpath_node& found : select(self, path)) {
        // A match can be an attribute. Its handle then consists of the element and the attribute.
        const pugi::xml_node owner = found.attribute() ? found.parent() : found.node();
        // The test of `attic` is needed because, without one, a climb that ends at null would
        // compare equal to it and hide the match.
        if (attic && isHidden(owner)) continue;
        nodes.push_back(wrap(owner));
        if (found.attribute()) nodes.back().attribute_ = found.attribute().internal_object();
    }
    return nodes;
}

// --- documents ---

namespace {

class DocumentInterface : public IUnknown {
public:
    static constexpr GUID iid = xmlDocumentInterfaceId;
    virtual XmlDocument document() = 0;
};

}  // namespace

class XmlDocumentObject final : public ComObject<DocumentInterface> {
public:
    XmlDocument document() override {
        auto state = std::make_shared<XmlDocument::State>();
        // Starts with an empty tree, so `State::tree` works before anything has been loaded.
        state->trees.push_back(std::make_unique<pugi::xml_document>());
        return XmlDocument(std::move(state));
    }
};

// The variable exists only so that its initialization registers the class, which `create` requests
// by its identifier.
static const bool isEntered =
    (registerClass(xmlDocumentClassId, u"", [] { return static_cast<IUnknown*>(new XmlDocumentObject); }), true);

XmlDocument XmlDocument::create() {
    ComPointer<DocumentInterface> object;
    const HRESULT result = CoCreateInstance(xmlDocumentClassId, xmlDocumentInterfaceId, object.out());
    // The object that was created doesn't offer the private interface, so there is no document to
    // return. The caller gets an empty one, whose use causes E_POINTER. Other failures go to
    // `checkResult`.
    if (result == E_NOINTERFACE) return {};
    checkResult(result);
    return object->document();
}

// A file that can't be read is treated like an empty one. pugixml rejects a text without any
// element, so the result is false.
bool XmlDocument::load(TextView path) {
    const auto bytes = readWholeFile(path);
    return loadText(bytes.value_or(std::string()));
}

bool XmlDocument::loadText(std::string_view bytes) {
    node();  // throws if there is no document
    // Keep all text unchanged, including its line ends, but drop white space between elements.
    constexpr unsigned options = pugi::parse_cdata | pugi::parse_escapes | pugi::parse_wconv_attribute |
                                 pugi::parse_ws_pcdata_single | pugi::parse_comments | pugi::parse_pi |
                                 pugi::parse_declaration | pugi::parse_doctype;
    // The new tree becomes the current one before the text is parsed. If loading fails, the
    // document is therefore empty and doesn't go back to its earlier content, while handles to
    // earlier nodes remain valid.
    auto& tree = *state_->trees.emplace_back(std::make_unique<pugi::xml_document>());
    // The first attempt also provides the encoding that the declaration names. If this leads to a
    // conversion, the second attempt replaces the content of the same tree and its result counts.
    bool isGood = bool(tree.load_buffer(bytes.data(), bytes.size(), options));
    if (const std::string text = convertToUtf8(bytes, tree.first_child().attribute("encoding").value()); !text.empty())
        isGood = bool(tree.load_buffer(text.data(), text.size(), options, pugi::encoding_utf8));
    if (isGood) walk(tree, [&](pugi::xml_node, int depth) { isGood = isGood && depth <= deepest; });
    // Removes what was read before the error, or a tree that is too deep.
    if (!isGood) tree.reset();

    for (pugi::xml_node node : tree.children())
        if (pugi::xml_attribute encoding = node.attribute("encoding");
            node.type() == pugi::node_declaration && encoding)
            encoding.set_value("UTF-8");  // `save` always writes UTF-8
    return isGood;
}

// Prints the top nodes one by one to leave out the attic. Unlike saving a whole pugixml document,
// this adds no declaration if there is none. The output is collected in memory first, because
// pugixml delivers it in pieces.
void XmlDocument::save(TextView path) const {
    struct Writer : pugi::xml_writer {
        void write(const void* data, std::size_t size) override { bytes.append(static_cast<const char*>(data), size); }
        std::string bytes;
    } writer;
    for (const pugi::xml_node node : this->node().children())
        if (!isAttic(node)) node.print(writer, "  ", pugi::format_indent, pugi::encoding_utf8);
    if (!writeWholeFile(path, writer.bytes)) throw _com_error(E_FAIL);
}

// Skips the declaration, comments and other nodes that may precede the element.
XmlNode XmlDocument::rootElement() const {
    for (XmlNode node = firstChild(); node; node = node.nextSibling())
        if (node.isElement()) return node;
    return {};
}

// The element is created in the attic of the current tree and stays invisible to searches and
// `save` until `appendChild` moves it.
XmlNode XmlDocument::createElement(TextView name) {
    return wrap(makeAttic(node()).append_child(checkedName(name).c_str()));
}

// --- Shortcuts ---

CString readXmlText(const XmlNode& node, TextView attribute) {
    return node.attributeText(attribute).value_or(CString());
}

bool readXmlBool(const XmlNode& node, TextView attribute) {
    const auto bytes = node.attributeBytes(attribute);
    if (!bytes || *bytes == "false") return false;
    if (*bytes == "true") return true;
    // Other spellings are left to the conversion of variants. Text that it can't convert counts as
    // false.
    OwnedVariant answer;
    return VariantChangeType(answer.out(), &*variantOfText(textOfUtf8(*bytes)), 0, VT_BOOL) == S_OK &&
           answer->boolVal != VARIANT_FALSE;
}

std::int64_t readXmlInteger64(const XmlNode& node, TextView attribute) {
    const auto bytes = node.attributeBytes(attribute);
    if (!bytes) return 0;
    std::int64_t number = 0;
    const char* const end = bytes->data() + bytes->size();
    // `from_chars` accepts neither blanks nor a plus sign, so "42" is finished here, but " +42 "
    // goes on to the slower way below.
    if (const auto [rest, error] = std::from_chars(bytes->data(), end, number); error == std::errc() && rest == end)
        return number;
    // Accept blanks and a plus sign, as in numbers that users have typed.
    const CString text = textOfUtf8(*bytes).Trim();
    std::u16string_view rest;
    number = readInteger(text, 10, &rest);
    // Anything left behind the number makes the result 0.
    return rest.empty() ? number : 0;
}

// Accepts signed and unsigned 32-bit numbers. Negative ones wrap around, so "-1" gives 4294967295,
// while "4294967296" is out of range and gives 0.
std::uint32_t readXmlInteger(const XmlNode& node, TextView attribute) {
    const std::int64_t number = readXmlInteger64(node, attribute);
    return number >= INT32_MIN && number <= UINT32_MAX ? static_cast<std::uint32_t>(number) : 0;
}

// Here "4294967295" is out of range and gives 0.
std::int32_t readXmlSignedInteger(const XmlNode& node, TextView attribute) {
    const std::int64_t number = readXmlInteger64(node, attribute);
    return number >= INT32_MIN && number <= INT32_MAX ? static_cast<std::int32_t>(number) : 0;
}

// `parent` must belong to the current tree of `document`, because the new element is created there
// and can't move to another tree.
XmlNode addXmlElement(XmlDocument& document, XmlNode& parent, TextView name) {
    return parent.appendChild(document.createElement(name));
}
