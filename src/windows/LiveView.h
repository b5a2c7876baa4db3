#pragma once

#include "runtime/base/Names.h"
#include "runtime/widgets/LiveWidget.h"

namespace Korvath::GUI::Common {

// Makes the image on its object the window into a small scene of its own: a camera draws what lies there, as large as
// the image is. The scene is awake only while some of the image lies on the screen.
class LiveView : public Runtime::LiveWidget {
public:
    void describe(Runtime::Fields& fields) override;
    void onDisabled() override;
    void onLaidOut() override;
    void onFrame() override;

    static bool IsOnScreen(const Runtime::SceneObject& object);

private:
    Runtime::Ref<Runtime::SceneObject> stage;
    Runtime::Ref<Runtime::Camera> camera;
};

}  // namespace Korvath::GUI::Common
