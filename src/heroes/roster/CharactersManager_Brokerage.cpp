/*
 * Connects heroes, their XP and their special moves to the brokerage. It turns entries into what
 * the player sees, works out quantities that depend on a hero's level or move levels, and adds a
 * hero template's presentables to a container. The functions answer with nullopt or 0 when an
 * entry isn't theirs or its hero can't be found. Showing a hero also builds entries for the moves
 * that come along, which take the same path through ShowSpecialMove as a move entry of its own.
 */
#include <algorithm>

#include "economy/brokerage/SimpleBrokerage.h"
#include "heroes/roster/CharactersManager.h"
#include "heroes/schemas/Characters.h"
#include "platform/assets/Curves.h"
#include "platform/core/Root.h"
#include "trov/assets/cosmetics/common/presentables/cosmetics.pb.h"
#include "zek/assets/brokerage/common/brokerage.pb.h"

namespace heroes {

using economy::BrokerageEntryPtr;
using economy::PresentationEntries;
using economy::PresentationEntryPtr;
using economy::StandardPresentationEntry;

namespace {

/// Returns null if the hero doesn't have the special move, or there is nothing to show for it.
PresentationEntryPtr ShowSpecialMove(const CharactersManager::Template& hero,
                                     const BrokerageEntryPtr& entry, double quantity) {
    const auto move = std::ranges::find(hero.special_moves(), entry->ID(),
                                        &CharactersManager::SpecialMove::special_move_i_d);
    // The iterator is compared with the end first, since the name and icon can be read only from a
    // move that was found.
    if (move == hero.special_moves().end() || Name(*move).empty() || Icon(*move).empty()) {
        return nullptr;
    }
    return std::make_shared<StandardPresentationEntry>(entry, Icon(*move), quantity, Name(*move),
                                                       Description(*move));
}

}  // namespace

base::Task<std::optional<PresentationEntries>> CharactersManager::TryGetPresentationEntry(
    BrokerageEntryPtr entry, double quantity) {
    // XP belongs to no particular template, so it is answered before any hero is looked up.
    if (entry->Type() == XPBrokerType) {
        co_return PresentationEntries{std::make_shared<StandardPresentationEntry>(
            entry, "icon-player-xp", quantity, "Character XP",
            "Experience points that will upgrade you character level.")};
    }
    const bool isHero = entry->Type() == CharacterBrokerType;
    // The entry of a special move names either one of the player's heroes, or the template of the
    // hero who comes with the move.
    std::string whose =
        isHero ? entry->ID() : entry->TryGetExtraAsString(BrokerKeyCharacterId).value_or("");
    // Turns the id of an owned hero into that hero's template id. If no such hero is found, the id
    // is left alone and tried as a template id. Hero entries skip this because their id is already
    // that of a template.
    if (const auto own = isHero ? nullptr : TryGetCharacter(whose)) whose = own->TemplateID();
    const auto hero = _templates.Latest()->Find(whose);
    if (!hero) co_return std::nullopt;
    // Types other than XP and heroes all end up here and are treated as special moves. They yield
    // nullopt unless the hero found has a move with the entry's id.
    if (!isHero) {
        const auto shown = ShowSpecialMove(*hero, entry, quantity);
        co_return shown ? std::optional(PresentationEntries{shown}) : std::nullopt;
    }

    const auto cosmetic = GetCosmetic(hero->default_cosmetic_item());
    const auto& presentable = hero->presentable();
    // The portrait of the default cosmetic is preferred. The template's own icon is the fallback
    // when the cosmetic is missing or has no portrait.
    const bool hasPortrait = cosmetic && !cosmetic->portrait().empty();
    PresentationEntries shown{std::make_shared<StandardPresentationEntry>(
        entry, hasPortrait ? cosmetic->portrait() : presentable.icon(), quantity,
        presentable.name().translated(), presentable.bio().translated())};
    // The hero's own entry stays first, followed by up to two moves. A missing key, or a move with
    // nothing to show, is skipped without affecting the rest.
    for (const char* const key : {CharacterExtraSpecialMove1Key, CharacterExtraSpecialMove2Key}) {
        const auto id = entry->TryGetExtraAsString(key);
        if (!id) continue;
        economy::IBrokerageEntry::Extras extras;
        auto& extra = *extras.Add();
        extra.set_key(BrokerKeyCharacterId);
        // For a hero entry the id is a template id, so the move entry names the template. That is
        // the second form accepted by the lookup above and by GetSpecialMoveFromAddLevel.
        extra.mutable_value()->set_string_value(entry->ID());
        const auto move = std::make_shared<const economy::SimpleBrokerageEntry>(
            SpecialMoveAddLevelBrokerType, *id, 1, extras);
        if (auto one = ShowSpecialMove(*hero, move, quantity)) shown.push_back(std::move(one));
    }
    co_return shown;
}

std::optional<double> CharactersManager::TryGetQuantity(const economy::IBrokerageEntry& entry,
                                                        const economy::BrokerageContext& context,
                                                        const std::string& parameter) {
    const auto id = context.find(BrokerContextCharacterID);
    // The context decides whose level counts. Without a hero id, a known hero or a curve on the
    // entry there is nothing to calculate.
    const auto hero = id == context.end() ? nullptr : TryGetCharacter(id->second);
    if (!hero || !entry.QCurve()) return std::nullopt;
    if (parameter == CharacterLevelParameterProviderType) {
        // The hero's level is the position on the curve: at level 12 the quantity is the curve's
        // value at 12.
        return Calculate(*entry.QCurve(), static_cast<float>(hero->Level()));
    }
    if (parameter == CharacterSpecialMoveLevelParameterProviderType) {
        const auto levels = hero->SpecialMoves();
        const auto level = levels.find(entry.GetExtraAsString(BrokerKeySpecialMoveId));
        // A move the hero doesn't have counts as level 0, so the curve still gives a quantity
        // instead of nullopt.
        return Calculate(*entry.QCurve(),
                         level == levels.end() ? 0.f : static_cast<float>(level->second));
    }
    return std::nullopt;
}

base::Task<int> CharactersManager::AddPresentablesForEntry(
    std::shared_ptr<platform::WithPresentablesContainer> container, BrokerageEntryPtr entry) {
    if (entry->Type() != CharacterBrokerType) co_return 0;
    const auto config = GetTemplateData(entry->ID());
    // Returns what AddPresentables reports, or 0 if the template has no stat profile.
    co_return config.StatProfile ? container->AddPresentables(config.Template->presentables()) : 0;
}

}  // namespace heroes
