/*
 * Converts single values between JSON and C++ types, and walks a component's own description to
 * show its fields or find one of its operations. The readField overloads check the kind of the
 * written value first and give false on a mismatch; the showField overloads write the same types
 * back. Both walks hand a Fields subclass to Component::describe, whose templates wrap each member
 * and pass it to a visit override. ShownFields writes what it is given as JSON, while NoFields
 * ignores it so that only Fields::call has an effect. The writer is driven strictly in order: a
 * key, then exactly one value, list or map.
 */
#include "runtime/scene/Fields.h"

#include <typeindex>
#include <unordered_map>

#include "runtime/base/Json.h"
#include "runtime/base/Numbers.h"
#include "runtime/base/Style.h"
#include "runtime/scene/Resources.h"

namespace Runtime {

namespace {

// The real numbers of a list that has between `least` and N of them; the rest keeps its value.
template <size_t N>
bool readNumbers(const Value& written, std::array<float, N>& numbers, size_t least = N) {
    if (!written.isList()) return false;
    const Value::List& items = written.toList();
    // Checked before any element is read, so the loop below cannot run past the array. With least
    // = 3 and N = 4, lists of three or four pass, while two or five are refused.
    if (items.size() < least || items.size() > N) return false;
    // A bad element can leave `numbers` half filled. Callers therefore pass a local array and copy
    // it to the real member only after success.
    for (size_t i = 0; i < items.size(); ++i)
        if (!readField(items[i], numbers[i])) return false;
    return true;
}

void showNumbers(JsonWriter& out, std::initializer_list<float> numbers) {
    out.beginList();
    for (const float number : numbers) out.value(number);
    out.endList();
}

}  // namespace

bool readField(const Value& written, bool& value) {
    if (!written.isBool()) return false;
    value = written.toBool();
    return true;
}

bool readField(const Value& written, int64_t& value) {
    if (!written.isWhole()) return false;
    value = written.toWhole();
    return true;
}

bool readField(const Value& written, float& value) {
    if (!written.isNumber()) return false;
    value = static_cast<float>(written.toReal());
    return true;
}

bool readField(const Value& written, double& value) {
    if (!written.isNumber()) return false;
    value = written.toReal();
    return true;
}

bool readField(const Value& written, std::string& value) {
    if (!written.isText()) return false;
    value = written.toText();
    return true;
}

bool readField(const Value& written, Vector2& value) {
    std::array<float, 2> numbers{};
    if (!readNumbers(written, numbers)) return false;
    value = {numbers[0], numbers[1]};
    return true;
}

bool readField(const Value& written, Vector3& value) {
    std::array<float, 3> numbers{};
    if (!readNumbers(written, numbers)) return false;
    value = {numbers[0], numbers[1], numbers[2]};
    return true;
}

bool readField(const Value& written, Rotation& value) {
    Vector3 angles;
    // Goes through the Vector3 overload, so a rotation needs exactly three numbers.
    if (!readField(written, angles)) return false;
    value = Rotation::euler(angles);
    return true;
}

bool readField(const Value& written, Color& value) {
    if (written.isText()) {
        const auto named = Style::find(written.toText());
        if (named) value = *named;
        return named.has_value();
    }
    // Alpha starts at 1 because the list may stop after three numbers: [1, 0.5, 0] gives {1, 0.5,
    // 0, 1}.
    std::array<float, 4> numbers{0, 0, 0, 1};
    if (!readNumbers(written, numbers, 3)) return false;
    value = {numbers[0], numbers[1], numbers[2], numbers[3]};
    return true;
}

bool readField(const Value& written, Box2& value) {
    std::array<float, 4> numbers{};
    if (!readNumbers(written, numbers)) return false;
    value = {numbers[0], numbers[1], numbers[2], numbers[3]};
    return true;
}

bool readField(const Value& written, const Style::Look*& value) {
    // Assigned in every case, so text that names no look, or a value that is no text, clears the
    // earlier pointer. The result is then simply whether a look was found.
    value = written.isText() ? Style::look(written.toText()) : nullptr;
    return value;
}

void showField(JsonWriter& out, bool value) { out.value(value); }
void showField(JsonWriter& out, int64_t value) { out.value(value); }
void showField(JsonWriter& out, float value) { out.value(value); }
void showField(JsonWriter& out, double value) { out.value(value); }
void showField(JsonWriter& out, const std::string& value) { out.value(std::string_view(value)); }
void showField(JsonWriter& out, Vector2 value) { showNumbers(out, {value.x, value.y}); }
void showField(JsonWriter& out, Vector3 value) { showNumbers(out, {value.x, value.y, value.z}); }
void showField(JsonWriter& out, Rotation value) { showField(out, value.angles()); }
void showField(JsonWriter& out, Color value) { showNumbers(out, {value.r, value.g, value.b, value.a}); }
void showField(JsonWriter& out, const Box2& value) { showNumbers(out, {value.x, value.y, value.width, value.height}); }

void showField(JsonWriter& out, const Style::Look* value) {
    if (value)
        out.value(value->name);
    else
        out.null();
}

// The pointers lead into `written` itself and hold only as long as it lives. An empty list gives
// an empty vector, which differs from nullopt: reading [] into a vector member empties it, while a
// value that is no list is refused.
std::optional<std::vector<const Value*>> itemsOf(const Value& written) {
    if (!written.isList()) return std::nullopt;
    std::vector<const Value*> items;
    for (const Value& item : written.toList()) items.push_back(&item);
    return items;
}
void beginShownList(JsonWriter& out) { out.beginList(); }
void endShownList(JsonWriter& out) { out.endList(); }

std::string expectedKind(const std::type_info& type) {
    // Built once, on the first call. Enumerations and the other integer widths need no row, since
    // the expectedKind template handles them before coming here.
    static const std::unordered_map<std::type_index, std::string> phrases = {
        {typeid(bool), "true or false"},
        {typeid(int64_t), "a whole number"},
        {typeid(float), "a number"},
        {typeid(double), "a number"},
        {typeid(std::string), "a text"},
        {typeid(Vector2), "[x, y]"},
        {typeid(Vector3), "[x, y, z]"},
        {typeid(Rotation), "angles [x, y, z]"},
        {typeid(Color), "[red, green, blue, alpha], each 0 to 1, or the name of a colour"},
        {typeid(Box2), "[x, y, width, height]"},
        {typeid(const Picture*), "the name of a picture"},
        {typeid(const Style::Look*), "the name of a look"},
    };
    const auto found = phrases.find(type);
    // A type without a row, such as a list or a newly joined type, is described by its type name.
    return found == phrases.end() ? "a " + typeName(type) : found->second;
}

namespace {

// Passes over every field: what is left are the operations.
class NoFields final : public Fields {
    void visit(std::string_view, ValueMember&) override {}
    void visit(std::string_view, LinkMember&, bool) override {}
    void visit(std::string_view, RecordMember&) override {}
};

class ShownFields final : public Fields {
public:
    explicit ShownFields(JsonWriter& out) : out(out) {}

private:
    void visit(std::string_view name, ValueMember& member) override {
        out.key(name);
        member.show(out);
    }
    void visit(std::string_view name, LinkMember& member, bool) override {
        showAll(name, member, [&](size_t index) { member.show(out, index); });
    }
    void visit(std::string_view name, RecordMember& member) override {
        // Each record becomes a map of its own. Passing *this on sends the record's fields through
        // the same visits, so records within records nest to any depth.
        showAll(name, member, [&](size_t index) {
            out.beginMap();
            member.describe(index, *this);
            out.endMap();
        });
    }

