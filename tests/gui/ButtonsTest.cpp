/*
 * Checks that parts which stand out of their button, such as badges and captions, still lead a
 * touch to it. For each screen it goes there, switches the part and its button on and asks what
 * lies in front at four points of the part.
 */
#include "HomeSession.h"
#include "runtime/widgets/Pointer.h"
#include "runtime/widgets/Rectangle.h"

namespace {

using Screen = Korvath::GUI::Common::MainMenuScreenIndex;

struct Buttons : HomeSession {};

TEST_F(Buttons, AnswerAlsoWhereTheirPartsStandOut) {
    const std::string top = "Menu/Top/In/", left = "Menu/Tabs/Map/Content/Sides/Left/",
                      right = "Menu/Tabs/Map/Content/Sides/Right/",
                      chests = "Menu/Tabs/Bank/Content/List/Shelves/Chests/", slab = "Menu/Tabs/Talents/Content/Slab/";
    const std::vector<std::pair<Screen, std::vector<std::string>>> parts{
        {Screen::MAP,
         {top + "Energy/BehindBar", top + "Energy/More", top + "Coins/More", top + "Credits/More",
          left + "Rewards/Button/Badge", left + "Treasure/Caption", left + "Season/Track", right + "Offers/Time"}},
        {Screen::BANK, {chests + "Gold/Video/Button/BehindBadge", chests + "Gold/Key/BehindBadge"}},
        {Screen::TALENTS, {slab + "Attack/Name"}},
    };
    receive("KNIFE:1");  // or there are no chests yet
    for (const auto& [screen, paths] : parts) {
        menu().GoToScreen(screen, true);
        for (const std::string& path : paths) {
            Runtime::SceneObject& part = *probe->object(path);
            // The part's parent is taken for the button, so a path in the list has to name a
            // direct child of one.
            Runtime::SceneObject& button = *part.parent();
            button.setActive(true);
            part.setActive(true);
            probe->run(0.5f);
            const Runtime::Box2 place = Runtime::rectangle(part).pixels();
            // The points lie a tenth in from the edges: a part 50 wide is touched at 5 and at 45.
            for (const float across : {0.1f, 0.9f})
                for (const float up : {0.1f, 0.9f}) {
                    const auto* front =
                        Runtime::Touch::hit({place.x + place.width * across, place.y + place.height * up});
                    // What is in front need only lie below the button in the tree; it doesn't have
                    // to be the part itself.
                    EXPECT_TRUE(front && front->isBelow(button)) << path << " " << across << " " << up;
                }
        }
    }
}

}  // namespace
