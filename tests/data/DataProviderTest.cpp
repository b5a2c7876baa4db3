/*
 * Feeds short XML texts to the loader and the serializer and checks what comes out. The first two
 * tests go through a DataProvider, whose LoadXml puts rows into the sheet that belongs to its type
 * argument; the others call SerializeUtils directly. The last one compares the exact number of
 * console entries, so nothing else may be logged before it looks.
 */
#include "data/DataProvider.h"

#include <gtest/gtest.h>

#include "data/SerializeUtils.h"
#include "runtime/base/Console.h"

using namespace Korvath::Resources;

TEST(DataProvider, FillsTheSheetOfARecord) {
    DataProvider data;
    data.LoadXml<SceneResource>(
        "<ArrayOfSceneResource><SceneResource><id>2</id><stages>10</stages></SceneResource></ArrayOfSceneResource>");
    ASSERT_EQ(data.SceneResources.size(), 1u);
    EXPECT_EQ(data.SceneResources[0].stages, 10);
    EXPECT_EQ(data.SceneResources[0].sceneName, "") << "what the row leaves out keeps its first value";

    // No sheet has rows of this type, so the call must neither throw nor touch the row loaded
    // above.
    data.LoadXml<int>("<nothing/>");
    EXPECT_EQ(data.SceneResources.size(), 1u);
}

TEST(DataProvider, KeepsEnabledTestsOnly) {
    DataProvider data;
    data.LoadXml<ABTestResource>(
        "<ArrayOfABTestResource>"
        "<ABTestResource><name>a</name><enabled>true</enabled></ABTestResource>"
        "<ABTestResource><name>b</name></ABTestResource>"
        "<ABTestResource><name>c</name><enabled>true</enabled></ABTestResource>"
        "</ArrayOfABTestResource>");
    ASSERT_EQ(data.ABTestResources.size(), 2u);
    // Row b leaves out its flag, which counts as false, so c moves up to index 1.
    EXPECT_EQ(data.ABTestResources[1].name, "c");
}

TEST(SerializeUtils, WritesWhatItReads) {
    std::deque<Items::Currency::RingResource> rings(2);
    rings[0].id = 9000;
    rings[0].hpBonus = 2.5f;
    // The ampersand has to be escaped on the way out and restored on the way in, or the XML would
    // not parse.
    rings[0].nameKey = "Tom & Jerry";
    rings[1].category = Korvath::Common::CurrencyCategory::RING;
    const auto back =
        SerializeUtils::DeserializeFromString<Items::Currency::RingResource>(SerializeUtils::SerializeToString(rings));
    ASSERT_EQ(back.size(), 2u);
    EXPECT_EQ(back[0].ToString(), rings[0].ToString());
    EXPECT_EQ(back[1].ToString(), rings[1].ToString());
}

TEST(SerializeUtils, NamesTheRowAndFieldThatItCantRead) {
    try {
        SerializeUtils::DeserializeFromString<LevelExpResource>(
            "<ArrayOfLevelExpResource><LevelExpResource/>\n"
            "<LevelExpResource><experience>many</experience></LevelExpResource></ArrayOfLevelExpResource>");
        FAIL();
    } catch (const Runtime::Error& error) {
        // The bad row starts the second line of the text, and column 2 is the first letter of its
        // name, just behind the "<". Row and field stand only in the cause.
        EXPECT_EQ(error.message(), "There is an error in XML document (2, 2).");
        ASSERT_TRUE(error.cause());
        EXPECT_NE(Runtime::errorText(error).find("row 2, experience: expected a whole number"), std::string::npos)
            << Runtime::errorText(error);
    }
}

TEST(SerializeUtils, ReadsOnPastWhatItDoesntKnow) {
    const auto rows = SerializeUtils::DeserializeFromString<LevelExpResource>(
        "<ArrayOfLevelExpResource><LevelExpResource "
        "mood=\"good\"><colour>red</colour><level>3</level></LevelExpResource>"
        "</ArrayOfLevelExpResource>");
    ASSERT_EQ(rows.size(), 1u);
    EXPECT_EQ(rows[0].level, 3);
    const auto entries = Runtime::Console::entries();
    ASSERT_EQ(entries.size(), 7u);
    // The root tag takes 25 characters and the next "<" is the 26th, so 27 is where the row's name
    // starts, not the attribute.
    EXPECT_EQ(entries[0].message, "Unknown attribute! line: 1 pos: 27");
    EXPECT_EQ(entries[1].message, "Unknown Element");
    EXPECT_EQ(entries[2].message, "\tcolour red");
}
