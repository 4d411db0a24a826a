/*
 * Implements lists, dictionaries and sets on untyped bytes in the frame's heap, addressed by
 * offsets instead of pointers. A list is one array at `Data`. Dictionaries and sets keep their
 * entries there in the order of adding, and `Buckets` starts the chains that `Find` follows. Sizes
 * aren't stored, so callers must pass the same element size or layout on each call for a
 * collection.
 */
#include "simulation/core/Collections.h"

#include <algorithm>
#include <bit>
#include <string>

#include "base/Exception.h"

namespace simulation {

namespace {

uint32_t HashOfKey(const void* key, uint32_t size) {
    uint64_t word = 0;
    if (size <= sizeof(word)) {
        // A shorter key leaves the rest of `word` zero. The upper half of the product is used
        // because low bits of a product depend only on equally low bits of the key.
        std::memcpy(&word, key, size);
        return static_cast<uint32_t>((word * 0x9E3779B97F4A7C15u) >> 32);
    }
    return static_cast<uint32_t>(base::HashBytes(key, size));
}

}  // namespace

uint32_t Collection::Create(FrameHeap& heap) {
    const uint32_t handle = heap.Allocate(sizeof(Collection));
    // Only `Self` is set, so the other fields must come zeroed from the heap. `Heap` subtracts
    // this offset from the header's address.
    heap.At<Collection>(handle)->Self = handle;
    return handle;
}

void Collection::Free(FrameHeap& heap, uint32_t handle) {
    auto& collection = *heap.At<Collection>(handle);
    if (collection.Data) heap.Release(collection.Data, collection.DataSize);
    // The number of buckets is derived from `Capacity`: 5 entries have 8 buckets of 4 bytes, 32 in
    // all.
    if (collection.Buckets) {
        heap.Release(collection.Buckets, std::bit_ceil<uint32_t>(collection.Capacity) * 4);
    }
    heap.Release(handle, sizeof(Collection));
}

void Collection::Reserve(int capacity, uint32_t elementSize) {
    if (capacity <= Capacity) return;
    FrameHeap& heap = Heap();
    const uint32_t size = FrameHeap::RoundUp(capacity * elementSize);
    const uint32_t data = heap.Allocate(size);
    if (Data) {
        std::memcpy(heap.At<char>(data), heap.At<char>(Data), Count * elementSize);
        heap.Release(Data, DataSize);
    }
    Data = data;
    DataSize = size;
    // Rounding can leave room for more elements than requested, so the capacity comes from the
    // real size.
    Capacity = static_cast<int32_t>(size / elementSize);
}

void* Collection::Insert(int index, uint32_t elementSize) {
    if (index < 0 || index > Count) ThrowIndex(index, Count);
    if (Count == Capacity) Reserve(std::max(4, Capacity * 2), elementSize);
    char* place = Heap().At<char>(Data) + index * elementSize;
    std::memmove(place + elementSize, place, (Count - index) * elementSize);
    ++Count;
    return place;
}

void Collection::Remove(int index, uint32_t elementSize) {
    if (index < 0 || index >= Count) ThrowIndex(index, Count);
    --Count;
    char* place = Heap().At<char>(Data) + index * elementSize;
    std::memmove(place, place + elementSize, (Count - index) * elementSize);
    std::memset(Heap().At<char>(Data) + Count * elementSize, 0, elementSize);
}

// Unlike `Reserve`, this also rebuilds at an unchanged capacity. `capacity` must be at least
// `Count`, or `Add` would call back into here.
void Collection::ReserveEntries(int capacity, Layout layout) {
    FrameHeap& heap = Heap();
    Collection old = *this;
    const uint32_t size = FrameHeap::RoundUp(capacity * layout.EntrySize);
    Data = heap.Allocate(size);
    DataSize = size;
    Capacity = static_cast<int32_t>(size / layout.EntrySize);
    Buckets = heap.Allocate(std::bit_ceil<uint32_t>(Capacity) * 4);
    Count = Used = 0;
    for (int i = 0; i < old.Used; ++i) {
        const auto* entry = heap.At<Entry>(old.Data + i * layout.EntrySize);
        if (entry->Next == Entry::kRemoved) continue;
        Entry* copy = Add(entry->Key(), layout);
        // `Add` copied only the key; this brings the value along and leaves the new `Next` alone.
        std::memcpy(copy + 1, entry + 1, layout.EntrySize - sizeof(Entry));
    }
    if (old.Data) {
        heap.Release(old.Data, old.DataSize);
        heap.Release(old.Buckets, std::bit_ceil<uint32_t>(old.Capacity) * 4);
    }
}

Collection::Entry* Collection::Find(const void* key, Layout layout) {
    // Before the first `Add` there are no buckets to read, so an empty collection must return
    // here.
    if (!Count) return nullptr;
    FrameHeap& heap = Heap();
    const uint32_t mask = std::bit_ceil<uint32_t>(Capacity) - 1;
    int32_t next = heap.At<int32_t>(Buckets)[HashOfKey(key, layout.KeySize) & mask];
    while (next) {
        auto* entry = heap.At<Entry>(Data + (next - 1) * layout.EntrySize);
        if (std::memcmp(entry->Key(), key, layout.KeySize) == 0) return entry;
        next = entry->Next;
    }
    return nullptr;
}

Collection::Entry* Collection::Add(const void* key, Layout layout) {
    // `Used` includes removed entries. At a capacity of 8, a `Count` of 4 rebuilds at 8, and a
    // `Count` of 5 asks for 16.
    if (Used == Capacity) {
        // If many entries are removed, rebuilding at the same capacity frees enough room.
        ReserveEntries(std::max(4, Count > Capacity / 2 ? Capacity * 2 : Capacity), layout);
    }
    FrameHeap& heap = Heap();
    const uint32_t mask = std::bit_ceil<uint32_t>(Capacity) - 1;
    int32_t& bucket = heap.At<int32_t>(Buckets)[HashOfKey(key, layout.KeySize) & mask];
    auto* entry = heap.At<Entry>(Data + Used * layout.EntrySize);
    entry->Next = bucket;
    std::memcpy(entry + 1, key, layout.KeySize);
    // Stores the index + 1, so the first entry gets 1, and 0 ends a chain. The value isn't written
    // here; `GetOrAdd` relies on an unused slot being zero.
    bucket = ++Used;
    ++Count;
    return entry;
}

bool Collection::RemoveKey(const void* key, Layout layout) {
    Entry* entry = Find(key, layout);
    if (!entry) return false;
    FrameHeap& heap = Heap();
    const uint32_t mask = std::bit_ceil<uint32_t>(Capacity) - 1;
    // `link` is whatever leads to the entry, either the bucket or another entry's `Next`, so both
    // are unlinked alike. The loop ends because `Find` met the entry in this chain.
    int32_t* link = &heap.At<int32_t>(Buckets)[HashOfKey(key, layout.KeySize) & mask];
    for (;;) {
        auto* linked = heap.At<Entry>(Data + (*link - 1) * layout.EntrySize);
        if (linked == entry) break;
        link = &linked->Next;
    }
    *link = entry->Next;
    // The slot stays and `Used` isn't lowered, because links and iterators refer to entries by
    // index.
    std::memset(static_cast<void*>(entry), 0, layout.EntrySize);
    entry->Next = Entry::kRemoved;
    --Count;
    return true;
}

void Collection::ThrowIndex(int index, int count) {
    throw base::ArgumentError("Index " + std::to_string(index) +
                              " is out of range for a collection of size " + std::to_string(count));
}
void Collection::ThrowNull() {
    throw base::InvalidOperationError("The collection was never allocated");
}
void Collection::ThrowExists() {
    throw base::ArgumentError("The dictionary already contains the key");
}

}  // namespace simulation
