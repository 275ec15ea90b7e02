/*
 * Checks that XmlNode finds elements and attributes by namespace, joins their text, and answers
 * malformed documents with an exception.
 */
#include "engine/services/xml.h"

#include <gtest/gtest.h>

namespace Engine {
namespace {

TEST(Xml, KnowsNamespacesAndLanguages) {
    const XmlNode document = XmlNode::Parse(R"(<?xml version="1.0"?><!DOCTYPE x SYSTEM "/etc/passwd">
        <d xmlns="urn:a" xmlns:b="urn:b"><group><unit id="1" b:id="2">
            <source xml:lang="en">Hold <g>the <i>line</i></g>!</source> <b:source/> <target>  </target>
        </unit></group><unit id="3"/></d>)");
    // Finds units at any depth, in the order of the document: first the one inside the group, then
    // the one beside it.
    const auto units = document.Descendants("urn:a", "unit");
    ASSERT_EQ(units.size(), 2u);
    EXPECT_EQ(*units[0]->Find("id"), "1");
    // An attribute without a prefix is in no namespace, not in the default one, so id and b:id are
    // different attributes.
    EXPECT_EQ(*units[0]->Find("id", "urn:b"), "2");
    EXPECT_EQ(units[1]->Find("id", "urn:b"), nullptr);
    const XmlNode* source = units[0]->Child("urn:a", "source");
    // The text of nested elements is joined in order, and b:source is passed over because it
    // belongs to urn:b.
    EXPECT_EQ(source->Text(), "Hold the line!");
    EXPECT_EQ(*source->Find("lang", XmlNode::XmlNamespace), "en");
    EXPECT_EQ(units[0]->Child("urn:a", "target")->Text(), "");
    EXPECT_EQ(units[0]->Child("urn:c", "source"), nullptr);
}

TEST(Xml, NamesTheLineOfAMistake) {
    try {
        XmlNode::Parse("<a>\n<b>\n</a>");
        FAIL();
    } catch (const std::exception& failure) {
        EXPECT_TRUE(std::string(failure.what()).starts_with("Line 3: ")) << failure.what();
    }
    EXPECT_ANY_THROW(XmlNode::Parse(""));
    EXPECT_ANY_THROW(XmlNode::Parse("<x:a/>"));
}

TEST(XmlFromStrangers, FailsWithoutCrashing) {
    // Well-formed, but 20,000 levels deep: it must be refused before the stack runs out.
    std::string deep;
    for (int i = 0; i < 20'000; ++i) deep += "<a>";
    for (int i = 0; i < 20'000; ++i) deep += "</a>";
    // Each E4 takes two bytes once it is UTF-8, so the text grows before the wrong closing tag is
    // met.
    const std::string latin = "<?xml version='1.0' encoding='ISO-8859-1'?><a>" + std::string(1000, '\xe4') + "</b>";
    for (const std::string& document : {deep, latin}) EXPECT_THROW(XmlNode::Parse(document), std::runtime_error);
}

}  // namespace
}  // namespace Engine
