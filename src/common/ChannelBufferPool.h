#pragma once

#include <memory>

#include "common/ChannelBuffer.h"

// Keeps buffers with the room they grew to, so that sending a command seldom allocates. Any thread may use it.
namespace Quorvane::Utils::ChannelBufferPool {

using Buffer = std::unique_ptr<Ported::Buffers::ChannelBuffer>;

// The buffer that came back last, or a new one of 512 bytes. Both indexes are 0.
Buffer get();
void put(Buffer buffer);
void clear();
// The most buffers kept; those that are idle already stay.
void setSizeLimit(int sizeLimit);

}  // namespace Quorvane::Utils::ChannelBufferPool
