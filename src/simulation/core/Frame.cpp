/*
 * Keeps entities, their components and the collections of those components in one block of memory,
 * linked by offsets instead of pointers, so that a copy of the bytes is a working frame. An
 * entity's index selects a chunk and a place in it; each chunk has slots per component type, with
 * a presence bit per place and pages for the values. Systems are notified after a component has
 * been filled in and before it is cleared. Destroying only marks an entity, and `CommitDestroyed`
 * does the rest. The list of removals in progress is in the context, outside the copied state.
 */
#include "simulation/core/Frame.h"

#include <cstdlib>
#include <cstring>

#include "base/Exception.h"
#include "base/ScopeGuard.h"
#include "simulation/core/Events.h"
#include "simulation/core/Prototypes.h"
#include "simulation/core/Rules.h"
#include "simulation/core/System.h"

namespace simulation {

Frame::Frame(FrameContext& context)
    : _context(context),
      // The operating system provides zeroed pages on demand, so pages that are never used cost
      // nothing.
      _state(static_cast<FrameState*>(
          std::calloc(context.SimulationConfig<SimulationConfigBase>().FrameSize(), 1))) {
    if (!_state) throw std::bad_alloc();
    const uint32_t size = context.SimulationConfig<SimulationConfigBase>().FrameSize();
    // The heap begins behind the fixed state, rounded up to a multiple of 8: a size of 4001 would
    // become 4008.
    _state->Heap.Init(size, (sizeof(FrameState) + 7) & ~7u);
    _state->Types = _state->Heap.Reserve(context.Components.Count() * sizeof(TypeState));
}

Frame::~Frame() { std::free(_state); }

void Frame::CopyFrom(const Frame& other) {
    // The heap's own bookkeeping is part of the block and is copied with it. Both frames need
    // blocks of the same size, and bytes beyond the used part keep their old contents.
    std::memcpy(static_cast<void*>(_state), other._state, other._state->Heap.Used());
    _isVerified = other._isVerified;
    _input = other._input;
}

std::span<const std::byte> Frame::Bytes() const {
    return {reinterpret_cast<const std::byte*>(_state), _state->Heap.Used()};
}

void Frame::SetBytes(std::span<const std::byte> bytes) {
    // Replaces the state alone; the tick's commands, connection flags and `_isVerified` are
    // outside the block and stay as they were.
    std::memcpy(static_cast<void*>(_state), bytes.data(), bytes.size());
}

uint64_t Frame::Checksum() const { return base::HashBytes(_state, _state->Heap.Used()); }

const Input& Frame::GetPlayerInput(PlayerRef player) const {
    if (player < 0 || player >= PLAYER_COUNT) {
        throw base::ArgumentError("There is no player " + std::to_string(player));
    }
    return _state->Globals.input[player];
}

const Command* Frame::GetPlayerCommand(PlayerRef player) const {
    return _input.Players.at(player).Command.get();
}

bool Frame::IsPlayerConnected(PlayerRef player) const {
    return _input.Players.at(player).IsConnected;
}

void Frame::BeginTick(const TickInput& input, bool isVerified) {
    _isVerified = isVerified;
    _input = input;
    simulation::Globals& globals = _state->Globals;
    // The number advances first, so that the buttons are recorded under the new tick.
    ++globals.Number;
    for (int player = 0; player < PLAYER_COUNT; ++player) {
        globals.input[player].Update(globals.Number, input.Players[player].Buttons);
    }
}

EntityRef Frame::Create() {
    for (int index = 0; index < kMaxChunks; ++index) {
        // The first missing chunk is created and has room at once, so chunks are used without
        // gaps, which iteration relies on.
        if (!_state->Chunks[index]) {
            const size_t size =
                sizeof(EntityChunk) + sizeof(uint32_t) * _context.Components.Count();
            _state->Chunks[index] = _state->Heap.Reserve(static_cast<uint32_t>(size));
        }
        EntityChunk& chunk = *ChunkAt(index);
        // A pending entity still occupies its place. With places 0, 1 and 3 taken, there are two
        // trailing ones, so place 2 is chosen.
        const int place = std::countr_one(chunk.Live | chunk.Pending);
        if (place == kChunkSize) continue;
        chunk.Live |= uint64_t{1} << place;
        // A free place holds the negated version of its last entity. The values run 0, 1, -1, 2,
        // -2, 3, so a reference to an earlier entity doesn't match a later one.
        chunk.Versions[place] = 1 - chunk.Versions[place];
        ++_state->EntityCount;
        return {index * kChunkSize + place, chunk.Versions[place]};
    }
    throw base::InvalidOperationError("The frame has reached the maximum number of entities");
}

EntityRef Frame::Create(const EntityPrototype* prototype) {
    const EntityRef entity = Create();
    if (prototype) AddPrototypes(*this, {&entity, 1}, {&prototype->Components, 1});
    return entity;
}

void Frame::Destroy(EntityRef entity) {
    EntityChunk* chunk = FindChunk(entity);
    if (!chunk || IsDestroyPending(entity)) return;
    const uint64_t bit = uint64_t{1} << (entity.Index % kChunkSize);
    // Filters skip the entity from now on, but its version is unchanged, so `Exists`, `Get` and
    // `EntityCount` still include it.
    chunk->Live &= ~bit;
    chunk->Pending |= bit;
    ++_state->PendingCount;
}

bool Frame::IsDestroyPending(EntityRef entity) const {
    const EntityChunk* chunk = FindChunk(entity);
    return chunk && chunk->Pending >> (entity.Index % kChunkSize) & 1;
}

void Frame::CommitDestroyed() {
    // Handlers may destroy further entities, even in chunks already passed, so the scan repeats
    // until none is pending.
    while (_state->PendingCount) {
        for (int index = 0; index < kMaxChunks && _state->PendingCount; ++index) {
            EntityChunk* chunk = ChunkAt(index);
            while (chunk && chunk->Pending) {
                const int place = std::countr_zero(chunk->Pending);
                FinishDestroy({index * kChunkSize + place, chunk->Versions[place]});
            }
        }
    }
}

void Frame::FinishDestroy(EntityRef entity) {
    EntityChunk& chunk = *FindChunk(entity);
    const int place = entity.Index % kChunkSize;
    const uint64_t bit = uint64_t{1} << place;
    const auto has = [&](int type) {
        return chunk.Slots[type] && SlotsAt(chunk, type)->Present & bit;
    };

    // Everything stays readable until the systems have been notified of the removal of every
    // component, including components that they add in the meantime.
    const int count = _context.Components.Count();
    auto& removing = _context.Removing;
    // Removals can nest, so the guard cuts the shared list back to its length on entry, also when
    // a handler throws.
    const base::ScopeGuard forget([&removing, size = removing.size()] { removing.resize(size); });
    // Repeats until a pass finds nothing new. If the handler for type 5 adds type 2, the next pass
    // announces type 2. Announced types stay in the list, so none is announced twice.
    for (bool again = true; std::exchange(again, false);) {
        for (int type = 1; type < count; ++type) {
            if (!has(type) || IsRemoving(type, entity)) continue;
            again = true;
            removing.push_back({entity, static_cast<uint16_t>(type)});
            const ComponentInfo& info = _context.Components[type];
            info.RaiseRemoved(*this, entity, ComponentAt(*SlotsAt(chunk, type), info.Size, place));
        }
    }
    for (int type = 1; type < count; ++type) {
        if (has(type)) Strip(chunk, type, entity.Index);
    }
    chunk.Pending &= ~bit;
    // A negative version matches no reference, so the entity stops existing here, after its
    // components have been stripped.
    chunk.Versions[place] = -chunk.Versions[place];
    --_state->PendingCount;
    --_state->EntityCount;
}

void* Frame::FindComponent(uint16_t type, uint32_t size, EntityRef entity) const {
    const EntityChunk* chunk = FindChunk(entity);
    const ComponentSlots* slots = chunk ? SlotsAt(*chunk, type) : nullptr;
    const int place = entity.Index % kChunkSize;
    // `Has` passes a size of 0, which is enough for a null check; the address is that of the
    // component only if the real size is given. Type 0 never gets slots, so an unregistered type
    // counts as missing.
    return slots && slots->Present >> place & 1 ? ComponentAt(*slots, size, place) : nullptr;
}

// Marks the component as present and returns its address, without notifying anyone. The component
// must not be present yet, or it would be counted twice.
void* Frame::Place(EntityChunk& chunk, uint16_t type, int index) {
    FrameHeap& heap = _state->Heap;
    const uint32_t size = _context.Components[type].Size;
    if (!chunk.Slots[type]) chunk.Slots[type] = heap.Reserve(sizeof(ComponentSlots));
    ComponentSlots& slots = *SlotsAt(chunk, type);
    const int place = index % kChunkSize;
    uint32_t& page = slots.Pages[place / kPageSize];
    // A type without fields uses the offset of its slots as the page, so that its address isn't
    // null although it takes no memory.
    if (!page) page = size ? heap.Reserve(size * kPageSize) : chunk.Slots[type];
    slots.Present |= uint64_t{1} << place;

    TypeState& state = TypesOf()[type];
    // `FirstChunk` is a lower bound. It is set anew when the count was zero and otherwise only
    // lowered: after 3, adding in chunk 1 makes it 1, and removing that component leaves it at 1.
    if (!state.Count++ || state.FirstChunk > index / kChunkSize) {
        state.FirstChunk = index / kChunkSize;
    }
    return ComponentAt(slots, size, place);
}

void Frame::Strip(EntityChunk& chunk, uint16_t type, int index) {
    const uint32_t size = _context.Components[type].Size;
    ComponentSlots& slots = *SlotsAt(chunk, type);
    const int place = index % kChunkSize;
    void* component = ComponentAt(slots, size, place);
    // The handles are inside the component, so the collections must be freed before it is cleared.
    FreeCollections(type, component, nullptr);
    // `Add` promises zeroed fields and doesn't clear them itself. Leftovers would also enter the
    // checksum.
    std::memset(component, 0, size);
    slots.Present &= ~(uint64_t{1} << place);
    --TypesOf()[type].Count;
}

/// Frees the component's collections, except those that its new value, `next`, still refers to.
void Frame::FreeCollections(uint16_t type, void* component, const void* next) {
    for (const uint32_t offset : _context.Components[type].Collections) {
        auto& handle = *reinterpret_cast<uint32_t*>(static_cast<char*>(component) + offset);
        // Writing back a modified copy of a component leaves its handles equal, and the
        // collections must survive that.
        if (next && std::memcmp(static_cast<const char*>(next) + offset, &handle, 4) == 0) continue;
        if (handle) Collection::Free(_state->Heap, std::exchange(handle, 0));
    }
}

void Frame::AllocateCollections(uint16_t type, void* component) {
    if (!_context.Components[type].Allocates) return;
    for (const uint32_t offset : _context.Components[type].Collections) {
        auto& handle = *reinterpret_cast<uint32_t*>(static_cast<char*>(component) + offset);
        // Handles that already refer to a collection are kept.
        if (!handle) handle = Collection::Create(_state->Heap);
    }
}

void Frame::PlaceComponent(const RecordPrototype& prototype, EntityRef entity,
                           std::span<const EntityRef> set) {
    // The entity must exist and not have the component yet, since old handles would be overwritten
    // without being freed. Systems aren't notified here; that is left to `RaiseAdded`.
    const uint16_t type = _context.Components.Find(prototype.Type());
    const std::vector<char> value = prototype.Materialize(_state->Heap, set);
    void* component = Place(*FindChunk(entity), type, entity.Index);
    std::memcpy(component, value.data(), _context.Components[type].Size);
    AllocateCollections(type, component);
}

void Frame::RaiseAdded(const base::TypeInfo& component, EntityRef entity) {
    const uint16_t type = _context.Components.Find(component);
    const ComponentInfo& info = _context.Components[type];
    // An earlier handler may have removed the component or the entity's other parts, so its
    // presence is checked again.
    if (void* placed = FindComponent(type, info.Size, entity)) {
        info.RaiseAdded(*this, entity, placed);
    }
}

Frame::Added Frame::AddComponent(uint16_t type, EntityRef entity, const void* value) {
    const ComponentInfo& info = _context.Components[type];
    EntityChunk* chunk = FindChunk(entity);
    if (!chunk || !type) {
        throw base::InvalidOperationError(std::string("Can't add ") +
                                          (type ? info.Type->Name : "an unregistered component") +
                                          " to entity " + DescribeEntity(entity));
    }
    void* component = FindComponent(type, info.Size, entity);
    const bool isNew = !component;
    if (isNew) component = Place(*chunk, type, entity.Index);
    if (value) {
        // Has to precede the copy, which overwrites the old handles.
        if (!isNew) FreeCollections(type, component, value);
        std::memcpy(component, value, info.Size);
    }
    AllocateCollections(type, component);
    // Comes last, so that handlers see the value and the allocated collections.
    if (isNew) info.RaiseAdded(*this, entity, component);
    return {component, isNew};
}

bool Frame::IsRemoving(uint16_t type, EntityRef entity) const {
    const auto& removing = _context.Removing;
    return std::find(removing.begin(), removing.end(), FrameContext::Removal{entity, type}) !=
           removing.end();
}

bool Frame::RemoveComponent(uint16_t type, EntityRef entity) {
    const ComponentInfo& info = _context.Components[type];
    void* component = FindComponent(type, info.Size, entity);
    if (!component) return false;

    // A system that is being notified of the removal may itself try to remove the component.
    if (IsRemoving(type, entity)) return false;
    auto& removing = _context.Removing;
    removing.push_back({entity, type});
    // Popping the last entry is enough, because nested removals take their own entries off before
    // they return.
    const base::ScopeGuard forget([&removing] { removing.pop_back(); });
    info.RaiseRemoved(*this, entity, component);
    Strip(*FindChunk(entity), type, entity.Index);
    return true;
}

int Frame::FirstChunkWith(std::span<const uint16_t> types) const {
    int first = 0;
    for (const uint16_t type : types) {
        const TypeState& state = TypesOf()[type];
        if (!state.Count) return kMaxChunks;
        // The latest start wins: for types that start at chunks 2 and 5, no entity before chunk 5
        // can have both.
        first = std::max(first, state.FirstChunk);
    }
    return first;
}

EntityRef Frame::FirstWith(uint16_t type) const {
    const TypeState& state = TypesOf()[type];
    if (!state.Count) return {};
    for (int index = state.FirstChunk; index < kMaxChunks; ++index) {
        const EntityChunk* chunk = ChunkAt(index);
        const ComponentSlots* slots = chunk ? SlotsAt(*chunk, type) : nullptr;
        // `Live` isn't consulted, so unlike a filter this also finds an entity whose destruction
        // is pending.
        if (!slots || !slots->Present) continue;
        const int place = std::countr_zero(slots->Present);
        return {index * kChunkSize + place, chunk->Versions[place]};
    }
    return {};
}

void Frame::Queue(std::unique_ptr<EventBase> event) {
    event->Tick = Number();
    event->IsVerified = _isVerified;
    // The list holds pointers, so the event stays in place as the list grows and the caller of
    // `Event` can still fill in its fields.
    _context.Events.push_back(std::move(event));
}

void Frame::ThrowMissing(uint16_t type, EntityRef entity) const {
    throw base::InvalidOperationError("Entity " + DescribeEntity(entity) + " has no " +
                                      _context.Components[type].Type->Name);
}

}  // namespace simulation
