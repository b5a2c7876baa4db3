#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "runtime/base/Signal.h"
#include "runtime/base/TypeName.h"
#include "runtime/scene/FieldTypes.h"
#include "runtime/scene/SceneObject.h"

namespace Runtime {

class Template;

// What scene and template files may set on a component, and what clicks and clips may call on it. Each component
// lists it once, always the same fields in the same order:
//   void MessageBox::describe(Fields& fields) {
//       fields.value("title", title);      // bool, number, text, enumeration, vector, colour, picture; or a list
//       fields.value("cell", cell);        // const Template*: "@Cell" in the same file, or "res:Gui/Cell"; or a list
//       fields.value("onClick", onClick);  // Action<>: an operation, "@..#HandleOkClick"; or a list
//       fields.ref("panel", panel);        // Ref<SceneObject>, Ref<Component or interface>; or a list; required
//       fields.optional("icon", icon);     // the same, may be absent
//       fields.record("timing", timing);   // a struct with its own describe(Fields&); or a list
//       fields.call("HandleOkClick", &MessageBox::HandleOkClick);
//   }
// In files, "@path" starts at the object that holds the component, "@/path" at the file's root, and "@path#Name"
// is an operation of a component there. An absent field keeps its value from the constructor.
class Fields {
public:
    virtual ~Fields() = default;

    template <class T>
    void value(std::string_view name, T& member);
    template <class T>
    void ref(std::string_view name, T& member);
    template <class T>
    void optional(std::string_view name, T& member);
    template <class T>
    void record(std::string_view name, T& member);
    template <class C, class R>
    void call(std::string_view name, R (C::*method)()) {
        if (name == wantedCall) foundCall = Action<>(dynamic_cast<C*>(holder), method);
    }

    // Members without their C++ type: what planning, copying and showing see.
    class ValueMember {
    public:
        virtual std::shared_ptr<const void> read(const Value& written) const = 0;  // null for a value of another kind
        virtual void assign(const void* read) = 0;
        virtual void show(JsonWriter& out) const = 0;
        virtual std::string expected() const = 0;

    protected:
        ~ValueMember() = default;
    };

    // One member, or a list of them.
    class ListMember {
    public:
        virtual bool isList() const = 0;
        virtual size_t size() const = 0;
        virtual void resize(size_t size) = 0;

    protected:
        ~ListMember() = default;
    };

    enum class Leads { ToObject, ToComponent, ToTemplate, ToCall };
    struct Target {
        SceneObject* object = nullptr;
        Component* component = nullptr;
        const Template* source = nullptr;
        std::string_view call{};
    };
    class LinkMember : public ListMember {
    public:
        virtual Leads leads() const = 0;
        virtual bool fits(Component& candidate) const = 0;
        virtual void assign(size_t index, const Target& target) = 0;
        virtual void show(JsonWriter& out, size_t index) const = 0;
        virtual const std::string& expected() const = 0;
    };

    class RecordMember : public ListMember {
    public:
        virtual void describe(size_t index, Fields& fields) = 0;
    };

protected:
    virtual void visit(std::string_view name, ValueMember& member) = 0;
    virtual void visit(std::string_view name, LinkMember& member, bool required) = 0;
    virtual void visit(std::string_view name, RecordMember& member) = 0;

private:
    friend Action<> describedCall(Component& component, std::string_view name);

    template <class T>
    class ValueOf;
    template <class Base, class T>
    class ListOf;
    template <class T>
    class LinkOf;
    template <class T>
    class RecordOf;

