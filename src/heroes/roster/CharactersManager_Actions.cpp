/*
 * Carries out what the player does with a hero and computes the previews shown before it. Calls
 * that change something check or pack their arguments, then await the service client or hand over
 * to GearsManager or the debug brokerage. Previews are local: they read the state from Now() and
 * wrap it in a CharacterProxy holding a current and optionally a proposed progression, so the hero
 * itself stays unchanged. Gear and cosmetic lookups match a hero template's tags or names against
 * constraints. The property functions flatten a hero, or a bare template, into maps keyed by name.
 */
#include <algorithm>

#include "economy/brokerage/DebugBrokerageManager.h"
#include "heroes/gears/GearsManager.h"
#include "heroes/roster/CharacterUtils.h"
#include "heroes/roster/CharactersManager.h"
#include "heroes/schemas/Characters.h"
#include "platform/core/Root.h"
#include "trov/assets/cosmetics/common/presentables/cosmetics.pb.h"
#include "trov/assets/trovpresentables/client/trovpresentables.pb.h"
#include "trov/services/characters/common/v1/characters.pb.h"
#include "trov/services/characters/game/v1/characters.pb.h"
#include "trov/services/gears/common/v1/gears.pb.h"
#include "zek/assets/brokerage/common/brokerage.pb.h"
#include "zek/services/brokerage/common/brokerage.pb.h"

