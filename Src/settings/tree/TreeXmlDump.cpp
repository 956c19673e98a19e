#include <unordered_set>

#include "attributes/GeneralAttributes.h"
#include "database/OxDbDatabase.h"
#include "formats/Xml.h"
#include "machine/Desktop.h"
#include "machine/Files.h"
#include "machine/Machine.h"
#include "settings/base/DrawingSettings.h"
#include "settings/tree/VyreDbTreeNode.h"
#include "settings/tree/VyreTreeoidObjectPointer.h"

// Writes the tree to an XML file, so that developers can look for errors in it.

const char16_t* attributeKindName(const VyreAttribute& attribute) {
    const VyreAttribute::Kind kind = attribute.kind();
    if (kind == VyreAttribute::kNONE) return u"kUNKNOWN";
    if (kind == VyreAttribute::kNULLVALUE) return u"kNULLVALUE";
    if (kind > VyreAttribute::kULONGPTRLIST) return u"unrecognized";
#define VYRE_KIND_NAME(code, name, type) \
    if (kind == code##u << 24) return u"k" #name;
    VYRE_ATTRIBUTE_KINDS(VYRE_KIND_NAME)
#undef VYRE_KIND_NAME
    return u"unrecognized";
}

namespace {

CString number(std::uint32_t value) {
    CString text;
    text.Format(u"%u", value);
    return text;
}

class TreeDump {
public:
    explicit TreeDump(OxDbDatabase* drawing) : drawing_(drawing), document_(XmlDocument::create()) {}

    // Adds the object `top` and everything below it to the document. Returns false if `top` can't be added, or if XML
    // documents can't be created.
    bool write(OxDbObjectId top) {
        if (!document_) return false;
        waiting_.push_back({top, document_});
        while (!waiting_.empty()) {
            const auto [id, parent] = std::move(waiting_.back());
            waiting_.pop_back();
            try {
                writeObject(id, parent);
            } catch (const _com_error&) {
                // The whole function fails only if `top` can't be written. If another object can't be written, leave
                // out only this object.
                if (id == top) return false;
            }
        }
        return true;
    }
    void save(TextView path) const { document_.save(path); }

private:
    struct Waiting {
        OxDbObjectId id;
        XmlNode parent;
    };

    void writeObject(OxDbObjectId id, XmlNode parent) {
        const VyreTreeoidObjectPointer object(id);
        if (!object) return;
        XmlNode element = addXmlElement(document_, parent, object->objectClass()->name());
        VyreAtom key = object->getAtom(kGeneralName);
        if (key.isNull() && !object.node()) key = VyreAtom::findOrCreate(u"noname", VyreAttribute::kATOM);
        element.setAttribute(u"atom", number(key.id()));
        element.setAttribute(u"global_name", key.name(false));
        element.setAttribute(u"local_name", key.name(true));
        if (!object.node()) return;
        element.setAttribute(u"handle", id.handle().text());
        writeAttributes(*object.get(), element);

        VyreDbTreeOidList children;
        object->getChildren(children, false, {});
        element.setAttribute(u"num_children", number(static_cast<std::uint32_t>(children.size())));
        // List the children of each node only once, because nodes may refer to each other in a ring.
        if (!entered_.insert(id).second) return;
        for (auto child = children.rbegin(); child != children.rend(); ++child) waiting_.push_back({*child, element});
    }

    void writeAttributes(const IVyreAttributeBin& bin, XmlNode& element) {
        XmlNode attributes = addXmlElement(document_, element, u"Attributes");
        KivULongList ids;
        bin.getAttrIds(ids);
        const OxDbObjectId settings = ids.empty() ? OxDbObjectId() : getRootSettingsNodeId(drawing_);
        std::uint32_t count = 0;
        for (const std::uint32_t id : ids) {
            VyreAttribute attribute(id);
            if (!bin.getAttribute(attribute)) continue;
            CString text;
            XmlNode entry = addXmlElement(document_, attributes, u"Attribute");
            entry.setAttribute(u"id", attribute.getAttrNameText(true));
            entry.setAttribute(u"type", attributeKindName(attribute));
            entry.setAttribute(u"value", attribute.formatValue(text, settings));
            ++count;
        }
        attributes.setAttribute(u"count", number(count));
    }

    OxDbDatabase* const drawing_;
    XmlDocument document_;
    std::vector<Waiting> waiting_;  // a stack: the next object is at the end
    std::unordered_set<OxDbObjectId> entered_;
};

}  // namespace

void VyreDbTreeNode::dumpToXml() const try {
    TreeDump dump(database());
    if (!dump.write(objectId())) return;
    // Use a random file name. If the name could be guessed, another user could have prepared a file with this name.
    const CString reserved = newTemporaryFile(u"tree");
    if (reserved.IsEmpty()) return;
    const CString path = reserved + u".xml";
    dump.save(path);
    deleteFile(reserved);
    Machine::current().desktop.open(path, temporaryFolder());
} catch (const _com_error&) {
    // Ignore the error, because this function only helps developers.
}
