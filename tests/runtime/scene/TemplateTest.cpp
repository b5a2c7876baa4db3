/*
 * Checks that templates, records, texts and scenes are read from the test assets and become
 * objects with the right fields. Each component names its fields in describe(), and those names
 * serve as the keys in the assets and appear in the messages about mistakes. A Probe runs the
 * application for each test, and errors() reads its console, so a test can also demand that
 * nothing was reported. Scenes change only when the Probe takes a step.
 */
#include <gtest/gtest.h>

#include <algorithm>

#include "runtime/base/Error.h"
#include "runtime/base/Factory.h"
#include "runtime/scene/Fields.h"
#include "runtime/scene/Resources.h"
#include "runtime/scene/Scene.h"
#include "runtime/system/Probe.h"

namespace TemplateTests {

using namespace Runtime;

enum class Mood { Glad, Sad };
// The parameter has no name because only its type matters: it selects the table for Mood. The
// texts are also the choices listed when a value such as "Angry" fits none of them.
constexpr auto enumRows(Mood) { return std::to_array<EnumRow<Mood>>({{Mood::Glad, "Glad"}, {Mood::Sad, "Sad"}}); }

// Shared by all Frames in the order in which they are called, and therefore emptied before each
// test.
std::vector<std::string> calls;

struct Face {
    virtual ~Face() = default;
};

// Has Face as a second base, so that a reference to an interface can be tested besides one to a
// component. Turn is offered under its name with fields.call, which lets an asset bind an action
// to it.
struct Frame : Component, Face {
    Ref<SceneObject> card;
    int turns = 0;
    void Turn() { ++turns; }
    void describe(Fields& fields) override {
        fields.optional("card", card);
        fields.call("Turn", &Frame::Turn);
    }
    void onCreated() override { calls.push_back(object().name() + " created"); }
    void onEnabled() override { calls.push_back(object().name() + " enabled"); }
};

struct Mark {
    int at = 0;
    void describe(Fields& fields) { fields.value("at", at); }
};

struct Timing {
    float delay = 0;
    std::vector<Mark> marks;
    void describe(Fields& fields) {
        fields.value("delay", delay);
        fields.record("marks", marks);
    }
};

// Has one field for each kind of value the tests read. The defaults matter: title must still be
// "Joker" after a value of the wrong type, and untouched must stay 42. A missing frame is reported
// as required, because it is declared with ref.
struct Card : Component {
    std::string title = "Joker";
    int64_t number = 0;
    Mood mood = Mood::Glad;
    Vector2 size;
    Color tint;
    std::vector<float> weights;
    Ref<SceneObject> frame;
    std::vector<Ref<SceneObject>> pips;
    Ref<Face> face;
    Timing timing;
    const Template* spare = nullptr;
    std::vector<Action<>> onClick;
    int untouched = 42;

    void describe(Fields& fields) override {
        fields.value("title", title);
        fields.value("number", number);
        fields.value("mood", mood);
        fields.value("size", size);
        fields.value("tint", tint);
        fields.value("weights", weights);
        fields.ref("frame", frame);
        fields.optional("pips", pips);
        fields.ref("face", face);
        fields.record("timing", timing);
        fields.value("spare", spare);
        fields.value("onClick", onClick);
        fields.value("untouched", untouched);
    }
};

// Holds a template that is a piece of the same asset, which can be copied later, when the hand
// itself already exists.
struct Dealer : Component {
    const Template* source = nullptr;
    void describe(Fields& fields) override { fields.value("source", source); }
};

// No Component, so it is read directly by its type and has a describe() that overrides nothing.
struct PlainRecord {
    int number = 0;
    std::string title;
    float other = 1.5f;
    void describe(Fields& fields) {
        fields.value("number", number);
        fields.value("title", title);
        fields.value("other", other);
    }
};

class Templates : public testing::Test {
protected:
    void SetUp() override { calls.clear(); }

