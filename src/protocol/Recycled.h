#pragma once

#include <cstddef>
#include <new>

namespace Quorvane::Serialization {

// Blocks of one size that were given back. A profile comes with hundreds of records, and goes when the next one comes.
template <size_t SIZE>
class KeptBlocks {
public:
    ~KeptBlocks() {
        ended = true;
        while (first) ::operator delete(pop());
    }

    static void* take() { return ended || !blocks.first ? ::operator new(SIZE) : blocks.pop(); }
    static void give(void* block) {
        if (ended || blocks.count == MOST) return ::operator delete(block);
        blocks.first = new (block) Block{blocks.first};
        ++blocks.count;
    }

private:
    struct Block {
        Block* next;
    };
    static constexpr size_t MOST = 2048;

    void* pop() {
        Block* block = first;
        first = block->next;
        --count;
        return block;
    }

    static thread_local KeptBlocks blocks;
    static thread_local bool ended;  // some records outlive their thread's own things

    Block* first = nullptr;
    size_t count = 0;
};
template <size_t SIZE>
thread_local KeptBlocks<SIZE> KeptBlocks<SIZE>::blocks;
template <size_t SIZE>
thread_local bool KeptBlocks<SIZE>::ended = false;

// For std::allocate_shared. Sanitizers see each record on its own.
template <class T>
struct Recycled {
    using value_type = T;

    Recycled() = default;
    template <class U>
    Recycled(const Recycled<U>&) {}

#ifdef __SANITIZE_ADDRESS__
    T* allocate(size_t) { return static_cast<T*>(::operator new(sizeof(T))); }
    void deallocate(T* block, size_t) { ::operator delete(block); }
#else
    T* allocate(size_t) { return static_cast<T*>(KeptBlocks<sizeof(T)>::take()); }
    void deallocate(T* block, size_t) { KeptBlocks<sizeof(T)>::give(block); }
#endif
    friend bool operator==(const Recycled&, const Recycled&) { return true; }
};

}  // namespace Quorvane::Serialization
