/*
 * Turns a wheel to a chosen or random section and reports the reward there. Init deals shuffled
 * rewards to the sections and has to come before StartSpinning, which works out the final angle
 * and starts the tween. While the tween runs, onLateFrame measures the turn and plays the ticks;
 * at the end the target section is told that it was selected.
 */
#include "gui/battle/FortuneWheelBehaviour.h"

#include <utility>

#include "runtime/base/Error.h"
#include "runtime/base/Factory.h"
#include "runtime/base/Numbers.h"
#include "runtime/base/Random.h"
#include "runtime/motion/Tween.h"
#include "runtime/scene/Fields.h"
#include "runtime/scene/SceneObject.h"
#include "runtime/sound/Audio.h"
#include "runtime/widgets/Button.h"

namespace Korvath::GUI::Event::FortuneWheel {

namespace {

constexpr int32_t START_ANGLES = 5;  // it never starts at the sixth
constexpr int32_t TURN = 360;

// An angle that was set comes back a hair off.
int32_t WholeDegrees(float angle) { return Runtime::toInt(angle + 0.01f) % TURN; }

}  // namespace

void FortuneWheelBehaviour::describe(Runtime::Fields& fields) {
    fields.ref("wheel", wheel);
    fields.ref("startBtn", startBtn);
    fields.optional("secondaryBtn", secondaryBtn);
    fields.ref("sections", sections);
}

void FortuneWheelBehaviour::Init(Runtime::Action<const Reward&> onStopCallback, std::vector<Reward> rewards) {
    // More rewards than sections are fine: the shuffle below decides which of them are left out.
    if (rewards.size() < sections.size())
        throw Runtime::ArgumentError(
            Runtime::format("The wheel of fortune has {0} rewards for {1} sections.", rewards.size(), sections.size()));
    // A turn still under way would go on moving the wheel away from the angle set below.
    Runtime::killTweens(*wheel);
    spinning = false;
    wheel->setLocalAngles({0, 0, static_cast<float>(SECTION_WIDTH_ANGLE * Runtime::Random::whole(0, START_ANGLES))});
    Runtime::Random::shuffle(rewards);
    for (size_t i = 0; i < sections.size(); ++i) sections[i]->Init(onStopCallback, std::move(rewards[i]));
}

void FortuneWheelBehaviour::StartSpinning(WheelSectionItem* target) {
    toTick = SECTION_WIDTH_ANGLE;
    spinning = true;
    prevAngle = WholeDegrees(wheel->localAngles().z);
    const auto any = [&] {
        return sections[static_cast<size_t>(Runtime::Random::whole(0, static_cast<int32_t>(sections.size())))].get();
    };
    targetSection = target ? target : any();

    const int32_t toTop = WholeDegrees(targetSection->object().rotation().inverse().angles().z);
    constexpr int32_t REACH = SECTION_WIDTH_ANGLE / 2 - 1;  // never on the border of two
    const int32_t stop = Runtime::Random::whole(toTop - REACH, toTop + REACH);
    // The stop is measured from where the wheel stands, so its present angle is added. From 60, a
    // stop of 100 gives 100 + 60 + 2520 = 2680, which is seven full turns and 100 degrees further.
    const float angle = static_cast<float>(stop + prevAngle) + SPINS_COUNT * TURN;
    Runtime::turnTo(*wheel, {0, 0, angle}, SPINNING_DURATION)
        .ease(Runtime::Ease::OutQuart)
        .unscaled()
        .onComplete([this] {
            targetSection->SetSelected();
            spinning = false;
        })
        .play();
}

void FortuneWheelBehaviour::onLateFrame() {
    if (!spinning) return;
    const int32_t angle = WholeDegrees(wheel->localAngles().z);
    // Passing zero makes the angle drop: from 350 to 10 is 10 - 350 + 360 = 20 degrees.
    const int32_t turned = angle - prevAngle + (angle < prevAngle ? TURN : 0);
    if (turned == 0) return;
    toTick -= turned;
    prevAngle = angle;
    if (toTick >= 1) return;
    // Adding the width keeps the overshoot. With 10 degrees to go and 15 turned, the next tick is
    // due in 55, not 60.
    toTick += SECTION_WIDTH_ANGLE;
    Runtime::Audio::play("RouletteTick");
}

}  // namespace Korvath::GUI::Event::FortuneWheel

template struct Runtime::Registered<Korvath::GUI::Event::FortuneWheel::FortuneWheelBehaviour>;
