/*
 * Checks which widget hears a press, release, click or drag when fingers and the mouse touch
 * overlapping widgets. Small components append their object's name and a letter to the shared
 * string told, so a test compares the order of events as one line of text. The fixture stacks
 * back, then panel with leaf inside it, around the same point; back is a sibling of panel and not
 * its ancestor. Later tests cover swipes of a whole hand, clicks in a row on a spot whose widgets
 * change, and handlers that throw or destroy their own widget. Those on timing depend on how long
 * probe.run() lasts between taps.
 */
#include "runtime/widgets/Pointer.h"

#include <array>
#include <utility>

#include "WidgetTest.h"
#include "runtime/base/Time.h"
#include "runtime/drawing/Camera.h"
#include "runtime/widgets/Button.h"

using namespace Runtime;

namespace {

std::string told;  // what happened, one letter each

struct Clicks : Component, ClickHandler {
    void onPointerClick(Pointer&) override { told += object().name() + "c "; }
};
// Asks for a rest before it takes a click that may have been meant for something else. The field
// lets a test change how long that is while the widget lives.
struct CarefulClicks : Clicks {
    Rest asked = Rest::Short;
    Rest rest() const override { return asked; }
};
struct Shield : Component, ClickShield {};
struct Presses : Component, DownHandler, UpHandler {
    void onPointerDown(Pointer&) override { told += object().name() + "d "; }
    void onPointerUp(Pointer&) override { told += object().name() + "u "; }
};
// Notes when a drag is possible, begins and ends, but sums the deltas in way instead of writing
// them down, since their number depends on how the finger moved.
struct Drags : Component, DragHandler {
    Vector2 way;
    void onPotentialDrag(Pointer&) override { told += object().name() + "p "; }
    void onDragBegin(Pointer&) override { told += object().name() + "b "; }
    void onDrag(Pointer& pointer) override { way = way + pointer.delta; }
    void onDragEnd(Pointer&) override { told += object().name() + "e "; }
};

struct PointerTest : WidgetTest {
    SceneObject& screen = Scene::create("Gui");
    Canvas& canvas = screen.add<Canvas>();
    SceneObject& back = square("back", screen, {500, 500}, 400);
    SceneObject& panel = square("panel", screen, {500, 500}, 300);
    SceneObject& leaf = square("leaf", panel, {500, 500}, 100);

    // The string is shared by the whole process and outlives a test, so it starts empty here.
    PointerTest() { told.clear(); }
};

}  // namespace

TEST_F(PointerTest, TheFirstAncestorThatHandlesAnEventTakesIt) {
    back.add<Clicks>();
    back.add<Presses>();
    panel.add<Clicks>();
    tap({500, 500});
    // The leaf is hit but handles nothing, so the click climbs to its parent. The press finds no
    // handler on that way and is dropped, though back, lying behind, has one.
    EXPECT_EQ(told, "panelc ") << "nobody behind the panel hears of it";

    told.clear();
    leaf.add<Presses>();
    tap({500, 500});
    // Down and up stop at the leaf, yet the click still climbs past it to the panel.
    EXPECT_EQ(told, "leafd leafu panelc ") << "each kind of event goes its own way";

    told.clear();
    // With both images letting touches through, the hit itself falls to back, which then gets the
    // three events.
    leaf.get<Image>()->setCatchesTouches(false);
    panel.get<Image>()->setCatchesTouches(false);
    tap({500, 500});
    EXPECT_EQ(told, "backd backu backc ");

    told.clear();
    tap({900, 900});
    EXPECT_EQ(told, "");
}

TEST_F(PointerTest, ADragBeginsBeyondTheThresholdAndTakesTheClickAway) {
    back.add<Drags>();
    // The panel would cover back and take the press. The button becomes a child of back, so a drag
    // can climb from it.
    panel.destroy();
    SceneObject& button = square("button", back, {500, 500}, 100);
    button.add<Clicks>();
    button.add<Presses>();

    down(0, {500, 500});
    move(0, {510, 500});
    up(0, {510, 500});
    EXPECT_EQ(told, "buttond backp buttonu buttonc ") << "a finger is never quite still";

    told.clear();
    down(0, {500, 500});
    move(0, {510, 500});
    move(0, {520, 500});
    move(0, {540, 520});
    up(0, {500, 500});
    // The button is released before the drag begins and gets no click. The chance of a drag is
    // told right at the press, before any movement.
    EXPECT_EQ(told, "buttond backp buttonu backb backe ");
    // The release at the starting point counts as a last move of (-40, -20). The sum is zero only
    // if the stretch before the threshold is passed on as well.
    EXPECT_EQ(back.get<Drags>()->way, (Vector2{0, 0})) << "the deltas add up to the whole way";

    told.clear();
    Touch::setDragThreshold(0);
    down(0, {500, 500});
    move(0, {501, 500});
    up(0, {501, 500});
    // At a threshold of zero a single pixel is enough to begin the drag.
    EXPECT_EQ(told, "buttond backp buttonu backb backe ");
}

