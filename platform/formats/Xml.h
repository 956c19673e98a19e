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

// A node of an XML document, or an attribute of an element. It converts to false if it refers to nothing.
//
// An XmlNode is a counted reference: the node remains valid as long as any XmlNode or XmlDocument refers to its
// document, even after it was removed from the tree. Failures are thrown as `_com_error`. It is a failure to call a
// function of an XmlNode that refers to nothing (E_POINTER), but not to ask for a node or attribute that doesn't exist.
class XmlNode {
public:
    XmlNode() = default;
    explicit operator bool() const { return state_ != nullptr; }

    CString name() const;
    bool isElement() const;
    // Returns all text below the node as one string.
    CString text() const;
    // Replaces everything below the node with this text.
    void setText(TextView text);
    // Returns the text as a VARIANT, for callers that convert it to another type.
    OwnedVariant typedValue() const;

    XmlDocument ownerDocument() const;
    XmlNode parent() const;
    XmlNode firstChild() const;
    XmlNode nextSibling() const;
    // Moves `child` to the end of this node's children, and returns it. Both nodes must belong to the same document.
    XmlNode appendChild(const XmlNode& child);

    // `attributeText` returns no value, and `getAttribute` returns VT_NULL, if the attribute doesn't exist.
    std::optional<CString> attributeText(TextView name) const;
    // Returns the value in UTF-8. It is valid until the attribute is changed.
    std::optional<std::string_view> attributeBytes(TextView name) const;
    OwnedVariant getAttribute(TextView name) const;
    // Changes an attribute, or adds it after the others.
    void setAttribute(TextView name, TextView value);
    void setAttribute(TextView name, const VARIANT& value);

    // Find nodes by an XPath expression. It starts at this node, or at the document if it begins with "/". Matches are
    // returned in document order. Never build an expression from text that a user has entered: iterate over the nodes
    // and compare their names instead.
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
    pugi::xml_node_struct* node_ = nullptr;  // null for the document itself
    pugi::xml_attribute_struct* attribute_ = nullptr;
};

// An XML document. It is also the parent node of its root element.
//
// Saving preserves everything that this class has no functions for: comments, processing instructions, CDATA sections,
// the declaration and the document type. Files and addresses that a document refers to are never read. Only the five
// standard entities and numeric character references are replaced.
class XmlDocument : public XmlNode {
public:
    XmlDocument() = default;
    // Creates a document through the class table. If the registered class doesn't provide documents (E_NOINTERFACE),
    // the result converts to false. Other failures are thrown.
    static XmlDocument create();

    // Load a document. Return false and leave it empty if the file is missing or damaged, or has more than 1,000
    // levels.
    bool load(TextView path);
    bool loadText(std::string_view bytes);
    // Saves in UTF-8. An existing file is replaced only after the new one was written completely. The folder must
    // exist.
    void save(TextView path) const;

    XmlNode rootElement() const;
    // Creates an element that isn't in the tree yet. Throws E_INVALIDARG if XML doesn't allow the name.
    XmlNode createElement(TextView name);

private:
    friend class XmlNode;
    friend class XmlDocumentObject;
    explicit XmlDocument(std::shared_ptr<State> state) : XmlNode(std::move(state), nullptr) {}
};

// Identify the class that creates documents, and its interface, in the class table.
inline constexpr GUID xmlDocumentClassId = {
    0xF6D90F11, 0x9C73, 0x11D3, {0xB3, 0x2E, 0x00, 0xC0, 0x4F, 0x99, 0x0B, 0xB4}};
inline constexpr GUID xmlDocumentInterfaceId = {
    0x2933BF95, 0x7B36, 0x11D2, {0xB2, 0x0E, 0x00, 0xC0, 0x4F, 0x98, 0x3E, 0x60}};

// --- Shortcuts ---

// Read an attribute. Return "", false or 0 if it is missing or can't be read.
CString readXmlText(const XmlNode& node, TextView attribute);
bool readXmlBool(const XmlNode& node, TextView attribute);  // "true", "false" or a number
// A negative number becomes a large one: this is used for halves of handles and for colours.
std::uint32_t readXmlInteger(const XmlNode& node, TextView attribute);
std::int32_t readXmlSignedInteger(const XmlNode& node, TextView attribute);
std::int64_t readXmlInteger64(const XmlNode& node, TextView attribute);

// Adds a new element after the existing children of `parent`.
XmlNode addXmlElement(XmlDocument& document, XmlNode& parent, TextView name);
