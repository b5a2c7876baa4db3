/*
 * Builds one command for each class in AllCommands and puts values into its fields.
 * sampleCommands() registers the commands, all() turns the class list into a table of ids and fill
 * functions, and Fill visits the fields of each record, going down into nested ones. A running
 * counter makes neighbouring fields differ, so that swapped fields can be noticed when a sample is
 * written and read again.
 */
#include "Samples.h"

#include "protocol/AllClasses.h"
#include "protocol/KorvModuleContext.h"

using namespace Quorvane;
using namespace Quorvane::Serialization;

namespace {

// Fills fields with ever other values. Lists of records end in an empty place.
class Fill {
public:
    template <Mark mark, class T>
    void operator()(Field<mark>, T& value) {
        // Fields with these two marks keep what construction gave them.
        if constexpr (mark != Mark::Quiet && mark != Mark::Json) fill(value);
    }
    template <class T, class Getter>
    void computed(Field<>, Getter, const T&) {}
    template <class T>
    void reserved() {}

private:
    template <class T>
    requires(std::is_arithmetic_v<T> || std::is_enum_v<T>) void fill(T& value) {
        // Gives 1 to 100, which fits the smallest integer types and is never zero: count 99 gives
        // 100, count 100 gives 1. An enum may thus get a number that has no name.
        value = static_cast<T>(++count % 100 + 1);
    }
    void fill(bool& value) { value = ++count % 2 == 0; }
    // The é takes two bytes in UTF-8, so a mix-up of bytes and characters in a length shows.
    void fill(std::string& value) { value = "text é " + std::to_string(++count); }
    void fill(Bytes& value) { value = {1, 0xFF}; }
    void fill(List<RawJson>& value) { value = Empty{}; }
    // Always makes a new record and fills it in turn, so a type that contained itself would
    // recurse without end.
    template <class T>
    void fill(Shared<T>& record) {
        record = makeShared<T>();
        T::fields(*this, *record);
    }
    template <class T>
    void fill(Slot<T>& record) {
        T::fields(*this, record.emplace());
    }
    template <class T>
    void fill(List<T>& list) {
        list = std::vector<T>(2);
        // Only the first element is filled. The second stays as constructed: null for a record, 0
        // for a number.
        fill(list[0]);
    }
    template <class T>
    void fill(Set<T>& set) {
        for (int i = 0; i < 2; ++i) {
            // The counter moves on between the two elements, which keeps them from being equal and
            // merging into one.
            T element{};
            fill(element);
            set.insert(element);
        }
    }
    template <class K, class V>
    void fill(Map<K, V>& map) {
        for (int i = 0; i < 2; ++i) {
            K key{};
            fill(key);
            fill(map[key]);
        }
    }

    int count = 0;
};

template <class T>
void fillCommand(BasicCommand& command) {
    Fill fill;
    // The cast holds only if the command registered under T's id really is a T.
    T::fields(fill, static_cast<T&>(command));
}

template <class... T>
std::vector<Shared<BasicCommand>> all(const ICommandResolver& commands, Classes<T...>) {
    const struct {
        int16_t id;
        void (*fill)(BasicCommand&);
    } kinds[] = {{T::COMMAND_ID, fillCommand<T>}...};
    std::vector<Shared<BasicCommand>> samples;
    for (const auto& kind : kinds) kind.fill(*samples.emplace_back(commands.GetCommandType(kind.id).make()));
    return samples;
}

}  // namespace

std::vector<Shared<BasicCommand>> sampleCommands() {
    Logging::ConsoleLogger logger;
    ApplicationContext context(logger);
    // Must come before all(), which looks up each command by its id.
    generated::KorvModuleContext::INSTANCE.init(context);
    return all(context.serializer, AllCommands());
}
