#pragma once

#include <bit>
#include <memory>
#include <string>
#include <tuple>
#include <vector>

#include "simulation/core/Components.h"
#include "simulation/core/FrameContext.h"
#include "simulation/core/FrameState.h"

namespace simulation {

class Command;
class EntityPrototype;
class EventBase;
class RecordPrototype;
template <class FrameType, class... Cs>
class FilterRange;

/// Excludes the entities that have any of these components from a filter.
template <class... Cs>
struct Without {};

/// The complete state of a simulation at one tick, and the operations on it. The state is a single
/// block of memory that can be copied with one memcpy. Must be used on the thread that runs the
/// simulation.
///
/// A component keeps its address until it is removed, even if other components are added or
/// removed. `Destroy` is deferred: the entity and its components stay readable until the current
/// system has finished.
class Frame {
public:
    explicit Frame(FrameContext& context);
    ~Frame();
    Frame(const Frame&) = delete;

    void CopyFrom(const Frame& other);
    FrameContext& Context() const { return _context; }
    template <class S>
    S& Service() const {
        return _context.Service<S>();
    }

    // Values of the current tick.
    simulation::Globals& Globals() { return _state->Globals; }
    const simulation::Globals& Globals() const { return _state->Globals; }
    int Number() const { return _state->Globals.Number; }
    FP DeltaTime() const { return _state->Globals.DeltaTime; }
    FP TimeModifier() const { return _state->Globals.TimeModifier; }
    simulation::RngSession& RngSession() { return _state->Globals.RngSession; }
    /// Ticks per second.
    int UpdateRate() const { return _context.UpdateRate; }
    /// True if the tick is final. Other ticks are predictions, which may be rolled back and
    /// simulated again.
    bool IsVerified() const { return _isVerified; }
    bool IsPredicted() const { return !_isVerified; }

    // Players.
    int PlayerCount() const { return _context.PlayerCount; }
    const Input& GetPlayerInput(PlayerRef player) const;
    /// Returns the command that the player sent for this tick, or null, which is the usual case.
    const Command* GetPlayerCommand(PlayerRef player) const;
    bool IsPlayerConnected(PlayerRef player) const;

    // Entities.
    EntityRef Create();
    /// Creates an entity with the components of the prototype, or an empty one if it is null.
    EntityRef Create(const EntityPrototype* prototype);
    bool Exists(EntityRef entity) const { return FindChunk(entity) != nullptr; }
    /// Does nothing if the entity doesn't exist or is already being destroyed.
    void Destroy(EntityRef entity);
    bool IsDestroyPending(EntityRef entity) const;
    int EntityCount() const { return _state->EntityCount; }

    // Components.
    /// Adds a component whose fields are all zero, and then notifies the systems. If the entity
    /// already has the component, it is returned unchanged.
    template <class C>
    C& Add(EntityRef entity) {
        return *static_cast<C*>(AddComponent(ComponentNumber<C>, entity, nullptr).Address);
    }
    /// Adds the component or overwrites its value. Returns true if it was added; only then are the
    /// systems notified.
    template <class C>
    bool Set(EntityRef entity, const C& value) {
        return AddComponent(ComponentNumber<C>, entity, &value).IsNew;
    }
    /// Throws if the entity doesn't have the component.
    template <class C>
    C& Get(EntityRef entity) {
        C* component = TryGet<C>(entity);
        if (!component) ThrowMissing(ComponentNumber<C>, entity);
        return *component;
    }
    template <class C>
    const C& Get(EntityRef entity) const {
        return const_cast<Frame*>(this)->Get<C>(entity);
    }
    template <class C>
    C* TryGet(EntityRef entity) {
        return static_cast<C*>(FindComponent(ComponentNumber<C>, SizeOf<C>, entity));
    }
    template <class C>
    const C* TryGet(EntityRef entity) const {
        return const_cast<Frame*>(this)->TryGet<C>(entity);
    }
    template <class C>
    bool Has(EntityRef entity) const {
        return FindComponent(ComponentNumber<C>, 0, entity) != nullptr;
    }
    /// Notifies the systems and then removes the component immediately. Returns false if the entity
    /// doesn't have it.
    template <class C>
    bool Remove(EntityRef entity) {
        return RemoveComponent(ComponentNumber<C>, entity);
    }
    template <class C>
    int Count() const {
        return TypesOf()[ComponentNumber<C>].Count;
    }

