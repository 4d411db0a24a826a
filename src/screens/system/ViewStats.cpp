/*
 * Fills the stats screen with the player's leading heroes. Binding subscribes to the heroes
 * ordered by power level, and a list that arrives is cut to the team's size and turned into cards.
 */
#include "screens/system/ViewStats.h"

#include <algorithm>

#include "base/Operators.h"
#include "heroes/roster/CharactersManager.h"
#include "toolkit/controls/Label.h"
#include "ui/core/store/GameUIManager.h"
#include "ui/core/strings/CommonStrings.h"
#include "ui/core/strings/SocialStrings.h"
#include "ui/core/utils/TrovBackground.h"
#include "ui/core/utils/TrovHeaderData.h"
#include "ui/foundation/elements/VisualElementExtensions.h"
#include "ui/widgets/heroes/HeroCard.h"

namespace ui {

ViewStatsData::ViewStatsData() {
    BgType = TrovBackgroundType::PROFILE;
    HeaderState = TrovHeaderState::SHOW_BACK;
    HeaderTitle = CommonStrings::ScreenTitle(PlayerProfileStrings::ProfileTitle,
                                             PlayerProfileStrings::ViewStats);
}

void ViewStats::Bind() {
    MustQ<toolkit::Label>(*this, "team-header").SetText(PlayerProfileStrings::TeamPower);
    // Forgets the last team, so that the first list after binding again builds the cards even if
    // the heroes are the same.
    _team.clear();
    const auto* const manager = GameUIManager::ManagerOfType<heroes::CharactersManager>();
    if (!manager) return;
    Subs.Add(manager->ObserveCharactersByPowerLevel().ObserveOnMainThread().Subscribe(
        [this](const heroes::CharactersManager::CharacterList& heroes) {
            // The smaller of the two sizes keeps the range within the list: two heroes give two
            // cards, ten give four.
            ShowTeam({heroes.begin(), heroes.begin() + std::min(heroes.size(), TeamSize)});
        }));
}

void ViewStats::ShowTeam(const std::vector<heroes::ICharacterPtr>& team) {
    if (team == _team) return;  // the cards follow changes of their heroes
    _team = team;
    auto& cards = MustQ(*this, "team-cards");
    cards.Clear();
    for (const auto& hero : team) {
        auto& card = AddInstance<HeroCard>(cards);
        card.SetData(hero);
        card.SetShowDetailsOnClick(false);
    }
}

}  // namespace ui
