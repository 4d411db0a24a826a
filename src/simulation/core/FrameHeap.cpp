/*
 * Hands out memory from one block by advancing `_used`, and reuses released pieces through a free
 * list per power of two. Offset 0 can mean "no piece" because the header is there.
 */
#include "simulation/core/FrameHeap.h"

#include <algorithm>
#include <bit>
#include <string>
#include <utility>

#include "base/Exception.h"

namespace simulation {

namespace {

constexpr uint32_t kSmallest = 16;

}  // namespace

void FrameHeap::Init(uint32_t capacity, uint32_t used) {
    _used = used;
    _capacity = capacity;
}

uint32_t FrameHeap::Reserve(uint32_t size) {
    size = (size + 7) & ~7u;
    // Subtracting avoids the overflow that `_used + size` could have.
    if (size > _capacity - _used) {
        throw base::InvalidOperationError("The frame's heap of " + std::to_string(_capacity) +
                                          " bytes is full");
    }
    const uint32_t offset = _used;
    _used += size;
    std::memset(At<char>(offset), 0, size);
    return offset;
}

uint32_t FrameHeap::RoundUp(uint32_t size) { return std::bit_ceil(std::max(size, kSmallest)); }

uint32_t FrameHeap::Allocate(uint32_t size) {
    if (size > _capacity) size = _capacity;  // prevents an overflow; `Reserve` will throw
    const uint32_t rounded = RoundUp(size);
    // A size of 100 rounds up to 128, which is 2 to the 7th, so it uses list 7.
    uint32_t& first = _free[std::countr_zero(rounded)];
    if (!first) return Reserve(rounded);
    const uint32_t offset = first;
    // The piece starts with the link to the next one. Clearing it makes the piece entirely zero
    // again, as `Release` cleared the rest.
    first = std::exchange(*At<uint32_t>(offset), 0);
    return offset;
}

void FrameHeap::Release(uint32_t offset, uint32_t size) {
    const uint32_t rounded = RoundUp(size);
    std::memset(At<char>(offset), 0, rounded);
    uint32_t& first = _free[std::countr_zero(rounded)];
    *At<uint32_t>(offset) = first;
    first = offset;
}

}  // namespace simulation
