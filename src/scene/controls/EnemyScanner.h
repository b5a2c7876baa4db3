#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <vector>

#include "runtime/base/Names.h"
#include "runtime/base/Vectors.h"
#include "runtime/scene/Component.h"

namespace Client::Engine {
class AgentBehaviour;
class CreatureBehaviour;
class HeroBehaviour;
}  // namespace Client::Engine

namespace Korvath::Controls::Scan {

struct ScanRecord {
    static constexpr float DefaultRadius = 0.3f;

    explicit ScanRecord(Runtime::SceneObject& target);
    Runtime::Vector3 GetInteractionPoint() const;  // on the ground; the first one once its object is gone

    Runtime::Ref<Runtime::SceneObject> target;
    bool active = true;
    Runtime::Vector3 staticInteractionPoint;
    float radius = DefaultRadius;
    Runtime::Ref<::Client::Engine::CreatureBehaviour> bhvr;
};

// Chooses the nearest target, twenty times a second, and would rather have one in sight.
class AbstractScanner : public Runtime::Component {
public:
    using Record = std::shared_ptr<ScanRecord>;  // the selection outlives its place in the list
    using Check = std::function<bool(const ScanRecord&)>;

    static constexpr float SqrAutotargetDistance = 4, ScanInterval = 0.05f;
    static constexpr float HiddenCost = 225;  // of a target out of sight, in squared units
    static constexpr uint8_t ScanGroups = 1;  // each scan looks at all targets
    static constexpr const char* SelectionCircleName = "SelectionCircle";

    void AddScanTarget(::Client::Engine::AgentBehaviour& target);
    bool IsInScan(const Runtime::SceneObject& object) const;
    void RemoveScanTarget(const Runtime::SceneObject& object);
    void DisableScanTarget(const Runtime::SceneObject& object);
    bool HasSelected() const;
    const ScanRecord* GetSelected() const;  // null when its object is gone
    void SetTargetLocked(bool locked) { targetLocked = locked; }
    void SetActive(bool value);
    Record GetNearestScanTarget(float maxSqrDistance, bool considerViewField, const Check& validCheck,
                                bool useGroups) const;
    void Scan();

    void onStarted() override { Init(); }
    void onDestroyed() override;

    bool active = true;
    bool targetLocked = false;  // the hero is shooting at it

protected:
    virtual void Init();
    virtual void RegisterAllScanTargets() = 0;
    virtual bool IsScanTarget(const Runtime::SceneObject& object) const = 0;
    virtual bool ScanValidCheck(const ScanRecord&) const { return true; }
    virtual bool IsInReach(const ScanRecord&) const { return false; }  // also past what hides it
    virtual float GetSqrMaxDistance() const = 0;
    virtual void Select(const Record& record) = 0;
    virtual void RemoveSelection() = 0;

    void ShowSelectionCircle(const Runtime::Template& source, Runtime::Vector3 offset, float radiusModifier);
    void HideSelectionCircle();

    std::vector<Record> scanTargets;
    Record selected;
    uint8_t tickCounter = 0;  // while it isn't 0, groups are left out but for the selected target

private:
    void SelectNearestScanTarget();
    void ClearInactive();
    bool IsInSight(const ScanRecord& record, Runtime::Vector3 way, const Runtime::Physics::Sight& sight) const;
    bool IsInViewField(Runtime::Vector3 way) const;

    Runtime::Ref<Runtime::SceneObject> selection;
};

// The hero's aim: whoever stands nearest wears the circle.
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
    bool IsInReach(const ScanRecord& record) const override;
    float GetSqrMaxDistance() const override { return 900; }
    void Select(const Record& record) override;
    void RemoveSelection() override;

private:
    const Runtime::Template* selectionTemplate = nullptr;
    Runtime::Ref<::Client::Engine::HeroBehaviour> heroView;
};

enum class InteractionSelectionType : int32_t { Circle = 0, Rect = 1 };

// Marks the template of a selection circle.
class InteractionSelection : public Runtime::Component {};

}  // namespace Korvath::Controls::Scan
