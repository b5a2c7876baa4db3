#pragma once

#include <vector>

#include "gui/equipment/HeroCell.h"
#include "runtime/base/Names.h"

namespace Korvath::Utils {
class ObjectPool;
}

namespace Korvath::GUI::Equipment {

// A hero of the carousel: smaller and paler the further he is from the middle.
class ScrollHeroCell : public HeroCell {
public:
    void Init(const HeroResource& hero, Runtime::SnappingView& view);

    void describe(Runtime::Fields& fields) override;
    void onCreated() override;
    void onLateFrame() override;

private:
    void SelectHero(const HeroResource& hero);
    void ScrollHere();

    std::vector<Runtime::Ref<Runtime::Graphic>> graphicElements;
    Runtime::Ref<Runtime::SnappingView> scrollView;
    float width = 0;
};

// The carousel above the hero: who comes to rest in the middle is chosen.
class HeroesScrollPanel : public Runtime::Component {
public:
    void Init();
    void ShowCurrentHero();

    void describe(Runtime::Fields& fields) override;

private:
    void OnSelectionChanged();

    Runtime::Ref<::Korvath::Utils::ObjectPool> cellsPool;
    Runtime::Ref<Runtime::SnappingView> scrollView;
    Runtime::Ref<Runtime::SceneObject> cellsContainer;
    std::vector<Runtime::Ref<HeroCell>> cells;
};

}  // namespace Korvath::GUI::Equipment
