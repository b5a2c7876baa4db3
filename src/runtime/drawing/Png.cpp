/*
 * Packs pixels of four bytes each, upper row first, into a PNG file held in a string. toPng
 * filters the rows, compresses them with zlib and wraps the result in the three chunks a plain PNG
 * needs. The caller must supply width * height * 4 bytes, as the size isn't checked.
 */
#include "runtime/drawing/Png.h"

#include <zlib.h>

#include <string_view>

namespace Runtime {
namespace {

void appendNumber(std::string& out, uint32_t number) {
    // PNG wants the highest byte first: 300 becomes 0, 0, 1, 44.
    for (const int shift : {24, 16, 8, 0}) out += static_cast<char>(number >> shift & 255);
}

void appendChunk(std::string& out, const char* kind, std::string_view content) {
    appendNumber(out, static_cast<uint32_t>(content.size()));
    // The checksum covers kind and content but not the length, so it starts after it.
    const size_t start = out.size();
    out.append(kind, 4).append(content);
    appendNumber(out, static_cast<uint32_t>(crc32(0, reinterpret_cast<const Bytef*>(out.data() + start),
                                                  static_cast<uInt>(out.size() - start))));
}

}  // namespace

std::string toPng(int width, int height, const std::vector<uint8_t>& pixels) {
    std::string header;
    appendNumber(header, static_cast<uint32_t>(width));
    appendNumber(header, static_cast<uint32_t>(height));
    // Eight bits a channel, colour with alpha, then three zeros for the standard methods and no
    // interlacing. The explicit length keeps those zeros, at which a C string would end.
    header.append("\x08\x06\0\0\0", 5);

    // Each row tells how it differs from the one above: smooth pictures shrink to a fraction, and are read fast.
    const size_t stride = static_cast<size_t>(width) * 4;
    std::string rows;
    rows.reserve((stride + 1) * static_cast<size_t>(height));
    for (size_t y = 0; y < static_cast<size_t>(height); ++y) {
        const uint8_t* row = pixels.data() + y * stride;
        // Filter 2 stands before each row and means "minus the row above".
        rows += '\2';
        // Differences wrap at 256, as the filter demands: 3 below 250 is stored as 9. The first
        // row has zeros above it.
        for (size_t x = 0; x < stride; ++x) rows += static_cast<char>(row[x] - (y > 0 ? *(row + x - stride) : 0));
    }
    // Room for the worst case; compress2 then puts the true length into size, and the string is
    // cut to it.
    uLongf size = compressBound(static_cast<uLong>(rows.size()));
    std::string packed(size, '\0');
    compress2(reinterpret_cast<Bytef*>(packed.data()), &size, reinterpret_cast<const Bytef*>(rows.data()),
              static_cast<uLong>(rows.size()), 3);
    packed.resize(size);

    std::string file = "\x89PNG\r\n\x1a\n";
    appendChunk(file, "IHDR", header);
    appendChunk(file, "IDAT", packed);
    appendChunk(file, "IEND", {});
    return file;
}

}  // namespace Runtime
