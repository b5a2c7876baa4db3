#include "common/ChannelBufferPool.h"

#include <atomic>
#include <mutex>
#include <vector>

namespace Quorvane::Utils::ChannelBufferPool {

namespace {

std::mutex lock;
std::vector<Buffer> pool;
std::atomic<int> limit = 128;

}  // namespace

Buffer get() {
    const std::scoped_lock hold(lock);
    if (pool.empty()) return std::make_unique<Ported::Buffers::DynamicChannelBufferBE>(512);
    Buffer buffer = std::move(pool.back());
    pool.pop_back();
    return buffer;
}

void put(Buffer buffer) {
    const std::scoped_lock hold(lock);
    if (!buffer || static_cast<int>(pool.size()) >= limit) return;
    buffer->clear();
    pool.push_back(std::move(buffer));
}

void clear() {
    const std::scoped_lock hold(lock);
    pool.clear();
}

void setSizeLimit(int sizeLimit) { limit = sizeLimit; }

}  // namespace Quorvane::Utils::ChannelBufferPool
