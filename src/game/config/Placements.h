#pragma once

#include <array>
#include <cstdint>
#include <string>

#include "battle/CreatureTag.h"
#include "battle/MeshDescriptor.h"
#include "runtime/base/Vectors.h"

namespace Korvath::Scene {
class SceneObjectContainer;
}

namespace Korvath::Game::Config::Chapter::Json {

enum class JsonHpDifficulty : int32_t { easy = 1, normal, hard };  // 0: not given
constexpr auto enumRows(JsonHpDifficulty) {
    return std::to_array<Runtime::EnumRow<JsonHpDifficulty>>(
        {{JsonHpDifficulty::easy, "easy"}, {JsonHpDifficulty::normal, "normal"}, {JsonHpDifficulty::hard, "hard"}});
}

}  // namespace Korvath::Game::Config::Chapter::Json

namespace Korvath::Game::Config::Chapter {

// A place in cells of the scene's grid: x to the right, y towards the arena's lower edge.
struct RelativeVector2 {
    float x = 0, y = 0;

    float X() const { return x; }
    float Y() const { return y; }
    std::string ToString() const;
};

class RelativeVector2Extensions {
public:
    static constexpr float SIZE = 0.92f;

    static Runtime::Vector3 ToVector3(RelativeVector2 position,
                                      const ::Korvath::Scene::SceneObjectContainer& container);
    static Runtime::Vector2 CalcStartPoint(const ::Korvath::Scene::SceneObjectContainer& container);  // x and z
    static RelativeVector2 ToRelativeVector2(Runtime::Vector3 point,
                                             const ::Korvath::Scene::SceneObjectContainer& container);
};

// Who stands where: a creature by its id, or a neutral object by the name of its template.
struct CreatureInfo {
    RelativeVector2 position;
    Runtime::Vector3 rotation;  // angles in degrees
    int32_t monsterId = -1;
    std::string templateName;
    Model::Agents::CreatureTag tags{};
    Json::JsonHpDifficulty hpDifficulty{};

    std::string ToString() const;
};

// Which map piece lies where.
struct MeshInfo {
    Model::Agents::MeshDescriptor descriptor;
    RelativeVector2 position;
    Runtime::Vector3 rotation;  // angles in degrees

    std::string ToString() const;
};

}  // namespace Korvath::Game::Config::Chapter
