#pragma once

#include <cstdint>

#include "simulation/core/FrameHeap.h"
#include "simulation/core/Globals.h"

/// The memory layout of a frame. Only `Frame` accesses it directly.
namespace simulation {

inline constexpr int kChunkSize = 64;
inline constexpr int kPageSize = 8;
inline constexpr int kMaxChunks = 128;

/// The components of one type in a chunk. Their pages are allocated when they are first needed.
struct ComponentSlots {
    uint64_t Present;
    uint32_t Pages[kChunkSize / kPageSize];
};
/// A group of 64 entities.
struct EntityChunk {
    uint64_t Live;  // bit set of the entities, without those that are being destroyed
    uint64_t Pending;
    int32_t Versions[kChunkSize];  // for a free slot: the last version, negated
    uint32_t Slots[1];             // by component type: the offset of its `ComponentSlots`
};
/// Where a frame has components of a type, and how many.
struct TypeState {
    int32_t Count;
    int32_t FirstChunk;  // no chunk before this one has such a component
};
struct FrameState {
    FrameHeap Heap;
    simulation::Globals Globals;
    int32_t EntityCount;
    int32_t PendingCount;
    uint32_t Types;
    uint32_t Chunks[kMaxChunks];
};

}  // namespace simulation
