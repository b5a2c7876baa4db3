#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "data/ItemsNames.h"
#include "protocol/AwardsNames.h"
#include "protocol/ItemsNames.h"
#include "protocol/Values.h"
#include "runtime/base/Names.h"
#include "runtime/motion/Tween.h"
#include "windows/TweenableWindow.h"

namespace Korvath::Utils {
class ObjectPool;
}
namespace Korvath::GUI {
class ResourceCell;
}

namespace Korvath::GUI::Equipment {

class FusedItemFeatureCell;

// The special effect of a fused item.
class FusedItemAttributeCell : public Runtime::Component {
public:
    void describe(Runtime::Fields& fields) override;

    Runtime::Ref<Runtime::Rectangle> body;
    Runtime::Ref<Runtime::Text> attributeName, description;
};

// Three items became one: the new item, and row by row what it does better.
class FuseResultWindow : public Common::TweenableWindow<> {
public:
    using EquipmentItem = Generated::Korvath::Model::EquipmentItem;
    using Refund = List<Shared<Generated::Korvath::Messages::Structures::GenericAwardStructure>>;

    static constexpr float ELEMENTS_SHOW_SPEED = 0.3f;  // seconds for each step

    void Init();
    // The main item before and after, and the levels of all three.
    void Show(const Shared<EquipmentItem>& prevItem, const Shared<EquipmentItem>& nextItem,
              const std::vector<int32_t>& fusedLevels, int16_t resultLevel, const Refund& refund);
    void Hide();

    void describe(Runtime::Fields& fields) override;
    void onLateFrame() override;

private:
    using CurrencyResource = Resources::Items::Currency::CurrencyResource;

    void RebuildFeatures(const EquipmentItem& prevItem, const EquipmentItem& nextItem, const Refund& refund);
    void AddProperties(const EquipmentItem& prevItem, const EquipmentItem& nextItem);
    void TryAddFeature(float prevValue, float nextValue, std::string_view key, bool isPct);
    void AddAttribute(const std::string& text);
    void ReturnCells();
    float LayOut();  // how far the block with everything was lifted
    void BuildSequence(float lift, const Refund& refund);

    Runtime::Ref<Runtime::ClipAnimation> animationClip;  // the rows wait for its end
    Runtime::Ref<Runtime::SceneObject> resultGlow, closeCollider;
    Runtime::Ref<ResourceCell> resultCell, resultCellAnimated, beforeCell, afterCell;
    std::vector<Runtime::Ref<ResourceCell>> fusingCells;
    Runtime::Ref<Runtime::Text> itemName, itemRarity, closeText;
    Runtime::Ref<Runtime::Rectangle> finalStateContainer, bottomElements, featuresCellContainer;
    Runtime::Ref<::Korvath::Utils::ObjectPool> attributeCellsPool, featuresCellsPool;

    std::vector<Runtime::Ref<FusedItemFeatureCell>> featuresCells;
    std::vector<Runtime::Ref<FusedItemAttributeCell>> attributeCells;
    float bottomElementsDefaultPos = 0;
    bool isTweening = false;
    bool coversFuseMenu = false;
    Runtime::Series tweenSequence;
};

}  // namespace Korvath::GUI::Equipment
