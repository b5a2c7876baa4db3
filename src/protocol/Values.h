#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <type_traits>
#include <vector>

#include "runtime/base/Error.h"
#include "runtime/base/Ordered.h"
#include "runtime/base/TypeName.h"

// The types of a record's fields. A missing text or collection reads as empty; only "== nullptr" tells them apart.
namespace Quorvane {

// "list = Empty{}" is there with nothing in it, a fresh list or "list = nullptr" is missing.
struct Empty {};

template <class Container>
class Missable : public Container {
public:
    using Element = typename Container::value_type;

    Missable() = default;
    Missable(std::nullptr_t) {}
    Missable(Empty) : given(true) {}
    Missable(std::initializer_list<Element> values) : Container(values), given(true) {}
    template <class V>
    requires(std::is_convertible_v<V&&, Container> && !std::is_base_of_v<Missable, std::remove_cvref_t<V>>)
        Missable(V&& value)
        : Container(std::forward<V>(value)), given(true) {}
    explicit Missable(std::string_view text) requires std::is_same_v<Container, std::string> : Container(text),
                                                                                               given(true) {}
    Missable(const Missable& other) : Container(other), given(other != nullptr) {}
    Missable(Missable&&) = default;
    Missable& operator=(const Missable& other) { return *this = Missable(other); }
    Missable& operator=(Missable&&) = default;

    void clear() {
        Container::clear();
        given = true;
    }
    // Exchanges what it holds for `complete`: for readers, who show a collection when all of it is there.
    void take(Container& complete) {
        std::swap(static_cast<Container&>(*this), complete);
        given = true;
    }

    friend bool operator==(const Missable& value, std::nullptr_t) { return !value.given && !value.filled(); }

private:
    // A collection keeps the room of what it held: emptied again, it is still there. A text has room from the start.
    bool filled() const {
        if constexpr (std::is_same_v<Container, std::string>)
            return !this->empty();
        else
            return this->capacity() > 0;
    }

    bool given = false;
};

using Text = Missable<std::string>;
using Bytes = Missable<std::vector<uint8_t>>;
template <class T>
using List = Missable<std::vector<T>>;
template <class T>
using Set = Missable<Runtime::OrderedSet<T>>;
template <class K, class V>
using Map = Missable<Runtime::OrderedMap<K, V>>;

[[noreturn]] void throwMissing(const std::type_info& type);

// A record that several may hold. Using an empty one raises NullReferenceError.
template <class T>
class Shared : public std::shared_ptr<T> {
public:
    using std::shared_ptr<T>::shared_ptr;
    Shared() = default;
    Shared(std::shared_ptr<T> other) : std::shared_ptr<T>(std::move(other)) {}

    T& operator*() const {
        if (!this->get()) throwMissing(typeid(T));
        return *this->get();
    }
    T* operator->() const { return &**this; }

    // The same object seen as another class, or nothing when it is none.
    template <class U>
    Shared<U> as() const {
        return std::dynamic_pointer_cast<U>(static_cast<const std::shared_ptr<T>&>(*this));
    }
};

template <class T, class... Args>
Shared<T> makeShared(Args&&... args) {
    return std::make_shared<T>(std::forward<Args>(args)...);
}

// A small record that lies in place: copies are copies. Using an empty one raises NullReferenceError.
template <class T>
class Slot : public std::optional<T> {
public:
    using std::optional<T>::optional;
    Slot() = default;
    Slot(std::nullptr_t) {}

    T& operator*() {
        if (!this->has_value()) throwMissing(typeid(T));
        return std::optional<T>::operator*();
    }
    const T& operator*() const {
        if (!this->has_value()) throwMissing(typeid(T));
        return std::optional<T>::operator*();
    }
    T* operator->() { return &**this; }
    const T* operator->() const { return &**this; }

    friend bool operator==(const Slot& slot, std::nullptr_t) { return !slot.has_value(); }
};

// A piece of JSON that is carried through as it came.
struct RawJson {
    std::string text = "null";
    friend bool operator==(const RawJson&, const RawJson&) = default;
};

}  // namespace Quorvane

// Generated records and the game write these names without a prefix.
namespace Generated {
using ::Quorvane::Bytes;
using ::Quorvane::Empty;
using ::Quorvane::List;
using ::Quorvane::makeShared;
using ::Quorvane::Map;
using ::Quorvane::RawJson;
using ::Quorvane::Set;
using ::Quorvane::Shared;
using ::Quorvane::Slot;
using ::Quorvane::Text;
}  // namespace Generated
namespace Korvath {
using ::Quorvane::Bytes;
using ::Quorvane::Empty;
using ::Quorvane::List;
using ::Quorvane::makeShared;
using ::Quorvane::Map;
using ::Quorvane::RawJson;
using ::Quorvane::Set;
using ::Quorvane::Shared;
using ::Quorvane::Slot;
using ::Quorvane::Text;
}  // namespace Korvath
