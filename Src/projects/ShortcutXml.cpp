/*
 * Converts shortcuts between XML elements and pairs of a key and a value. The attributes of each
 * element are listed once, in a function template that hands every name and its member to a
 * `record` object: an AttributeReader fills the value from the element, an AttributeWriter does
 * the reverse. Reading completes the value first and then copies the identifying fields to the
 * key. Writing builds a whole document in memory before it is saved.
 */
#include "formats/Xml.h"
#include "projects/VyreDataShortcuts.h"

// Reads and writes shortcuts as XML elements. An element is either in a file of its own or in a project's list:
//
//     <Shortcut name="C:\Work\P1\Road.xml">
//       <DwgRelPath path="…"/>
//       <Criteria> <File name="…"/> <Object …/> <DisplayProperties …/> <Stovra …/> </Criteria>
//     </Shortcut>

namespace {

using Value = VyreDataShortcutValue;

// The name of an attribute, or the names of the two attributes for the halves of a handle.
struct Names {
    // A template, because a literal would otherwise need two user-defined conversions, to TextView
    // and then to Names, and the language applies only one implicitly. `high` stays empty for a
    // single attribute.
    template <WideText T>
    constexpr Names(const T& name) : name(name) {}
    constexpr Names(TextView low, TextView high) : name(low), high(high) {}
    // Lets the `read` and `write` overloads for single attributes take a Names; the type of the
    // member picks the overload.
    operator TextView() const { return name; }

    TextView name, high;
};

// The next two classes read and write the attributes of an element. They are called with an attribute's name and the
// member that it belongs to. For some members, a second attribute tells whether the property is used.
class AttributeReader {
public:
    AttributeReader(const XmlNode& node, Value& value) : node_(node), value_(value) {}

    template <class Field>
    void operator()(Names name, Field Value::*field) const {
        read(name, value_.*field);
    }
    // `Field` is deduced from the getter alone, and the setter must take exactly that type. The
    // getter may return a const reference, so the text or number is read into a plain copy. The
    // use flag is stored last, so it ends up as the element says, whatever the setter does to it.
    template <class Field>
    void operator()(Names name, Field (Value::*get)() const, void (Value::*set)(std::type_identity_t<Field>),
                    TextView useName, Value::Use use) const {
        std::remove_cvref_t<Field> field = (value_.*get)();
        read(name, field);
        (value_.*set)(field);
        (*this)(useName, use);
    }
    void operator()(TextView useName, Value::Use use) const { value_.setUse(use, readXmlBool(node_, useName)); }

    // Without a file name, the handle is skipped too and keeps its value. The element `Stovra` can
    // still set it afterwards.
    void alignmentGeometry(TextView fileName, Names handle) const {
        const CString file = readXmlText(node_, fileName);
        if (file.IsEmpty()) return;
        value_.parentAlignmentGeometryFileName =
            expandEnvironmentVariables(VyreDataShortcuts::resolveDrawingPath(VyreFilename(file)).text());
        (*this)(handle, &Value::parentAlignmentGeometryHandle);
    }

private:
    void read(TextView name, CString& text) const { text = readXmlText(node_, name); }
    void read(TextView name, std::uint32_t& number) const { number = readXmlInteger(node_, name); }
    void read(TextView name, std::int32_t& number) const { number = readXmlSignedInteger(node_, name); }
    void read(TextView name, std::int64_t& number) const { number = readXmlInteger64(node_, name); }
    // The low half comes first in the constructor. For example, low 673 and high 1 give the handle
    // 0x1000002A1.
    void read(Names halves, OxDbHandle& handle) const {
        handle = OxDbHandle(readXmlInteger(node_, halves.name), readXmlInteger(node_, halves.high));
    }
    // If there is no such attribute, the flag is left unchanged. Throws if the attribute isn't a boolean.
    void read(TextView name, bool& flag) const {
        if (!node_.attributeBytes(name)) return;
        const OwnedVariant present = node_.getAttribute(name);
        OwnedVariant truth;
        checkResult(VariantChangeType(truth.out(), &*present, 0, VT_BOOL));
        // VT_BOOL stores true as -1, so compare with VARIANT_FALSE and not with 1.
        flag = truth->boolVal != VARIANT_FALSE;
    }

