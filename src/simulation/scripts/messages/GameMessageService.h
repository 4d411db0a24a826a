#pragma once

#include "simulation/core/ListenerIndex.h"
#include "simulation/scripts/messages/GameMessage.h"
#include "simulation/scripts/runtime/TrovNode.h"

namespace simulation {

/// Whose messages a listener receives: those of the entity, those of its pets, or both.
enum class GameMessageReceiverType : int32_t { IncludePets, ThisEntityOnly, PetsOnly };
ENUM_NAMES(GameMessageReceiverType, IncludePets, ThisEntityOnly, PetsOnly)

/// A node that receives messages.
struct IGameMessageNode {
    virtual void OnMessage(ExecutionContext& ctx) const = 0;
    virtual GameMessageReceiverType GetReceiverType() const = 0;
};

/// Informs scripts about what happens. A message is an entity whose variables are the arguments. It
/// is delivered immediately to all listeners for its type at a certain entity, the scope, and then
/// destroyed. Each simulation has one instance:
///
///     GameMessages(f).Send(f, team, GameMessageConstants::OnEnergyBarChanged,
///                          {{GameMessageConstants::ARG_OnEnergyBar_CurrentBars, bars}});
class GameMessageService {
public:
    void Send(Frame& f, EntityRef scope, AssetRef<GameMessage> type,
              const std::vector<GameMessageArgument>& arguments = {});
    /// Returns whether anyone would receive the message, so that callers can avoid calculating
    /// expensive arguments in vain.
    bool HasListeners(const Frame& f, EntityRef scope, AssetRef<GameMessage> type);
    /// Delivers a complete message entity and then destroys it.
    void OnGameMessage(Frame& f, EntityRef message, EntityRef scope);

    /// Makes a listener entity receive the messages of the entity that `option` selects for the
    /// script.
    void Listen(ExecutionContext& ctx, EntityRef listenerEntity, AssetRef<GameMessage> type,
                GetEntityOption option);
    /// Updates the listeners that follow a role, such as the main fighter, after the role has
    /// passed to another fighter.
    void UpdateScopes(Frame& f);
    /// Collects the listeners again. They are stored outside the frame, so they don't roll back.
    void FindListeners(const Frame& f);
    void Reset() {
        _listeners.Clear();
        _tick = -1;
    }

private:
    void Deliver(Frame& f, EntityRef message, const ListenerIndex::Key& key, bool isFromPet);

    ListenerIndex _listeners;
    int _tick = -1;  // the tick in which the listeners were collected
};

inline GameMessageService& GameMessages(const Frame& f) {
    return f.Context().Service<GameMessageService>();
}

}  // namespace simulation
