/*
 * Keeps one instance per exact type, with a map for lookups and a list for ownership. A request
 * that finds nothing marks the type as being made, runs its factory or else its default
 * constructor, and stores the result. Services requested during that construction are stored
 * first, so freeing the list from its end removes a service before those it was built from.
 */
#include "services/GameRegister.h"

#include <set>
#include <typeindex>
#include <unordered_map>
#include <vector>

#include "runtime/base/Console.h"
#include "runtime/base/Factory.h"
#include "runtime/base/TypeName.h"
#include "runtime/scene/Scene.h"

namespace Korvath {

namespace {

constexpr const char* PAN_TARGET = "CameraPanTarget";

using Service = std::shared_ptr<void>;

struct Content {
    std::unordered_map<std::type_index, void*> instances;
    std::vector<Service> owned;  // in the order in which they were made
    std::unordered_map<std::type_index, std::function<Service()>> factories;
    std::set<std::type_index> making;
};

// Factories are added before main, in no fixed order.
Content& content() {
    // Constructed at the first call, so a factory added by another source's static initializer
    // never meets maps that don't exist yet.
    static Content content;
    return content;
}

Runtime::Ref<GameRegister> self;

// Marks a service while it is being made.
class Making {
public:
    explicit Making(const std::type_info& type) : type(type) {
        // If A needs B and B needs A, the second request for A throws here instead of recursing
        // without end. The failed guard's destructor doesn't run, so the outer mark stays until
        // the outer call ends.
        if (!content().making.insert(type).second) {
            throw Runtime::InvalidOperationError(Runtime::typeName(type) + " is asked for while it is being made");
        }
    }
    ~Making() { content().making.erase(type); }

private:
    const std::type_info& type;
};

}  // namespace

GameRegister::Service GameRegister::own(void* service, void (*free)(void*)) { return {service, free}; }

void* GameRegister::get(const std::type_info& type, Service (*construct)()) {
    const auto present = content().instances.find(type);
    if (present != content().instances.end()) return present->second;

    const Making making(type);
    const auto factory = content().factories.find(type);
    try {
        set(type, factory == content().factories.end() ? construct() : factory->second());
    } catch (const std::exception& error) {
        Runtime::Console::error(Runtime::typeName(type) + " can't be made: " + error.what());
        throw;
    }
    Runtime::Console::info(Runtime::typeName(type) + " singleton instance created..");
    return find(type);
}

void* GameRegister::find(const std::type_info& type) {
    const auto present = content().instances.find(type);
    return present == content().instances.end() ? nullptr : present->second;
}

void GameRegister::set(const std::type_info& type, Service instance) {
    // Setting a type again redirects lookups only; the earlier instance keeps its place in `owned`
    // until the reset.
    content().instances[type] = instance.get();
    content().owned.push_back(std::move(instance));
}

void GameRegister::addFactory(const std::type_info& type, Factory factory) {
    content().factories[type] = std::move(factory);
}

GameRegister* GameRegister::Self() { return self.get(); }

void GameRegister::reset() {
    platformDependent = nullptr;
    while (!content().owned.empty()) {
        const Service last = std::move(content().owned.back());
        content().owned.pop_back();
        // The entry goes while `last` still holds the service, which is released at the end of the
        // pass. A destructor therefore can't find its own service, but still finds those made
        // earlier.
        std::erase_if(content().instances, [&](const auto& entry) { return entry.second == last.get(); });
    }
    content().instances.clear();
}

void GameRegister::onCreated() {
    self = this;
    object().surviveLoads();
    if (buildServices) buildServices();
}

void GameRegister::onStarted() {
    // The camera rig of the cinematic mode is in few scenes; its target must stay when they go.
    if (Runtime::SceneObject* target = Runtime::Scene::find(PAN_TARGET)) target->setParent(&object());
}

}  // namespace Korvath

template struct Runtime::Registered<Korvath::GameRegister>;
