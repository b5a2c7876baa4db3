/*
 * Times the copying of an object template that is parsed once, before the loop, from JSON text put
 * together here. Each pass makes one copy and removes it again while the clock stands still, so
 * copies do not pile up in the world.
 */
#include <benchmark/benchmark.h>

#include "runtime/base/Factory.h"
#include "runtime/scene/Fields.h"
#include "runtime/scene/Resources.h"
#include "runtime/scene/Template.h"
#include "runtime/scene/World.h"

namespace TemplateBench {

using namespace Runtime;

// Mixes plain values, single references and a list of references, so a copy has each of these
// kinds to deal with.
struct Part : Component {
    std::string title;
    float speed = 0;
    int count = 0;
    Vector3 offset;
    Ref<SceneObject> target;
    Ref<Part> other;
    std::vector<Ref<SceneObject>> all;

    void describe(Fields& fields) override {
        fields.value("title", title);
        fields.value("speed", speed);
        fields.value("count", count);
        fields.value("offset", offset);
        fields.ref("target", target);
        fields.ref("other", other);
        fields.optional("all", all);
    }
};

// A root with 19 children and two parts on nearly every object: 38 in all.
Template source() {
    const std::string part = R"({"type":"TemplateBench.Part","title":"A title","speed":1.5,"count":3,"offset":[1,2,3],)"
                             R"("target":"@/Child 7","other":"@/Child 3","all":["@/Child 1","@/Child 2"]})";
    std::string children;
    for (int i = 0; i < 19; ++i)
        children +=
            (i ? "," : "") + ("{\"name\":\"Child " + std::to_string(i) + "\",\"parts\":[" + part + "," + part + "]}");
    return Template("bench", parseJson("{\"name\":\"Root\",\"children\":[" + children + "]}"));
}

void copyTemplate(benchmark::State& state) {
    const Template figure = source();
    for (auto _ : state) {
        SceneObject& made = copy(figure);
        // Removing the copy and running a frame stay outside the measurement; only copy() is
        // timed.
        state.PauseTiming();
        made.destroy();
        World::frame(0.01f);
        state.ResumeTiming();
    }
    World::clear();
}
BENCHMARK(copyTemplate);

}  // namespace TemplateBench

// The JSON names the part by its type, so that type has to be registered. This stands outside
// TemplateBench because a template of Runtime can't be instantiated from within an unrelated
// namespace.
template struct Runtime::Registered<TemplateBench::Part>;
