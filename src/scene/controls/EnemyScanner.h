#pragma once

#include <functional>
#include <vector>

#include "runtime/base/Vectors.h"
#include "runtime/scene/Component.h"

namespace Runtime {
class Template;
}
namespace Client::Engine {
class AgentBehaviour;
class CreatureBehaviour;
}  // namespace Client::Engine
namespace Drund::Agents {
class Hero;
}

namespace Korvath::Controls::Scan {

struct ScanRecord {
    static constexpr float DefaultRadius = 0.3f;

    explicit ScanRecord(Runtime::SceneObject& target);
    Runtime::Vector3 GetInteractionPoint() const;

    Runtime::Ref<Runtime::SceneObject> target;
    bool active = true;
    Runtime::Vector3 staticInteractionPoint;
    float radius = DefaultRadius;
    Runtime::Ref<::Client::Engine::CreatureBehaviour> bhvr;
};

// Chooses the nearest target in sight, twenty times a second.
class AbstractScanner : public Runtime::Component {
public:
    static constexpr float SqrAutotargetDistance = 4, ScanInterval = 0.05f;

    void AddScanTarget(::Client::Engine::AgentBehaviour& target);
    bool IsInScan(const Runtime::SceneObject& object) const;
    void RemoveScanTarget(const Runtime::SceneObject& object);
    void DisableScanTarget(const Runtime::SceneObject& object);
    bool HasSelected() const;
    const ScanRecord* GetSelected() const;  // null when its object is gone
    void SetTargetLocked(bool locked) { targetLocked = locked; }
    void SetActive(bool value);

    bool active = true;
    bool targetLocked = false;  // the hero is shooting at it

protected:
    virtual void Init();
    virtual void RegisterAllScanTargets() = 0;
    virtual bool IsScanTarget(const Runtime::SceneObject& object) const = 0;
    virtual bool ScanValidCheck(const ScanRecord&) const { return true; }
    virtual float GetSqrMaxDistance() const = 0;
    virtual void Select(const ScanRecord& record) = 0;
    virtual void RemoveSelection() = 0;
};

class EnemyScanner : public AbstractScanner {
public:
    static constexpr const char* EnemyTag = "Enemy";
    static constexpr const char* SelectionTemplate = "Prefabs/Gui/Selection/SelectionRed";
    static constexpr float RadiusModifier = 0.1f;

protected:
    void Init() override;
    void RegisterAllScanTargets() override;
    bool IsScanTarget(const Runtime::SceneObject& object) const override;
    bool ScanValidCheck(const ScanRecord& record) const override;
    float GetSqrMaxDistance() const override { return 900; }
    void Select(const ScanRecord& record) override;
    void RemoveSelection() override;

private:
    const Runtime::Template* selectionTemplate = nullptr;
    Drund::Agents::Hero* hero = nullptr;
};

}  // namespace Korvath::Controls::Scan