namespace heroes {

using namespace trov::services::characters::game::v1;
using economy::ExchangeResult;
using economy::ExchangeResultPtr;
using trov::assets::trovpresentables::client::CharacterConstraintPresentable;
using zek::assets::brokerage::common::NewBrokerageEntry;
namespace TrovInventory = economy::TrovInventory;

int32_t CharactersManager::CalculateXPFromItems(const std::vector<UseXPItem>& xpItems) const {
    return TrovInventory::CalculateXPFromItems(xpItems, _xpPriceItems.Value());
}

// Resolves the id and leaves the calculation to the overload below. An unknown id gives nullopt,
// the same answer as a hero that isn't ready, so callers can't tell the two apart.
std::optional<PreviewXPResult> CharactersManager::PreviewXPGain(const std::string& characterId,
                                                                int32_t xp) const {
    const auto hero = TryGetCharacter(characterId);
    return hero ? PreviewXPGain(*hero, xp) : std::nullopt;
}

std::optional<PreviewXPResult> CharactersManager::PreviewXPGain(const ICharacter& character,
                                                                int32_t xp) const {
    const auto* const hero = dynamic_cast<const CharacterWithState*>(&character);
    // Needs the level curve, XP and stats that CharacterWithState holds once it is ready. Another
    // kind of ICharacter gives nullopt here, whereas CreateProxyForFixedProgression throws for it.
    if (!hero || !hero->Ready()) return std::nullopt;
    const auto now = hero->Now();
    const auto next =
        TrovInventory::CalculateNewLevelXP(now->Template->level_profile().level_curve(),
                                           now->LevelXP.Level, now->LevelXP.XP, xp, now->LevelGate);
    if (!next) return std::nullopt;
    PreviewXPResult result{next->Level, next->XP, next->LevelXP, {}};
    // Stats are previewed only when the level really rises. If XP takes a hero from level 4 to 6,
    // NewStats holds the stats of level 6; if the hero stays at 4 with more XP, NewStats keeps its
    // default, so compare levels before reading it.
    if (next->Level > now->LevelXP.Level) result.NewStats = hero->PreviewStats(next->Level);
    return result;
}

// Works out the XP still missing up to the cap, then lets TrovInventory choose items from the
// inventory to cover it. The result is only a proposal: nothing is spent until the items are
// passed to UseXPItems.
std::optional<std::vector<CharactersManager::UseXPItem>>
CharactersManager::CalculateAutoLevelXPItems(const std::string& characterId) const {
    const auto hero = TryGetCharacter(characterId);
    if (!hero || !hero->Ready()) return std::nullopt;
    const auto now = hero->Now();
    const auto missing =
        TrovInventory::CalculateXPToLevelCap(now->Template->level_profile().level_curve(),
                                             now->LevelXP.Level, now->LevelXP.XP, now->LevelGate);
    // A hero with nothing left to gain gives nullopt rather than an empty list, so the item choice
    // below always gets a positive amount.
    if (!missing || *missing <= 0) return std::nullopt;
    return TrovInventory::CalculateAutoXPItems(
        Root().MustGetManagerOfType<economy::InventoryManager>(), *missing, _xpPriceItems.Value(),
        XPBrokerType);
}

// The strings and the vector are taken by value because a coroutine keeps its parameters in its
// own frame. References could dangle once the call is suspended at co_await.
base::Task<ExchangeResultPtr> CharactersManager::UseXPItems(std::string characterId,
                                                            std::vector<UseXPItem> xpItems,
                                                            int32_t expectedLevel,
                                                            int32_t expectedXP) {
    trov::services::characters::game::v1::UseXPItemsRequest request;
    request.set_character_i_d(std::move(characterId));
    // The level and XP the caller expects travel with the items, so pass values from a preview of
    // these same items, such as the Level and XP in PreviewXPResult.
    TrovInventory::SetXPItems(request, xpItems, expectedLevel, expectedXP);
    const auto result = co_await _client.UseXPItems(std::move(request));
    co_return std::make_shared<const ExchangeResult>(result);
}

// Forwards the task of the batch call with a list of one, so single and batch rank-ups share one
// request path.
base::Task<ExchangeResultPtr> CharactersManager::RankUpCharacter(std::string charId) {
    return RankUpCharacters({std::move(charId)});
}

base::Task<ExchangeResultPtr> CharactersManager::RankUpCharacters(
    std::vector<std::string> charIds) {
    RankupCharactersRequest request;
    // The loop variable is a non-const reference so that each id can be moved out of the list.
    // charIds holds moved-from strings afterwards and must not be read again. Duplicates are sent
    // as they come.
    for (std::string& id : charIds) request.add_character_i_ds(std::move(id));
    const auto result = co_await _client.RankupCharacters(std::move(request));
    co_return std::make_shared<const ExchangeResult>(result);
}

base::Task<> CharactersManager::EquipGear(std::string characterId, std::string gearId,
                                          std::string socketID, bool payBindCost) {
    // The hero returned is not used; the lookup is there to check the id before GearsManager is
    // asked to do anything. It has to come first, because characterId is moved away in the next
    // statement.
    MustGetCharacter(characterId);
    // GearsManager takes the gear id before the character id, the reverse of this method's own
    // order. Both are strings, so the compiler won't notice a swap.
    co_await Root().MustGetManagerOfType<GearsManager>().EquipGear(
        std::move(gearId), std::move(characterId), std::move(socketID), payBindCost);
}

// The character id serves only for the check; the gear id alone tells GearsManager what to take
// off.
base::Task<> CharactersManager::UnequipGear(std::string characterId, std::string gearId) {
    MustGetCharacter(characterId);
    co_await Root().MustGetManagerOfType<GearsManager>().UnequipGear(std::move(gearId));
}

base::Task<> CharactersManager::EquipCosmetic(std::string characterId, std::string cosmeticItemId) {
    // Checked before the request is built, since the id is moved into it. Whether the cosmetic
    // fits the hero isn't checked here; GetCosmeticItemsByCharacterTemplateId lists those that do.
    MustGetCharacter(characterId);
    EquipCosmeticRequest request;
    request.set_character_i_d(std::move(characterId));
    request.set_cosmetic_item_i_d(std::move(cosmeticItemId));
    co_await _client.EquipCosmetic(std::move(request));
}

base::Task<ExchangeResultPtr> CharactersManager::Debug_CreateCharacter(std::string templateId,
                                                                       int32_t level) {
    auto* const debug = Root().GetManagerOfType<economy::DebugBrokerageManager>();
    // Without a debug manager the task yields a null pointer, not a failed ExchangeResult, so
    // callers must test the result before using it. Debug_AddXP does the same.
    if (!debug) co_return nullptr;
    auto entry = NewBrokerageEntry(CharacterBrokerType, templateId, 1);
    // The starting level travels as an extra on the entry, while the quantity stays 1. With level
    // 20 the entry asks for one hero with "lvl" set to 20, not for 20 heroes.
    auto& extra = *entry.add_extras();
    extra.set_key("lvl");
    extra.mutable_value()->set_number_value(level);
    co_return co_await debug->DEBUG_GiveMeItems({std::move(entry)});
}

base::Task<ExchangeResultPtr> CharactersManager::Debug_AddXP(std::string charId, int32_t xp) {
    auto* const debug = Root().GetManagerOfType<economy::DebugBrokerageManager>();
    if (!debug) co_return nullptr;
    // The hero's id goes both into the entry and into the context, under the key that
    // TryGetQuantity also reads. Here the amount of XP is the quantity of the entry.
    google::protobuf::Struct context;
    (*context.mutable_fields())[BrokerContextCharacterID].set_string_value(charId);
    co_return co_await debug->DEBUG_GiveMeItems({NewBrokerageEntry(XPBrokerType, charId, xp)},
                                                std::move(context));
}

// Tags are taken from the template alone, so this works for heroes the player doesn't own.
std::vector<std::shared_ptr<const CharactersManager::GearTemplate>>
CharactersManager::GetEquippableGearTemplatesByCharacterTemplate(
    const std::string& socketTag, const std::string& characterTemplateId) const {
    return Root().MustGetManagerOfType<GearsManager>().GetGearTemplatesByTagRequirement(
        socketTag, AllTags(*MustGetTemplate(characterTemplateId)));
}

// Searches the other way round from the gear lookups: from one gear template to the heroes who can
// wear it. Heroes that can't be owned are left out even if their tags match.
std::vector<CharactersManager::TemplatePtr> CharactersManager::GetCharacterTemplatesForGearTemplate(
    const GearTemplate& gearTemplate) const {
    const std::string& tag = gearTemplate.tag_requirement();
    std::vector<TemplatePtr> heroes;
    std::ranges::copy_if(_templates.Latest()->Entities(), std::back_inserter(heroes),
                         [&tag](const TemplatePtr& hero) {
                             // A gear template without a tag requirement fits all ownable heroes.
                             // Otherwise the hero needs that exact tag: "a" matches a hero tagged
                             // "a" and "b", but not one tagged only "b".
                             return hero->ownable() &&
                                    (tag.empty() || std::ranges::count(AllTags(*hero), tag) > 0);
                         });
    return heroes;
}

// The hero's tags are read once, at the time of the call, and passed on. The observable follows
// the gear, not later changes to this hero's template.
base::Observable<CharactersManager::Gears> CharactersManager::ObserveEquippableGearByCharacter(
    const std::string& socketTag, const ICharacter& character) const {
    return Root().MustGetManagerOfType<GearsManager>().ObserveGearByEquipTagRequirement(
        socketTag, AllTags(*character.Template()));
}

base::Observable<CharactersManager::Gears> CharactersManager::ObserveEquippableGearByCharacterId(
    const std::string& socketTag, const std::string& characterId) const {
    return ObserveEquippableGearByCharacter(socketTag, *MustGetCharacter(characterId));
}

base::Observable<CharactersManager::Gears>
CharactersManager::ObserveEquippableGearByCharacterTemplateId(
    const std::string& socketTag, const std::string& characterTemplateId) const {
    return Root().MustGetManagerOfType<GearsManager>().ObserveGearByEquipTagRequirement(
        socketTag, AllTags(*MustGetTemplate(characterTemplateId)));
}

namespace {

/// Returns true if a cosmetic with that constraint belongs to the hero.
bool Fits(const CharacterConstraintPresentable& constraint,
          const trov::assets::characters::common::Template& hero) {
    // The name must match, while an empty variant acts as a wildcard. A constraint with name "a"
    // and no variant fits both variants "x" and "y" of that hero; with variant "x" it fits only
    // the first.
    return constraint.name() == hero.name_key() &&
           (constraint.variant().empty() || constraint.variant() == hero.variant_key());
}

}  // namespace

CharactersManager::CosmeticItemList CharactersManager::GetCosmeticItemsByCharacterTemplateId(
    const std::string& characterTemplateId) const {
    const TemplatePtr hero = MustGetTemplate(characterTemplateId);
    CosmeticItemList fitting;
    std::ranges::copy_if(
        *_cosmeticItems.Latest(), std::back_inserter(fitting), [&hero](const CosmeticItem& item) {
            const auto constraint =
                item.Item->TryGetPresentable<CharacterConstraintPresentable>(false);
            // Items without a constraint are left out rather than treated as fitting everyone. The
            // constraint has to be tested before Fits dereferences it.
            return constraint && Fits(*constraint, *hero);
        });
    return fitting;
}

// Builds a proxy that isn't tied to a hero of the player. Leave newProgression empty to show a
// single state, or set it to show a change from the current one.
ICharacterPtr CharactersManager::CreateCharacterProxy(
    TemplatePtr config, const std::string& cosmeticId, const CharacterProxyData& currentProgression,
    std::optional<CharacterProgression> newProgression) const {
    // An empty cosmetic id selects the template's default. The reference may point into config, so
    // config must not be moved until the lookup and the error message are done with it.
    const std::string& id = cosmeticId.empty() ? config->default_cosmetic_item() : cosmeticId;
    auto cosmetic = GetCosmetic(id);
    if (!cosmetic) throw base::Exception("Cosmetic item not found: " + id);
    return std::make_shared<const CharacterProxy>(Root(), std::move(config), std::move(cosmetic),
                                                  currentProgression, std::move(newProgression));
}

ICharacterPtr CharactersManager::CreateCharacterProxy(const std::string& templateId,
                                                      const std::string& cosmeticId,
                                                      const CharacterProxyData& progression) const {
    TemplatePtr config = _templates.Latest()->Find(templateId);
    // An unknown template gives null, but an unknown cosmetic still throws from the overload
    // above, so callers have to handle both.
    return config ? CreateCharacterProxy(std::move(config), cosmeticId, progression) : nullptr;
}

// Finds the hero from the cosmetic by applying the same Fits rule in reverse. If the constraint
// names no variant, several templates may fit and the first in the container's order is taken.
ICharacterPtr CharactersManager::CreateCharacterProxyFromCosmetic(
    const std::string& cosmeticId) const {
    const auto items = _cosmeticItems.Latest();
    const auto item = std::ranges::find(*items, cosmeticId, &CosmeticItem::ID);
    if (item == items->end()) throw base::Exception("Cosmetic item not found: " + cosmeticId);
    const auto constraint = item->Item->TryGetPresentable<CharacterConstraintPresentable>();
    if (!constraint) {
        throw base::Exception("Constraint presentable not found for cosmetic item: " + cosmeticId);
    }
    // Kept in a local because the iterator found below is compared and dereferenced in later
    // statements, so it must refer to this same container.
    const auto templates = _templates.Latest();
    const auto hero = std::ranges::find_if(
        templates->Entities(), [&](const TemplatePtr& one) { return Fits(*constraint, *one); });
    if (hero == templates->Entities().end()) {
        throw CharacterNotFoundException("Character template not found for cosmetic item: " +
                                         cosmeticId);
    }
    // The three numbers are level, oversurge level and power level, so the hero is shown at the
    // start of the progression.
    return std::make_shared<const CharacterProxy>(Root(), *hero, item->Cosmetic,
                                                  CharacterProxyData(1, 1, 1));
}

// Shows an existing hero as if at the given levels, keeping the template and cosmetic. Without
// specialMoves the hero's present move levels are used.
ICharacterPtr CharactersManager::CreateProxyForFixedProgression(
    const ICharacter& local, int32_t level, int32_t oversurgeLevel,
    const std::optional<SpecialMoveLevels>& specialMoves) const {
    const auto* const hero = dynamic_cast<const CharacterWithState*>(&local);
    if (!hero) throw base::ArgumentError("Character must be of type CharacterWithState (local)");
    const auto now = hero->Now();
    // The power is calculated for the requested level, not the present one. A hero that isn't
    // ready has no stats to preview, so 0 is used.
    const int32_t powerLevel =
        hero->Ready() ? hero->PreviewStats(level).PowerIndex.Total.ToInt() : 0;
    const CharacterProxyData progression(level, oversurgeLevel, powerLevel,
                                         specialMoves.value_or(now->SpecialMoves));
    // The same progression is passed as current and as new, so the two sides of the proxy don't
    // differ.
    return std::make_shared<const CharacterProxy>(Root(), now->Template, now->Cosmetic, progression,
                                                  progression);
}

std::shared_ptr<const IDisposableCharacter> CharactersManager::CreateDisposableCharacterSnapshot(
    const CharacterMessage& character,
    std::shared_ptr<const BuffTemplatesContainer> additionalCharacterBuffs,
    const std::vector<GearMessage>& equippedGear) const {
    auto config = GetTemplateData(character.template_i_d());
    // Without a stat profile no snapshot can be evaluated, so the caller gets null. Test it before
    // any gear snapshots are made.
    if (!config.StatProfile) return nullptr;
    Gears gears;
    for (const GearMessage& gear : equippedGear) {
        gears.push_back(
            Root().MustGetManagerOfType<GearsManager>().CreateDisposableGearSnapshot(gear));
    }
    // The gear is wrapped in a constant observable: the snapshot shows the gear passed in and
    // doesn't follow later changes of equipment.
    const auto hero = std::make_shared<CharacterWithState>(*this, character.i_d(),
                                                           base::Constant(std::move(gears)),
                                                           std::move(additionalCharacterBuffs));
    // State must be set before Evaluate, which calculates from it. The message is passed by
    // address for this call, while the template and profile are moved out of config, which must
    // not be used afterwards.
    hero->OnStateWithData(&character, std::move(config.Template), std::move(config.StatProfile));
    hero->Evaluate();  // the stats may be read before the next frame
    return hero;
}

// Both sides share the special move levels, so the comparison shows only the change of level and
// oversurge level. The power level is passed as 0 on both sides.
ICharacterPtr CharactersManager::PreviewNewLevel(const ICharacter& character, int32_t newLevel,
                                                 int32_t newOversurgeLevel) const {
    const auto now = character.Now();
    const auto& [level, oversurgeLevel, moves] = now->Progression();
    return std::make_shared<const CharacterProxy>(
        Root(), now->Template, now->Cosmetic, CharacterProxyData(level, oversurgeLevel, 0, moves),
        CharacterProxyData(newLevel, newOversurgeLevel, 0, moves));
}

// The variant for a hero known only by template. Going through CreateCharacterProxy means an empty
// cosmetic id falls back to the default and an unknown one throws.
ICharacterPtr CharactersManager::PreviewNewLevel(TemplatePtr characterTemplate,
                                                 const std::string& cosmeticItem,
                                                 int32_t currentLevel,
                                                 int32_t currentOversurgeLevel, int32_t newLevel,
                                                 int32_t newOversurgeLevel) const {
    return CreateCharacterProxy(std::move(characterTemplate), cosmeticItem,
                                CharacterProxyData(currentLevel, currentOversurgeLevel, 0),
                                CharacterProxyData(newLevel, newOversurgeLevel, 0));
}

ICharacterPtr CharactersManager::PreviewNewSpecialMoveLevel(const ICharacter& character,
                                                            const std::string& specialMoveId,
                                                            int32_t newLevel) const {
    const auto now = character.Now();
    const CharacterProxyData current(now->LevelXP.Level, now->OversurgeLevel, 0, now->SpecialMoves);
    // A copy, so that changing one move leaves current as it was. Going from 2 to 3 on one move
    // gives a current level of 2 and a proposed level of 3, with the other moves equal on both
    // sides.
    CharacterProgression proposed = current;
    // The index operator adds the move if the hero doesn't have it yet, which allows a preview of
    // unlocking it.
    proposed.SpecialMoves[specialMoveId] = newLevel;
    return std::make_shared<const CharacterProxy>(Root(), now->Template, now->Cosmetic, current,
                                                  std::move(proposed));
}

bool CharactersManager::GetCharacterProperties(const std::string& characterId,
                                               FixedProperties& fixedProperties,
                                               StringProperties& stringProperties) const {
    const auto hero = TryGetCharacter(characterId);
    if (hero) GetCharacterProperties(*hero, fixedProperties, stringProperties);
    // False means the id is unknown and neither map was touched.
    return hero != nullptr;
}

void CharactersManager::GetCharacterProperties(const ICharacter& character,
                                               FixedProperties& fixedProperties,
                                               StringProperties& stringProperties) const {
    // Only a CharacterWithState can fill in its own properties. For other characters
    // fixedProperties stays untouched and just the gear and cosmetic entries below are added.
    if (const auto* const hero = dynamic_cast<const CharacterWithState*>(&character)) {
        hero->FillPropertyMaps(fixedProperties, stringProperties);
    }
    const auto now = character.Now();
    for (const auto& [socket, gear] : now->EquippedGears) {
        // The asset depends on the gear and the hero together. Sockets whose gear has none for
        // this hero get no entry, and an entry already stored under the same socket name is
        // overwritten.
        const auto* const asset = GetQAssetForCharacter(*gear->Now()->Template, *now->Template);
        if (asset) stringProperties[socket] = asset->guid();
    }
    if (now->Cosmetic->has_q_asset()) {
        stringProperties["cosmetic"] = now->Cosmetic->q_asset().guid();
    }
}

// Describes a hero that exists only as a template. On false, neither map has been changed.
bool CharactersManager::GetCharacterPropertiesForTemplate(
    const std::string& templateId, FixedProperties& fixedProperties,
    StringProperties& stringProperties) const {
    const auto config = GetTemplateData(templateId);
    if (!config.StatProfile) return false;
    CharacterUtils::AddProperties(*config.Template, fixedProperties, stringProperties);
    // Default stat totals are added, so the stat properties are present although no hero has been
    // evaluated.
    CharacterUtils::AddProperties(StatTotals(), fixedProperties);
    return true;
}

}  // namespace heroes
