/*
 * Holds pictures by size and name, and leaves their texture to Textures. A picture comes from the
 * head of a PNG file, from pixels made in code, or as a live one that a camera fills. The live
 * ones, the placeholder and the soft spot are statics made on first use, so references to them
 * stay good while the program runs.
 */
#include "runtime/drawing/Picture.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <fstream>
#include <map>

#include "runtime/base/Error.h"
#include "runtime/drawing/Textures.h"

namespace Runtime {

std::unique_ptr<Picture> Picture::open(std::string name, const std::filesystem::path& file) {
    // These 24 bytes reach just far enough: 8 of signature, 8 for the length and kind of the first
    // chunk, then width at 16 and height at 20.
    std::array<unsigned char, 24> head{};
    std::ifstream stream(file, std::ios::binary);
    stream.read(reinterpret_cast<char*>(head.data()), head.size());
    constexpr std::array<unsigned char, 8> SIGNATURE{0x89, 'P', 'N', 'G', '\r', '\n', 0x1a, '\n'};
    // A file shorter than the head makes the read fail and is refused here too.
    if (!stream || !std::equal(SIGNATURE.begin(), SIGNATURE.end(), head.begin()))
        throw FormatError("The picture " + file.string() + " is no PNG file.");
    const auto number = [&](size_t at) {
        // The highest byte comes first: 0, 0, 1, 44 is 300. With the top bit set the result is
        // negative, which the check for a size below catches.
        return head[at] << 24 | head[at + 1] << 16 | head[at + 2] << 8 | head[at + 3];
    };
    std::unique_ptr<Picture> picture(new Picture);
    picture->title = std::move(name);
    picture->file = file;
    picture->columns = number(16);
    picture->rows = number(20);
    if (picture->columns <= 0 || picture->rows <= 0)
        throw FormatError("The picture " + file.string() + " has no size.");
    return picture;
}

Picture::Picture(std::string name, int width, int height, std::vector<uint8_t> pixels)
    : title(std::move(name)), columns(width), rows(height), pixels(std::move(pixels)) {}

Picture::~Picture() { dropPixels(); }

Box2 Picture::partFor(Vector2 room) const {
    const Vector2 own{static_cast<float>(columns), static_cast<float>(rows)};
    // Dividing by the largest ratio keeps the shares within 1. For a picture of 200 by 100, a room
    // of 100 by 100 gets the middle half of the width, {0.25, 0, 0.5, 1}; a room of 400 by 100
    // gets the full width and half the height.
    const Vector2 share = Vector2{room.x / own.x, room.y / own.y} / std::max({1.0f, room.x / own.x, room.y / own.y});
    return {(1 - share.x) / 2, (1 - share.y) / 2, share.x, share.y};
}

void Picture::dropPixels() const { Textures::drop(*this); }

const Picture& Picture::live(std::string_view name, int width, int height) {
    constexpr int SIDE = 512;  // until somebody names a size
    static std::map<std::string, Picture, std::less<>> all;
    auto found = all.find(name);
    if (found == all.end()) {
        const std::string key(name);
        // Built in place, because a picture can't be copied. Nodes of a map don't move, so later
        // names leave earlier references valid.
        found = all.try_emplace(key, "live/" + key, SIDE, SIDE, std::vector<uint8_t>{}).first;
        found->second.drawnByCamera = true;
    }
    Picture& picture = found->second;
    // Both sides must be given; a mention without a size leaves the present one.
    if (width > 0 && height > 0) picture.columns = width, picture.rows = height;
    return picture;
}

// Four soft squares, violet and dark: nobody takes it for art, and it doesn't hurt.
const Picture& Picture::placeholder() {
    static const Picture picture = [] {
        std::vector<uint8_t> pixels;
        for (int y = 0; y < 64; ++y)
            for (int x = 0; x < 64; ++x)
                for (const int part :
                     (x < 32) == (y < 32) ? std::array{201, 92, 224, 255} : std::array{52, 40, 78, 255})
                    pixels.push_back(static_cast<uint8_t>(part));
        return Picture("placeholder", 64, 64, std::move(pixels));
    }();
    return picture;
}

const Picture& Picture::softSpot() {
    static const Picture picture = [] {
        constexpr int SIDE = 64;
        std::vector<uint8_t> pixels;
        // Takes the middle of a pixel to the range from -1 to 1: pixel 0 lies at -0.984 and pixel
        // 63 at 0.984.
        const auto place = [](int pixel) { return (static_cast<float>(pixel) + 0.5f) / SIDE * 2 - 1; };
        for (int y = 0; y < SIDE; ++y)
            for (int x = 0; x < SIDE; ++x) {
                const float in = std::max(0.0f, 1 - std::hypot(place(x), place(y)));
                // A smooth step from 0 at the rim to 1 in the middle; halfway out, alpha is 127.
                // The colour is white even where alpha is 0, so blending neighbouring pixels
                // darkens no edge.
                pixels.insert(pixels.end(), {255, 255, 255, static_cast<uint8_t>(in * in * (3 - 2 * in) * 255)});
            }
        return Picture("spot", SIDE, SIDE, std::move(pixels));
    }();
    return picture;
}

}  // namespace Runtime
