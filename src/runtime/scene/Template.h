#pragma once

#include <memory>
#include <string>
#include <vector>

#include "runtime/base/Json.h"
#include "runtime/base/Ref.h"

namespace Runtime {

class SceneObject;
struct Blueprint;

// The living objects among which a piece of a file stands, for its links that lead out of it.
struct Surroundings {
    int first;
    std::vector<Ref<SceneObject>> objects;
    std::shared_ptr<const Surroundings> outer;
};

// A template file, or one object of a scene or template file that others copy.
class Template {
public:
    Template(std::string path, Value written);
    Template(const Blueprint& blueprint, int object, std::shared_ptr<const Surroundings> around = nullptr);
    ~Template();

    const Blueprint& blueprint() const;  // read and checked at the first call
    int object() const { return first; }
    const Value& written() const { return content; }
    const std::shared_ptr<const Surroundings>& surroundings() const { return around; }
    bool leadsOut = false;  // a copy of the file makes its own template of this piece

private:
    std::string path;
    Value content;
    int first = 0;
    const Blueprint* file = nullptr;
    std::shared_ptr<const Surroundings> around;
    mutable std::unique_ptr<const Blueprint> own;
};

}  // namespace Runtime