TEST_F(PointerTest, EachFingerKeepsWhatItWentDownOn) {
    SceneObject& other = square("other", screen, {900, 500}, 100);
    for (SceneObject* object : {&leaf, &other}) {
        object->add<Presses>();
        object->add<Clicks>();
    }
    down(0, {500, 500});
    down(1, {900, 500});
    move(0, {900, 500});
    up(1, {900, 500});
    up(0, {900, 500});
    // Finger 0 ends above other, but its release goes to the leaf where it began. Neither widget
    // gets a click from it, and finger 1 clicks other undisturbed.
    EXPECT_EQ(told, "leafd otherd otheru otherc leafu ") << "let go elsewhere it is no click";
}

TEST_F(PointerTest, AHandThatSwipesForTheDesktopClicksNowhere) {
    const std::array<Vector2, 4> at{{{100, 900}, {300, 900}, {500, 900}, {700, 900}}};
    for (const size_t i : {0u, 1u, 2u, 3u}) {
        SceneObject& button = square(std::array{"a", "b", "c", "d"}[i], screen, at[i], 100);
        button.add<Presses>();
        button.add<Clicks>();
    }
    const auto put = [&](std::initializer_list<int> fingers) {
        for (const int finger : fingers) down(finger, at[static_cast<size_t>(finger)]);
    };
    const auto lift = [&](std::initializer_list<int> fingers) {
        for (const int finger : fingers) up(finger, at[static_cast<size_t>(finger)]);
    };
    // Waits long enough for the last touches not to count with the next ones, then returns the
    // string and leaves it empty.
    const auto heard = [&] {
        probe.run(0.6f);
        return std::exchange(told, {});
    };

    put({0, 1, 2});
    // The third finger going down soon after the others turns them into a swipe: the three presses
    // are released at once, without clicks.
    EXPECT_EQ(told, "ad bd cd au bu cu ") << "nothing stays pressed";
    put({3});
    lift({0, 1, 2, 3});
    // A fourth finger joining the swipe gets its press and release but no click. Lifting the first
    // three adds nothing, as they were released before.
    EXPECT_EQ(heard(), "ad bd cd au bu cu dd du ");

    for (const int finger : {0, 1, 2}) tap(at[static_cast<size_t>(finger)]);
    // Three quick taps are no swipe, because no two fingers are down together.
    EXPECT_EQ(heard(), "ad au ac bd bu bc cd cu cc ") << "one after another";

    // Game time stands still here, yet the 0.6 seconds must still separate the third finger from
    // the first two. The gap therefore can't be measured in scaled time.
    Time::setScale(0);
    put({0, 1});
    probe.run(0.6f);
    put({2});
    lift({2, 0, 1});
    EXPECT_EQ(heard(), "ad bd cd cu cc au ac bu bc ") << "two thumbs that play, and one more finger";

    down(-1, at[3]);
    put({0, 1});
    lift({0, 1});
    up(-1, at[3]);
    // Three pointers are down, but pointer -1 is the mouse and doesn't count as a finger of the
    // hand.
    EXPECT_EQ(heard(), "dd ad bd au ac bu bc du dc ") << "one is the mouse";
}

TEST_F(PointerTest, AHandStillDragsWhatItHolds) {
    panel.destroy();
    back.add<Drags>();
    SceneObject& stick = square("stick", screen, {900, 900}, 100);
    stick.add<Presses>();
    stick.add<Drags>();
    SceneObject& other = square("other", screen, {100, 900}, 100);
    other.add<Presses>();
    SceneObject& window = square("window", screen, {100, 900}, 200);

    down(0, {100, 900});
    // The window covers other and handles nothing. Once it is gone, the finger still held there
    // presses what lay behind it.
    window.setActive(false);
    probe.step();
    EXPECT_EQ(told, "otherd ") << "he reached for what was behind";
    down(1, {900, 900});
    down(2, {500, 500});
    down(3, {100, 1500});
    move(1, {950, 900});
    move(2, {500, 600});
    // Four fingers are down and no release is told, so the presses stay and both drags begin. The
    // stick gets no release before its drag either, since press and drag belong to the same
    // object.
    EXPECT_EQ(told, "otherd stickd stickp backp stickb backb ");
    EXPECT_EQ(back.get<Drags>()->way, (Vector2{0, 100}));
}

