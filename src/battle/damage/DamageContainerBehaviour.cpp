#include "battle/damage/DamageContainerBehaviour.h"

#include <algorithm>
#include <cmath>
#include <limits>

#include "battle/damage/DamageNotifier.h"
#include "runtime/base/Factory.h"
#include "runtime/widgets/Graphic.h"
#include "runtime/widgets/WidgetTweens.h"

namespace Korvath::Damage {

namespace {

constexpr float RiseHeight = 100, RiseTime = 3, FadeTime = 2;

}  // namespace

void DamageContainerBehaviour::Init(Runtime::SceneObject& parent, DamageNotifier& notifier) {
    origParent = parent;
    origPos = object().localPosition();
    object().setParent(&parent, Runtime::Keep::Local);
    object().setChildIndex(0);
    damageNotifier = &notifier;
}

void DamageContainerBehaviour::Show(const std::string& value, const GUI::Popup::MessageColor& color,
                                    Runtime::Vector3 localPosition, float height) {
    ResetReturnToPoolCounter();
    Runtime::SceneObject* number = damagePool->GetObject();
    damage = number ? number->get<Runtime::Text>() : nullptr;
    if (!damage) return;
    number->setParent(object().children().front(), Runtime::Keep::Local);
    damage->setText(value);
    damage->setColor(color.GetColor());
    damage->setFontSize(height);
    KillTween();
    // Who is hit beside the screen's edge has a whole number, too.
    const float reach = std::max(0.0f, damageNotifier->HalfWidth() - damage->textSize().x / 2 - damage->outline);
    localPosition.x = std::clamp(localPosition.x, -reach, reach);
    StartTween(localPosition);
}

void DamageContainerBehaviour::StartTween(Runtime::Vector3 offset) {
    if (!damage) return;
    Runtime::SceneObject& number = damage->object();
    const Runtime::Vector3 start = object().localPosition() + offset;
    number.setLocalPosition({start.x, start.y, 0});
    Runtime::moveLocalAxis(number, 1, start.y + RiseHeight, RiseTime)
        .ease(Runtime::Ease::OutQuart)  // makes room for the next number at once
        .onComplete([shown = Utils::Borrowed(&number)]() mutable { shown.Return(); })
        .play();
    Runtime::fadeTo(*damage, 0, FadeTime).play();
}

void DamageContainerBehaviour::KillTween() {
    if (!damage) return;
    Runtime::killTweens(*damage);
    Runtime::killTweens(damage->object());
}

void DamageContainerBehaviour::Hide() {
    KillTween();
    if (damage) damagePool->ReturnObject(&damage->object());
}

void DamageContainerBehaviour::HideAll() { damagePool->ReturnAll(); }

float DamageContainerBehaviour::RoomAt(Runtime::Vector3 localPosition) const {
    constexpr float FADED = 0.5f;
    float room = std::numeric_limits<float>::infinity();
    const Runtime::Vector3 place = object().localPosition() + localPosition;
    const auto numbers = object().children().front()->children();
    for (size_t i = numbers.size(); i-- > 0;) {  // the newest first: most others are farther
        const float gap = Gap(numbers[i]->localPosition(), place);
        if (gap < room && numbers[i]->get<Runtime::Text>()->alpha() >= FADED) room = gap;
    }
    return room;
}

float DamageContainerBehaviour::Gap(Runtime::Vector3 one, Runtime::Vector3 other) {
    return std::max(std::abs(one.x - other.x) / 2, std::abs(one.y - other.y));
}

void DamageContainerBehaviour::onFrame() {
    if (--returnToPoolFrameCounter != 0) return;
    damageNotifier->ReturnContainer(*this);
    object().setLocalPosition(origPos);
}

}  // namespace Korvath::Damage

template struct Runtime::Registered<Korvath::Damage::DamageContainerBehaviour>;
