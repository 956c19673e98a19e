#include "formats/Xml.h"

#include <gtest/gtest.h>

#include "Utils/FreshProcess.h"
#include "machine/Files.h"
#include "machine/TestMachine.h"
#include "palette/ClassTable.h"

namespace {

const CString file = u"C:\\a.xml";

struct XmlTest : testing::Test {
    std::string saved() {
        document.save(file);
        return *readWholeFile(file);
    }

    TestMachine machine;
    XmlDocument document = XmlDocument::create();
};

template <class Work>
HRESULT errorOf(Work&& work) {
    try {
        work();
    } catch (const _com_error& error) {
        return error.Error();
    }
    return S_OK;
}

}  // namespace

TEST_F(XmlTest, SavingPreservesUnknownContent) {
    const std::string text =
        "<?xml version=\"1.0\" encoding=\"UTF-8\"?>\n<!DOCTYPE a>\n<!--first-->\n<a b=\"1\" a=\"2\">\n  <?do it?>\n"
        "  <unknown>\n    <deep />\n  </unknown>\n  <text> two\r\nlines </text>\n  <![CDATA[<x>]]></a>\n";
    ASSERT_TRUE(document.loadText(text));
    const std::string before = saved();
    EXPECT_EQ(document.selectSingleNode(u"/a/text").text(), u" two\r\nlines ");
    document.selectSingleNode(u"//text").setText(u"new");

    std::string expected = before;
    expected.replace(expected.find(" two\r\nlines "), 12, "new");
    EXPECT_EQ(saved(), expected);
    for (const char* kept :
         {"<?xml", "<!DOCTYPE a>", "<!--first-->", "b=\"1\" a=\"2\"", "<?do it?>", "<deep />", "<![CDATA[<x>]]>"})
        EXPECT_NE(expected.find(kept), std::string::npos) << kept;
}

TEST_F(XmlTest, FindsNodesInDocumentOrder) {
    ASSERT_TRUE(
        document.loadText("<r><Shortcuts><Shortcut name='1' empty=''/><Shortcuts><Shortcut name='2'/></Shortcuts>"
                          "<Shortcut name='3'/></Shortcuts></r>"));
    CString names;
    for (const XmlNode& node : document.selectNodes(u"//Shortcuts/Shortcut")) names += readXmlText(node, u"name");
    EXPECT_EQ(names, u"123");

    const XmlNode first = document.selectSingleNode(u"//Shortcut");
    EXPECT_EQ(first.selectSingleNode(u"./@name").text(), u"1");
    EXPECT_TRUE(first.selectSingleNode(u"./@empty"));
    EXPECT_FALSE(first.selectSingleNode(u"./@missing"));
    EXPECT_EQ(first.getAttribute(u"missing")->vt, VT_NULL);
    EXPECT_FALSE(document.selectSingleNode(u"/r/None"));
    ASSERT_TRUE(document.loadText("<r><a/><a><b \xC3\xA4=\"1\"/></a><b/></r>"));
    EXPECT_EQ(document.selectSingleNode(u"r/a/b").attributeText(u"ä"), u"1") << "not below the first a";
    EXPECT_FALSE(document.selectSingleNode(u"a"));
    EXPECT_EQ(errorOf([&] { document.selectSingleNode(u"/r["); }), E_FAIL);
    EXPECT_EQ(errorOf([] { XmlNode().text(); }), E_POINTER);
    EXPECT_EQ(document.rootElement().parent().firstChild().name(), u"r");
}

TEST_F(XmlTest, TextIsRestoredExactly) {
    const CString text = u"\"'<&>\n\r\t\x1\u00E4\U0001F600]]>";
    XmlNode root = addXmlElement(document, document, u"root");
    root.setAttribute(u"text", text);
    addXmlElement(document, root, u"child").setText(text);
    document.save(file);
    ASSERT_TRUE(document.load(file));
    EXPECT_EQ(readXmlText(document.rootElement(), u"text"), text);
    EXPECT_EQ(document.rootElement().text(), text);
}

TEST_F(XmlTest, NodesRemainValidAfterTheirRemoval) {
    ASSERT_TRUE(document.loadText("<a><b><c>x</c></b></a>"));
    XmlNode c = document.selectSingleNode(u"//c"), a = document.rootElement();
    a.setText(u"");
    EXPECT_FALSE(document.selectSingleNode(u"//c"));
    EXPECT_EQ(saved(), "<a />\n");
    EXPECT_EQ(c.text(), u"x");
    EXPECT_TRUE(c.selectSingleNode(u"text()"));

    const XmlNode loose = document.createElement(u"loose");
    EXPECT_FALSE(loose.parent());
    EXPECT_FALSE(a.nextSibling());
    a.appendChild(c);
    EXPECT_EQ(errorOf([&] { c.appendChild(a); }), E_INVALIDARG) << "a node can't be moved into itself";
    EXPECT_EQ(saved(), "<a>\n  <c>x</c>\n</a>\n");

    ASSERT_TRUE(document.loadText("<other/>"));
    document = {};
    EXPECT_EQ(c.text(), u"x");
}

