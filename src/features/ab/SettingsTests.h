#pragma once

#include "features/ab/ABTest.h"

// Tests that set some of the game's settings by group.
namespace Korvath::Services::AB::Modifiers {

class AbstractSettingsTest : public ABTest {
public:
    void HandleEvent(ABEvent event, const Group& left) override;

protected:
    // Applies what the named group, or the default one, stands for. False when there is no such group.
    virtual bool Apply(std::string_view group) const = 0;
    void log(const std::string& message) const;

private:
    void Update(const Group& target) const;
    void SetDefaultSettings() const;
    void Modify(const Group& left, const Group& target) const;
};

// Whether a first start opens with the offers of privacy and premium.
class FirstLaunchPrivacyPremium : public AbstractSettingsTest {
public:
    std::string Name() const override { return "first_launch_privacy_premium"; }

protected:
    bool Apply(std::string_view group) const override;
};

// The hero with which a new player and the tutorial begin.
class InitialHeroSelection : public AbstractSettingsTest {
public:
    std::string Name() const override { return "initial_hero_select_2"; }

protected:
    bool Apply(std::string_view group) const override;
};

class FirstLaunchPrivacyPremiumComponent : public ABTestComponent {
public:
    std::unique_ptr<ABTest> GetTest() const override { return std::make_unique<FirstLaunchPrivacyPremium>(); }
};

class InitialHeroSelectionComponent : public ABTestComponent {
public:
    std::unique_ptr<ABTest> GetTest() const override { return std::make_unique<InitialHeroSelection>(); }
};

}  // namespace Korvath::Services::AB::Modifiers
