/*
 * Checks the XML reader against its own writer, malformed input and external entities. parseXml
 * yields a tree with text, attributes and source positions, which toXml turns back into text for a
 * second reading.
 */
#include "runtime/base/Xml.h"

#include <gtest/gtest.h>

#include "runtime/base/Error.h"

namespace {

using namespace Runtime;

TEST(Xml, ReadsWhatItWrites) {
    const XmlElement root = parseXml(
        "<?xml version=\"1.0\"?>\n<ArrayOfItem kind=\"a&amp;b\">\n  <Item>\n<Name>&lt;x&gt; "
        "<![CDATA[&y]]></Name></Item>\n"
        "  <Item/></ArrayOfItem>");
    ASSERT_EQ(root.children.size(), 2u);
    const XmlElement& name = root.children[0].children[0];
    EXPECT_EQ(name.text, "<x> &y");
    EXPECT_EQ(std::pair(name.line, name.column), std::pair(4, 2));
    EXPECT_EQ(std::pair(root.children[1].line, root.children[1].column), std::pair(5, 4));
    EXPECT_EQ(root.attributes[0].second, "a&b");

    const XmlElement again = parseXml(toXml(root));
    EXPECT_EQ(again.children[0].children[0].text, "<x> &y");
    EXPECT_EQ(again.attributes, root.attributes);
}

TEST(Xml, RefusesMalformedText) {
    for (const char* text : {"", "<a>\n<b></a>", "<a", "text"}) EXPECT_THROW(parseXml(text), FormatError) << text;
    // This text is well formed and refused for its depth alone.
    std::string deep;
    for (int i = 0; i < 1000; ++i) deep += "<a>";
    for (int i = 0; i < 1000; ++i) deep += "</a>";
    EXPECT_THROW(parseXml(deep), FormatError);
}

TEST(Xml, LoadsNoExternalEntities) {
    const XmlElement root = parseXml("<!DOCTYPE a [<!ENTITY x SYSTEM \"file:///etc/passwd\">]><a>&x;</a>");
    // The reference stays in the text as it was written.
    EXPECT_EQ(root.text, "&x;");
}

}  // namespace
