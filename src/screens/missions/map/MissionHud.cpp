/*
 * Connects the HUD over a mission's map with the overlays for the menu and the team.
 * MissionHudData makes small cards from the characters, and keeps the characters too, because the
 * team overlay makes its own cards from them. The buttons read the data source when they are
 * clicked, so they pass on whatever is set by then.
 */
#include "screens/missions/map/MissionHud.h"

#include "screens/heroes/HeroCardData.h"
#include "screens/missions/map/MissionMapMenu.h"
#include "screens/missions/map/MissionMapTeamDetails.h"
#include "toolkit/controls/Button.h"
#include "ui/foundation/elements/VisualElementExtensions.h"
#include "ui/foundation/screens/ScreenManager.h"
#include "ui/foundation/services/AudioEvents.h"
#include "ui/widgets/buttons/StandardButton.h"

namespace ui {

toolkit::ItemsPtr CardsOf(const modes::CharactersWithHealth& characters,
                          const std::string& className, const std::string& namePrefix) {
    // Each call makes new cards, in the order of the characters, so two views of the same team
    // don't share card state such as the class name. No characters give an empty list.
    HeroCards cards;
    for (const auto& hero : characters) {
        const auto& card = cards.emplace_back(std::make_shared<HeroCardData>());
        card->SetCharacter(hero);
        card->SetItemClassName(className);
        card->SetItemVisualElementNamePrefix(namePrefix);
    }
    return toolkit::MakeItems(std::move(cards));
}

MissionHudData::MissionHudData(missions::MissionPtr mission, modes::CharactersWithHealth characters)
    : Mission(std::move(mission)), Characters(std::move(characters)) {
    // Reads the member, as the parameter of nearly the same name has been moved from by now.
    SetTeamFighters(CardsOf(Characters, "hero-card--small", "mission-hud__"));
}

void MissionHud::Bind() {
    const auto menu = MustQFromInstance<StandardButton>(*this, "mission-hud__menu-button")
                          .SetUp(
                              StandardButtonStyle::Tertiary, "",
                              [this] {
                                  ScreenManager::Instance()->ShowOverlay<MissionMapMenu>(
                                      std::make_shared<MenuData>(DataSourceOfType()->Mission));
                              },
                              StandardButtonSize::Medium);
    menu->SetIcon("icon-menu");
    Subs.Add(
        MustQ<toolkit::Button>(*this, "mission-hud__team-button").OnClicked(WithClickSound([this] {
            const MissionHudData& data = *DataSourceOfType();
            ScreenManager::Instance()->ShowOverlay<MissionMapTeamDetails>(
                std::make_shared<TeamDetailsData>(data.Mission, data.Characters));
        })));
}

}  // namespace ui
