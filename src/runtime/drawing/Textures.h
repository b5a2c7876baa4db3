#pragma once

namespace Runtime {

class Picture;

// The card's copies of the pictures that were drawn so far.
class Textures {
public:
    // Reads the pixels at the first use. One that can't be read is shown as the placeholder, after a console line.
    static unsigned of(const Picture& picture);
    static void drop(const Picture& picture);
    // What a camera drew stands for the picture from now on; the texture stays the camera's.
    static void assign(const Picture& picture, unsigned texture);

    // The window opens and closes; what was made for an earlier one is forgotten.
    static void begin();
    static void end();
};

}  // namespace Runtime
