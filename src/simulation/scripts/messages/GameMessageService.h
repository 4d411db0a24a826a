#pragma once

#include <memory_resource>
#include <unordered_map>

#include "simulation/scripts/messages/GameMessage.h"
#include "simulation/scripts/runtime/TrovNode.h"

namespace simulation {

struct OnGameMessageEntryComponent;

/// Whose messages a listener hears: the entity's, its pets', or both.
enum class GameMessageReceiverType : int32_t { IncludePets, ThisEntityOnly, PetsOnly };
ENUM_NAMES(GameMessageReceiverType, IncludePets, ThisEntityOnly, PetsOnly)

/// A node that hears messages.
struct IGameMessageNode {
    virtual void OnMessage(ExecutionContext& ctx) const = 0;
    virtual GameMessageReceiverType GetReceiverType() const = 0;
};

/// Tells scripts what happens. A message is an entity with its arguments as variables; it is
/// delivered at once to all who listen for its kind at an entity, its scope, and then goes. One for
/// each simulation:
///
///     GameMessages(f).Send(f, team, GameMessageConstants::OnEnergyBarChanged,
///                          {{GameMessageConstants::ARG_OnEnergyBar_CurrentBars, bars}});
class GameMessageService {
public:
    void Send(Frame& f, EntityRef scope, AssetRef<GameMessage> type,
              const std::vector<GameMessageArgument>& arguments = {});
    /// For those who would do much work for the arguments.
    bool HasListeners(const Frame& f, EntityRef scope, AssetRef<GameMessage> type);
    /// Delivers a message that is complete, and destroys it.
    void OnGameMessage(Frame& f, EntityRef message, EntityRef scope);

    /// Makes a listener entity hear messages, at the entity that `option` means to the script.
    void Listen(ExecutionContext& ctx, EntityRef listenerEntity, AssetRef<GameMessage> type,
                GetEntityOption option);
    /// Listeners follow the fighter who has a role now.
    void UpdateScopes(Frame& f);
    /// Finds the listeners anew; they don't roll back.
    void FindListeners(const Frame& f);
    void Reset() {
        _listeners.clear();
        _tick = -1;
    }

private:
    struct Key {
        EntityRef Scope;
        AssetGuid Message;
        friend bool operator==(const Key&, const Key&) = default;
    };
    struct KeyHash {
        size_t operator()(const Key& key) const {
            return static_cast<size_t>(key.Message.Value) * 31 + key.Scope.Index;
        }
    };

    void InsertListener(EntityRef listenerEntity, const OnGameMessageEntryComponent& entry);
    void RemoveListener(EntityRef listenerEntity, const OnGameMessageEntryComponent& entry);
    void Deliver(Frame& f, EntityRef message, const Key& key, bool isFromPet);

    // They are found anew in every tick, for which this keeps the room.
    std::pmr::unsynchronized_pool_resource _memory;
    std::pmr::unordered_map<Key, std::pmr::vector<EntityRef>, KeyHash> _listeners{&_memory};
    int _tick = -1;  // in which they were found
};

inline GameMessageService& GameMessages(const Frame& f) {
    return f.Context().Service<GameMessageService>();
}

}  // namespace simulation
