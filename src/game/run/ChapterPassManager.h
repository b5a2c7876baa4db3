#pragma once

#include <cstdint>
#include <functional>
#include <string>
#include <vector>

namespace Korvath::Game::Config {
class IChapterDef;
class IChapterStagesDef;
}  // namespace Korvath::Game::Config
namespace Korvath::Model {
struct SceneData;
}
namespace Korvath::Scene {
struct ChapterStartParams;
}

namespace Korvath::Game::Utils {

// Start and tutorial stages don't count.
bool IsCounted(const Config::IChapterStagesDef& range);

// Whoever follows a run.
class IChapterPassListener {
public:
    virtual ~IChapterPassListener() = default;
    virtual void OnChapterStarted(Model::SceneData&, const Config::IChapterDef&,
                                  const ::Korvath::Scene::ChapterStartParams&) {}
    virtual void OnChapterResumed(int32_t, const Config::IChapterDef&) {}
    virtual void OnStageCleared(const Config::IChapterStagesDef&, int32_t /*stage*/,
                                const std::string& /*stageLevelName*/, float /*duration*/) {}
};

// Tells its listeners how a run goes. One that fails is reported and disturbs nobody.
class ChapterPassManager {
public:
    void AddListener(IChapterPassListener* listener) { listeners.push_back(listener); }
    void RemoveListener(IChapterPassListener* listener);

    void OnChapterStartOrRestore(Model::SceneData& sceneData, const Config::IChapterDef& chapterDef,
                                 const ::Korvath::Scene::ChapterStartParams& chapterStartParams);
    void OnStageCleared(const Config::IChapterStagesDef& stagesDef, int32_t stage, const std::string& stageLevelName,
                        float duration);

private:
    void ForEachListener(const std::function<void(IChapterPassListener&)>& call) const;

    std::vector<IChapterPassListener*> listeners;
};

}  // namespace Korvath::Game::Utils