TEST_F(XmlTest, IgnoresExternalFilesAndExpandsNoCustomEntities) {
    ASSERT_TRUE(writeWholeFile(u"C:\\secret.txt", "secret"));
    ASSERT_TRUE(
        document.loadText("<!DOCTYPE a [<!ENTITY b \"1234567890\"><!ENTITY c \"&b;&b;\">"
                          "<!ENTITY d SYSTEM \"file:///secret.txt\">]><a>&c;&d;&amp;&#65;</a>"));
    EXPECT_EQ(document.rootElement().text(), u"&c;&d;&A");

    std::string deep;
    for (int i = 0; i < 100000; ++i) deep += "<a>";
    for (int i = 0; i < 100000; ++i) deep += "</a>";
    EXPECT_FALSE(document.loadText(deep));
    EXPECT_FALSE(document.firstChild());
    EXPECT_FALSE(document.load(u"C:\\missing.xml"));
    EXPECT_FALSE(document.loadText("<a><b></a>"));
}

TEST_F(XmlTest, LoadsAllEncodings) {
    const CString text = u"<?xml version=\"1.0\" encoding=\"UTF-16\"?><a>\u00E4</a>";
    for (const bool hasMark : {true, false}) {
        const CString marked = hasMark ? u"\uFEFF" + text : text;
        ASSERT_TRUE(document.loadText({reinterpret_cast<const char*>(marked.GetString()), marked.View().size() * 2}));
        EXPECT_EQ(document.rootElement().text(), u"\u00E4");
        EXPECT_EQ(saved(), "<?xml version=\"1.0\" encoding=\"UTF-8\"?>\n<a>\u00E4</a>\n");
    }
    for (const auto& [encoding, bytes, text] : {std::tuple{"windows-1252", "\xE4\x80", u"\u00E4\u20AC"},
                                                {"Windows-1250", "\xB9", u"\u0105"},
                                                {"shift_jis", "\x83\x5C", u"\u30BD"},
                                                {"ISO-8859-1", "\xE4", u"\u00E4"},
                                                {"utf-8", "\u00E4", u"\u00E4"},
                                                // These files don't have the encoding that they declare.
                                                {"windows-1252", "\u00E4", u"\u00E4"},
                                                {"UTF-16", "\u00E4", u"\u00E4"},
                                                {"UTF-16", "\xE4", u"\uFFFD"},
                                                {"unknown", "\u00E4", u"\u00E4"}}) {
        const std::string declaration = std::string("<?xml version=\"1.0\" encoding=\"") + encoding + "\"?>";
        ASSERT_TRUE(document.loadText(declaration + "<a>" + bytes + "</a>"));
        EXPECT_EQ(document.rootElement().text(), text) << encoding;
    }
}

TEST_F(XmlTest, FailuresThrowComErrors) {
    for (const char16_t* name : {u"", u"Left side", u"1a", u"-a", u"a<b"})
        EXPECT_EQ(errorOf([&] { document.createElement(name); }), E_INVALIDARG) << CString(name).GetLength();
    EXPECT_TRUE(document.createElement(u"\u00C4b-1.c"));
    EXPECT_EQ(errorOf([&] { document.save(u"C:\\missing\\a.xml"); }), E_FAIL);
    EXPECT_FALSE(exists(u"C:\\missing"));

    inFreshProcess([] {
        registerClass(xmlDocumentClassId, u"", [] { return static_cast<IUnknown*>(nullptr); });
        EXPECT_EQ(errorOf([] { XmlDocument::create(); }), E_OUTOFMEMORY);
    });
}

TEST_F(XmlTest, ReadsTypedAttributes) {
    ASSERT_TRUE(document.loadText("<a t='TRUE' n='-1' f='false' big='4294967295' id='-9000000000' bad='12a'/>"));
    const XmlNode a = document.rootElement();
    EXPECT_TRUE(readXmlBool(a, u"t") && readXmlBool(a, u"n"));
    EXPECT_FALSE(readXmlBool(a, u"f") || readXmlBool(a, u"bad") || readXmlBool(a, u"none"));
    EXPECT_EQ(readXmlInteger(a, u"big"), 4294967295u);
    EXPECT_EQ(readXmlSignedInteger(a, u"big"), 0);
    EXPECT_EQ(readXmlSignedInteger(a, u"n"), -1);
    EXPECT_EQ(readXmlInteger64(a, u"id"), -9000000000);
    EXPECT_EQ(readXmlInteger64(a, u"bad") + readXmlInteger64(a, u"none"), 0);
}
