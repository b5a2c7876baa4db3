/*
 * Wraps OpenGL objects in owners that create them when built and delete them when destroyed, so a
 * context must be current both times. To draw, a target and a program are put to use, uniforms are
 * set, and a shape or a cover is drawn. A shape keeps its vertices and gets new instances through
 * load() before draw(). Shaders or targets that the driver refuses raise an Error with its
 * details. Calls leave their bindings behind in places, so each user binds what it needs.
 */
#include "runtime/drawing/Gl.h"

#include <epoxy/gl.h>

#include <algorithm>
#include <iterator>
#include <string>
#include <string_view>
#include <utility>

#include "runtime/base/Error.h"

namespace Runtime::Gl {
namespace {

// What version 3.3 has and is used here, but 3.1 may lack.
constexpr const char* ADDITIONS[] = {"GL_ARB_explicit_attrib_location", "GL_ARB_instanced_arrays",
                                     "GL_ARB_texture_swizzle"};

// Version 1.40 belongs to OpenGL 3.1 and lacks fixed attribute places, hence the extension. Shader
// sources must keep to what both versions understand.
const char* versionLine() {
    return epoxy_gl_version() >= 33 ? "#version 330 core\n"
                                    : "#version 140\n#extension GL_ARB_explicit_attrib_location : require\n";
}

unsigned compile(const char* name, unsigned kind, Program::Source source) {
    const unsigned shader = glCreateShader(kind);
    // The driver reads the pieces as one text, in which the version line has to come first.
    std::vector<const char*> parts{versionLine()};
    parts.insert(parts.end(), source);
    glShaderSource(shader, static_cast<int>(parts.size()), parts.data(), nullptr);
    glCompileShader(shader);
    int good = 0;
    glGetShaderiv(shader, GL_COMPILE_STATUS, &good);
    if (!good) {
        char text[2000] = "";
        glGetShaderInfoLog(shader, sizeof text, nullptr, text);
        throw Error(std::string("The shader \"") + name + "\" doesn't compile: " + text);
    }
    return shader;
}

// Writes into the bound vertex array and refers to the buffer bound to GL_ARRAY_BUFFER at this
// moment, so both must be bound before. Divisor 0 steps with each vertex, 1 with each instance.
void describe(const std::vector<Shape::Field>& fields, size_t stride, size_t start, unsigned divisor) {
    for (const Shape::Field& field : fields) {
        const auto place = static_cast<unsigned>(field.place);
        glEnableVertexAttribArray(place);
        // `bytes` decides twice: it picks the type and asks for scaling, so that 255 arrives as
        // 1.0. The pointer is really an offset into the buffer.
        glVertexAttribPointer(place, field.count, field.bytes ? GL_UNSIGNED_BYTE : GL_FLOAT, field.bytes,
                              static_cast<int>(stride), reinterpret_cast<const void*>(start + field.offset));
        glVertexAttribDivisor(place, divisor);
    }
}

}  // namespace

// Epoxy gives the version as ten times the major number plus the minor: 33 is 3.3.
bool suffices() {
    const int version = epoxy_gl_version();
    return version >= 33 ||
           (version >= 31 && std::all_of(std::begin(ADDITIONS), std::end(ADDITIONS), epoxy_has_gl_extension));
}

Program::Program(const char* name, Source vertex, Source fragment) : id(glCreateProgram()) {
    const unsigned shaders[] = {compile(name, GL_VERTEX_SHADER, vertex), compile(name, GL_FRAGMENT_SHADER, fragment)};
    for (const unsigned shader : shaders) glAttachShader(id, shader);
    glLinkProgram(id);
    // A deleted shader lives on while it is attached, so it goes together with the program.
    for (const unsigned shader : shaders) glDeleteShader(shader);
    int good = 0;
    glGetProgramiv(id, GL_LINK_STATUS, &good);
    if (!good) {
        char text[2000] = "";
        glGetProgramInfoLog(id, sizeof text, nullptr, text);
        throw Error(std::string("The shader \"") + name + "\" doesn't link: " + text);
    }
}
Program::~Program() { glDeleteProgram(id); }

void Program::use() const { glUseProgram(id); }
// Places are looked up by name at each call. A name the program doesn't have, or that its compiler
// dropped as unused, gives -1, which OpenGL ignores silently.
void Program::set(const char* uniform, int value) const { glUniform1i(glGetUniformLocation(id, uniform), value); }
void Program::set(const char* uniform, float value) const { glUniform1f(glGetUniformLocation(id, uniform), value); }
void Program::set(const char* uniform, Vector2 value) const {
    glUniform2f(glGetUniformLocation(id, uniform), value.x, value.y);
}
void Program::set(const char* uniform, Vector3 value) const {
    glUniform3f(glGetUniformLocation(id, uniform), value.x, value.y, value.z);
}
void Program::set(const char* uniform, Color value) const {
    glUniform4f(glGetUniformLocation(id, uniform), value.r, value.g, value.b, value.a);
}
void Program::set(const char* uniform, const Matrix4& value) const {
    // Sent without transposing, so `m` must hold the matrix column by column, its 16 floats in a
    // row.
    glUniformMatrix4fv(glGetUniformLocation(id, uniform), 1, GL_FALSE, value.m[0].data());
}

// Indices have 16 bits, so a shape can address 65536 vertices at most. Instance fields are only
// remembered here, since their start depends on each draw.
Shape::Shape(const void* vertices, size_t size, size_t vertexStride, std::initializer_list<Field> fields,
             const std::vector<uint16_t>& indices, size_t instanceStride, std::initializer_list<Field> instanceFields)
    : indexCount(static_cast<int>(indices.size())), stride(instanceStride), instanceFields(instanceFields) {
    glGenVertexArrays(1, &array);
    glBindVertexArray(array);
    unsigned buffers[3];
    glGenBuffers(3, buffers);
    vertexBuffer = buffers[0], indexBuffer = buffers[1], instanceBuffer = buffers[2];
    glBindBuffer(GL_ARRAY_BUFFER, vertexBuffer);
    glBufferData(GL_ARRAY_BUFFER, static_cast<GLsizeiptr>(size), vertices, GL_STATIC_DRAW);
    describe(fields, vertexStride, 0, 0);
    // The vertex array remembers this binding, so it must happen while the array is bound; draw()
    // then needs no index buffer of its own.
    glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, indexBuffer);
    glBufferData(GL_ELEMENT_ARRAY_BUFFER, static_cast<GLsizeiptr>(indices.size() * sizeof indices[0]), indices.data(),
                 GL_STATIC_DRAW);
    glBindVertexArray(0);
}
Shape::~Shape() {
    const unsigned buffers[] = {vertexBuffer, indexBuffer, instanceBuffer};
    glDeleteBuffers(3, buffers);
    glDeleteVertexArrays(1, &array);
}