    // Components that at most one entity has.
    template <class C>
    EntityRef SingletonEntity() const {
        return FirstWith(ComponentNumber<C>);
    }
    template <class C>
    C* TryGetSingleton() {
        return TryGet<C>(SingletonEntity<C>());
    }
    template <class C>
    const C* TryGetSingleton() const {
        return TryGet<C>(SingletonEntity<C>());
    }
    template <class C>
    C& GetSingleton() {
        return Get<C>(SingletonEntity<C>());
    }
    /// Sets the component on the entity that has it, or on a new entity if there is none.
    template <class C>
    void SetSingleton(const C& value) {
        const EntityRef entity = SingletonEntity<C>();
        Set(entity ? entity : Create(), value);
    }

    /// Iterates over the entities that have all of the components, in order of their index:
    ///
    ///     for (auto [entity, a, b] : f.Filter<A, B>(Without<X>{})) ...
    ///
    /// Entities that stop matching during the loop are skipped. Entities that start to match are
    /// included if their index is still ahead.
    template <class... Cs, class... Xs>
    FilterRange<Frame, Cs...> Filter(Without<Xs...> = {}) {
        return {*this, {ComponentNumber<Cs>...}, {ComponentNumber<Xs>...}};
    }
    template <class... Cs, class... Xs>
    FilterRange<const Frame, Cs...> Filter(Without<Xs...> = {}) const {
        return {*this, {ComponentNumber<Cs>...}, {ComponentNumber<Xs>...}};
    }

    // Collections. A null handle resolves to an empty collection to which nothing can be added.
    template <class T>
    QList<T> Resolve(QListPtr<T> list) const {
        return QList<T>(CollectionAt(list.Handle));
    }
    template <class K, class V>
    QDictionary<K, V> Resolve(QDictionaryPtr<K, V> dictionary) const {
        return QDictionary<K, V>(CollectionAt(dictionary.Handle));
    }
    template <class T>
    QHashSet<T> Resolve(QHashSetPtr<T> set) const {
        return QHashSet<T>(CollectionAt(set.Handle));
    }
    /// Creates the collection if the handle is null.
    template <class Ptr>
    auto Allocate(Ptr& collection) {
        if (!collection) collection.Handle = Collection::Create(_state->Heap);
        return Resolve(collection);
    }
    /// Sets the handle to null.
    template <class Ptr>
    void Free(Ptr& collection) {
        if (collection) Collection::Free(_state->Heap, collection.Handle);
        collection.Handle = 0;
    }

    // Assets.
    /// Returns null for a null or unknown reference, and if the asset is of another class.
    template <class T>
    const T* FindAsset(AssetRef<T> reference) const {
        return _context.Assets.Find(reference);
    }
    template <class T = AssetObject>
    const T* FindAsset(std::string_view path) const {
        return _context.Assets.FindByPath<T>(path);
    }

    // Signals and events.
    /// Calls the handler method on all enabled systems that implement its interface, in the order
    /// of the system list: `f.Signal(&IOnDeath::OnDeath, attacker, victim)`.
    template <class Handler, class... Parameters, class... Arguments>
    void Signal(void (Handler::*method)(Frame&, Parameters...), Arguments&&... arguments) {
        for (const auto& [system, handler] : _context.HandlersOf<Handler>()) {
            if (_state->Globals.Systems.IsSet(system)) {
                (static_cast<Handler*>(handler)->*method)(*this, arguments...);
            }
        }
    }
    /// Queues an event for the presentation and returns it, so that the caller can set its fields.
    /// Returns null if only final ticks raise the event and this one isn't final:
    ///
    ///     if (auto* event = f.Event<EventDeathEvent>()) event->Target = victim;
    template <class E>
    E* Event() {
        if (E::kFinalOnly && !_isVerified) return nullptr;
        auto event = std::make_unique<E>();
        E* raised = event.get();
        Queue(std::move(event));
        return raised;
    }

