/*
 * Starts the runtime with the game's assets and a named test scene, and gives a test typed access
 * to widgets and fingers to touch them with. Each finger method feeds one event and then steps a
 * frame, so its effects can be checked right after the call.
 */
#pragma once

#include <gtest/gtest.h>

#include <string>

#include "runtime/scene/Scene.h"
#include "runtime/system/Input.h"
#include "runtime/system/Probe.h"
#include "runtime/widgets/Canvas.h"
#include "runtime/widgets/Graphic.h"
#include "runtime/widgets/Rectangle.h"

// The game's own templates on a screen of the reference size, where a unit is a pixel.
struct WidgetTest : testing::Test {
    explicit WidgetTest(const std::string& scene = "")
        : probe([&] {
              Runtime::Options options;
              options.assets = KORVATH_ASSETS;
              // An empty name starts without a scene, otherwise it is the file's name without
              // folder and ending.
              options.scene = scene.empty() ? "" : KORVATH_TEST_ASSETS "/scenes/" + scene + ".json";
              return options;
          }()) {
        probe.run(0.1f);
    }
    ~WidgetTest() override {
        // Any entry that isn't plain information fails the test, even if all its own expectations
        // held.
        for (const auto& entry : probe.console())
            EXPECT_TRUE(entry.kind == Runtime::Console::Kind::Info) << entry.message;
    }

    template <class T>
    T& at(std::string_view path) {
        Runtime::SceneObject* object = probe.object(path);
        // A wrong path or type throws here, so callers can use the reference unchecked.
        if (!object || !object->get<T>()) throw std::runtime_error("nothing at " + std::string(path));
        return *object->get<T>();
    }

    // A square that catches touches, its middle at a pixel from the lower left.
    static Runtime::SceneObject& square(const char* name, Runtime::SceneObject& parent, Runtime::Vector2 middle,
                                        float side) {
        Runtime::SceneObject& object = Runtime::Scene::create(name);
        object.setParent(&parent, Runtime::Keep::Local);
        Runtime::rectangle(object).setSizeDelta({side, side});
        object.setPosition({middle.x, middle.y, 0});
        object.add<Runtime::Image>();
        return object;
    }

    void down(int finger, Runtime::Vector2 pixel) {
        Runtime::Input::Feed::pointerDown(finger, pixel);
        probe.step();
    }
    void move(int finger, Runtime::Vector2 pixel) {
        Runtime::Input::Feed::pointerMove(finger, pixel);
        probe.step();
    }
    void up(int finger, Runtime::Vector2 pixel) {
        Runtime::Input::Feed::pointerUp(finger, pixel);
        probe.step();
    }
    void tap(Runtime::Vector2 pixel, int finger = 0) {
        // Press and release fall into two frames, which matters where a test counts updates.
        down(finger, pixel);
        up(finger, pixel);
    }

    Runtime::Probe probe;
};
