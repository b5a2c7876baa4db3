/*
 * Defines the boosters and the service that holds the active ones. The kinds with a number to
 * apply also implement a small ability interface, which is separate from IBooster. The service
 * builds its list from texts and finds boosters by ability, so callers needn't know the concrete
 * classes. A ratio has to be parsed before it is applied, which CreateBooster sees to.
 */
#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "runtime/base/Enum.h"

namespace Korvath::Common {

// Counted on from 1 to 4. Texts may carry these numbers, so a new type belongs at the end; one put
// in between would shift the meaning of those after it.
enum class BoosterType : int32_t { EXPERIENCE = 1, ENERGY_REGEN, GUARANTEED_EQUIP_DROP, DISABLE_ADS };
constexpr auto enumRows(BoosterType) {
    return std::to_array<Runtime::EnumRow<BoosterType>>({{BoosterType::EXPERIENCE, "EXPERIENCE"},
                                                         {BoosterType::ENERGY_REGEN, "ENERGY_REGEN"},
                                                         {BoosterType::GUARANTEED_EQUIP_DROP, "GUARANTEED_EQUIP_DROP"},
                                                         {BoosterType::DISABLE_ADS, "DISABLE_ADS"}});
}

// Made empty first and filled by Parse afterwards, which lets one table of makers without
// arguments serve for every type.
class IBooster {
public:
    virtual ~IBooster() = default;
    virtual BoosterType GetBoosterType() const = 0;
    virtual void Parse(std::string_view paramStr) = 0;
    virtual std::string ToString() const = 0;
};

namespace Boosters {

// What a booster can do. Callers ask for all that can.
class IVictoryExpBooster {
public:
    virtual ~IVictoryExpBooster() = default;
    virtual float IncreaseExperience(float origExp) const = 0;
};
// A period goes in and the shortened or lengthened one comes out, in the same unit.
class IEnergyRegenBooster {
public:
    virtual ~IEnergyRegenBooster() = default;
    virtual float ModifyEnergyRestorePeriod(float origPeriod) const = 0;
};

}  // namespace Boosters
}  // namespace Korvath::Common

namespace Korvath::Services::Boosters {

using Common::BoosterType;
using Common::IBooster;

class AbstractBooster : public IBooster {
protected:
    static float ParseFloat(std::string_view text);
    std::string WithRatio(float ratio) const;
};

class ExperienceBooster : public AbstractBooster, public Common::Boosters::IVictoryExpBooster {
public:
    BoosterType GetBoosterType() const override { return BoosterType::EXPERIENCE; }
    void Parse(std::string_view paramStr) override { boostRatio = ParseFloat(paramStr); }
    std::string ToString() const override { return WithRatio(boostRatio); }
    // A ratio of 1.5 turns 100 into 150. The ratio is a plain factor, so the 0 it has before Parse
    // would leave no experience at all.
    float IncreaseExperience(float origExp) const override { return boostRatio * origExp; }

private:
    float boostRatio = 0;
};

class EnergyRegenBooster : public AbstractBooster, public Common::Boosters::IEnergyRegenBooster {
public:
    BoosterType GetBoosterType() const override { return BoosterType::ENERGY_REGEN; }
    void Parse(std::string_view paramStr) override { boostRatio = ParseFloat(paramStr); }
    std::string ToString() const override { return WithRatio(boostRatio); }
    float ModifyEnergyRestorePeriod(float origPeriod) const override;

private:
    // Stays 0 until Parse, which ModifyEnergyRestorePeriod takes as no change.
    float boostRatio = 0;
};

// These two act by being there.
class GuaranteedEquipDropBooster : public AbstractBooster {
public:
    BoosterType GetBoosterType() const override { return BoosterType::GUARANTEED_EQUIP_DROP; }
    void Parse(std::string_view) override {}
    std::string ToString() const override;
};
class DisableAdsBooster : public AbstractBooster {
public:
    BoosterType GetBoosterType() const override { return BoosterType::DISABLE_ADS; }
    void Parse(std::string_view) override {}
    std::string ToString() const override;
};

// The boosters that are active now.
class BoosterService {
public:
    using Booster = std::shared_ptr<const IBooster>;

    // "EXPERIENCE:1.5". A text that is none raises.
    static std::shared_ptr<IBooster> CreateBooster(std::string_view boosterStr);
    // The whole list anew; a bad text raises and changes nothing.
    void SetActiveBoosters(const std::vector<std::string>& texts);

    const std::vector<Booster>& CollectBoosters() const { return active; }
    // T may be an ability or a concrete booster. The cast goes from IBooster across to the other
    // base, which works because both have virtual methods. The pointers don't own anything: use
    // them at once, as SetActiveBoosters may destroy what they point to.
    template <class T>
    std::vector<const T*> CollectBoosters() const {
        std::vector<const T*> found;
        for (const Booster& booster : active)
            if (const T* able = dynamic_cast<const T*>(booster.get())) found.push_back(able);
        return found;
    }
    template <class T>
    bool HasBooster() const {
        // Builds the whole list to answer, so a caller that needs the boosters anyway can collect
        // them once and check for emptiness.
        return !CollectBoosters<T>().empty();
    }

private:
    std::vector<Booster> active;
};

}  // namespace Korvath::Services::Boosters
