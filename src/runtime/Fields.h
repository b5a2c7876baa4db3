#pragma once

#include <functional>
#include <string_view>
#include <vector>

#include "runtime/Ref.h"

namespace Runtime {

// What scene and template files may set on a component, and what clicks and clips may call on it. Each component
// lists it once:
//   void MessageBox::describe(Fields& fields) {
//       fields.value("title", title);                    // bool, numbers, text, enumeration, vector, colour, picture
//       fields.ref("panel", panel);                      // Ref<SceneObject>, Ref<Component or interface>; required
//       fields.optional("icon", icon);                   // may be absent
//       fields.ref("cells", cells);                      // std::vector of the same
//       fields.record("timing", timing);                 // a struct with its own describe(Fields&)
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
    void ref(std::string_view name, Ref<T>& member);
    template <class T>
    void ref(std::string_view name, std::vector<Ref<T>>& members);
    template <class T>
    void optional(std::string_view name, Ref<T>& member);
    template <class T>
    void optional(std::string_view name, std::vector<Ref<T>>& members);
    template <class T>
    void record(std::string_view name, T& member);
    template <class T>
    void record(std::string_view name, std::vector<T>& members);
    template <class C>
    void call(std::string_view name, void (C::*method)());
};

}  // namespace Runtime
