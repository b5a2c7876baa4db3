#pragma once

// For headers of the game that only name these classes, room by room. The engine doesn't include it, since its lower
// rooms don't know the upper ones.
namespace Runtime {

// base
class Date;
class Value;

// scene
class Component;
class Fields;
class Routine;
class SceneObject;
class Template;

// motion
class Animator;
class ClipAnimation;
class Spline;
class SplineFollower;
class Tween;

// physics
class Body;
class BoxCollider;
class CapsuleCollider;
class Collider;
class Obstacle;
class Walker;
namespace Physics {
class Sight;
}

// drawing
class Camera;
class Light;
class MeshCombiner;
class Particles;
class Picture;
class PictureRenderer;
class Renderer;
class SkinnedMesh;
class WorldText;

// widgets
class Bar;
class Button;
class Canvas;
class CanvasGroup;
class Control;
class Dropdown;
class Graphic;
class Image;
class Joystick;
class LayoutElement;
class Rectangle;
class RecyclingList;
class Row;
class ScrollArea;
class SnappingView;
class Text;
class Toggle;
enum class TouchPhase;

// sound
namespace Audio {
class Sound;
}

}  // namespace Runtime
