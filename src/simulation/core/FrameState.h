#pragma once

#include <cstdint>

#include "simulation/core/FrameHeap.h"
#include "simulation/core/Globals.h"

/// How a frame lies in its memory; only `Frame` looks at it.
namespace simulation {

inline constexpr int kChunkSize = 64;
inline constexpr int kPageSize = 8;
inline constexpr int kMaxChunks = 128;

/// The components of one type in a chunk, in pages that are made when they are first needed.
struct ComponentSlots {
    uint64_t Present;
    uint32_t Pages[kChunkSize / kPageSize];
};
/// 64 entities.
struct EntityChunk {
    uint64_t Live;  // not those on their way out
    uint64_t Pending;
    int32_t Versions[kChunkSize];  // of a free place: the last one, negative
    uint32_t Slots[1];             // by component type: where its ComponentSlots stand
};
/// What a frame knows of a component type.
struct TypeState {
    int32_t Count;
    int32_t FirstChunk;  // none of a lower chunk has it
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