void Shape::load(const void* instances, size_t count) {
    glBindBuffer(GL_ARRAY_BUFFER, instanceBuffer);
    const size_t size = count * stride;
    // Room is twice the need and never shrinks: 1000 bytes reserve 2000, 1500 still fit, and 2001
    // raise it to 4002.
    if (size > room) room = size * 2;
    // New room each time: the card may still read the old one.
    glBufferData(GL_ARRAY_BUFFER, static_cast<GLsizeiptr>(room), nullptr, GL_STREAM_DRAW);
    glBufferSubData(GL_ARRAY_BUFFER, 0, static_cast<GLsizeiptr>(size), instances);
}

void Shape::draw(size_t first, size_t count) const {
    if (count == 0) return;
    glBindVertexArray(array);
    glBindBuffer(GL_ARRAY_BUFFER, instanceBuffer);
    // The start is moved by describing the fields anew, as OpenGL 3.3 has no draw call with a
    // first instance: with a stride of 64, instance 10 begins at byte 640.
    describe(instanceFields, stride, first * stride, 1);
    glDrawElementsInstanced(GL_TRIANGLES, indexCount, GL_UNSIGNED_SHORT, nullptr, static_cast<int>(count));
    glBindVertexArray(0);
}

// Builds colour and depth storage for one framebuffer, which stays bound afterwards.
Target::Target(Kind kind, int width, int height) : sort(kind), columns(width), rows(height) {
    glGenFramebuffers(1, &id);
    glBindFramebuffer(GL_FRAMEBUFFER, id);
    if (kind == Kind::SmoothColor) {
        glGenRenderbuffers(1, &image);
        glBindRenderbuffer(GL_RENDERBUFFER, image);
        glRenderbufferStorageMultisample(GL_RENDERBUFFER, 4, GL_RGBA8, width, height);
        glFramebufferRenderbuffer(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_RENDERBUFFER, image);
    } else {
        glGenTextures(1, &image);
        glBindTexture(GL_TEXTURE_2D, image);
        // A processor copies and stretches a picture fastest in the window's own order of colours. It only takes that
        // when the size of a colour is left open, which a card might answer with another.
        const int format = kind == Kind::Shadow ? GL_RG16F : byProcessor() ? GL_RGBA : GL_RGBA8;
        glTexImage2D(GL_TEXTURE_2D, 0, format, width, height, 0, GL_BGRA, GL_UNSIGNED_BYTE, nullptr);
        // The default filter expects smaller copies of the picture, and without them the texture
        // would count as incomplete.
        glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, GL_LINEAR);
        glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAG_FILTER, GL_LINEAR);
        glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_S, GL_CLAMP_TO_EDGE);
        glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_T, GL_CLAMP_TO_EDGE);
        glFramebufferTexture2D(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, image, 0);
    }
    glGenRenderbuffers(1, &depth);
    glBindRenderbuffer(GL_RENDERBUFFER, depth);
    // Depth needs as many samples as the colours, or the framebuffer is incomplete; 0 means
    // ordinary storage.
    glRenderbufferStorageMultisample(GL_RENDERBUFFER, kind == Kind::SmoothColor ? 4 : 0, GL_DEPTH_COMPONENT32F, width,
                                     height);
    glFramebufferRenderbuffer(GL_FRAMEBUFFER, GL_DEPTH_ATTACHMENT, GL_RENDERBUFFER, depth);
    if (glCheckFramebufferStatus(GL_FRAMEBUFFER) != GL_FRAMEBUFFER_COMPLETE)
        throw Error("The graphics driver refuses a drawing target of " + std::to_string(width) + " × " +
                    std::to_string(height) + ".");
}
Target::~Target() {
    // Renderbuffers and textures are numbered separately, so the kind must decide which of them
    // `image` names.
    if (sort == Kind::SmoothColor)
        glDeleteRenderbuffers(1, &image);
    else
        glDeleteTextures(1, &image);
    glDeleteRenderbuffers(1, &depth);
    glDeleteFramebuffers(1, &id);
}