TEST_F(PointerTest, AButtonThatIsClosedStillSwallowsTheTap) {
    panel.add<Clicks>();
    Button& button = leaf.add<Button>();
    button.setHandler({&button, [] { told += "pressed "; }});
    tap({500, 500});
    button.setInteractable(false);
    // A closed button still takes the click and does nothing with it, so the panel behind hears
    // nothing. Calling press() directly is ignored too.
    tap({500, 500});
    button.press();
    EXPECT_EQ(told, "pressed ");
    // Disabling the component is different from closing it: it no longer counts as a handler and
    // the click climbs on to the panel.
    button.setEnabled(false);
    tap({500, 500});
    EXPECT_EQ(told, "pressed panelc ") << "a switched-off component is none";
}

TEST_F(PointerTest, CanvasesSwitchDrawingAndTouchesSeparately) {
    leaf.add<Clicks>();
    Canvas& front = Scene::create("Front").add<Canvas>();
    square("cover", front.object(), {500, 500}, 50).add<Clicks>();
    tap({500, 500});
    front.setTouchable(false);
    tap({500, 500});
    front.setTouchable(true);
    front.setEnabled(false);
    tap({500, 500});
    front.setEnabled(true);
    canvas.setOrder(1);
    tap({500, 500});
    // The cover wins only the first tap. After that its canvas takes no touches, then isn't drawn,
    // and at last lies behind the canvas with the higher order.
    EXPECT_EQ(told, "coverc leafc leafc leafc ");
    EXPECT_TRUE(Input::pointerOverUi(-1) == false);
}

TEST_F(PointerTest, ClicksInARowMeanWhatLayThereAtFirst) {
    back.add<CarefulClicks>();
    panel.add<Clicks>();
    leaf.add<Shield>();
    // Rests, taps and returns what was heard of that tap alone, so the checks below read as a
    // pause and its outcome.
    const auto clickAfter = [&](float rest, Vector2 pixel = {500, 500}, int finger = 0) {
        probe.run(rest);
        tap(pixel, finger);
        return std::exchange(told, {});
    };
    leaf.setActive(false);
    clickAfter(1);
    panel.setActive(false);
    // The row began on the panel. Back asks for a rest, and 0.45 seconds are too short to end the
    // row.
    EXPECT_EQ(clickAfter(0.45f), "") << "it was meant for the panel";
    EXPECT_EQ(clickAfter(0.45f), "") << "and still is";
    EXPECT_EQ(clickAfter(0.1f, {500, 600}), "backc ") << "elsewhere";
    clickAfter(0.1f);
    // The click before this began a new row on back itself, so a quick one after it is welcome.
    EXPECT_EQ(clickAfter(0.45f), "backc ") << "he goes on with what he began";
    EXPECT_EQ(clickAfter(0.1f, {500, 500}, 1), "backc ") << "another finger";

    panel.setActive(true);
    clickAfter(1);
    leaf.setActive(true);
    clickAfter(0.45f);
    panel.setActive(false);
    // The panel was clicked 0.9 seconds ago, but the shield 0.45. The click on the shield kept the
    // row alive, and it still belongs to the panel.
    EXPECT_EQ(clickAfter(0.45f), "") << "a shield prolongs what he began";
    panel.setActive(true);
    clickAfter(1);
    panel.setActive(false);
    // Here the shield was clicked first after a full rest. That starts no row, so back takes a
    // click after only 0.1 seconds.
    EXPECT_EQ(clickAfter(0.1f), "backc ") << "but begins nothing";

    // Renewing makes back count as something new in the same place. Pauses of 0.45 and 0.7 seconds
    // don't end the old row, one of a second does.
    Touch::renew(back);
    for (const float rest : {0.45f, 0.7f}) EXPECT_EQ(clickAfter(rest), "") << "it was meant for what that did before";
    EXPECT_EQ(clickAfter(1), "backc ");

    back.setActive(false);
    clickAfter(1);
    back.setActive(true);
    EXPECT_EQ(clickAfter(0.45f), "") << "nothing lay there when he began";
    probe.run(0.4f);
    Input::Feed::pointerDown(0, {500, 500});
    // The clock shows 0.65 seconds since the last click, but 0.25 of them passed in one frame in
    // which nothing new could be seen.
    probe.step(0.25f);
    up(0, {500, 500});
    EXPECT_EQ(std::exchange(told, {}), "") << "a slow frame is no rest";
    // Back stayed in sight while its canvas took no touches, so the click that went nowhere was
    // still aimed at it.
    canvas.setTouchable(false);
    clickAfter(1);
    canvas.setTouchable(true);
    EXPECT_EQ(clickAfter(0.1f), "backc ") << "he saw it";

    SceneObject& eye = Scene::create("Camera");
    eye.setTag("MainCamera");
    eye.add<Camera>();
    SceneObject& bar = Scene::create("HealthBar");
    bar.setActive(false);
    bar.add<Canvas>().setInWorld(true);
    bar.get<Canvas>()->setTouchable(false);
    bar.setActive(true);
    back.setActive(false);
    clickAfter(1);
    back.setActive(true);
    // Unlike the canvas before, back was inactive and not to be seen. The bar's canvas takes no
    // touches either, but that mustn't be mistaken for back being there.
    EXPECT_EQ(clickAfter(0.1f), "") << "it never takes any, so it hid nothing";
    back.setActive(false);
    probe.run(1);
    Input::Feed::pointerDown(0, {500, 500});
    // The finger stays down for two seconds. The rest counts from its release, so the click 0.1
    // seconds later still belongs to the row.
    probe.run(2);
    up(0, {500, 500});
    back.setActive(true);
    EXPECT_EQ(clickAfter(0.1f), "") << "who holds on hasn't rested";

    leaf.setActive(false);
    panel.setActive(true);
    clickAfter(1);
    panel.setActive(false);
    // Ten clicks with 4 seconds of pauses between them are refused. Five more go unchecked, and
    // the sixteenth, after 6.4 seconds, must be taken: patience ends somewhere between.
    for (int click = 0; click < 10; ++click) EXPECT_EQ(clickAfter(0.4f), "");
    for (int click = 0; click < 5; ++click) clickAfter(0.4f);
    EXPECT_EQ(clickAfter(0.4f), "backc ") << "he insists";

    back.get<CarefulClicks>()->asked = Rest::Glance;
    panel.setActive(true);
    clickAfter(1);
    panel.setActive(false);
    // With a glance as its rest, back gives in much sooner: three clicks are refused and the
    // fourth, after 1.6 seconds of pauses, is taken.
    for (int click = 0; click < 3; ++click) EXPECT_EQ(clickAfter(0.4f), "");
    EXPECT_EQ(clickAfter(0.4f), "backc ") << "he has seen it by now";
}

