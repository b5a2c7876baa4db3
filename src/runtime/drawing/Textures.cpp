/*
 * Makes textures for pictures when they are first asked for and keeps their numbers in the
 * pictures. of takes the pixels from memory or the file, uploads them and notes the picture in
 * drawn. drop and end delete what is noted there, while a texture from assign is only ever
 * forgotten. Uploads and deletions need the window's GL context, so they belong between begin and
 * end.
 */
#include "runtime/drawing/Textures.h"

#include <SDL_image.h>
#include <epoxy/gl.h>

#include <unordered_set>
#include <vector>

#include "runtime/base/Console.h"
#include "runtime/drawing/Picture.h"

namespace Runtime {
namespace {

// These are bare pointers that end follows, so a picture has to be dropped before it goes away.
std::unordered_set<const Picture*> drawn;  // those that hold a texture of the present window
bool open = false;

std::vector<uint8_t> readPixels(const Picture& picture, const std::filesystem::path& file) {
    SDL_Surface* const read = IMG_Load(file.c_str());
    SDL_Surface* const plain = read ? SDL_ConvertSurfaceFormat(read, SDL_PIXELFORMAT_RGBA32, 0) : nullptr;
    SDL_FreeSurface(read);
    std::vector<uint8_t> pixels;
    // A file whose size differs from what the picture states counts as unreadable.
    if (plain && plain->w == picture.width() && plain->h == picture.height()) {
        pixels.reserve(static_cast<size_t>(plain->pitch) * static_cast<size_t>(plain->h));
        for (int y = 0; y < plain->h; ++y) {
            // Rows are copied one by one because a surface's pitch may be longer than its pixels.
            const auto* row = static_cast<const uint8_t*>(plain->pixels) + static_cast<ptrdiff_t>(y) * plain->pitch;
            pixels.insert(pixels.end(), row, row + static_cast<ptrdiff_t>(plain->w) * 4);
        }
    }
    SDL_FreeSurface(plain);
    if (pixels.empty()) Console::error("The picture " + file.string() + " can't be read.");
    return pixels;
}

// Colours are kept times their alpha: edges stay clean however small or large a picture is drawn.
unsigned upload(int width, int height, std::vector<uint8_t> pixels) {
    // Adding 127 rounds to the nearest: 100 at alpha 254 gives 25527 / 255 = 100, where plain
    // division would give 99. This comes before the mipmaps, which would otherwise mix in the
    // colour of clear pixels.
    for (size_t i = 0; i < pixels.size(); i += 4)
        for (size_t part = i; part < i + 3; ++part)
            pixels[part] = static_cast<uint8_t>((pixels[part] * pixels[i + 3] + 127) / 255);
    unsigned texture = 0;
    glGenTextures(1, &texture);
    glBindTexture(GL_TEXTURE_2D, texture);
    glTexImage2D(GL_TEXTURE_2D, 0, GL_RGBA8, width, height, 0, GL_RGBA, GL_UNSIGNED_BYTE, pixels.data());
    glGenerateMipmap(GL_TEXTURE_2D);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, GL_LINEAR_MIPMAP_LINEAR);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAG_FILTER, GL_LINEAR);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_S, GL_CLAMP_TO_EDGE);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_T, GL_CLAMP_TO_EDGE);
    return texture;
}

}  // namespace

unsigned Textures::of(const Picture& picture) {
    if (picture.texture) return picture.texture;
    std::vector<uint8_t> pixels = picture.pixels;
    if (pixels.empty() && !picture.file.empty()) {
        pixels = readPixels(picture, picture.file);
        if (pixels.empty()) pixels = Picture::placeholder().pixels;
    }
    // A picture with neither pixels nor a file starts out fully transparent.
    if (pixels.empty()) pixels.resize(static_cast<size_t>(picture.columns) * static_cast<size_t>(picture.rows) * 4);
    const bool whole = pixels.size() == static_cast<size_t>(picture.columns) * static_cast<size_t>(picture.rows) * 4;
    const Picture& shown = whole ? picture : Picture::placeholder();
    picture.texture = upload(shown.columns, shown.rows, std::move(pixels));
    drawn.insert(&picture);
    return picture.texture;
}

void Textures::drop(const Picture& picture) {
    if (drawn.erase(&picture) && open) glDeleteTextures(1, &picture.texture);
    picture.texture = 0;
}

void Textures::assign(const Picture& picture, unsigned texture) {
    // Frees a texture that of had made, before its number is overwritten.
    drop(picture);
    picture.texture = texture;
    picture.drawings = texture ? picture.drawings + 1 : 0;
}

void Textures::begin() { open = true; }

// drop takes each picture out of the set, which ends the loop. open has to stay true until then,
// or the textures wouldn't be deleted.
void Textures::end() {
    while (!drawn.empty()) drop(**drawn.begin());
    open = false;
}

}  // namespace Runtime
