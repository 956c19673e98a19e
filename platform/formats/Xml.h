#pragma once

#include <memory>
#include <optional>
#include <vector>

#include "machine/Guid.h"
#include "palette/ComBase.h"
#include "palette/OwnedVariant.h"
#include "text/CString.h"

namespace pugi {
class xml_node;
struct xml_attribute_struct;
struct xml_node_struct;
}  // namespace pugi

class XmlDocument;

// A node of an XML document, or one attribute of an element; false when there is none.
//
// It's a counted reference: a node stays usable as long as somebody holds it or its document, also after it was taken
// out of the tree. Failures are thrown as `_com_error`, and so is each call through no node (E_POINTER). That something
// isn't there is no failure.
class XmlNode {
public:
    XmlNode() = default;
    explicit operator bool() const { return state_ != nullptr; }

    CString name() const;
    bool isElement() const;
    // All text below the node, joined.
    CString text() const;
    // Takes the place of everything below the node.
    void setText(TextView text);
    // The text, for callers who turn it into another type.
    OwnedVariant typedValue() const;

    XmlDocument ownerDocument() const;
    XmlNode parent() const;
    XmlNode firstChild() const;
    XmlNode nextSibling() const;
    // Moves the node to the end of this one's children and answers it. Both belong to one document.
    XmlNode appendChild(const XmlNode& child);

    // Nothing, or VT_NULL, for a missing one.
    std::optional<CString> attributeText(TextView name) const;
    // As UTF-8; good until it is changed.
    std::optional<std::string_view> attributeBytes(TextView name) const;
    OwnedVariant getAttribute(TextView name) const;
    // A present one keeps its place.
    void setAttribute(TextView name, TextView value);
    void setAttribute(TextView name, const VARIANT& value);

    // By an XPath from this node, or from the document when it begins with "/". Matches come in document order. Never
    // build a path from a user's text: walk and compare names.
    XmlNode selectSingleNode(TextView path) const;
    std::vector<XmlNode> selectNodes(TextView path) const;

protected:
    struct State;
    XmlNode(std::shared_ptr<State> state, pugi::xml_node_struct* node, pugi::xml_attribute_struct* attribute = nullptr)
        : state_(std::move(state)), node_(node), attribute_(attribute) {}

    pugi::xml_node node() const;
    XmlNode wrap(pugi::xml_node node) const;

    std::shared_ptr<State> state_;

private:
    friend class XmlDocument;
    pugi::xml_node_struct* node_ = nullptr;  // null: the document itself
    pugi::xml_attribute_struct* attribute_ = nullptr;
};

// An XML document, which is also the node above its root element.
//
// What it doesn't know survives a saving: comments, instructions, CDATA, the declaration and the document type. Nothing
// outside the file is ever fetched, and only the five standard entities and numeric references are replaced.
class XmlDocument : public XmlNode {
public:
    XmlDocument() = default;
    // From the class table. Without such an object (E_NOINTERFACE) the answer is false; other failures are thrown.
    static XmlDocument create();

    // False, and the document is empty, for what can't be read: a missing or damaged file, or more than 1,000 levels.
    bool load(TextView path);
    bool loadText(std::string_view bytes);
    // UTF-8. The file is replaced only by a whole one; its folder must exist.
    void save(TextView path) const;

    XmlNode rootElement() const;
    // In no tree yet. A name that XML doesn't allow throws E_INVALIDARG.
    XmlNode createElement(TextView name);

private:
    friend class XmlNode;
    friend class XmlDocumentObject;
    explicit XmlDocument(std::shared_ptr<State> state) : XmlNode(std::move(state), nullptr) {}
};

// What the class table makes: an object that holds a document.
inline constexpr GUID xmlDocumentClassId = {
    0xF6D90F11, 0x9C73, 0x11D3, {0xB3, 0x2E, 0x00, 0xC0, 0x4F, 0x99, 0x0B, 0xB4}};
inline constexpr GUID xmlDocumentInterfaceId = {
    0x2933BF95, 0x7B36, 0x11D2, {0xB2, 0x0E, 0x00, 0xC0, 0x4F, 0x98, 0x3E, 0x60}};

// --- short ways ---

// Attributes by name. An absent or unreadable one gives "", false or 0.
CString readXmlText(const XmlNode& node, TextView attribute);
bool readXmlBool(const XmlNode& node, TextView attribute);  // "true", "false" or a number
std::uint32_t readXmlInteger(const XmlNode& node,
                             TextView attribute);  // negative ones wrap: halves of handles, colours
std::int32_t readXmlSignedInteger(const XmlNode& node, TextView attribute);
std::int64_t readXmlInteger64(const XmlNode& node, TextView attribute);

// A new last child.
XmlNode addXmlElement(XmlDocument& document, XmlNode& parent, TextView name);