    std::string_view wantedCall;
    Component* holder = nullptr;
    Action<> foundCall;
};

// The operation that a component describes under this name; an empty action when there is none.
Action<> describedCall(Component& component, std::string_view name);

// All described fields of a component as a JSON map; references show as paths of objects.
void showFields(JsonWriter& out, Component& component);
void showLink(JsonWriter& out, const SceneObject* target);
void showLink(JsonWriter& out, const Template* target);

template <class T>
struct FieldElement {
    using Type = T;
};
template <class T>
struct FieldElement<std::vector<T>> {
    using Type = T;
};

// Where a member of this type leads; plain values lead nowhere.
template <class T>
struct FieldLink {
    static constexpr bool EXISTS = false;
};
template <class T>
struct FieldLink<Ref<T>> {
    static constexpr Fields::Leads LEADS = Fields::Leads::ToComponent;
    static bool fits(Component& candidate) { return dynamic_cast<T*>(&candidate); }
    static void assign(Ref<T>& link, const Fields::Target& target) { link = dynamic_cast<T*>(target.component); }
    static void show(JsonWriter& out, const Ref<T>& link) {
        const auto* component = dynamic_cast<const Component*>(link.get());
        showLink(out, component ? &component->object() : nullptr);
    }
    static const std::string& expected() { return typeName<T>(); }
};
template <>
struct FieldLink<Ref<SceneObject>> {
    static constexpr Fields::Leads LEADS = Fields::Leads::ToObject;
    static bool fits(Component&) { return true; }
    static void assign(Ref<SceneObject>& link, const Fields::Target& target) { link = target.object; }
    static void show(JsonWriter& out, const Ref<SceneObject>& link) { showLink(out, link.get()); }
    static const std::string& expected() { return typeName<SceneObject>(); }
};
template <>
struct FieldLink<const Template*> {
    static constexpr bool EXISTS = true;
    static constexpr Fields::Leads LEADS = Fields::Leads::ToTemplate;
    static bool fits(Component&) { return true; }
    static void assign(const Template*& link, const Fields::Target& target) { link = target.source; }
    static void show(JsonWriter& out, const Template* link) { showLink(out, link); }
    static const std::string& expected() { return typeName<Template*>(); }
};
template <>
struct FieldLink<Action<>> {
    static constexpr bool EXISTS = true;
    static constexpr Fields::Leads LEADS = Fields::Leads::ToCall;
    static bool fits(Component&) { return true; }
    static void assign(Action<>& link, const Fields::Target& target) {
        link = target.component ? describedCall(*target.component, target.call) : Action<>();
    }
    static void show(JsonWriter& out, const Action<>& link) { showField(out, link.alive()); }
    static const std::string& expected() { return typeName<Action<>>(); }
};

template <class T>
class Fields::ValueOf final : public ValueMember {
public:
    explicit ValueOf(T& member) : member(member) {}
    std::shared_ptr<const void> read(const Value& written) const override {
        T value{};
        return readField(written, value) ? std::make_shared<const T>(std::move(value)) : nullptr;
    }
    void assign(const void* read) override { member = *static_cast<const T*>(read); }
    void show(JsonWriter& out) const override { showField(out, member); }
    std::string expected() const override { return expectedKind<T>(); }

private:
    T& member;
};

template <class Base, class T>
class Fields::ListOf : public Base {
public:
    using Element = typename FieldElement<T>::Type;
    static constexpr bool LIST = !std::same_as<Element, T>;

    explicit ListOf(T& member) : member(member) {}
    bool isList() const override { return LIST; }
    size_t size() const override {
        if constexpr (LIST) return member.size();
        return 1;
    }
    void resize([[maybe_unused]] size_t size) override {
        if constexpr (LIST) member.resize(size);
    }

protected:
    Element& at([[maybe_unused]] size_t index) const {
        if constexpr (LIST)
            return member[index];
        else
            return member;
    }

private:
    T& member;
};

template <class T>
class Fields::LinkOf final : public ListOf<LinkMember, T> {
    using Link = FieldLink<typename FieldElement<T>::Type>;

public:
    using ListOf<LinkMember, T>::ListOf;
    Leads leads() const override { return Link::LEADS; }
    bool fits(Component& candidate) const override { return Link::fits(candidate); }
    void assign(size_t index, const Target& target) override { Link::assign(this->at(index), target); }
    void show(JsonWriter& out, size_t index) const override { Link::show(out, this->at(index)); }
    const std::string& expected() const override { return Link::expected(); }
};

template <class T>
class Fields::RecordOf final : public ListOf<RecordMember, T> {
public:
    using ListOf<RecordMember, T>::ListOf;
    void describe(size_t index, Fields& fields) override { this->at(index).describe(fields); }
};

template <class T>
void Fields::value(std::string_view name, T& member) {
    if constexpr (FieldLink<typename FieldElement<T>::Type>::EXISTS) {
        LinkOf<T> link(member);
        visit(name, link, false);
    } else {
        ValueOf<T> value(member);
        visit(name, value);
    }
}
template <class T>
void Fields::ref(std::string_view name, T& member) {
    LinkOf<T> link(member);
    visit(name, link, true);
}
template <class T>
void Fields::optional(std::string_view name, T& member) {
    LinkOf<T> link(member);
    visit(name, link, false);
}
template <class T>
void Fields::record(std::string_view name, T& member) {
    RecordOf<T> record(member);
    visit(name, record);
}

}  // namespace Runtime
