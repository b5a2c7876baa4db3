/*
 * Maps keys to object pools and builds the scene object that carries each pool. A pool made from a
 * path first has its template looked up, then goes through the same create as one made from a
 * template. Lookups by take run through get, so an unknown key is reported in one place and comes
 * out as null.
 */
#pragma once

#include <string>
#include <string_view>

#include "common/ArrayUtils.h"
#include "common/ObjectPool.h"
#include "runtime/base/Console.h"
#include "runtime/base/Ordered.h"
#include "runtime/scene/Scene.h"

namespace Korvath::Utils {

inline constexpr const char* PoolNamePrefix = "Pool_";

// Pools by key, each on a scene object of its own that bears the key's text.
template <class K>
class PoolMap {
public:
    bool empty() const { return pools.empty(); }
    // Goes by the entry alone: a key still counts as present when its reference is empty.
    bool has(const K& key) const { return pools.contains(key); }

    // An unknown key is a console error and gives null.
    ObjectPool* get(const K& key) const {
        if (const auto* pool = pools.get(key)) return pool->get();
        Runtime::Console::error("There's no pool for prefab " + text(key) + "!");
        return nullptr;
    }

    Runtime::SceneObject* take(const K& key) const {
        ObjectPool* pool = get(key);
        return pool ? pool->GetObject(true) : nullptr;
    }

    // The copies are made when the pool starts, before the next frame.
    void create(Runtime::SceneObject& parent, const K& key, const Runtime::Template& source, int precreatedInstances) {
        // Checked before the scene object is made, so a duplicate leaves no stray holder behind.
        // The first pool stays, with its own template and count.
        if (has(key)) {
            Runtime::Console::error("There is already a pool for prefab " + text(key) + "!");
            return;
        }
        Runtime::SceneObject& holder = Runtime::Scene::create(PoolNamePrefix + text(key));
        holder.setParent(&parent);
        auto& pool = holder.add<ObjectPool>();
        // The template is handed over by address, so it must live as long as the pool uses it.
        pool.source = &source;
        pool.precreatedInstances = precreatedInstances;
        pools.set(key, pool);
    }

    void create(Runtime::SceneObject& parent, const K& key, std::string_view templatePath, int precreatedInstances) {
        const Runtime::Template* source = Runtime::Resources::objectTemplate(templatePath);
        // A path without a template adds no entry, so the key stays free for a later try.
        if (source)
            create(parent, key, *source, precreatedInstances);
        else
            reportMissing(templatePath);
    }

    void returnAll() const {
        for (const auto& [key, pool] : pools) {
            if (pool) pool->ReturnAll();
        }
    }

    static void reportMissing(std::string_view templatePath) {
        Runtime::Console::error("Can't create pool, prefab " + std::string(templatePath) + " not found!");
    }

private:
    static std::string text(const K& key) { return Quorvane::Collections::ArrayUtils::textOf(key); }

    Runtime::OrderedMap<K, Runtime::Ref<ObjectPool>> pools;
};

}  // namespace Korvath::Utils
