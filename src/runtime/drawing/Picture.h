#pragma once

#include <cstdint>
#include <filesystem>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "runtime/base/Vectors.h"

namespace Runtime {

// A picture by name. Its size is known at once; the pixels are read when it is first drawn, so a headless run never
// loads any.
class Picture {
public:
    // Reads the size from a PNG file; what is no PNG raises FormatError.
    static std::unique_ptr<Picture> open(std::string name, const std::filesystem::path& file);
    // From pixels made by code: red, green, blue and alpha a byte each, upper row first.
    Picture(std::string name, int width, int height, std::vector<uint8_t> pixels);
    ~Picture();
    Picture(const Picture&) = delete;
    Picture& operator=(const Picture&) = delete;

    const std::string& name() const { return title; }
    int width() const { return columns; }
    int height() const { return rows; }
    bool lowestRowFirst() const { return drawnByCamera; }  // what a camera drew
    int timesDrawn() const { return drawings; }            // by a camera, for the present window

    // The middle part that fills a room: at its own size, or larger where the room is.
    Box2 partFor(Vector2 room) const;

    // Frees the card's copy of the pixels; it is made again when the picture is drawn once more.
    void dropPixels() const;

    // What a camera draws for others to show: made at the first mention, filled by the camera whose `picture` has
    // this name. Scene files show it as "live/NAME". Whoever names a size changes it.
    static const Picture& live(std::string_view name, int width = 0, int height = 0);
    // Stands for every picture that is missing.
    static const Picture& placeholder();
    // A white spot that fades outwards: what a particle looks like unless it has a picture.
    static const Picture& softSpot();

private:
    friend class Textures;
    Picture() = default;

    std::string title;
    std::filesystem::path file;
    int columns = 0, rows = 0;
    bool drawnByCamera = false;
    std::vector<uint8_t> pixels;
    mutable unsigned texture = 0;  // kept by Textures
    mutable int drawings = 0;      // so is this
};

}  // namespace Runtime
