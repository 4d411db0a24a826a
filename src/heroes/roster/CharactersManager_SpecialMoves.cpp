/*
 * Handles the special moves of heroes: equipping them, buying levels, and finding which move a
 * token or brokerage entry stands for. Token lookups run in stages, from the item to a move id,
 * from there to the ownable heroes who have the move, and then to its buffs. A stage that finds
 * nothing passes on nullopt, null or an empty list instead of throwing. EquipSpecialMoves is
 * stricter and throws on moves that can't be equipped before it sends the request.
 */
#include <algorithm>

#include "economy/brokerage/BrokerageEntry.h"
#include "heroes/roster/CharacterUtils.h"
#include "heroes/roster/CharactersErrors.h"
#include "heroes/roster/CharactersManager.h"
#include "platform/buffs/BuffsManager.h"
#include "platform/core/Root.h"
#include "trov/assets/characters/common/presentables/standard.pb.h"
#include "trov/services/characters/game/v1/characters.pb.h"
#include "zek/services/brokerage/common/brokerage.pb.h"

namespace heroes {

using economy::ExchangeResult;
using economy::ExchangeResultPtr;
using economy::GamestoreManager;
using economy::InventoryManager;
using trov::assets::characters::common::presentables::SpecialMoveTokenPresentable;

base::Task<ExchangeResultPtr> CharactersManager::EquipSpecialMoves(
    std::string characterId, std::optional<std::string> specialMove1,
    std::optional<std::string> specialMove2) {
    // Read before characterId is moved into the request below.
    const SpecialMoveLevels owned = MustGetCharacter(characterId)->SpecialMoves();
    for (const auto& id : {specialMove1, specialMove2}) {
        const auto known = id ? owned.find(*id) : owned.end();
        // A move can be listed at level 0 and still be locked. With levels a=2 and b=0, a passes,
        // while b and an unlisted c both throw. An empty slot is skipped.
        if (id && (known == owned.end() || known->second < 1)) {
            throw SpecialMoveIsLockedException("Special move is locked for the character: " + *id);
        }
    }
    // Two empty optionals compare equal, so the first test is needed to let both slots be cleared
    // at once.
    if (specialMove1 && specialMove1 == specialMove2) {
        throw SameSpecialMovesEquippedException("Cannot equip the same special move in both slots");
    }
    trov::services::characters::game::v1::EquipSpecialMovesRequest request;
    request.set_character_i_d(std::move(characterId));
    // The request has no optional fields here, so an empty slot is sent as an empty string.
    request.set_special_move_1(specialMove1.value_or(""));
    request.set_special_move_2(specialMove2.value_or(""));
    const auto result = co_await _client.EquipSpecialMoves(std::move(request));
    co_return std::make_shared<const ExchangeResult>(result);
}

// The price is looked up by the move, while the hero who gets the level is named only in the
// context. One level is bought per call.
base::Task<ExchangeResultPtr> CharactersManager::BuySpecialMoveLevel(std::string characterId,
                                                                     std::string specialMoveId) {
    return Root().MustGetManagerOfType<GamestoreManager>().Buy(
        CharacterUtils::FormatSpecialMovePriceId(specialMoveId), 1,
        CharacterUtils::NewCharacterContext(characterId));
}

// Uses the same price id as BuySpecialMoveLevel, so the price shown and the price bought come from
// one place. Only the first observed value is returned; call again for a later price.
base::Task<GamestoreManager::PricePtr> CharactersManager::GetSpecialMoveLevelPrice(
    std::string specialMoveId) const {
    return base::FirstAsync(Root().MustGetManagerOfType<GamestoreManager>().ObservePricingById(
                                CharacterUtils::FormatSpecialMovePriceId(specialMoveId)),
                            Root().Closing());
}

// Pairs each ownable hero who has the move with that hero's own version of it. The result is empty
// if no hero qualifies.
std::vector<CharactersManager::SpecialMovePair> CharactersManager::GetSpecialMovesForID(
    const std::string& specialMoveID) const {
    std::vector<SpecialMovePair> pairs;
    const auto heroes = _templatesBySpecialMove.find(specialMoveID);
    if (heroes == _templatesBySpecialMove.end()) return pairs;
    for (const TemplatePtr& hero : heroes->second) {
        if (!hero->ownable()) continue;
        const auto moves = CharacterUtils::GetOwnableSpecialMoves(hero);
        const auto move = std::ranges::find_if(moves, [&specialMoveID](const auto& one) {
            return one->special_move_i_d() == specialMoveID;
        });
        // Being listed in the index isn't enough: the move must also be among the hero's ownable
        // ones, or the hero is left out.
        if (move != moves.end()) pairs.emplace_back(hero, *move);
    }
    return pairs;
}

std::optional<std::string> CharactersManager::FindTokenMove(const std::string& itemID) const {
    // The inventory is optional here. Without it, or without the item, the answer is nullopt, just
    // as for an item that isn't a token.
    const auto* const inventory = Root().GetManagerOfType<InventoryManager>();
    const auto item = inventory ? inventory->GetItem(itemID) : nullptr;
    const auto token = item ? item->TryGetPresentable<SpecialMoveTokenPresentable>(false)
                            : std::optional<SpecialMoveTokenPresentable>();
    return token ? std::optional(token->special_move_i_d()) : std::nullopt;
}

std::optional<std::string> CharactersManager::TryGetSpecialMoveTokenID(
    const economy::IBrokerageEntry& entry) const {
    // Only for inventory items is the entry's id an item id, so the type has to be checked before
    // the lookup.
    return entry.Type() == InventoryManager::ItemBrokerType ? FindTokenMove(entry.ID())
                                                            : std::nullopt;
}

// An empty list can mean that the entry is no token, or that no ownable hero has its move. Use
// TryGetSpecialMoveTokenID to tell them apart.
std::vector<CharactersManager::SpecialMovePair> CharactersManager::GetSpecialMovesForToken(
    const economy::IBrokerageEntry& entry) const {
    const auto id = TryGetSpecialMoveTokenID(entry);
    return id ? GetSpecialMovesForID(*id) : std::vector<SpecialMovePair>();
}

std::vector<CharactersManager::SpecialMovePair> CharactersManager::GetSpecialMovesForToken(
    const std::string& itemID) const {
    const auto id = FindTokenMove(itemID);
    return id ? GetSpecialMovesForID(*id) : std::vector<SpecialMovePair>();
}

std::shared_ptr<const SpecialMoveBuffs> CharactersManager::GetSpecialMoveForID(
    const std::string& specialMoveID) const {
    const auto pairs = GetSpecialMovesForID(specialMoveID);
    if (pairs.empty()) return nullptr;
    // Several heroes may share the move; the first pair decides whose version is returned. No
    // BuffsManager or progression is passed, so the result isn't tied to a hero's present levels.
    return CharacterUtils::GetSpecialMove(nullptr, pairs.front().first, specialMoveID);
}

std::shared_ptr<const SpecialMoveBuffs> CharactersManager::GetSpecialMoveForToken(
    const economy::IBrokerageEntry& entry) const {
    const auto id = TryGetSpecialMoveTokenID(entry);
    return id ? GetSpecialMoveForID(*id) : nullptr;
}

// Describes a level-up as a change from the current to the proposed progression, for an owned hero
// or a bare template. Entries of another type, without a move id or without a hero id give null.
std::shared_ptr<const SpecialMoveBuffs> CharactersManager::GetSpecialMoveFromAddLevel(
    const economy::IBrokerageEntry& entry) const {
    const auto heroId = entry.TryGetExtraAsString(BrokerKeyCharacterId);
    if (entry.Type() != SpecialMoveAddLevelBrokerType || entry.ID().empty() || !heroId) {
        return nullptr;
    }
    // The entry names either one of the player's heroes, or a template, which starts at the first
    // level.
    const auto hero = TryGetCharacter(*heroId);
    const TemplatePtr config = hero ? hero->Template() : _templates.Latest()->Find(*heroId);
    if (!config) return nullptr;
    const CharacterProgression current =
        hero ? hero->Now()->Progression() : CharacterProgression{1, 1, {}};
    CharacterProgression proposed = current;
    // Only this move differs between the two progressions. If an owned hero has it at 2 and the
    // entry says 3, the result compares 2 with 3. Without the new level on the entry, 1 is used,
    // which suits a move that has just been unlocked.
    proposed.SpecialMoves[entry.ID()] =
        economy::WholeQuantity(entry.TryGetExtraAsNumber(BrokerKeySpecialMoveNewLevel).value_or(1));
    // Both progressions are passed by address and live only until this function returns.
    return CharacterUtils::GetSpecialMove(Root().GetManagerOfType<platform::BuffsManager>(), config,
                                          entry.ID(), &current, &proposed);
}

}  // namespace heroes