    const XmlNode& node_;
    Value& value_;
};

class AttributeWriter {
public:
    AttributeWriter(XmlNode node, const Value& value) : node_(std::move(node)), value_(value) {}

    template <class Field>
    void operator()(Names name, Field Value::*field) {
        write(name, value_.*field);
    }
    // The setter isn't used. It is a parameter so that the same call compiles for the reader and
    // the writer.
    template <class Field>
    void operator()(Names name, Field (Value::*get)() const, void (Value::*)(std::type_identity_t<Field>),
                    TextView useName, Value::Use use) {
        write(name, (value_.*get)());
        (*this)(useName, use);
    }
    void operator()(TextView useName, Value::Use use) { write(useName, value_.uses(use)); }

    // Writes the name even if it is empty; the reader then ignores both attributes of this
    // element.
    void alignmentGeometry(TextView fileName, Names handle) {
        write(fileName, value_.parentAlignmentGeometryFileName);
        write(handle, value_.parentAlignmentGeometryHandle);
    }

private:
    void write(TextView name, const CString& text) { node_.setAttribute(name, text); }
    // Pass text as a CString: a bare literal would choose this overload, because a pointer
    // converts to bool before a user-defined conversion is considered.
    void write(TextView name, bool truth) { node_.setAttribute(name, truth ? u"true" : u"false"); }
    // The 32-bit overloads widen to this one, so -1 is written as "-1" and the unsigned 4294967295
    // keeps its value.
    void write(TextView name, std::int64_t number) {
        CString digits;
        digits.Format(u"%I64d", number);
        node_.setAttribute(name, digits);
    }
    void write(TextView name, std::uint32_t number) { write(name, std::int64_t{number}); }
    void write(TextView name, std::int32_t number) { write(name, std::int64_t{number}); }
    void write(Names halves, OxDbHandle handle) {
        write(halves.high, handle.high());
        write(halves.name, handle.low());
    }

    XmlNode node_;
    const Value& value_;
};

// Takes `auto&&` so that a temporary reader or writer can be passed. A line added here takes
// effect in both directions, so a new attribute can't be written and then forgotten when reading.
void fileObject(auto&& record) {
    record(u"objectDescription", &Value::description);
    record(u"type", &Value::objectType, &Value::setObjectType, u"useType", Value::kUseType);
    record(u"name", &Value::objectName, &Value::setObjectName, u"useName", Value::kUseName);
    record(u"version", &Value::version);
    record(u"useVersion", Value::kUseVersion);
    record({u"handleLow", u"handleHigh"}, &Value::handle, &Value::setHandle, u"useHandle", Value::kUseHandle);
    record({u"parentHandleLow", u"parentHandleHigh"}, &Value::parentHandle);
    // Has a method of its own because the reader must resolve the file name and make the handle
    // depend on it.
    record.alignmentGeometry(u"parentAlignmentGeometryFileName",
                             {u"parentAlignmentGeometryHandleLow", u"parentAlignmentGeometryHandleHigh"});
    record(u"lastValidateResult", &Value::lastValidateResult);
    // This spelling is the attribute's name in the files. With another spelling, the reader would
    // miss the attribute in existing files.
    record(u"visable", &Value::isVisible);
    record(u"parentAlignmentShortcutName", &Value::parentAlignmentShortcutName);
}

void fileDisplayProperties(auto&& record) {
    record(u"layer", &Value::layer, &Value::setLayer, u"useLayer", Value::kUseLayer);
    // Colour and line weight are plain members without a setter, so their use flags are recorded
    // by separate calls.
    record(u"color", &Value::color);
    record(u"useColor", Value::kUseColor);
    record(u"lineType", &Value::lineType, &Value::setLineType, u"useLineType", Value::kUseLineType);
    record(u"lineWeight", &Value::lineweight);
    record(u"useLineWeight", Value::kUseLineweight);
}

// Some of these attributes also exist in the element `Object`. The values here are used, because they are read later.
void fileServerProperties(auto&& record) {
    record(u"sourceDrawingMasterFileId", &Value::sourceDrawingMasterFileId);
    record({u"parentHandleLow", u"parentHandleHigh"}, &Value::parentHandle);
    record(u"objectDescription", &Value::description);
    record(u"sourceAlignmentGeometryDrawingMasterFileId", &Value::alignmentGeometryMasterFileId);
    record({u"parentAlignmentGeometryHandleLow", u"parentAlignmentGeometryHandleHigh"},
           &Value::parentAlignmentGeometryHandle);
}

}  // namespace

