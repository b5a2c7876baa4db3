/*
 * Parses the packed text columns of talents, abilities and stage rewards into lists and maps, and
 * holds small helpers for fortune wheel, sandbox, difficulty and test group rows. The Init methods
 * run once the raw columns are filled; lookups such as GetCurLevelParam then read only the parsed
 * result. Errors in the text are reported with the row's id or name, so that the faulty cell can
 * be found in the sheet.
 */
#include "data/Progress.h"

#include <algorithm>
#include <limits>

#include "data/DesignText.h"
#include "protocol/Handshake.h"
#include "runtime/base/Console.h"
#include "runtime/base/Text.h"

using namespace Generated::Korvath::Common;
using Generated::Korvath::Messages::Structures::GenericAwardStructure;

namespace Korvath::Resources {

void TalentResource::Init() {
    // The leading 0 fills index 0, so a level can serve directly as the index. "0.1,0.2" gives {0,
    // 0.1, 0.2}, where levels 1 and 2 exist and level 3 does not.
    levelUpgrades = {0};
    for (const std::string_view piece : Runtime::split(levelUpgradesParams, ','))
        levelUpgrades.push_back(readReal(piece, Runtime::format("talent {0}, levelUpgradesParams", id)));
}

bool TalentResource::HasLevel(int32_t level) const {
    return level > 0 && static_cast<size_t>(level) < levelUpgrades.size();
}

// A level without an entry yields NaN. NaN compares unequal even to itself, so callers must test
// with HasLevel or isnan.
float TalentResource::GetCurLevelParam(int32_t level) const {
    return HasLevel(level) ? levelUpgrades[static_cast<size_t>(level)] : std::numeric_limits<float>::quiet_NaN();
}

const std::vector<std::string> AbilityResource::NO_NPCS;

// An id without a named ability type is logged and ends the work here, with the lists and values
// left unparsed. A name that differs from the expected one is only logged, because the id decides
// the type.
void AbilityResource::Init() {
    const std::string_view expected = Runtime::nameOf(static_cast<Model::Abilities::AbilityType>(id));
    if (expected.empty()) {
        Runtime::Console::error("AbilityType [{0}:{1}] is not defined!", id, name);
        return;
    }
    abilityType = static_cast<Model::Abilities::AbilityType>(id);
    if (name != expected)
        Runtime::Console::error("Incorrect ability name for id {0}: expected {1}, but got {2}", id, expected, name);
    requiredNPCs = ParseNPCList(requiredNPC);
    allowedForNPCs = ParseNPCList(allowedForNPC);
    // Emptied first, since the loop appends and a second Init would otherwise double the ids.
    heroIds.clear();
    if (!heroIdsStr.empty())
        for (const std::string_view piece : Runtime::split(Runtime::trim(heroIdsStr), ','))
            heroIds.push_back(readWhole(piece, name + ", heroIdsStr"));
    InitValues();
}

// The number of pieces picks the form: "5" goes into value, while "damage:3,radius:2" fills values
// with two named numbers. A text without a comma is read as a plain number, even if it contains a
// colon.
void AbilityResource::InitValues() {
    const std::string place = name + ", valueStr";
    const auto pieces = Runtime::split(Runtime::trim(valueStr), ',');
    if (pieces.size() == 1) {
        value = readReal(pieces[0], place);
        return;
    }
    values.clear();
    for (const std::string_view piece : pieces) {
        const auto pair = Runtime::split(Runtime::trim(piece), ':');
        if (pair.size() < 2) throwUnreadable(place, "a name, a colon and a number", piece);
        const std::string key(pair[0]);
        // A repeated name throws before set could overwrite the earlier number.
        if (values.contains(key)) throw Runtime::ArgumentError(place + ": \"" + key + "\" stands there twice.");
        values.set(key, readReal(pair[1], place));
    }
}

std::vector<std::string> AbilityResource::ParseNPCList(const Text& text) { return splitList(text, ",;"); }

// Appends to awards without emptying it, so the caller must do that first. With credits 100,
// energy 0 and "COINS:5", the result is CREDITS 100 followed by COINS 5.
void StageRewardResource::Init() {
    const auto add = [this](AwardKindEnum kind, int32_t count) {
        auto award = makeShared<GenericAwardStructure>();
        award->awardKind = kind;
        award->count = count;
        awards.push_back(std::move(award));
    };
    if (credits > 0) add(AwardKindEnum::CREDITS, credits);
    if (energy > 0) add(AwardKindEnum::ENERGY, energy);
    const std::string place = Runtime::format("stage reward {0}, bonusesStr", id);
    for (const std::string& piece : splitList(bonusesStr, ",;")) {
        const auto pair = Runtime::split(piece, ':');
        if (pair.size() < 2) throwUnreadable(place, "an award kind, a colon and a count", piece);
        add(readName<AwardKindEnum>(pair[0], place, {.numbersToo = true}), readWhole(pair[1], place));
    }
}

Shared<FortuneWheelResource> FortuneWheelResource::Clone() const { return makeShared<FortuneWheelResource>(*this); }

// Both the count and the kind must agree. Only credits and coins can match; an award of another
// kind gives false even when the count is equal.
bool FortuneWheelResource::IsSameReward(const GenericAwardStructure& award) const {
    using Services::FortuneWheelReward;
    return award.count == value &&
           ((award.awardKind == AwardKindEnum::CREDITS && rewardType == FortuneWheelReward::Credits) ||
            (award.awardKind == AwardKindEnum::COINS && rewardType == FortuneWheelReward::Coins));
}

Shared<SandboxSettingsResource> SandboxSettingsResource::FromStructure(
    const Generated::Korvath::Resources::SandboxSettingsResource& source) {
    auto row = makeShared<SandboxSettingsResource>();
    row->chapter = source.chapter;
    row->sinceStageProgress = source.sinceStageProgress;
    row->enemyInitialHpDelta = source.enemyInitialHpDelta;
    row->enemyInitialDamageDelta = source.enemyInitialDamageDelta;
    row->enemyInitialAttackSpeedDelta = source.enemyInitialAttackSpeedDelta;
    row->enemyInitialMissileSpeedDelta = source.enemyInitialMissileSpeedDelta;
    return row;
}

std::string ChapterDifficultyResource::ToString() const { return "{chapter=" + Runtime::toText(chapter) + "}"; }

// Ignores case and returns the position of the first match, or -1 when no group has the name.
int32_t ABTestResource::IndexOfGroup(std::string_view name) const {
    const auto found =
        std::ranges::find_if(groups, [&](const auto& group) { return Runtime::equalsCaseBlind(group, name); });
    return found == groups.end() ? -1 : static_cast<int32_t>(found - groups.begin());
}

}  // namespace Korvath::Resources
