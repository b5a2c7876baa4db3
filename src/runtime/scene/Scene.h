#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "runtime/scene/SceneObject.h"

// The one scene that is played, and the objects that survive it.
namespace Runtime::Scene {

SceneObject& create(std::string name);  // active, a root of the current scene, identity place

// For whoever makes objects from a description: they sleep, together with all below them, until all of them are
// complete. Then every onCreated is called before the first onEnabled.
SceneObject& createAsleep(std::string name, SceneObject* parent = nullptr);
void wake(const std::vector<SceneObject*>& objects);

// Active objects only, in order of creation; none is a normal answer.
SceneObject* find(std::string_view name);
SceneObject* findTagged(std::string_view tag);
std::vector<SceneObject*> allTagged(std::string_view tag);
SceneObject* firstActive();
SceneObject* nextActive(const SceneObject& object);
Members<SceneObject> roots();  // inactive ones too

template <class T>
T* one(const Members<SceneObject>& among = roots()) {  // passes over what sleeps, with all below it
    for (const SceneObject* object : among) {
        if (!object->active()) continue;
        if (T* found = object->get<T>()) return found;
        if (T* found = one<T>(object->children())) return found;
    }
    return nullptr;
}

// Reads a scene file now and puts it in place of the current one in a later frame. An unknown scene raises.
// A second load drops one that isn't in place yet.
class Loading {
public:
    explicit Loading(int number) : number(number) {}
    float progress() const;  // 0 to 0.9
    bool done() const;

private:
    int number;
};
Loading load(const std::string& name);
const std::string& current();

void destroyAll();  // except what survives loads

// An object that is always active and survives loads, for routines without a screen of their own.
Component& persistentHost();

}  // namespace Runtime::Scene
