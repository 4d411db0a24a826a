#pragma once

#include <cstdint>

namespace simulation {

/// The memory of one frame: this header at the start of a block, and everything else behind it. All
/// links are offsets from the start, so the block works wherever it is copied to. Memory that isn't
/// in use is zero, apart from the links between free pieces.
class FrameHeap {
public:
    void Init(uint32_t capacity, uint32_t used);
    uint32_t Used() const { return _used; }

    /// Zeroed, for as long as the frame lives.
    uint32_t Reserve(uint32_t size);
    /// Zeroed. The piece holds `RoundUp(size)` bytes.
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
    uint32_t _free[30];  // by power of two
};

}  // namespace simulation
