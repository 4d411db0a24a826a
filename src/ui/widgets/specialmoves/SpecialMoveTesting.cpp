/*
 * Builds the heroes and gears that the special move tests share. A hero gets a template with two
 * moves plus the levels a test asks for, and a gear gets just the values that the widgets read,
 * with its cost encoded in the level profile's id.
 */
#include "ui/widgets/specialmoves/SpecialMoveTesting.h"

#include "trov/assets/characters/common/characters.pb.h"

namespace ui {

TestHeroPtr MakeHeroWithMoves(const heroes::SpecialMoveLevels& levels) {
    const auto hero = MakeHero("aska", Rarity::T5);
    // Edits a copy of the hero's template, which replaces the old one at the end.
    trov::assets::characters::common::Template config = *hero->Template();
    config.mutable_presentable()->set_icon("aska_base_portrait");
    // The id also serves as the asset's guid and as the end of the icon's key: "undertow" gives
    // "icon-special-undertow". Tests rely on this to find a move's tags.
    const auto add = [&](const char* id, int cost, const char* name, const char* description) {
        auto& move = *config.add_special_moves();
        move.set_special_move_i_d(id);
        move.set_ownable(true);
        move.set_energy_cost(cost);
        move.mutable_q_asset()->set_guid(id);
        auto& track = *move.mutable_buff_track();
        track.set_max_level(5);
        track.mutable_presentable()->mutable_name_localized()->set_translated(name);
        track.mutable_presentable()->mutable_description_localized()->set_translated(description);
        track.mutable_presentable()->set_icon(std::string("icon-special-") + id);
        // The milestones leave out 3 and 5, so tests can use levels between and after them. The
        // first pair is spelled out because braces alone have no type to deduce.
        for (const auto& [level, text] : {std::pair(1, "Deals 240 damage in 3 hits"),
                                          {2, "Soaks whoever it hits"},
                                          {4, "Reaches further"}}) {
            auto& milestone = *track.add_milestones();
            milestone.set_level(level);
            auto& buff = *milestone.mutable_buffs()->add_templates();
            buff.set_is_visible(true);
            buff.mutable_presentable()->mutable_description_localized()->set_translated(text);
        }
    };
    add("rising-tide", 1, "Rising Tide", "A wave lifts everybody who stands in its way.");
    add("undertow", 2, "Undertow", "Water pulls the opponent closer.");
    // Sets the template and the levels in one change, so that the levels arrive together with the
    // moves they refer to.
    hero->Change([&](heroes::CharacterValues& now) {
        now.Template = std::make_shared<const decltype(config)>(std::move(config));
        now.SpecialMoves = levels;
    });
    return hero;
}

heroes::GearPtr MakeMove(const char* name, const char* icon, int level, int cost) {
    heroes::GearWithState::LevelProfile profile;
    // A cost of 2 becomes "special2", which `GetSpecialMoveCostFromLevelProfile` turns back into
    // 2. A cost outside 1 to 3 would be read as 1.
    profile.set_i_d("special" + std::to_string(cost));
    profile.set_max_level(5);
    heroes::GearWithState::Values values;
    values.LevelProfile = std::make_shared<const decltype(profile)>(profile);
    values.Presentable = {.Name = name, .Icon = icon};
    values.LevelXP.Level = level;
    return std::make_shared<const heroes::GearWithState>(
        name, std::make_shared<const heroes::GearWithState::Values>(values));
}

}  // namespace ui
