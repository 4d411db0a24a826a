#include "simulation/scripts/messages/GameMessageService.h"

#include "simulation/model/EntityUtils.h"
#include "simulation/model/FighterComponents.h"
#include "simulation/model/MessageComponents.h"
#include "simulation/model/ScriptComponents.h"
#include "simulation/scripts/runtime/Listeners.h"

namespace simulation {

namespace {

bool AcceptsMessage(GameMessageReceiverType type, bool isFromPet) {
    return type == GameMessageReceiverType::IncludePets ||
           isFromPet == (type == GameMessageReceiverType::PetsOnly);
}

EntityRef PetOwner(const Frame& f, EntityRef entity) {
    const auto* pet = f.TryGet<PetComponent>(entity);
    return pet ? pet->Owner : EntityRef();
}

}  // namespace

void GameMessageService::Send(Frame& f, EntityRef scope, AssetRef<GameMessage> type,
                              const std::vector<GameMessageArgument>& arguments) {
    if (!HasListeners(f, scope, type)) {
        // An array without an owner would have been destroyed together with the message.
        for (const GameMessageArgument& argument : arguments) {
            if (argument.Var.Type != VariableType::ArrayPtr) continue;
            const EntityRef array = argument.Var.GetPointer().ContainerEntity;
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
    return _listeners.contains({scope, type.Id}) ||
           _listeners.contains({PetOwner(f, scope), type.Id});
}

void GameMessageService::OnGameMessage(Frame& f, EntityRef message, EntityRef scope) {
    if (_tick != f.Number()) FindListeners(f);
    const AssetGuid type = f.Get<GameMessageComponent>(message).MessageType.Id;
    if (const EntityRef owner = PetOwner(f, scope)) Deliver(f, message, {owner, type}, true);
    Deliver(f, message, {scope, type}, false);
    f.Destroy(message);
}

void GameMessageService::Deliver(Frame& f, EntityRef message, const Key& key, bool isFromPet) {
    // Look the list up again in each iteration, because a node that receives the message may add
    // listeners to it or send other messages.
    for (size_t i = 0;; ++i) {
        const auto list = _listeners.find(key);
        if (list == _listeners.end() || i >= list->second.size()) return;
        UseListeningNode(
            f, list->second[i],
            [&](ExecutionContext& ctx, const TrovNode& node) {
                Variables(f).SetVariable(f, ctx.ScriptEntity,
                                         GameMessageConstants::ARG_GameMessage_Entity, message);
                const auto* listener = dynamic_cast<const IGameMessageNode*>(&node);
                if (listener && AcceptsMessage(listener->GetReceiverType(), isFromPet)) {
                    listener->OnMessage(ctx);
                }
            },
            message);
    }
}

void GameMessageService::Listen(ExecutionContext& ctx, EntityRef listenerEntity,
                                AssetRef<GameMessage> type, GetEntityOption option) {
    const OnGameMessageEntryComponent entry{.MessageType = type,
                                            .Scope = ctx.GetEntity(option),
                                            .ScopeSelectionOption = option,
                                            .ScriptOwner = ctx.ScriptOwner};
    ctx.F.Set(listenerEntity, entry);
    InsertListener(listenerEntity, entry);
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
                continue;
        }
        const EntityRef scope = GetEntity(f, entry.ScriptOwner, entry.ScopeSelectionOption, {}, {});
        if (scope == entry.Scope) continue;
        RemoveListener(entity, entry);
        entry.Scope = scope;
        InsertListener(entity, entry);
    }
}

void GameMessageService::FindListeners(const Frame& f) {
    Reset();
    _tick = f.Number();
    for (auto [entity, entry] : f.Filter<OnGameMessageEntryComponent>()) {
        InsertListener(entity, entry);
    }
}

void GameMessageService::InsertListener(EntityRef listenerEntity,
                                        const OnGameMessageEntryComponent& entry) {
    _listeners[{entry.Scope, entry.MessageType.Id}].push_back(listenerEntity);
}

void GameMessageService::RemoveListener(EntityRef listenerEntity,
                                        const OnGameMessageEntryComponent& entry) {
    std::erase(_listeners[{entry.Scope, entry.MessageType.Id}], listenerEntity);
}

}  // namespace simulation
