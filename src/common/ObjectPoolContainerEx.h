/*
 * Answers two sets of questions: those by key from its own PoolMap, and those by name by passing
 * them on to the container it wraps. Init and ReturnAll skip a wrapped container that is null,
 * while the lookups by name throw in that case. Pools made here hang under one scene object, which
 * the constructor puts below the given root.
 */
#pragma once

#include <string>
#include <string_view>

#include "common/ObjectPoolContainer.h"

namespace Korvath::Utils {

// Pools by any key.
template <class K>
class IObjectPoolContainerEx {
public:
    virtual ~IObjectPoolContainerEx() = default;
    virtual bool HasPoolEx(const K& key) = 0;
    virtual Runtime::SceneObject* GetObjectEx(const K& key) = 0;
    virtual ObjectPool* GetPoolEx(const K& key) = 0;
};

// Pools by key under an object of their own. Questions by name go to the container that this one wraps.
template <class K>
class ObjectPoolContainerExImpl : public IObjectPoolContainer, public IObjectPoolContainerEx<K> {
public:
    // The wrapped container is held as a plain pointer and isn't deleted here, so it has to
    // outlive this object. An id of "fx" names the parent object "fx_pool".
    ObjectPoolContainerExImpl(Runtime::SceneObject& root, IObjectPoolContainer* original, const std::string& id)
        : parent(Runtime::Scene::create(id + "_pool")), original(original) {
        parent->setParent(&root);
    }

    void Init() override {
        if (original) original->Init();
    }
    Runtime::SceneObject* GetObject(const std::string& name) override { return named().GetObject(name); }
    ObjectPool* GetPool(const std::string& name) override { return named().GetPool(name); }
    bool HasPool(const std::string& templateName) override { return named().HasPool(templateName); }
    void ReturnAll() override {
        pools.returnAll();
        if (original) original->ReturnAll();
    }

    bool HasPoolEx(const K& key) override { return pools.has(key); }
    Runtime::SceneObject* GetObjectEx(const K& key) override { return pools.take(key); }
    ObjectPool* GetPoolEx(const K& key) override { return pools.get(key); }

    void CreatePool(const K& key, std::string_view templatePath, int precreatedInstances) {
        pools.create(*parent, key, templatePath, precreatedInstances);
    }
    void CreatePoolObject(const K& key, const Runtime::Template& source, int precreatedInstances) {
        pools.create(*parent, key, source, precreatedInstances);
    }

private:
    // Without a wrapped container even HasPool throws instead of answering false.
    IObjectPoolContainer& named() const {
        if (original) return *original;
        throw Runtime::NotSupportedError(parent->name() + " has no pools by name");
    }

    Runtime::Ref<Runtime::SceneObject> parent;
    IObjectPoolContainer* original;
    PoolMap<K> pools;
};

}  // namespace Korvath::Utils
