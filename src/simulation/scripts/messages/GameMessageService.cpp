/*
 * Delivers messages to the script nodes that listen for a pair of scope and message type. Send
 * creates a temporary message entity, OnGameMessage passes it to the matching listeners and then
 * destroys it. The listeners' components in the frame are the lasting record, and the index is a
 * cache of them that is rebuilt when the tick changes.
 */
#include "simulation/scripts/messages/GameMessageService.h"

#include "simulation/model/EntityUtils.h"
#include "simulation/model/FighterComponents.h"
#include "simulation/model/MessageComponents.h"
#include "simulation/model/ScriptComponents.h"
#include "simulation/scripts/runtime/Listeners.h"

namespace simulation {

namespace {

// IncludePets accepts both sources, PetsOnly just messages from pets, and other types just the
// rest. For PetsOnly and a message that isn't from a pet, false == true gives false.
bool AcceptsMessage(GameMessageReceiverType type, bool isFromPet) {
    return type == GameMessageReceiverType::IncludePets ||
           isFromPet == (type == GameMessageReceiverType::PetsOnly);
}

EntityRef PetOwner(const Frame& f, EntityRef entity) {
    const auto* pet = f.TryGet<PetComponent>(entity);
    return pet ? pet->Owner : EntityRef();
}

// The key must have the same form as those in HasListeners and OnGameMessage, or lookups would
// miss the entry.
ListenerIndex::Key KeyOf(const OnGameMessageEntryComponent& entry) {
    return {entry.Scope, entry.MessageType.Id.Value};
}

}  // namespace

void GameMessageService::Send(Frame& f, EntityRef scope, AssetRef<GameMessage> type,
                              const std::vector<GameMessageArgument>& arguments) {
    if (!HasListeners(f, scope, type)) {
        // An array without an owner would have been destroyed together with the message.
        for (const GameMessageArgument& argument : arguments) {
            if (argument.Var.Type != VariableType::ArrayPtr) continue;
            const EntityRef array = argument.Var.GetPointer().ContainerEntity;
            // An array with a ChildComponent belongs to another entity, so it is left alone.
            if (!f.Has<ChildComponent>(array)) f.Destroy(array);
        }
        return;
    }
    const EntityRef message = EntityUtils::Create(f);
    f.Set(message, GameMessageComponent{.MessageType = type});
    for (const GameMessageArgument& argument : arguments) {
        Variables(f).AddVariable(f, message, argument.Arg, argument.Var);
    }
    OnGameMessage(f, message, scope);
}

bool GameMessageService::HasListeners(const Frame& f, EntityRef scope, AssetRef<GameMessage> type) {
    // Don't use the listeners of the last tick. After a rollback they would be missing, and the
    // result would be different.
    if (_tick != f.Number()) FindListeners(f);
    // Checks the same two scopes that OnGameMessage delivers to, because a pet's message also
    // concerns the listeners of its owner.
    return _listeners.Contains({scope, type.Id.Value}) ||
           _listeners.Contains({PetOwner(f, scope), type.Id.Value});
}

void GameMessageService::OnGameMessage(Frame& f, EntityRef message, EntityRef scope) {
    if (_tick != f.Number()) FindListeners(f);
    const int64_t type = f.Get<GameMessageComponent>(message).MessageType.Id.Value;
    // The flag says by which scope a listener was found. Listeners on the pet's own scope get
    // false in the next call, although the sender is a pet.
    if (const EntityRef owner = PetOwner(f, scope)) Deliver(f, message, {owner, type}, true);
    Deliver(f, message, {scope, type}, false);
    // Destroyed after both deliveries, since Hear reads the arguments from this entity.
    f.Destroy(message);
}

void GameMessageService::Deliver(Frame& f, EntityRef message, const ListenerIndex::Key& key,
                                 bool isFromPet) {
    _listeners.ForEach(key, [&](EntityRef listenerEntity) {
        UseListeningNode(
            f, listenerEntity,
            [&](ExecutionContext& ctx, const TrovNode& node) {
                // Must precede OnMessage, because Hear looks the message up through this variable.
                // It is set even if the receiver type is then refused.
                Variables(f).SetVariable(f, ctx.ScriptEntity,
                                         GameMessageConstants::ARG_GameMessage_Entity, message);
                const auto* listener = dynamic_cast<const IGameMessageNode*>(&node);
                if (listener && AcceptsMessage(listener->GetReceiverType(), isFromPet)) {
                    listener->OnMessage(ctx);
                }
            },
            message);
    });
}

void GameMessageService::Listen(ExecutionContext& ctx, EntityRef listenerEntity,
                                AssetRef<GameMessage> type, GetEntityOption option) {
    const OnGameMessageEntryComponent entry{.MessageType = type,
                                            .Scope = ctx.GetEntity(option),
                                            .ScopeSelectionOption = option,
                                            .ScriptOwner = ctx.ScriptOwner};
    ctx.F.Set(listenerEntity, entry);
    // Adding the entry at once lets the listener receive messages in the current tick, without
    // waiting for a rebuild.
    _listeners.Insert(KeyOf(entry), listenerEntity);
}

void GameMessageService::UpdateScopes(Frame& f) {
    for (auto [entity, entry] : f.Filter<OnGameMessageEntryComponent>()) {
        switch (entry.ScopeSelectionOption) {
            case GetEntityOption::MainFighter:
            case GetEntityOption::BenchFighter:
            case GetEntityOption::EnemyMain:
            case GetEntityOption::EnemyBench:
                break;
            default:
                // Other options keep the scope that Listen determined.
                continue;
        }
        const EntityRef scope = GetEntity(f, entry.ScriptOwner, entry.ScopeSelectionOption, {}, {});
        if (scope == entry.Scope) continue;
        // Remove needs the key with the old scope, so it has to run before the entry changes.
        _listeners.Remove(KeyOf(entry), entity);
        entry.Scope = scope;
        _listeners.Insert(KeyOf(entry), entity);
    }
}

// Storing the tick first limits the rebuild to once while the frame number stays the same.
void GameMessageService::FindListeners(const Frame& f) {
    _tick = f.Number();
    _listeners.Collect<OnGameMessageEntryComponent>(f, KeyOf);
}

}  // namespace simulation
