/*
 * Reads scene files into blueprints and replaces scenes in two steps. load reads the file at once
 * and notes its name and a number; activate, hooked to the SceneActivation phase, destroys the old
 * objects, then builds and wakes the new ones. A Loading holds only its number and looks it up in
 * the shared Loads.
 */
#include <map>
#include <memory>
#include <unordered_set>

#include "runtime/base/Error.h"
#include "runtime/base/Files.h"
#include "runtime/base/Json.h"
#include "runtime/scene/Blueprint.h"
#include "runtime/scene/BlueprintReader.h"
#include "runtime/scene/Resources.h"
#include "runtime/scene/Scene.h"
#include "runtime/scene/World.h"

namespace Runtime::Scene {

namespace {

struct Loads {
    std::map<std::string, std::unique_ptr<const Blueprint>> read;  // objects may copy pieces of them at any time
    std::string current;
    std::string waiting;
    // 0 means that nothing waits; load counts up before it takes a number, so the first is 1.
    int waitingNumber = 0;
    int count = 0;
    std::unordered_set<int> done;
};

Loads& loads() {
    static Loads loads;
    return loads;
}

const Blueprint& blueprintOf(const std::string& name) {
    // If reading throws, the entry stays null and the next call tries again.
    auto& read = loads().read[name];
    if (read) return *read;
    const bool loose = name.ends_with(".json");  // a file anywhere, as given on the command line
    const std::string path = loose ? name.substr(0, name.size() - 5) : "scenes/" + name;
    const std::optional<std::string> text = loose ? Files::readText(name) : Resources::text(path);
    if (!text) throw KeyNotFoundError("There is no scene \"" + name + "\".");
    try {
        read = readScene(path, parseJson(*text));
    } catch (const FormatError& error) {
        throw FormatError(path + ".json: " + error.message());
    }
    return *read;
}

void activate() {
    Loads& all = loads();
    if (!all.waitingNumber) return;
    // Taken before any object is touched, so a load called while objects are destroyed or woken
    // counts as a new request.
    const int number = std::exchange(all.waitingNumber, 0);
    all.current = all.waiting;
    const Blueprint& blueprint = blueprintOf(all.current);
    destroyAll();
    const auto made = blueprint.build(0, static_cast<int>(blueprint.objects.size()), nullptr);
    // Comes before wake, so components already find the load done.
    all.done.insert(number);
    wake(made);
}

const OnPhase activation(Phase::SceneActivation, activate);
const OnClear forget([] { loads() = {}; });

}  // namespace

Loading load(const std::string& name) {
    // Raises before the waiting request is overwritten, so a failed load leaves an earlier one in
    // force.
    blueprintOf(name);
    loads().waiting = name;
    loads().waitingNumber = ++loads().count;
    return Loading(loads().waitingNumber);
}

float Loading::progress() const { return 0.9f; }
bool Loading::done() const { return loads().done.contains(number); }

const std::string& current() { return loads().current; }

}  // namespace Runtime::Scene
