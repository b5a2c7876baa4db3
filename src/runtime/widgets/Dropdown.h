#pragma once

#include <string>
#include <vector>

#include "runtime/widgets/Button.h"

namespace Runtime {

class Text;

// Shows one of its options and lets the player pick another from a list that opens before everything else. Handlers
// hear of real changes only, also of those made by code.
class Dropdown : public Control {
public:
    const std::vector<std::string>& options() const { return choices; }
    void setOptions(std::vector<std::string> options);  // the value stays as far as there are so many
    int value() const { return index; }
    void setValue(int value);  // held to the last option
    void setHandler(Action<int> handler);
    void addHandler(Action<int> handler) { changed.add(std::move(handler)); }
    void clearHandlers() { changed.clear(); }

    bool opened() const { return bool(list); }
    void close();

    void describe(Fields& fields) override;
    void onCreated() override;
    void onDisabled() override;

protected:
    void pressed() override;

private:
    int held(int value) const;
    void showValue();

    std::vector<std::string> choices;
    int index = 0;
    Ref<Text> caption;
    Ref<SceneObject> list;
    Signal<int> changed;
};

}  // namespace Runtime
