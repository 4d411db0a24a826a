/*
 * Turns the UI's messages about heroes into calls on the CharactersManager. Each handler is a
 * coroutine that takes its message by value, so the message stays alive while the call is awaited,
 * and a failed call ends the handler with its exception.
 */
#include "game/client/ZEK.h"
#include "game/handlers/HandlerFamilies.h"
#include "game/operators/Operator.h"
#include "heroes/roster/CharactersManager.h"
#include "platform/core/Root.h"
#include "ui/core/messages/HeroMessages.h"

namespace game {
namespace {

// The handlers don't return the changed heroes, because views observe the roster.

heroes::CharactersManager& Roster() {
    // Looked up on every call rather than stored, so that a handler uses the root that is current
    // when it runs.
    return ZEK::Instance().Root()->MustGetManagerOfType<heroes::CharactersManager>();
}

base::Task<> EquipCosmetic(ui::TrovHeroCosmeticMessage message) {
    co_await Roster().EquipCosmetic(message.HeroId, message.CosmeticItemId);
}

base::Task<> OnLevelUp(ui::TrovHeroLevelUpMessage message) {
    co_await Roster().UseXPItems(message.HeroId, message.ConsumedItems, message.ExpectedLevel,
                                 message.ExpectedXP);
}

base::Task<> OnRankUp(ui::TrovHeroRankUpMessage message) {
    co_await Roster().RankUpCharacter(message.HeroId);
}

base::Task<> OnEquipSpecialMove(ui::TrovEquipSpecialMoveMessage message) {
    // An empty name stands for an empty slot: the moves "dash" and "" are passed on as "dash" and
    // nullopt.
    const auto slot = [](const std::string& move) {
        return move.empty() ? std::nullopt : std::optional(move);
    };
    co_await Roster().EquipSpecialMoves(message.CharacterID, slot(message.SpecialMove1),
                                        slot(message.SpecialMove2));
}

base::Task<> OnBuySpecialMoveLevel(ui::TrovBuySpecialMoveLevelMessage message) {
    co_await Roster().BuySpecialMoveLevel(message.CharacterID, message.SpecialMoveId);
}

}  // namespace

void TrovCharacterHandlers(Operator& registry) {
    registry.On<ui::TrovHeroCosmeticMessage>(
        EquipCosmetic, {.OnComplete = [](const ui::TrovHeroCosmeticMessage& message) {
            // The sender may leave the callback unset, so it is checked before the call.
            if (message.Callback) message.Callback();
        }});
    registry.On<ui::TrovHeroLevelUpMessage>(OnLevelUp);
    registry.On<ui::TrovHeroRankUpMessage>(OnRankUp);
    registry.On<ui::TrovEquipSpecialMoveMessage>(OnEquipSpecialMove);
    registry.On<ui::TrovBuySpecialMoveLevelMessage>(OnBuySpecialMoveLevel);
}

}  // namespace game
