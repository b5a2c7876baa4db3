#pragma once

#include <functional>

#include "features/Tables.h"
#include "features/dao/AbstractDao.h"
#include "protocol/Profile.h"

namespace Korvath::Model {
class UserProfile;
}

namespace Korvath::Dao {

// Makes the live profile and keeps it on disk, in two rows: what the server last sent, on which the next check-in
// builds, and the profile as it is.
class UserProfileDao
    : public AbstractDao<UserProfileHeader, Generated::Korvath::Messages::Structures::UserProfileStructure> {
public:
    using UserProfileStructure = Generated::Korvath::Messages::Structures::UserProfileStructure;
    using Item = Shared<Generated::Korvath::Model::EquipmentItem>;
    using HeroWeaponFactory = std::function<Item(int32_t heroId)>;

    UserProfileDao();

    const char* TableName() const override { return "profile.db"; }
    void Load() override;
    void Persist() override;
    void Wipe(bool persist) override;

    // Which heroes every player owns, and what each begins with. No ids keep the old ones.
    void Init(std::vector<int32_t> heroIds, HeroWeaponFactory weaponFactory);
    // A fresh one; Load fills it with what is stored.
    std::shared_ptr<Model::UserProfile> CreateProfile();

    // The server's profile replaces the live one, except for the energy when that is still being spent here.
    void OnSync(const Shared<UserProfileStructure>& profileSync, bool syncEnergy);
    // What the server last sent.
    const Shared<UserProfileStructure>& LastSyncStruct() { return (*this)[0]; }

    void RestoreFromStructure(UserProfileStructure& source, bool restoreEnergy);
    Shared<UserProfileStructure> ConvertToStructure() const;
    static List<Item> NewEmptyEquipment();

private:
    void InitProfile();
    void AddInitialHero(int32_t heroId);
    void RestoreHeroes(UserProfileStructure& source);
    static void StripUnknownEquipment(List<Item>& slots, List<Item>& backpack);
    // Both rows are the live profile.
    void Rebuild(bool persist);

    Model::UserProfile* profile = nullptr;
    HeroWeaponFactory heroDefaultWeaponFactory;
    std::vector<int32_t> initialHeroIds{1, 2};
};

}  // namespace Korvath::Dao
