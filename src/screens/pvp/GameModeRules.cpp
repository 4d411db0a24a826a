/*
 * Turns the overrides of a game mode into a list of rules, each with an icon, a value and a label.
 * GameModeRulesDisplayData creates an item for each override above zero, or sets a text if there
 * is none, and GameModeRulesDisplay hands the items to its list view.
 */
#include "screens/pvp/GameModeRules.h"

#include "ui/core/strings/CommonStrings.h"
#include "ui/foundation/elements/VisualElementExtensions.h"
#include "ui/foundation/items/ItemListView.h"

namespace ui {

namespace {

struct RuleLook {
    const char* Icon;
    Text Format;
};

// Indexed by `GameModeOverrideType`.
constexpr RuleLook Looks[] = {
    {"", {"ID_SCREENS_PVP_BASE_GAME_MODE_MAX_RARITY"}},
    {"icon_rule_level", {"ID_SCREENS_PVP_BASE_GAME_MODE_LEVEL_SET"}},
    {"icon_rule_oversurge_level", {"ID_SCREENS_PVP_BASE_GAME_MODE_OSG_LEVEL_SET"}},
    {"icon_rule_special_level", {"ID_SCREENS_PVP_BASE_GAME_MODE_SUPER_LEVEL_SET"}},
    {"icon_rule_gear_level", {"ID_SCREENS_PVP_BASE_GAME_MODE_GEAR_LEVEL_SET"}},
    {"icon_rule_level_max", {"ID_SCREENS_PVP_BASE_GAME_MODE_MAX_LEVEL"}},
    {"icon_rule_oversurge_level_max", {"ID_SCREENS_PVP_BASE_GAME_MODE_MAX_OSG_LEVEL"}},
    {"icon_rule_special_level_max", {"ID_SCREENS_PVP_BASE_GAME_MODE_MAX_SUPER_LEVEL"}}};

// A rarity without an icon here, such as 2, gets an empty string.
const char* IconOfRarity(int32_t rarity) {
    switch (rarity) {
        case 1:
            return "icon_rule_common";
        case 3:
            return "icon_rule_alpha";
        case 5:
            return "icon_rule_omega";
        default:
            return "";
    }
}

}  // namespace

GameModeRulesItemData::GameModeRulesItemData(GameModeOverrideType type, int32_t value) {
    // The type is used as an index without a check, so a new type needs an entry at the same
    // position in Looks.
    const RuleLook& look = Looks[static_cast<size_t>(type)];
    const bool isRarity = type == GameModeOverrideType::MaxRarity;
    SetIcon(isRarity ? IconOfRarity(value) : look.Icon);
    SetValue(std::to_string(value));
    // The label already names the rarity, so its number isn't displayed. A rarity of 3 gives
    // icon_rule_alpha and that rarity's name, while a level of 50 shows 50 as its value and in the
    // label.
    SetDisplayValue(!isRarity);
    SetLabelText(StringUtils::Format(
        look.Format, isRarity ? CommonStrings::GetLegendRarityStringFor(value) : Value()));
}

GameModeRulesDisplayData::GameModeRulesDisplayData(const GameModeOverrides& overrides) {
    GameModeRules rules;
    for (const auto& [type, value] : overrides.OverridesAsOrderedList()) {
        if (value > 0) rules.push_back(std::make_shared<GameModeRulesItemData>(type, value));
    }
    constexpr Text none{"ID_SCREENS_PVP_BASE_GAME_MODE_NO_SPECIAL_RULES"};
    // Must come before SetRules, where the rules are moved away.
    if (rules.empty()) SetEmptyRulesText(none);
    SetRules(std::move(rules));
}

void GameModeRulesDisplay::Bind() {
    auto& list = MustQ<ItemFlexView>(*this, "game-mode-rules-display__list");
    RegisterPropertyChangeCallback("Rules", [&list](GameModeRulesDisplayData& data) {
        list.SetItemsSource(toolkit::MakeItems(data.Rules()));
    });
}

}  // namespace ui