// Fills a key and a value from one element. A missing child element leaves its members as they
// were, so pass objects with suitable defaults. Nothing is caught here: a failed conversion
// reaches the caller as an exception, and the result is true whenever the function returns.
bool VyreDataShortcuts::readShortcut(const XmlNode& shortcut, const CString& parentFolder, const CString& project,
                                     const CString& xmlPath, VyreDataShortcutKey& key, VyreDataShortcutValue& value) {
    VyreFilename path;
    key.shortcutFile =
        resolveShortcutDrawingPath(path, parentFolder, VyreFilename(readXmlText(shortcut, u"name"))).text();
    key.project = project;
    // Only variables are expanded; the path stays relative. It is made absolute later, against the
    // folder of the drawing that has the reference.
    if (const XmlNode node = shortcut.selectSingleNode(u"DwgRelPath"))
        key.relativeDrawing = expandEnvironmentVariables(readXmlText(node, u"path"));
    if (const XmlNode node = shortcut.selectSingleNode(u"Criteria/File")) {
        const VyreFilename file(expandEnvironmentVariables(readXmlText(node, u"name")));
        // The order matters: variables and the root folder must be settled first, because the
        // search folders are tried with the file name of the finished path, and that path is the
        // fallback if none of them has the file.
        value.setSourceFileName(resolveDrawingPath(resolveShortcutDrawingPath(path, parentFolder, file)).text());
    }
    value.setUse(value.kUseFile, true);
    if (const XmlNode node = shortcut.selectSingleNode(u"Criteria/Object")) fileObject(AttributeReader(node, value));
    if (const XmlNode node = shortcut.selectSingleNode(u"Criteria/DisplayProperties"))
        fileDisplayProperties(AttributeReader(node, value));
    // Must follow `Criteria/Object`, whose values it replaces. For example, a low parent handle of
    // 5 there and 7 here gives 7.
    if (const XmlNode node = shortcut.selectSingleNode(u"Criteria/Stovra"))
        fileServerProperties(AttributeReader(node, value));

    value.xmlFilePath = xmlPath;
    // The key repeats these fields of the value, so they are copied only after all elements have
    // been read.
    key.objectType = value.objectType();
    key.masterFileId = value.sourceDrawingMasterFileId;
    key.version = static_cast<std::int32_t>(value.version);
    key.handle = value.handle();
    key.sourceDrawing = value.getSourceFileName();
    return true;
}

// Returns true only after the document has been saved. The `Shortcut` element gets a root element
// `Shortcuts` around it, whereas readShortcut expects the inner element.
bool writeShortcutFile(const VyreFilename& path, const VyreDataShortcutKey& key, const VyreDataShortcutValue& value) {
    try {
        XmlDocument document = XmlDocument::create();
        if (!document || !path.prepareForWriting()) return false;
        const auto add = [&document](XmlNode parent, const char16_t* name) {
            return addXmlElement(document, parent, name);
        };
        XmlNode shortcut = add(add(document, u"Shortcuts"), u"Shortcut");
        shortcut.setAttribute(u"name", key.shortcutFile);
        add(shortcut, u"DwgRelPath").setAttribute(u"path", key.relativeDrawing);
        const XmlNode criteria = add(shortcut, u"Criteria");
        // getSourceFileName() would search the user's folders again and could put a path into the
        // file that suits only this user.
        add(criteria, u"File").setAttribute(u"name", value.sourceFile());
        fileObject(AttributeWriter(add(criteria, u"Object"), value));
        fileDisplayProperties(AttributeWriter(add(criteria, u"DisplayProperties"), value));
        // Repeats some attributes of `Object` from the same value, so both elements agree and the
        // reader's order of precedence makes no difference for these files.
        fileServerProperties(AttributeWriter(add(criteria, u"Stovra"), value));
        document.save(path);
        return true;
    } catch (const _com_error&) {
        // Only COM errors become false; other exceptions reach the caller.
        return false;
    }
}
