#pragma once

#include <cstddef>
#include <cstdint>
#include <functional>
#include <initializer_list>
#include <vector>

#include "runtime/base/Vectors.h"

// Owners of what the graphics card holds. Only the files that draw include this; all of it needs a window.
namespace Runtime::Gl {

bool suffices();  // the driver offers OpenGL 3.3, or 3.1 with what else is used here

class Program {
public:
    // Sources without the version line, in pieces. A compiler's complaint raises an Error that names the program.
    using Source = std::initializer_list<const char*>;
    Program(const char* name, Source vertex, Source fragment);
    ~Program();
    Program(const Program&) = delete;
    Program& operator=(const Program&) = delete;

    void use() const;
    // Of the program in use.
    void set(const char* uniform, int value) const;
    void set(const char* uniform, float value) const;
    void set(const char* uniform, Vector2 value) const;
    void set(const char* uniform, Vector3 value) const;
    void set(const char* uniform, Color value) const;
    void set(const char* uniform, const Matrix4& value) const;

private:
    unsigned id;
};

// Vertices that never change, and instances that are written anew for each draw.
class Shape {
public:
    struct Field {
        int place;
        int count;  // floats, or bytes from 0 to 1
        size_t offset;
        bool bytes = false;
    };

    Shape(const void* vertices, size_t size, size_t stride, std::initializer_list<Field> fields,
          const std::vector<uint16_t>& indices, size_t instanceStride, std::initializer_list<Field> instanceFields);
    ~Shape();
    Shape(const Shape&) = delete;
    Shape& operator=(const Shape&) = delete;

    void load(const void* instances, size_t count);
    void draw(size_t first, size_t count) const;  // of the loaded ones

private:
    unsigned array, vertexBuffer, indexBuffer, instanceBuffer;
    int indexCount;
    size_t stride;
    std::vector<Field> instanceFields;
    size_t room = 0;
};

// A picture that is drawn into.
class Target {
public:
    enum class Kind {
        Color,
        SmoothColor,  // four samples a pixel; can only be copied
        Shadow,       // two real numbers a pixel
    };

    Target(Kind kind, int width, int height);
    ~Target();
    Target(const Target&) = delete;
    Target& operator=(const Target&) = delete;

    Kind kind() const { return sort; }
    int width() const { return columns; }
    int height() const { return rows; }
    unsigned texture() const { return image; }
    unsigned frame() const { return id; }
    void use() const;
    void copyTo(unsigned frame) const;  // of the same size; 0 is the window

private:
    unsigned id = 0, image = 0, depth = 0;
    Kind sort;
    int columns, rows;
};

void bindTexture(int unit, unsigned texture);
bool byProcessor();  // there is no graphics card

// Covers the whole target, for programs that look at each of its pixels.
class Cover {
public:
    Cover();
    ~Cover();
    Cover(const Cover&) = delete;
    Cover& operator=(const Cover&) = delete;
    void draw(int triangles = 1) const;

private:
    unsigned array = 0;
};

// A part of a frame is complete: for measurements alone.
void ended(const char* part);
// The same, and whoever draws begins with it while the next one is prepared. A processor saves time so with the largest
// part; each further beginning would cost it more, since all its threads wait for each other then.
void handOver(const char* part);
// For measurements: `call` hears of each part once it is drawn. That slows it all down.
void watchParts(std::function<void(const char* part)> call);

}  // namespace Runtime::Gl
