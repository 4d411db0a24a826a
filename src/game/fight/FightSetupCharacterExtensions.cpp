/*
 * Resolves the template ID of a fighter in a fight setup to the hero's config and default
 * cosmetic, and takes from them the model key and the data shown for the fighter. Both public
 * functions start with the same lookup and cope with a hero or cosmetic that isn't found. Icons of
 * special moves need the hero too, since they are searched among his own moves first and then
 * among the gears.
 */
#include "game/fight/FightSetupCharacterExtensions.h"

#include <algorithm>

#include "heroes/gears/GearsManager.h"
#include "heroes/roster/CharacterUtils.h"
#include "heroes/roster/CharactersManager.h"
#include "platform/core/Root.h"
#include "trov/assets/cosmetics/common/presentables/cosmetics.pb.h"
#include "trov/services/fighting/common/v1/fighting.pb.h"

namespace game::FightSetupCharacterExtensions {

using heroes::CharactersManager;

namespace {

struct Hero {
    CharactersManager::TemplatePtr Template;   ///< null if unknown
    heroes::CharacterTypes::CosmeticPtr Look;  ///< the default cosmetic, or null
};

// The cosmetic is looked up through the hero, so an unknown hero leaves both pointers null. A
// known hero can still have a null cosmetic.
Hero Find(platform::Root& root, const FightSetupCharacter& character) {
    const auto& roster = root.MustGetManagerOfType<CharactersManager>();
    auto hero = roster.TemplateMap().Find(character.template_i_d());
    if (!hero) return {};
    auto look = roster.GetCosmetic(hero->default_cosmetic_item());
    return {std::move(hero), std::move(look)};
}

/// Returns an empty string if the move has no icon.
std::string GetSpecialMoveIcon(platform::Root& root, const std::string& specialMoveID,
                               const CharactersManager::TemplatePtr& hero) {
    if (specialMoveID.empty()) return "";
    const auto moves = heroes::CharacterUtils::GetOwnableSpecialMoves(hero);
    // The ID can name one of the hero's own moves or a gear. The gears are asked only if no own
    // move matches, so a matching move without an icon gives an empty string.
    const auto move = std::ranges::find(moves, specialMoveID,
                                        [](const auto& one) { return one->special_move_i_d(); });
    if (move != moves.end()) return (*move)->buff_track().presentable().icon();
    const auto gear =
        root.MustGetManagerOfType<heroes::GearsManager>().GetGearPresentableByTemplateId(
            specialMoveID, *hero);
    return gear ? gear->Icon : "";
}

}  // namespace

std::string GetGameplayObjectTemplate(platform::Root& root, const FightSetupCharacter& character) {
    const auto look = Find(root, character).Look;
    return look ? look->gameplay_object_template().object_template() : "";
}

std::optional<ui::PresentableFighterData> GetPresentableFighterData(
    platform::Root& root, const FightSetupCharacter& character) {
    if (character.template_i_d().empty()) return std::nullopt;
    ui::PresentableFighterData data;
    const auto [hero, look] = Find(root, character);
    // An unknown hero still gives a record, empty but for this flag, whereas an empty template ID
    // gives none.
    data.UseDefaultSpecials = !hero;
    if (!hero) return data;
    data.Name = hero->presentable().name().translated();
    if (look) {
        data.Portrait = look->portrait();
        data.HudPortraitLeft = look->hud_portrait_left();
        data.HudPortraitRight = look->hud_portrait_right();
    }
    const auto& others = hero->presentable().alternate_portraits();
    data.AltPortrait.assign(others.begin(), others.end());
    data.SpecialSlot1 = GetSpecialMoveIcon(root, character.special_move1().template_i_d(), hero);
    data.SpecialSlot2 = GetSpecialMoveIcon(root, character.special_move2().template_i_d(), hero);
    // An empty icon counts only if the setup has a move in that slot. With a first move that has
    // no icon and no second move, the flag is true; with neither move, it is false.
    data.UseDefaultSpecials = (character.has_special_move1() && data.SpecialSlot1.empty()) ||
                              (character.has_special_move2() && data.SpecialSlot2.empty());
    return data;
}

}  // namespace game::FightSetupCharacterExtensions
