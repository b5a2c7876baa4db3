/*
 * Shows numbers that rise and fade at one parent, each a text object taken from a pool. Init ties
 * the container to its parent and notifier; Show then runs Write, which fetches and dresses a
 * number, and StartTween, which places it and sets it moving. Between the two, BoxAt and
 * TakenBoxes tell where the number would lie and what room others fill. A finished number goes
 * back to the pool, and a frame counter that Write resets gives the whole container back to the
 * notifier.
 */
#include "battle/damage/DamageContainerBehaviour.h"

#include <algorithm>

#include "battle/damage/DamageNotifier.h"
#include "runtime/base/Factory.h"
#include "runtime/widgets/Graphic.h"
#include "runtime/widgets/WidgetTweens.h"

namespace Korvath::Damage {

namespace {

// The fade ends a second before the rise, so a number is already invisible when it is returned.
constexpr float RiseHeight = 100, RiseTime = 3, FadeTime = 2;

}  // namespace

void DamageContainerBehaviour::Init(Runtime::SceneObject& parent, DamageNotifier& notifier) {
    origParent = parent;
    // Remembered for onFrame, which puts it back when the container is returned, so that a later
    // Init does not start from a shifted place.
    origPos = object().localPosition();
    object().setParent(&parent, Runtime::Keep::Local);
    object().setChildIndex(0);
    damageNotifier = &notifier;
}

void DamageContainerBehaviour::Show(const std::string& value, const GUI::Popup::MessageColor& color,
                                    Runtime::Vector3 localPosition, float height) {
    if (Write(value, color, height)) StartTween(localPosition);
}

bool DamageContainerBehaviour::Write(const std::string& value, const GUI::Popup::MessageColor& color, float height) {
    // Comes before the pool is asked, so even a number that finds no text keeps the container here
    // for another full count.
    ResetReturnToPoolCounter();
    Runtime::SceneObject* number = damagePool->GetObject();
    // Becomes null when the pool has nothing to give, which makes StartTween, KillTween and Hide
    // do nothing.
    damage = number ? number->get<Runtime::Text>() : nullptr;
    if (!damage) return false;
    // Numbers live under the container's first child, and TakenBoxes looks for them there.
    number->setParent(object().children().front(), Runtime::Keep::Local);
    damage->setText(value);
    damage->setColor(color.GetColor());
    damage->setFontSize(height);
    // A number from the pool may still carry a rise or fade from its last use, which would move or
    // dim the new one.
    KillTween();
    return true;
}

// Who is hit beside the screen's edge has a whole number, too.
Runtime::Vector3 DamageContainerBehaviour::InsideWindow(Runtime::Vector3 localPosition) const {
    // With a half width of 400, a text 100 wide and an outline of 2 the reach is 348, so a number
    // at 390 is moved to 348. A text wider than the window gets a reach of 0 and stands in the
    // middle; a negative reach would give clamp crossed bounds.
    const float reach = std::max(0.0f, damageNotifier->HalfWidth() - damage->textSize().x / 2 - damage->outline);
    localPosition.x = std::clamp(localPosition.x, -reach, reach);
    return localPosition;
}

void DamageContainerBehaviour::StartTween(Runtime::Vector3 offset) {
    if (!damage) return;
    Runtime::SceneObject& number = damage->object();
    // The container's own place is added to the offset, just as in BoxAt, so the number starts
    // where its box was measured.
    const Runtime::Vector3 start = object().localPosition() + InsideWindow(offset);
    number.setLocalPosition({start.x, start.y, 0});
    // Axis 1 is the height; the number ends 100 above its start after 3 seconds, and the end of
    // this longer tween gives it back.
    Runtime::moveLocalAxis(number, 1, start.y + RiseHeight, RiseTime)
        .ease(Runtime::Ease::OutQuart)  // makes room for the next number at once
        .onComplete([shown = Utils::Borrowed(&number)]() mutable { shown.Return(); })
        .play();
    Runtime::fadeTo(*damage, 0, FadeTime).play();
}

void DamageContainerBehaviour::KillTween() {
    if (!damage) return;
    // The fade runs on the text and the rise on its object, so both must be stopped.
    Runtime::killTweens(*damage);
    Runtime::killTweens(damage->object());
}

void DamageContainerBehaviour::Hide() {
    // Stopped before it goes back, so that no old tween works on it while it lies in the pool.
    KillTween();
    if (damage) damagePool->ReturnObject(&damage->object());
}

void DamageContainerBehaviour::HideAll() { damagePool->ReturnAll(); }

// With the space that keeps two numbers on one line apart.
static Runtime::Box2 boxOf(const Runtime::Text& number, Runtime::Vector3 place) {
    // A quarter of the height is added to the width: a text 60 wide at size 40 takes 70. The box
    // is centred on the place.
    const float height = number.fontSize(), width = number.textSize().x + height / 4;
    return {place.x - width / 2, place.y - height / 2, width, height};
}

Runtime::Box2 DamageContainerBehaviour::BoxAt(Runtime::Vector3 localPosition) const {
    // Needs a Write that succeeded, because the size is read from the last number.
    return boxOf(*damage, object().localPosition() + InsideWindow(localPosition));
}

std::vector<Runtime::Box2> DamageContainerBehaviour::TakenBoxes() const {
    constexpr float FADED = 0.4f;
    constexpr size_t MOST = 60;  // nobody reads more at once, and hundreds would take long
    std::vector<Runtime::Box2> boxes;
    const auto numbers = object().children().front()->children();
    // Walks from the last child to the first, so the newest numbers are the ones kept when there
    // are more than 60.
    for (size_t i = numbers.size(); i-- > 0 && boxes.size() < MOST;) {
        const auto* number = numbers[i]->get<Runtime::Text>();
        // The number still looking for its place must not be in its own way.
        if (number == damage.get()) continue;
        if (number->alpha() < FADED) break;  // as are all that came before it
        boxes.push_back(boxOf(*number, numbers[i]->localPosition()));
    }
    return boxes;
}

void DamageContainerBehaviour::onFrame() {
    // Acts just once, on the 240th frame after the last reset. A counter that starts at 0 goes
    // below it and does nothing until Write or a direct reset sets it again.
    if (--returnToPoolFrameCounter != 0) return;
    damageNotifier->ReturnContainer(*this);
    object().setLocalPosition(origPos);
}

}  // namespace Korvath::Damage

// An explicit instantiation brings the template's static members into being for this class, though
// nothing here uses them by name.
template struct Runtime::Registered<Korvath::Damage::DamageContainerBehaviour>;
