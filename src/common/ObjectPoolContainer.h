#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "common/PoolMap.h"

namespace Korvath::Utils {

// Pools by the name of their template.
class IObjectPoolContainer {
public:
    virtual ~IObjectPoolContainer() = default;
    virtual void Init() = 0;
    // An active copy; null after a console error when there is no such pool.
    virtual Runtime::SceneObject* GetObject(const std::string& name) = 0;
    virtual ObjectPool* GetPool(const std::string& name) = 0;
    virtual bool HasPool(const std::string& templateName) = 0;
    virtual void ReturnAll() = 0;
};

struct ObjectPoolRec {
    const Runtime::Template* source = nullptr;
    int precreatedInstances = 0;

    void describe(Runtime::Fields& fields);
};

// The pools that a scene lists, and those that are added by path.
class ObjectPoolContainer : public Runtime::Component, public IObjectPoolContainer {
public:
    std::vector<ObjectPoolRec> templates;

    // Makes the listed pools; does nothing once there is any pool.
    void Init() override;
    Runtime::SceneObject* GetObject(const std::string& name) override { return pools.take(name); }
    ObjectPool* GetPool(const std::string& name) override { return pools.get(name); }
    bool HasPool(const std::string& templateName) override { return pools.has(templateName); }
    void ReturnAll() override { pools.returnAll(); }

    void CreatePool(std::string_view templatePath, int precreatedInstances);

    void describe(Runtime::Fields& fields) override;

private:
    void CreatePoolObject(const Runtime::Template& source, int precreatedInstances);

    PoolMap<std::string> pools;
};

}  // namespace Korvath::Utils
