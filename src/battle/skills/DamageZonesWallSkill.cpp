/*
 * Sends rows of zones across the arena, with gaps drawn once per attack so that they line up from
 * row to row. The attack lays the first row at once, and updates lay the others at a fixed delay
 * until the tiles run out or the skill halts. The running tile index ties the rows together.
 */
#include <algorithm>
#include <numeric>

#include "battle/skills/TargetedWeaponSkill.h"
#include "common/Compatibility.h"
#include "data/Enums.h"
#include "game/run/GameContext.h"
#include "game/run/LocalLevelRunner.h"

namespace Korvath::Model::Skills {

// A wall of zones that comes over the arena line by line, with the same gaps in each.
class DamageZonesWallSkill : public TargetedWeaponSkill {
public:
    static const CustomParams<DamageZonesWallSkill> PARAMS;

    DamageZonesWallSkill(const SkillDef& def, Creature& owner) : TargetedWeaponSkill(def, owner) {
        PARAMS.Read(def.customParams, *this);
    }

    void PerformAttack() override {
        TargetedWeaponSkill::PerformAttack();
        std::vector<int32_t> lines(Lines);
        std::iota(lines.begin(), lines.end(), 0);
        Quorvane::Common::Compatibility::shuffle(lines);
        // The tail of the shuffled numbers becomes the gaps: 3 free lines leave 7 zones in a full
        // row. The clamp to 9 keeps at least one line filled, whatever was configured.
        gaps.assign(lines.end() - std::clamp(freeLines, 0, Lines - 1), lines.end());
        moving = true;
        nextTile = 0;
        timeToLine = moveDelay;
        LayLine();
    }

    void Update(float dTime) override {
        TargetedWeaponSkill::Update(dTime);
        // Tested after the base update, so that a halt in there stops the wall at once.
        if (!moving) return;
        timeToLine -= dTime;
        if (timeToLine > 0) return;
        // Adding the delay keeps the overrun: with 0.2 and an update that ends at -0.05, the next
        // row comes after 0.15.
        timeToLine += moveDelay;
        LayLine();
    }

    void Halt() override {
        TargetedWeaponSkill::Halt();
        moving = false;
    }

private:
    static constexpr int32_t Lines = 10;

    void LayLine() {
        const auto& tiles = Stage().levelRunner->AllTiles();
        for (int32_t line = 0; line < Lines && nextTile < tiles.size(); ++line, ++nextTile) {
            if (std::ranges::find(gaps, line) != gaps.end()) continue;
            LayZone(prefabName, tiles[nextTile], SoundKey::Attack);
            PlaySound(SoundKey::AttackStart);
        }
    }

    std::string prefabName;
    int32_t freeLines = 3;
    float moveDelay = 0.2f;
    std::vector<int32_t> gaps;
    size_t nextTile = 0;
    float timeToLine = 0;
    bool moving = false;
};

const CustomParams<DamageZonesWallSkill> DamageZonesWallSkill::PARAMS{
    TargetedWeaponSkill::PARAMS,
    {{"prefabName", &DamageZonesWallSkill::prefabName},
     {"freeLines", &DamageZonesWallSkill::freeLines},
     {"moveDelay", &DamageZonesWallSkill::moveDelay}}};

}  // namespace Korvath::Model::Skills

template struct Korvath::Model::NamedClass<Korvath::Model::Skills::DamageZonesWallSkill>;
