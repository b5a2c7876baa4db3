/*
 * Builds the list of chapters for a player, with weaker creatures in his current chapter if he has
 * fallen there too often. The number of falls in a row gives a percentage, which is taken off the
 * health and damage curves of that one chapter. Nothing is stored: the ease is worked out anew
 * from the falls, so it ends when they do.
 */
#include "gameserver/Difficulty.h"

#include <algorithm>
#include <cmath>

#include "data/Progress.h"
#include "data/ResourceManager.h"
#include "gameserver/Gifts.h"
#include "gameserver/Runs.h"
#include "runtime/base/Json.h"

namespace GameServer {

using Generated::Korvath::Messages::Structures::SceneStructure;
using Korvath::Resources::SceneResource;
using Quorvane::Text;

namespace {

constexpr int32_t PATIENCE = 2;  // falls that change nothing
constexpr int32_t EASE = 10;     // per cent of health and damage that each further one takes away
constexpr int32_t GREATEST_EASE = 40;

// Two falls give 0, three give 10, and six give 40, where it stays however many follow.
int32_t easeFor(const Player& player) { return std::clamp((FallsInARow(player) - PATIENCE) * EASE, 0, GREATEST_EASE); }

// Takes a share of all that the creatures have: to a chapter's curve the game adds what it takes off for who tries
// again.
Text eased(const Text& curve, int32_t ease, int32_t added) {
    // The curve is JSON text: it is parsed, two of its numbers are lowered, and it is written out
    // again with its other fields.
    Runtime::Value settings = Runtime::parseJson(curve);
    const auto lower = [&](const char* name, int32_t more) {
        Runtime::Value& perCent = settings.toMap().at(name);
        const auto whole = static_cast<int32_t>(perCent.toWhole());
        perCent = whole - static_cast<int32_t>(std::lround((whole + more) * ease / 100.0));
    };
    // This number is per cent on top of a full 100, so the share must be taken of both. With
    // initial 20, added -10 and ease 20, the creatures have 110; 22 go off and -2 is sent. The
    // game's own -10 then leaves 88, which is 80 per cent of 110.
    lower("initial", 100 + added);
    // Growth has no 100 beneath it: 5 at an ease of 20 becomes 4.
    lower("growth", 0);
    return Runtime::toJson(settings);
}

// Fills a new structure, so that easing one player's chapter leaves the shared resource as it was.
Shared<SceneStructure> asDesigned(const SceneResource& scene) {
    const auto chapter = Quorvane::makeShared<SceneStructure>();
    chapter->chapterNumber = scene.chapterNumber;
    chapter->coinsPerMinute = scene.coinsPerMinute;
    chapter->expBonus = scene.expBonus;
    chapter->timeRewardBonusAllowed = scene.timeRewardBonusAllowed;
    chapter->enemyHpSettings = scene.enemyHpSettings;
    chapter->enemyDamageSettings = scene.enemyDamageSettings;
    chapter->enemyAttackSpeedSettings = scene.enemyAttackSpeedSettings;
    chapter->enemyMissileSpeedSettings = scene.enemyMissileSpeedSettings;
    chapter->coinDropSettings = scene.coinDropSettings;
    return chapter;
}

}  // namespace

bool IsEased(const Player& player) { return easeFor(player) > 0; }

std::vector<Shared<SceneStructure>> ChaptersFor(const Player& player) {
    const int32_t current = player.profile->currentChapter;
    const int32_t ease = easeFor(player);
    std::vector<Shared<SceneStructure>> chapters;
    for (const SceneResource* scene : resources().GetScenes()) {
        if (scene->chapterNumber == 0) continue;  // the menu
        const auto& chapter = chapters.emplace_back(asDesigned(*scene));
        if (scene->chapterNumber != current || ease == 0) continue;
        // What the game takes off by itself at this point of the chapter. There may be no such
        // settings, and then it is 0.
        const auto added = resources().GetSandboxSettings(current, player.profile->chapterProgress);
        chapter->enemyHpSettings = eased(scene->enemyHpSettings, ease, added ? added->enemyInitialHpDelta : 0);
        chapter->enemyDamageSettings =
            eased(scene->enemyDamageSettings, ease, added ? added->enemyInitialDamageDelta : 0);
    }
    return chapters;
}

}  // namespace GameServer
