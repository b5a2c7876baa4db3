#pragma once

#include <concepts>
#include <cstddef>
#include <cstdint>
#include <typeinfo>

namespace Runtime {

// Whatever can go missing while somebody still refers to it: scene objects and components.
class Tracked {
public:
    Tracked();
    virtual ~Tracked();
    Tracked(const Tracked&) = delete;
    Tracked& operator=(const Tracked&) = delete;

    bool missing() const { return generations[slot] != generation; }

protected:
    // From here on every Ref reads as null, also while the memory still stands.
    void becomeMissing();

private:
    template <class T>
    friend class Ref;

    static const uint32_t* generations;  // by slot
    uint32_t slot = 0;
    uint32_t generation = 0;
};

[[noreturn]] void raiseMissing(const std::type_info& type);

// How anyone holds an object or component for longer than a call. It tests false and equals null from the moment
// of destruction; using it then raises an ordinary NullReferenceError. T may be an interface of a component.
template <class T>
class Ref {
public:
    Ref() = default;
    Ref(std::nullptr_t) {}
    Ref(T* target) : target(target) {
        if (target) remember(*target);
    }
    Ref(T& target) : Ref(&target) {}
    template <class U>
    requires(std::convertible_to<U*, T*> && !std::same_as<U, T>) Ref(const Ref<U>& other)
        : target(other.target), slot(other.slot), generation(other.generation) {}

    explicit operator bool() const { return target && Tracked::generations[slot] == generation; }
    T* get() const { return *this ? target : nullptr; }
    T* operator->() const {
        if (!*this) raiseMissing(typeid(T));
        return target;
    }
    T& operator*() const { return *operator->(); }

    template <class U>
    bool operator==(const Ref<U>& other) const {
        return *this && other ? slot == other.slot : !*this && !other;  // an interface lies elsewhere in its object
    }
    friend bool operator==(const Ref& a, const T* b) { return a.get() == b; }
    friend bool operator==(const Ref& a, std::nullptr_t) { return !a; }

private:
    template <class U>
    friend class Ref;

    void remember(T& object) {
        const Tracked* tracked;
        if constexpr (std::derived_from<T, Tracked>)
            tracked = &object;
        else
            tracked = dynamic_cast<const Tracked*>(&object);
        if (!tracked) raiseMissing(typeid(T));
        slot = tracked->slot;
        generation = tracked->generation;
    }

    T* target = nullptr;
    uint32_t slot = 0;
    uint32_t generation = 0;
};

}  // namespace Runtime
