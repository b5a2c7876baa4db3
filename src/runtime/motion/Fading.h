#pragma once

namespace Runtime {

// A component that clips can fade, and maybe tint.
class Fading {
public:
    virtual ~Fading() = default;
    virtual float alpha() const = 0;
    virtual void setAlpha(float alpha) = 0;
    virtual float tintShare() const { return 0; }
    virtual void setTintShare(float) {}
};

// One that fades all below its object too; it goes first.
class FadingGroup : public Fading {};

}  // namespace Runtime