    static Options options() {
        Options options;
        options.assets = KORVATH_TEST_ASSETS;
        options.scene.clear();
        return options;
    }
    // Leaves out plain information, so warnings count as well. The texts come in the order of the
    // console.
    std::vector<std::string> errors() const {
        std::vector<std::string> texts;
        for (const Console::Entry& entry : probe.console())
            if (entry.kind != Console::Kind::Info) texts.push_back(entry.message);
        return texts;
    }

    // Constructed before SetUp runs, so whatever its start adds to calls is cleared before the
    // test begins.
    Probe probe{options()};
};

TEST_F(Templates, CopiesHaveAllFieldsAndPointIntoThemselves) {
    const Template& source = *Resources::objectTemplate("Cards/Card");
    SceneObject& first = copy(source);
    // The position counts in the world, although first is moved, turned and scaled. The copy also
    // stands unrotated in the world, although the template is turned by 90 degrees.
    SceneObject& second = copy(source, {.parent = &first, .position = Vector3{5, 6, 7}});
    EXPECT_EQ(errors(), std::vector<std::string>());

    EXPECT_EQ(first.name(), "Card");
    EXPECT_EQ(first.tag(), "card");
    EXPECT_EQ(first.localPosition(), (Vector3{1, 2, 3}));
    EXPECT_EQ(first.localScale(), (Vector3{2, 2, 2}));
    EXPECT_NEAR(first.localAngles().y, 90, 1e-3);
    EXPECT_LT(distance(second.position(), {5, 6, 7}), 1e-4);
    EXPECT_LT(second.angles().length(), 1e-2);

    // Both copies must pass the same checks. As each is compared with its own child, a reference
    // that led into the template or the other copy would fail.
    for (SceneObject* object : {&first, &second}) {
        const Card& card = *object->get<Card>();
        EXPECT_EQ(card.title, "Ace");
        EXPECT_EQ(card.number, 7);
        EXPECT_EQ(card.mood, Mood::Sad);
        EXPECT_EQ(card.size, (Vector2{1.5f, 2}));
        EXPECT_EQ(card.tint, (Color{1, 0.5f, 0, 1}));
        EXPECT_EQ(card.weights, (std::vector<float>{0.25f, 1}));
        EXPECT_EQ(card.timing.delay, 0.5f);
        ASSERT_EQ(card.timing.marks.size(), 2u);
        EXPECT_EQ(card.timing.marks[1].at, 2);
        EXPECT_EQ(card.untouched, 42);

        SceneObject* const frame = object->child("Frame");
        EXPECT_EQ(card.frame, frame);
        EXPECT_EQ(card.face, frame->get<Face>());
        ASSERT_EQ(card.pips.size(), 2u);
        EXPECT_EQ(card.pips[0], frame->child("Pip"));
        // A list may name the same object twice and keeps both entries.
        EXPECT_EQ(card.pips[0], card.pips[1]);
        EXPECT_EQ(frame->get<Frame>()->card, object);
        // The object's own flag and the component's flag are separate, and here both are off.
        EXPECT_FALSE(frame->activeSelf());
        EXPECT_FALSE(frame->get<Frame>()->enabled());
        EXPECT_EQ(copy(*card.spare).name(), "Pip");
        // The action reaches the frame although it is inactive and disabled. Each copy must count
        // exactly 1, so each action is bound to its own frame.
        card.onClick.front()();
        EXPECT_EQ(frame->get<Frame>()->turns, 1);
    }
}

TEST_F(Templates, UseAnotherTemplateAndChangeIt) {
    SceneObject& hand = copy(*Resources::objectTemplate("Cards/Hand"));
    EXPECT_EQ(errors(), std::vector<std::string>());
    ASSERT_EQ(hand.children().size(), 4u);
    const SceneObject& left = *hand.children()[0];
    const SceneObject& right = *hand.children()[1];

    EXPECT_EQ(left.name(), "Left");
    EXPECT_EQ(left.localPosition(), Vector3::ZERO);
    EXPECT_EQ(left.localScale(), (Vector3{2, 2, 2}));
    // Only the title is replaced: the number 7 still comes from the card that is used.
    EXPECT_EQ(left.get<Card>()->title, "King");
    EXPECT_EQ(left.get<Card>()->number, 7);
    EXPECT_EQ(left.get<Card>()->frame, hand.child("Table"));                  // "@/" of the file that changes it
    EXPECT_EQ(left.get<Card>()->pips[1], left.child("Frame")->child("Pip"));  // "@/" of the file that is used
    EXPECT_TRUE(left.child("Frame")->get<Frame>()->enabled());
    EXPECT_EQ(left.child("Frame")->localPosition().y, 9);
    EXPECT_TRUE(left.child("Shadow"));

    // The second card shows that the changes made for Left don't leak into the template both are
    // made from.
    EXPECT_EQ(right.name(), "Card");
    EXPECT_EQ(right.get<Card>()->title, "Ace");
    EXPECT_EQ(right.get<Card>()->frame, right.child("Frame"));
}

TEST_F(Templates, PiecesOfACopyPointToWhatStandsBesideThem) {
    const Template& source = *Resources::objectTemplate("Cards/Hand");
    const SceneObject& first = copy(source);
    const SceneObject& second = copy(source);
    for (const SceneObject* hand : {&second, &first}) {
        SceneObject* const table = hand->child("Table");
        // The piece is copied after its hand, yet its reference must lead to the table of that
        // hand. With two hands, a piece tied to the newest copy would be noticed.
        EXPECT_EQ(copy(*table->get<Dealer>()->source).get<Frame>()->card, table);
    }
}

TEST_F(Templates, SayOnceWhatIsWrong) {
    const Template& broken = *Resources::objectTemplate("Cards/Broken");
    // Fetching the template reports nothing yet: the mistakes come to light when it is copied.
    EXPECT_EQ(errors().size(), 0u);
    const SceneObject& object = copy(broken);
    // The second copy meets the same mistakes but must not add messages.
    copy(broken);
    auto found = errors();
    // The order of reporting doesn't matter here, so both lists are compared sorted. New entries
    // in expected must keep the byte order, in which "/" comes before ":" and capitals before
    // small letters.
    std::sort(found.begin(), found.end());
    const std::vector<std::string> expected = {
        R"(Cards/Broken: Broken/Child: use: There is no template "Cards/Missing".)",
        R"(Cards/Broken: Broken/Other: set: There is no component "Frame#TemplateTests.Card" to change.)",
        R"(Cards/Broken: Broken/Same: use: The template "Cards/Broken" uses itself.)",
        R"(Cards/Broken: Broken: TemplateTests.Card.face: "@" has no component TemplateTests.Face.)",
        R"(Cards/Broken: Broken: TemplateTests.Card.frame: It is required.)",
        R"(Cards/Broken: Broken: TemplateTests.Card.mood: Expected one of Glad Sad, not "Angry".)",
        R"(Cards/Broken: Broken: TemplateTests.Card.onClick: Nothing at "@Child#Fly" has such an operation.)",
        R"(Cards/Broken: Broken: TemplateTests.Card.pips: Expected a list, not "@Child".)",
        R"(Cards/Broken: Broken: TemplateTests.Card.timing.marks[0].at: Expected a whole number, not "x".)",
        R"(Cards/Broken: Broken: TemplateTests.Card.timing.marks[0].bt: There is no such field.)",
        R"(Cards/Broken: Broken: TemplateTests.Card.title: Expected a text, not a whole number.)",
        R"(Cards/Broken: Broken: TemplateTests.Card.wings: There is no such field.)",
        R"(Cards/Broken: Broken: TemplateTests.Nobody: There is no such component.)",
        R"(Cards/Broken: Broken: colour: An object has no such entry.)",
    };
    EXPECT_EQ(found, expected);
    // One mistake doesn't spoil the rest: all three children exist, even those whose template
    // couldn't be used, and wrong fields keep their defaults.
    EXPECT_EQ(object.children().size(), 3u);
    EXPECT_EQ(object.get<Card>()->title, "Joker");
    EXPECT_FALSE(object.get<Card>()->frame);
}

TEST_F(Templates, AreNoneWhenMissingOrNoTemplate) {
    EXPECT_EQ(Resources::objectTemplate("Cards/Missing"), nullptr);
    EXPECT_EQ(Resources::objectTemplate("Cards/Record"), nullptr);
    // A missing file and a record that is no template give null silently. The two requests after
    // this leave two messages.
    EXPECT_EQ(errors().size(), 0u);
    EXPECT_EQ(Resources::objectTemplate("Cards/Torn"), nullptr);
    EXPECT_EQ(Resources::objectTemplate("../assets/Cards/Card"), nullptr);
    ASSERT_EQ(errors().size(), 2u);
    EXPECT_TRUE(errors()[0].starts_with("Cards/Torn.json: ")) << errors()[0];
}

TEST_F(Templates, RecordsReadTheirFieldsFromAssets) {
    const auto record = Resources::asset<PlainRecord>("Cards/Record");
    ASSERT_TRUE(record);
    EXPECT_EQ(record->number, 3);
    EXPECT_EQ(record->title, "plain record");
    // The same as the default in PlainRecord.
    EXPECT_EQ(record->other, 1.5f);
    EXPECT_FALSE(Resources::asset<PlainRecord>("Cards/Missing"));
}

TEST_F(Templates, TextsComeSortedByPath) {
    using Texts = std::vector<std::pair<std::string, std::string>>;
    // Sorted by path, while the pairs hold only the bare names, which is why "c" can come before
    // "a". It isn't directly in Texts, as the last check shows.
    EXPECT_EQ(Resources::texts("Texts"), (Texts{{"c", "third\n"}, {"a", "second\n"}, {"b", "first\n"}}));
    EXPECT_EQ(Resources::texts("Nowhere"), Texts());
    EXPECT_EQ(Resources::text("Texts/b"), "first\n");
    EXPECT_EQ(Resources::text("Texts/c"), std::nullopt);
}

TEST_F(Templates, ScenesReplaceEachOther) {
    const Scene::Loading first = Scene::load("first");
    EXPECT_FALSE(first.done());
    // load() only asks for the scene. Until the next step does the work, progress stands at 0.9.
    EXPECT_FLOAT_EQ(first.progress(), 0.9f);
    probe.step();
    EXPECT_TRUE(first.done());
    EXPECT_EQ(Scene::current(), "first");
    // All objects are created before the first is enabled, so onEnabled can rely on the others
    // being there.
    EXPECT_EQ(calls, (std::vector<std::string>{"Keeper created", "Title created", "Keeper enabled", "Title enabled"}));
    const Ref<SceneObject> keeper = Scene::find("Keeper");
    const Ref<SceneObject> title = Scene::find("Title");
    EXPECT_EQ(title->get<Frame>()->card, keeper);

    const Scene::Loading dropped = Scene::load("first");
    // A second request before the step replaces the first, whose Loading never gets done. The old
    // scene lives on until the step.
    const Scene::Loading second = Scene::load("second");
    EXPECT_TRUE(title);
    probe.step();
    EXPECT_FALSE(dropped.done());
    EXPECT_TRUE(second.done());
    // The keeper outlasts the change of scene, while the title goes with its scene.
    EXPECT_TRUE(keeper);
    EXPECT_FALSE(title);
    EXPECT_TRUE(Scene::find("Menu"));
    EXPECT_EQ(Scene::find("Title"), nullptr);

    // Both fail at once, in load() itself, so the following step has nothing to change and the
    // current scene remains.
    EXPECT_THROW(Scene::load("nowhere"), KeyNotFoundError);
    EXPECT_THROW(Scene::load("torn"), FormatError);
    probe.step();
    EXPECT_EQ(Scene::current(), "second");
    EXPECT_EQ(errors(), std::vector<std::string>());
}

}  // namespace TemplateTests

// Registered by type, so that assets can name these components. An explicit instantiation must
// stand in a namespace around the template's own, so these lines can't move into TemplateTests.
template struct Runtime::Registered<TemplateTests::Frame>;
template struct Runtime::Registered<TemplateTests::Card>;
template struct Runtime::Registered<TemplateTests::Dealer>;
