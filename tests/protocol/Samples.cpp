#include "Samples.h"

#include "protocol/AllClasses.h"

using namespace Quorvane;
using namespace Quorvane::Serialization;

namespace {

// Fills fields with ever other values. Lists of records end in an empty place.
class Fill {
public:
    template <Mark mark, class T>
    void operator()(Field<mark>, T& value) {
        if constexpr (mark != Mark::Quiet && mark != Mark::Json) value = sample<T>();
    }
    template <class T, class Getter>
    void computed(Field<>, Getter, const T&) {}
    template <class T>
    void reserved() {}

private:
    template <class T>
    T sample() {
        return make(static_cast<T*>(nullptr));
    }
    template <class T>
    requires(std::is_arithmetic_v<T> || std::is_enum_v<T>) T make(T*) { return static_cast<T>(++count % 100 + 1); }
    bool make(bool*) { return ++count % 2 == 0; }
    std::string make(std::string*) { return "text é " + std::to_string(++count); }
    Text make(Text*) { return sample<std::string>(); }
    Bytes make(Bytes*) { return {1, 0xFF}; }
    List<RawJson> make(List<RawJson>*) { return Empty{}; }
    template <class T>
    Shared<T> make(Shared<T>*) {
        auto record = makeShared<T>();
        T::fields(*this, *record);
        return record;
    }
    template <class T>
    Slot<T> make(Slot<T>*) {
        Slot<T> record = T();
        T::fields(*this, *record);
        return record;
    }
    template <class T>
    List<T> make(List<T>*) {
        return {sample<T>(), T()};
    }
    template <class T>
    Set<T> make(Set<T>*) {
        return {sample<T>(), sample<T>()};
    }
    template <class K, class V>
    Map<K, V> make(Map<K, V>*) {
        return {{sample<K>(), sample<V>()}, {sample<K>(), sample<V>()}};
    }

    int count = 0;
};

template <class T>
Shared<BasicCommand> filled() {
    auto command = makeShared<T>();
    Fill fill;
    T::fields(fill, *command);
    return command;
}

template <class... T>
std::vector<Shared<BasicCommand>> all(Classes<T...>) {
    return {filled<T>()...};
}

}  // namespace

std::vector<Shared<BasicCommand>> sampleCommands() { return all(AllCommands()); }
