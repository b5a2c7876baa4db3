/*
 * Boots the game straight into one chosen scene and keeps creatures there from running out of hit
 * points. onStarted launches EnterArena, a routine that prepares the register, loads the boot
 * scene, waits for the game to come up and then loads a renamed copy of the first chapter's scene.
 * onFrame runs independently of that routine and does nothing until a context with a hero exists.
 * The level field steers both: when it is set, a one-level chapter is registered and only the
 * hero's hit points are topped up.
 */
#include "app/SkillTrial.h"

#include "app/GdprService.h"
#include "battle/AiCreature.h"
#include "battle/Hero.h"
#include "battle/KorvathGame.h"
#include "data/Progress.h"
#include "data/ResourceManager.h"
#include "features/dao/SavePointDao.h"
#include "game/config/ConfigRepository.h"
#include "game/config/JsonChapterDef.h"
#include "game/config/JsonChapterHelper.h"
#include "game/run/GameContext.h"
#include "game/run/SceneLoader.h"
#include "gui/menu/MainMenu.h"
#include "runtime/base/Factory.h"
#include "runtime/scene/Fields.h"
#include "runtime/scene/Scene.h"
#include "runtime/system/Preferences.h"
#include "services/GameRegister.h"
#include "windows/AppMenu.h"
#include "windows/Intro.h"

namespace Korvath {

namespace {

using namespace Game::Config::Chapter::Json;

// Asks for stage 0, 1, 2 and so on until the chapter answers null, and takes the first level whose
// name matches. The result is a copy of the whole chapter in which only stageDefs is replaced, so
// its other settings carry over.
std::shared_ptr<const JsonChapterDef> ChapterOfOneLevel(const std::string& chapter, const std::string& name) {
    constexpr int32_t ENDLESS = 10'000;
    const auto whole = Game::Config::JsonChapterHelper::LoadChapterDef(chapter);
    for (int32_t stage = 0; const auto* range = whole->GetChapterStagesDef(stage); ++stage)
        for (const auto& level : range->Levels()) {
            // The cast is to a reference, so a level of another type throws std::bad_cast instead
            // of being passed over.
            if (dynamic_cast<const JsonChapterStageLevel&>(*level).name != name) continue;
            JsonChapterStageDef only;
            only.stageType = range->StageType();
            only.height = range->Height();
            only.levels = {level};
            // The only range is stretched to stage 10,000, so later stages find the same level
            // again.
            only.toStage = ENDLESS;
            auto chapterOfOne = std::make_shared<JsonChapterDef>(*whole);
            chapterOfOne->stageDefs = {only};
            return chapterOfOne;
        }
    throw Runtime::KeyNotFoundError(chapter + " has no level " + name + ".");
}

// A trial saves no run, and the one that the player left stays for his next start.
class NoSavePoint : public Dao::SavePointDao {
    void Load() override {}
    void Persist() override {}
    // Passes false on, whatever the caller asked for.
    void Wipe(bool) override { SavePointDao::Wipe(false); }
};

}  // namespace

SkillTrial::SkillTrial() = default;
SkillTrial::~SkillTrial() = default;

void SkillTrial::describe(Runtime::Fields& fields) {
    fields.value("scene", scene);
    fields.value("level", level);
}

void SkillTrial::onStarted() { Runtime::start(*this, EnterArena()); }

Runtime::Routine SkillTrial::EnterArena() {
    Runtime::Preferences::set(Services::GdprService::GdprServicePref, Services::GdprService::DontShowGdpr);
    // Must be in the register before the boot scene loads, so that it is there when the game
    // starts to look for a save point.
    GameRegister::Set<Dao::SavePointDao>(std::make_shared<NoSavePoint>());
    Runtime::Scene::load("boot");
    while (!GameRegister::Self()) co_await Runtime::nextFrame();
    constexpr int NEWCOMERS_OWN_START = 10;
    // Ten more frames go by once the register exists, before services are fetched from it.
    for (int frame = 0; frame < NEWCOMERS_OWN_START; ++frame) co_await Runtime::nextFrame();
    // The first chapter, but for its place and its monsters.
    arena = std::make_unique<Resources::SceneResource>(
        *GameRegister::Get<Resources::ResourceManager>()->GetChapterSceneByNumber(1));
    // Only the copy is renamed; the resource manager's description of chapter 1 keeps its names.
    // The copy lives in a member and so outlasts this routine.
    arena->sceneName = arena->cinematicSceneName = scene;
    // The scene's name serves as the chapter's name too, and the chapter has to be registered
    // before LoadScene runs.
    if (!level.empty())
        GameRegister::Get<Game::Config::ConfigRepository>()->AddChapterDef(scene, ChapterOfOneLevel(scene, level));
    GameRegister::Get<Scene::SceneLoader>()->LoadScene(*arena,
                                                       [](bool) { GameRegister::Get<GUI::Intro::Intro>()->Hide(); });
    GameRegister::Get<GUI::AppMenu>()->mainMenu->Hide();
}

// Hit points are topped up rather than frozen: a creature at 499,999 is reset with 1,000,000, one
// at 500,000 is left alone, and one at 0 stays dead.
void SkillTrial::onFrame() {
    constexpr int32_t PLENTY = 1'000'000;
    const auto* context = GameRegister::Find<Game::GameContext>();
    if (!context || !context->playerHero) return;
    const auto last = [](Drund::Agents::Creature& creature) {
        if (creature.hp.value > 0 && creature.hp.value < PLENTY / 2) creature.hp.Reset(PLENTY);
    };
    last(*context->playerHero);
    if (!level.empty()) return;
    for (auto* monster : context->currentGame->GetCreatures()) last(*monster);
}

}  // namespace Korvath

template struct Runtime::Registered<Korvath::SkillTrial>;