void Target::use() const {
    glBindFramebuffer(GL_FRAMEBUFFER, id);
    glViewport(0, 0, columns, rows);
}

// Copying from four samples a pixel also blends them into one, which OpenGL allows only between
// equal sizes. Afterwards `id` stays bound for reading and `frame` for drawing.
void Target::copyTo(unsigned frame) const {
    glBindFramebuffer(GL_READ_FRAMEBUFFER, id);
    glBindFramebuffer(GL_DRAW_FRAMEBUFFER, frame);
    glBlitFramebuffer(0, 0, columns, rows, 0, 0, columns, rows, GL_COLOR_BUFFER_BIT, GL_NEAREST);
}

// The unit stays active, so later texture calls go to it.
void bindTexture(int unit, unsigned texture) {
    glActiveTexture(GL_TEXTURE0 + static_cast<unsigned>(unit));
    glBindTexture(GL_TEXTURE_2D, texture);
}

// Both names are Mesa's software renderers. Needs a current context, without which there is no
// name to read.
bool byProcessor() {
    const std::string_view renderer(reinterpret_cast<const char*>(glGetString(GL_RENDERER)));
    return renderer.starts_with("llvmpipe") || renderer.starts_with("softpipe");
}

// The array has no attributes, but the core profile draws nothing without one. The vertex shader
// must therefore make the corners from the vertex number.
Cover::Cover() { glGenVertexArrays(1, &array); }
Cover::~Cover() { glDeleteVertexArrays(1, &array); }
void Cover::draw(int triangles) const {
    glBindVertexArray(array);
    glDrawArrays(GL_TRIANGLES, 0, triangles * 3);
    glBindVertexArray(0);
}

namespace {
std::function<void(const char*)> watcher;
}
void watchParts(std::function<void(const char* part)> call) { watcher = std::move(call); }
void ended(const char* part) {
    if (!watcher) return;
    // Waits until everything is really drawn, so that the watcher's clock covers the work and not
    // just the giving of orders. Without a watcher nothing waits.
    glFinish();
    watcher(part);
}
void handOver(const char* part) {
    glFlush();
    ended(part);
}

}  // namespace Runtime::Gl
