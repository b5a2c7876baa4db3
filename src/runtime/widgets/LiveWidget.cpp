#include "runtime/widgets/LiveWidget.h"

#include <vector>

#include "runtime/scene/World.h"

namespace Runtime {
namespace {

// Places of those who left stay empty until the end of a round, since they may leave during one.
std::vector<LiveWidget*>& widgets() {
    static std::vector<LiveWidget*> all;
    return all;
}

void callAll(void (LiveWidget::*call)()) {
    std::erase(widgets(), nullptr);
    const size_t count = widgets().size();
    for (size_t i = 0; i < count; ++i)
        if (LiveWidget* widget = widgets()[i]) guarded([&] { (widget->*call)(); });
}

const OnPhase ticking(Phase::Widgets, [] { callAll(&LiveWidget::onTick); });

}  // namespace

void LiveWidget::onEnabled() { widgets().push_back(this); }

void LiveWidget::onDisabled() {
    for (LiveWidget*& widget : widgets())
        if (widget == this) widget = nullptr;
}

void LiveWidget::laidOut() { callAll(&LiveWidget::onLaidOut); }

}  // namespace Runtime
