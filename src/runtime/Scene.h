#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "runtime/SceneObject.h"

// The one scene that is played, and the objects that survive it.
namespace Runtime::Scene {

SceneObject& create(std::string name);  // active, a root of the current scene, identity place

// Active objects only, in order of creation; none is a normal answer.
SceneObject* find(std::string_view name);
SceneObject* findTagged(std::string_view tag);
std::vector<SceneObject*> allTagged(std::string_view tag);
std::vector<SceneObject*> roots();

template <class T>
T* one() {
    for (const SceneObject* root : roots())
        if (root->active())
            if (T* found = root->below<T>()) return found;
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

// An object that is always active and survives loads, for routines without a screen of their own.
Component& persistentHost();

}  // namespace Runtime::Scene
