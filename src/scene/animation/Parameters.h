#pragma once

#include "runtime/motion/Animator.h"

// What the plans of all figures know.
namespace Client::Animation {

inline const int SPEED = Runtime::Animator::parameter("Speed");
inline const int ATTACK = Runtime::Animator::parameter("Attack"), STOP_ATTACK = Runtime::Animator::parameter("StopAttack");
inline const int DEATH = Runtime::Animator::parameter("Death"), GET_HIT = Runtime::Animator::parameter("GetHit");

}  // namespace Client::Animation
