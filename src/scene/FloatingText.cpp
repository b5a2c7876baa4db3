/*
 * Turns hits, heals and notices into short texts that the damage notifier shows over one object.
 * For a hit, its element and whether it is critical choose colour and height; heals and the
 * translated words have fixed colours.
 */
#include "scene/FloatingText.h"

#include "battle/damage/DamageInstance.h"
#include "battle/damage/DamageNotifier.h"
#include "runtime/scene/SceneObject.h"
#include "runtime/widgets/Localisation.h"
#include "services/GameRegister.h"
#include "windows/MessageColor.h"

namespace Korvath::Game::Behaviours::Helpers {

using GUI::Popup::MessageColor;
using Model::Damage::DamageElement;
using Model::Damage::DamageInstance;
using Runtime::Localisation::translate;

// The element comes before the critical flag: a critical fire hit stays orange, and only hits
// whose element has no colour here turn red or white.
static const MessageColor& colorOf(const DamageInstance& hit) {
    switch (hit.element) {
        case DamageElement::Energy:
            return MessageColor::YellowBright;
        case DamageElement::Fire:
            return MessageColor::Orange;
        case DamageElement::Frost:
            return MessageColor::Blue;
        case DamageElement::Poison:
            return MessageColor::Purple;
        case DamageElement::Physical:
            break;
    }
    return hit.isCrit ? MessageColor::Red : MessageColor::White;
}

// Here the critical flag comes first, the other way round from colorOf: a critical fire hit
// appears at 70, a plain one at 40.
static float heightOf(const DamageInstance& hit) {
    if (hit.isCrit) return 70;
    const bool lasts = hit.element == DamageElement::Fire || hit.element == DamageElement::Poison;
    return lasts ? 40 : Korvath::Damage::DamageNotifier::USUAL_HEIGHT;
}

FloatingText::FloatingText(Runtime::SceneObject& object)
    : notifier(GameRegister::Get<Korvath::Damage::DamageNotifier>()), object(object) {}

void FloatingText::ShowDamageNumber(const DamageInstance& hit) const {
    // The sign is turned round, so a hit of 25 reads "-25", or "-25!" if it is critical.
    notifier->Show(*object, std::to_string(-hit.value) + (hit.isCrit ? "!" : ""), colorOf(hit), heightOf(hit));
}

void FloatingText::ShowHealNumber(int32_t value) const {
    notifier->Show(*object, "+" + std::to_string(value), MessageColor::Green);
}

void FloatingText::ShowMiss() const { notifier->Show(*object, translate("miss"), MessageColor::Gray); }

void FloatingText::ShowHeadstrike() const { notifier->Show(*object, translate("Headshot"), MessageColor::Red); }

void FloatingText::ShowNoAbilityTarget() const {
    notifier->Show(*object, translate("NoAbilityTarget"), MessageColor::Red);
}

}  // namespace Korvath::Game::Behaviours::Helpers