    /// The following functions are for the code that runs the ticks.
    void BeginTick(const TickInput& input, bool isVerified);
    void CommitDestroyed();
    std::span<const std::byte> Bytes() const;
    /// Accepts only bytes that `Bytes` returned during the same run of the program.
    void SetBytes(std::span<const std::byte> bytes);
    uint64_t Checksum() const;
    /// Describes every entity with its components and collections. Used to find out where the
    /// states of two peers differ.
    std::string Dump() const;

    // The untyped functions that the templates above are based on.
    struct Added {
        void* Address;
        bool IsNew;
    };
    Added AddComponent(uint16_t type, EntityRef entity, const void* value);
    bool RemoveComponent(uint16_t type, EntityRef entity);
    void* FindComponent(uint16_t type, uint32_t size, EntityRef entity) const;
    void PlaceComponent(const RecordPrototype& prototype, EntityRef entity,
                        std::span<const EntityRef> set);
    void RaiseAdded(const base::TypeInfo& component, EntityRef entity);
    std::string DescribeEntity(EntityRef entity) const;

private:
    template <class FrameType, class... Cs>
    friend class FilterRange;

    template <class C>
    static constexpr uint32_t SizeOf = std::is_empty_v<C> ? 0 : sizeof(C);

    EntityChunk* ChunkAt(int index) const {
        const uint32_t offset = _state->Chunks[index];
        return offset ? _state->Heap.At<EntityChunk>(offset) : nullptr;
    }
    EntityChunk* FindChunk(EntityRef entity) const {
        if (static_cast<uint32_t>(entity.Index) >= kMaxChunks * kChunkSize) return nullptr;
        EntityChunk* chunk = ChunkAt(entity.Index / kChunkSize);
        const bool exists = chunk && entity.Version > 0 &&
                            chunk->Versions[entity.Index % kChunkSize] == entity.Version;
        return exists ? chunk : nullptr;
    }
    TypeState* TypesOf() const { return _state->Heap.At<TypeState>(_state->Types); }
    Collection* CollectionAt(uint32_t handle) const {
        return handle ? _state->Heap.At<Collection>(handle) : nullptr;
    }
    /// Returns null if the chunk never had a component of the type.
    ComponentSlots* SlotsAt(const EntityChunk& chunk, uint16_t type) const {
        const uint32_t offset = chunk.Slots[type];
        return offset ? _state->Heap.At<ComponentSlots>(offset) : nullptr;
    }
    void* ComponentAt(const ComponentSlots& slots, uint32_t size, int place) const {
        return _state->Heap.At<char>(slots.Pages[place / kPageSize] + place % kPageSize * size);
    }
    /// Returns a lower bound for the first chunk where an entity may have all of the components, or
    /// `kMaxChunks` if there is none.
    int FirstChunkWith(std::span<const uint16_t> types) const;
    EntityRef FirstWith(uint16_t type) const;
    void* Place(EntityChunk& chunk, uint16_t type, int index);
    void Strip(EntityChunk& chunk, uint16_t type, int index);
    void FreeCollections(uint16_t type, void* component, const void* next);
    void AllocateCollections(uint16_t type, void* component);
    bool IsRemoving(uint16_t type, EntityRef entity) const;
    void FinishDestroy(EntityRef entity);
    void Queue(std::unique_ptr<EventBase> event);
    std::string DumpCollection(const base::Field& field, Collection& collection) const;
    [[noreturn]] void ThrowMissing(uint16_t type, EntityRef entity) const;

    FrameContext& _context;
    FrameState* _state;
    bool _isVerified = true;
    TickInput _input;
};

}  // namespace simulation

#include "simulation/core/Filter.h"
