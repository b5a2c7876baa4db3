#pragma once

#include <memory>
#include <string>

#include "runtime/Json.h"

namespace Runtime {

struct Blueprint;

// A template file, or one object of a scene or template file that others copy.
class Template {
public:
    Template(std::string path, Value written);
    Template(const Blueprint& blueprint, int object);
    ~Template();

    const Blueprint& blueprint() const;  // read and checked at the first call
    int object() const { return first; }
    const Value& written() const { return content; }

private:
    std::string path;
    Value content;
    int first = 0;
    const Blueprint* file = nullptr;
    mutable std::unique_ptr<const Blueprint> own;
};

}  // namespace Runtime