TEST_F(PointerTest, AnExceptionEndsOnlyItsOwnHandler) {
    leaf.add<Button>().addHandler({&leaf, [] { throw std::runtime_error("broken"); }});
    // The second handler must run although the first one threw. The exception ends up as one
    // console entry.
    leaf.get<Button>()->addHandler({&leaf, [] { told += "second "; }});
    tap({500, 500});
    EXPECT_EQ(told, "second ");
    ASSERT_EQ(probe.console().size(), 1u);
    EXPECT_EQ(probe.console()[0].kind, Console::Kind::Exception);
    Console::clearEntries();
}

TEST_F(PointerTest, AWidgetMayDestroyItselfWhenPressed) {
    Button& button = leaf.add<Button>();
    button.addHandler({&button, [this] { leaf.destroy(); }});
    // This handler is bound to the button that the first one destroys, so it must be skipped
    // although the same press was already calling handlers.
    button.addHandler({&button, [] { told += "never "; }});
    tap({500, 500});
    EXPECT_EQ(told, "");
    EXPECT_FALSE(probe.object("Gui/panel/leaf"));
}

TEST_F(PointerTest, NothingIsTouchedBeyondAClippingEdge) {
    rectangle(panel).setClips(true);
    // The leaf now reaches from 600 to 700 and the panel ends at 650. A tap at 670 lies on the
    // leaf but beyond the edge, one at 630 is within both.
    leaf.setPosition({650, 500, 0});  // half of it sticks out
    leaf.add<Clicks>();
    tap({670, 500});
    EXPECT_EQ(told, "");
    tap({630, 500});
    EXPECT_EQ(told, "leafc ");
    EXPECT_TRUE(probe.visible("Gui/panel/leaf"));
    // From 750 to 850 nothing of it is left inside the panel, so it doesn't count as visible
    // either.
    leaf.setPosition({800, 500, 0});
    EXPECT_FALSE(probe.visible("Gui/panel/leaf"));
}
