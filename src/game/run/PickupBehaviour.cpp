/*
 * Carries a pickup from its throw through lying still and flying to the hero until it is handed to
 * the PickupResolver and goes back to its pool. onFrame drives this with two flags, settled and
 * collected, and the flight goes on only while both are set. Consume ends the round and puts the
 * shared state back, so that the same object can be thrown again. Loot adds a picture and a fading
 * name, and its two setters decide what the resolver will credit.
 */
#include "game/run/PickupBehaviour.h"

#include <algorithm>
#include <string>
#include <utility>

#include "common/ObjectPool.h"
#include "data/Items.h"
#include "data/ResourceManager.h"
#include "game/run/GameContext.h"
#include "game/run/PickupResolver.h"
#include "game/run/SceneObjects.h"
#include "runtime/base/Factory.h"
#include "runtime/base/Random.h"
#include "runtime/base/Time.h"
#include "runtime/drawing/Renderer.h"
#include "runtime/physics/Body.h"
#include "runtime/physics/Collider.h"
#include "runtime/scene/Fields.h"
#include "runtime/scene/SceneObject.h"
#include "runtime/widgets/Localisation.h"
#include "services/GameRegister.h"
#include "windows/RarityHelper.h"
#include "windows/SupplyHelper.h"

namespace Korvath::Game::Behaviours {

using Runtime::Vector3;
using Runtime::Localisation::translate;

constexpr float NAME_TIME = 4;
constexpr float NAME_FADE = 0.5f;

// An enumerator added to PickupType has no text name here until it gets a row.
constexpr auto enumRows(PickupType) {
    return std::to_array<Runtime::EnumRow<PickupType>>(
        {{PickupType::Coin, "Coin"}, {PickupType::Health, "Health"}, {PickupType::Loot, "Loot"}});
}

void PickupBehaviour::describe(Runtime::Fields& fields) {
    fields.value("rotates", rotates);
    fields.value("lifetime", lifetime);
    fields.value("pickupType", pickupType);
}

void PickupBehaviour::onCreated() { rigidBody = object().get<Runtime::Body>(); }

// Leaves settled, collected and speed alone, so it relies on Reset, or on the defaults of a new
// object, for a fresh start. onCreated must have found the body before.
void PickupBehaviour::Throw(Vector3 position, Runtime::SceneObject& parent, int32_t itsValue) {
    using Runtime::Random::range;
    value = itsValue;
    object().setParent(&parent);
    object().setPosition(position.withY(1));
    rigidBody->velocity = {range(-MaxDeviation, MaxDeviation), range(MinThrowSpeed, MaxThrowSpeed),
                           range(-MaxDeviation, MaxDeviation)};
    if (rotates) object().setAngles({0, 0, static_cast<float>(Runtime::Random::whole(0, 180))});
}

void PickupBehaviour::CollectAt(float time) {
    collected = true;
    consumeTime = time;
}

void PickupBehaviour::onFrame() {
    // While the clock stands still, so does the turning.
    if (rotates && rigidBody->kinematic && Runtime::Time::delta() > 0)
        object().setLocalRotation(object().localRotation() * Runtime::Rotation::about(Vector3::FORWARD, RotationSpeed));
    if (!settled) {
        if (!rigidBody->resting()) return;
        SetSolid(false);
        settled = true;
        // A pickup collected in mid-air gets a new deadline from its landing: with a lifetime of
        // 1, landing at 12.5 gives 13.5. The old deadline may have passed by then, which would end
        // the flight on its first frame.
        if (collected) consumeTime = Runtime::Time::gameTime() + lifetime;
        return;
    }
    if (collected) FlyToHero();
}

// What lies or flies to the hero runs into nothing, and hundreds do.
void PickupBehaviour::SetSolid(bool solid) {
    rigidBody->kinematic = !solid;
    if (auto* shape = object().get<Runtime::Collider>()) shape->setEnabled(solid);
}

void PickupBehaviour::FlyToHero() {
    const auto& player = GameRegister::Get<GameContext>()->playerObject;
    if (!player) return;
    const float frame = Runtime::Time::delta();
    const Vector3 here = object().position();
    const Vector3 way = player->position() + CollectAdjustment - here;
    // Decided before the step, so the last move is still made. The deadline ends a flight that
    // doesn't reach the hero in time. The distance is compared as a square: a way of (0.6, 0, 0.6)
    // gives 0.72 and is near enough.
    const bool there = Runtime::Time::gameTime() > consumeTime || way.lengthSquared() < SqrConsumeDistance;
    object().setPosition(here + way.normalized() * (speed * frame));
    speed += std::min(MaxSpeed, frame * Acceleration);
    if (there) Consume();
}

void PickupBehaviour::Consume() {
    // The resolver must read the pickup before Reset, which sets value back to 1.
    if (auto* resolver = GameRegister::Get<GameContext>()->pickupResolver) resolver->Consume(*this);
    Reset();
    if (auto* pooled = object().get<::Korvath::Utils::PooledObject>())
        pooled->Return();
    else
        object().destroy();
}

// A pooled object is thrown again just as it was left. Without SetSolid(true) the next throw would
// start with a kinematic body and its collider off.
void PickupBehaviour::Reset() {
    if (auto* mesh = object().get<Runtime::MeshRenderer>()) mesh->setEnabled(true);
    SetSolid(true);
    settled = false;
    collected = false;
    value = 1;
    speed = InitialSpeed;
    consumeTime = 0;
}

void LootPickupBehaviour::describe(Runtime::Fields& fields) {
    PickupBehaviour::describe(fields);
    fields.ref("itemSprite", itemSprite);
    fields.ref("itemText", itemText);
    fields.value("showRarity", showRarity);
}

void LootPickupBehaviour::onLateFrame() {
    // Full for four seconds, then gone within half a second: with 0.25 left the alpha is 0.25 /
    // 0.5 = 0.5.
    itemText->color.a = std::clamp((nameEnd - Runtime::Time::gameTime()) / NAME_FADE, 0.0f, 1.0f);
    KeepNameInRoom();
}

// It is much wider than the thing, and a narrow window ends beside the room.
void LootPickupBehaviour::KeepNameInRoom() {
    const auto& walkArea = GameRegister::Get<Korvath::Scene::SceneObjects>()->walkArea;
    if (!walkArea) return;
    const Runtime::Bounds room = walkArea->bounds();
    // How far the name's middle may stand from the room's. A room 10 wide and a name 4 wide give
    // 3, so loot lying 4.5 from the centre has its name at 3. For a name wider than the room, 0
    // keeps the clamp's bounds in order and centres it.
    const float reach = std::max(0.0f, (room.size.x - itemText->bounds().size.x) / 2);
    Runtime::SceneObject& label = itemText->object();
    const Vector3 place = label.position();
    label.setPosition(
        {std::clamp(object().position().x, room.center.x - reach, room.center.x + reach), place.y, place.z});
}

void LootPickupBehaviour::SetCurrencyResource(::Korvath::Common::CurrencyType type, int32_t itsCount) {
    resource = &GameRegister::Get<Resources::ResourceManager>()->GetCurrencyResource(type);
    // Sends PickupResolver::TakeLoot on to the resource; a bonus type left from an earlier use
    // would win over it.
    bonusType = ::Korvath::Common::BonusType::INDEFINITE;
    count = itsCount;
    itemSprite->picture = resource->icon;
    std::string text = translate(resource->nameKey);
    // A count of 3 with a rarity reads "Name x3 (Rarity)"; a count of 1 shows no number, and a
    // scroll no rarity.
    if (count > 1) text += " x" + std::to_string(count);
    const bool isScroll = resource->category == ::Korvath::Common::CurrencyCategory::SCROLL;
    if (showRarity && !isScroll && !resource->rarityKey.empty())
        text += " (" + translate(resource->RarityNameKey()) + ")";
    itemText->color = GUI::Utils::RarityHelper::GetTextColor(resource->rarity);
    ShowName(std::move(text));
}

void LootPickupBehaviour::SetBonusType(::Korvath::Common::BonusType type, int32_t itsCount) {
    // Drops what an earlier use may have left, as the resolver goes by bonusType for this kind.
    resource = nullptr;
    bonusType = type;
    count = itsCount;
    itemSprite->picture =
        GameRegister::Get<Resources::ResourceManager>()->GetSprite(GUI::Utils::SupplyHelper::GetIconKey(type));
    ShowName(translate(Runtime::nameOf(type)) + (count >= 2 ? " x" + std::to_string(count) : ""));
}

// For a while: the thing may lie in the midst of a fight until that is won.
void LootPickupBehaviour::ShowName(std::string name) {
    itemText->text = std::move(name);
    nameEnd = Runtime::Time::gameTime() + NAME_TIME + NAME_FADE;
}

}  // namespace Korvath::Game::Behaviours

template struct Runtime::Registered<Korvath::Game::Behaviours::PickupBehaviour>;
template struct Runtime::Registered<Korvath::Game::Behaviours::LootPickupBehaviour>;
