#include "screens/missions/map/MissionHud.h"

#include "screens/missions/map/MissionMapMenu.h"
#include "ui/foundation/elements/VisualElementExtensions.h"
#include "ui/foundation/screens/ScreenManager.h"
#include "ui/widgets/buttons/StandardButton.h"

namespace ui {

MissionHudData::MissionHudData(missions::MissionPtr mission,
                               const modes::CharactersWithHealth& characters)
    : Mission(std::move(mission)) {
    HeroCards cards;
    for (const auto& hero : characters) {
        const auto& card = cards.emplace_back(std::make_shared<HeroCardData>());
        card->SetCharacter(hero);
        card->SetItemClassName("hero-card--small");
        card->SetItemVisualElementNamePrefix("mission-hud__");
    }
    SetTeamFighters(toolkit::MakeItems(std::move(cards)));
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
}

}  // namespace ui
