/*
 * Declares the pickup with its flight settings and state, and the loot that builds on it. A round
 * goes from Throw to Collect or CollectAt, and onFrame does the rest up to Consume. The fields are
 * public because PickupResolver reads the type, value and loot contents, and PickupMaker the
 * lifetime.
 */
#pragma once

#include <string>

#include "data/ItemsNames.h"
#include "protocol/Enums.h"
#include "runtime/base/Names.h"
#include "runtime/base/Signal.h"
#include "runtime/base/Vectors.h"
#include "runtime/scene/Component.h"

namespace Korvath::Game::Behaviours {

enum class PickupType : int32_t { Coin, Health, Loot };

// Something for the hero to take: thrown, lying, then on its way to him.
class PickupBehaviour : public Runtime::Component {
public:
    static constexpr float MaxDeviation = 1.2f, MinThrowSpeed = 20, MaxThrowSpeed = 35, RotationSpeed = 1.0f,
                           DefaultLifetime = 1.0f, SqrConsumeDistance = 1.0f, InitialSpeed = 4.0f, Acceleration = 60,
                           MaxSpeed = 72;
    static constexpr Runtime::Vector3 CollectAdjustment{0, 1, 0};  // it flies to the hero's middle

    void Throw(Runtime::Vector3 position, Runtime::SceneObject& parent, int32_t itsValue);
    // Sets no deadline itself; for a pickup still in the air, onFrame sets one when it lands.
    void Collect() { collected = true; }
    // The time is a moment in game time, not a duration, and landing after this call replaces it.
    void CollectAt(float time);
    void Consume();

    void describe(Runtime::Fields& fields) override;
    void onCreated() override;
    void onFrame() override;

    Runtime::Ref<Runtime::Body> rigidBody;
    bool rotates = false;
    // The longest flight, in game time, before the pickup is consumed wherever it is.
    float lifetime = DefaultLifetime;
    PickupType pickupType = PickupType::Coin;
    // Changes together with SetSolid: settled means kinematic and without a working collider.
    bool settled = false;
    bool collected = false;
    int32_t value = 1;
    float speed = InitialSpeed;
    float consumeTime = 0;

private:
    void SetSolid(bool solid);
    void FlyToHero();
    void Reset();
};

// Holds either a resource or a bonus type, and each setter clears the other. The setters must run
// on every reuse, since Reset doesn't touch the loot's own fields.
class LootPickupBehaviour : public PickupBehaviour {
public:
    using CurrencyResource = Resources::Items::Currency::CurrencyResource;

    // Without this the loot would keep the base's Coin and be credited as money.
    LootPickupBehaviour() { pickupType = PickupType::Loot; }

    void SetCurrencyResource(::Korvath::Common::CurrencyType type, int32_t itsCount);
    void SetBonusType(::Korvath::Common::BonusType type, int32_t itsCount);

    void describe(Runtime::Fields& fields) override;
    void onLateFrame() override;

    Runtime::Ref<Runtime::PictureRenderer> itemSprite;
    Runtime::Ref<Runtime::WorldText> itemText;
    const CurrencyResource* resource = nullptr;
    ::Korvath::Common::BonusType bonusType = ::Korvath::Common::BonusType::INDEFINITE;
    int32_t count = 0;
    bool showRarity = true;

private:
    void ShowName(std::string name);
    void KeepNameInRoom();

    float nameEnd = 0;  // in game time
};

}  // namespace Korvath::Game::Behaviours
