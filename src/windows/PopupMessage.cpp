/*
 * Puts short notices on screen, using toasts taken from a pool. Show either displays a notice at
 * once or queues it, and Tick later moves the front of the queue to showNow. showNow sets
 * nextMsgTime, the real time that must pass before another queued notice may follow. All ways of
 * showing go through place, which needs the pool and parent from Init; without a pool the notice
 * is dropped.
 */
#include "windows/PopupMessage.h"

#include <algorithm>
#include <utility>

#include "common/MobileLogger.h"
#include "common/ObjectPool.h"
#include "runtime/base/Factory.h"
#include "runtime/base/Time.h"
#include "runtime/motion/Tween.h"
#include "runtime/scene/Fields.h"
#include "services/GameSettings.h"
#include "windows/Toast.h"

namespace Korvath::GUI::Popup {

namespace {

constexpr float START = 170;  // above the middle of the screen
constexpr float RISE_TIME = 6;

// Fade and climb last equally long and both run unscaled, so a slowed or halted game clock does
// not hold them. The object goes back to its pool only when the climb is complete.
void rise(Toast& toast, float height) {
    toast.FadeOut(RISE_TIME).unscaled().play();
    Runtime::moveLocalAxis(toast.object(), 1, height, RISE_TIME)
        .unscaled()
        .onComplete([copy = Runtime::Ref(toast.object().get<Korvath::Utils::PooledObject>())] { copy->Return(); })
        .play();
}

}  // namespace

void PopupMessageBehaviour::describe(Runtime::Fields& fields) {
    fields.ref("pool", pool);
    fields.ref("parent", parent);
}

void PopupMessage::Init(PopupMessageBehaviour* behaviour) {
    msgQueue.clear();
    if (!behaviour)
        Quorvane::Logging::MobileLogger::logWarning("PopupMessageBehaviour provided to PopupMessage is null!", true);
    pool = behaviour ? behaviour->pool : nullptr;
    parent = behaviour ? behaviour->parent : nullptr;
}

void PopupMessage::Show(std::string msg, const MessageColor& color, PopupPriority priority, Ends ends) {
    PopupMessageRecord record{std::move(msg), color, priority, ends};
    // A notice may skip the queue only if nothing waits there, otherwise it would overtake older
    // ones.
    if (Runtime::Time::realTime() > nextMsgTime && msgQueue.empty()) return showNow(record);
    // Looks for the first strictly lower priority, so equals keep their order: into High, Low, Low
    // a new High goes second and a new Low last.
    const auto later = std::ranges::find_if(msgQueue, [&](const auto& other) { return other.priority < priority; });
    msgQueue.insert(later, std::move(record));
}

bool PopupMessage::IsTelling(std::string_view msg) const {
    return (newest && newest->Says(msg) && Runtime::Time::realTime() <= nextMsgTime) ||
           std::ranges::any_of(msgQueue, [msg](const auto& record) { return record.msg == msg; });
}

void PopupMessage::Dismiss() {
    // Clears newest before the toast vanishes, so a second call does nothing. The queue and
    // nextMsgTime stay as they are.
    if (const auto read = std::exchange(newest, nullptr)) read->Vanish();
}

void PopupMessage::EndWithPlace() { end(Ends::WithPlace); }

void PopupMessage::EndWithMenu() { end(Ends::WithMenu); }

void PopupMessage::end(Ends last) {
    // Relies on the order of Ends: WithMenu also removes WithPlace, while ByItself outlasts both.
    std::erase_if(msgQueue, [last](const auto& record) { return record.ends <= last; });
    if (!parent) return;
    // Searches below the parent because newest knows only the last queued-style toast, not those
    // at the header or bottom.
    for (Toast* toast : parent->allBelow<Toast>())
        if (toast->ends <= last) toast->Vanish();
}

void PopupMessage::Tick(float) {
    if (msgQueue.empty() || Runtime::Time::realTime() <= nextMsgTime) return;
    // showNow reads the record by reference, so it may be popped only afterwards.
    showNow(msgQueue.front());
    msgQueue.pop_front();
}

void PopupMessage::showNow(const PopupMessageRecord& record) {
    Toast* toast = place(record.msg, record.color, START, record.ends);
    // Leaves before nextMsgTime changes, so a notice that got no toast does not delay the next.
    if (!toast) return;
    if (newest) newest->DropPlate();
    newest = toast;
    rise(*toast, START + 250);
    // Two lines hold the next notice back for 1.5 seconds. The climb takes 6, so several toasts
    // can be visible together.
    nextMsgTime = Runtime::Time::realTime() + static_cast<float>(toast->LineCount()) * DEFAULT_MESSAGE_TIME;
}

void PopupMessage::ShowStaticTextAtBottom(std::string_view msg, const MessageColor& color, float duration, Ends ends) {
    const auto screenHeight = static_cast<float>(Settings::GameSettings::GUI_SCREEN_HEIGHT);
    if (Toast* toast = place(msg, color, -0.4f * screenHeight, ends))
        toast->object().get<Korvath::Utils::PooledObject>()->ReturnAfter(duration);
}

void PopupMessage::ShowAtHeader(std::string_view msg, const MessageColor& color) {
    if (Toast* toast = place(msg, color, START + 230, Ends::WithMenu)) rise(*toast, START + 330);
}

Toast* PopupMessage::place(std::string_view msg, const MessageColor& color, float height, Ends ends) {
    Runtime::SceneObject* copy = pool ? pool->GetObject() : nullptr;
    if (!copy) return nullptr;
    copy->setParent(parent.get(), Runtime::Keep::Local);
    copy->setLocalPosition({0, height, 0});
    auto* toast = copy->get<Toast>();
    if (!toast) throw Runtime::InvalidCastError("The template of toasts, \"" + copy->name() + "\", is none.");
    if (newest == toast) newest = nullptr;  // it has risen and serves again
    toast->Set(msg, color);
    toast->ends = ends;
    return toast;
}

}  // namespace Korvath::GUI::Popup

template struct Runtime::Registered<Korvath::GUI::Popup::PopupMessageBehaviour>;
