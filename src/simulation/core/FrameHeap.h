#pragma once

#include <cstdint>

namespace simulation {

/// The memory of one frame. This header is at the start of the block, and everything else follows
/// it. All links are offsets from the start, so the block can be copied to any address. Unused
/// memory is zero, except for the links between free pieces.
class FrameHeap {
public:
    void Init(uint32_t capacity, uint32_t used);
    uint32_t Used() const { return _used; }

    /// Reserves zeroed memory that is never released, and returns its offset.
    uint32_t Reserve(uint32_t size);
    /// Allocates a zeroed piece of `RoundUp(size)` bytes and returns its offset.
    uint32_t Allocate(uint32_t size);
    void Release(uint32_t offset, uint32_t size);
    static uint32_t RoundUp(uint32_t size);

    template <class T>
    T* At(uint32_t offset) {
        return reinterpret_cast<T*>(reinterpret_cast<char*>(this) + offset);
    }
    template <class T>
    const T* At(uint32_t offset) const {
        return reinterpret_cast<const T*>(reinterpret_cast<const char*>(this) + offset);
    }

private:
    uint32_t _used;
    uint32_t _capacity;
    uint32_t _free[30];  // the first free piece of each size, by power of two
};

}  // namespace simulation