    template <class Show>
    void showAll(std::string_view name, const ListMember& member, Show show) {
        out.key(name);
        // A single member reports size 1 and isList false, so the loop writes one bare value. An
        // empty list still writes its brackets, which gives the key its value.
        if (member.isList()) out.beginList();
        for (size_t i = 0; i < member.size(); ++i) show(i);
        if (member.isList()) out.endList();
    }

    JsonWriter& out;
};

// Names from the topmost parent down, joined by slashes: "Ok" under "Panel" under "Main" gives
// "Main/Panel/Ok". Siblings of the same name share a path, so it is for reading rather than for
// finding an object again.
std::string pathOf(const SceneObject& object) {
    return object.parent() ? pathOf(*object.parent()) + "/" + object.name() : object.name();
}

}  // namespace

Action<> describedCall(Component& component, std::string_view name) {
    NoFields fields;
    // Both must be set before describe runs, because Fields::call compares each name with
    // wantedCall and binds the method to holder at once. If a name is described twice, the later
    // one wins.
    fields.wantedCall = name;
    fields.holder = &component;
    component.describe(fields);
    return fields.foundCall;
}

void showFields(JsonWriter& out, Component& component) {
    ShownFields fields(out);
    out.beginMap();
    component.describe(fields);
    out.endMap();
}

void showLink(JsonWriter& out, const SceneObject* target) {
    // A missing target is written as null, since the key is already out and needs a value.
    if (target)
        out.value(std::string_view(pathOf(*target)));
    else
        out.null();
}

void showLink(JsonWriter& out, const Template* target) {
    if (target)
        out.value(std::string_view(templateName(*target)));
    else
        out.null();
}

}  // namespace Runtime
