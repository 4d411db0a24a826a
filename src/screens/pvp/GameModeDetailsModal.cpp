/*
 * Shows the details of a game mode in a modal. Show packs the mode and an optional play button
 * into the modal's data and opens the overlay; OnInit then passes the mode to the
 * GameModeDetailsView and the buttons to the button row. The view fills in costs, rewards, rules
 * and the button for ranked rewards whenever it receives a mode.
 */
#include "screens/pvp/GameModeDetailsModal.h"

#include "screens/leaderboards/LeaderboardsScreen.h"
#include "screens/pvp/GameModeRules.h"
#include "ui/core/strings/LeaderboardStrings.h"
#include "ui/foundation/elements/VisualElementExtensions.h"
#include "ui/foundation/screens/ScreenManager.h"
#include "ui/widgets/buttons/StandardButtonRow.h"
#include "ui/widgets/items/RewardCard.h"
#include "zek/assets/brokerage/common/brokerage.pb.h"

namespace ui {

bool GameModeDetailsView::OnDataSourceChanged(GameModeData* mode) {
    if (!mode) return false;
    SetVisible(Q("game-mode__subtitle"), !mode->GameModeSubtitle().empty());
    const auto show = [this](const char* part,
                             std::shared_ptr<const GameModeData::BrokerageList> list) {
        Element& container = MustQ(*this, part);
        // A null list counts as empty and hides the section; its container then keeps its old
        // contents.
        SetVisible(container.Parent(), list && !list->entries().empty());
        if (list) {
            ShowRewardsOf(std::make_shared<economy::BrokerageListAsset>(std::move(list)),
                          &container);
        }
    };
    // Wraps the single entry cost in a list, so that it takes the same path as the rewards.
    // Without a cost the list stays empty, which hides the section.
    const auto cost = std::make_shared<GameModeData::BrokerageList>();
    if (mode->EntryCost) *cost->add_entries() = *mode->EntryCost;
    show("game-mode-details__entry-cost-list", cost);
    show("game-mode-details__rewards-winning-list", mode->RewardsWinningList);
    show("game-mode-details__rewards-losing-list", mode->RewardsLosingList);
    MustQFromInstance<GameModeRulesDisplay>(*this, "game-mode-details__rules-display")
        .SetDataSource(std::make_shared<GameModeRulesDisplayData>(mode->GameModeOverrides));
    Element& ranked = MustQ(*this, "game-mode-details__rank-rewards-button");
    SetVisible(&ranked, !mode->LeaderboardId.empty());
    // Set up again for each mode, since the click handler holds a copy of that mode's leaderboard
    // ID.
    MustQ<StandardButton>(ranked)
        .SetUp(StandardButtonStyle::Tertiary, LeaderboardStrings::RankedRewards,
               [leaderboard = mode->LeaderboardId] {
                   ScreenManager::Instance()->CloseOverlay<GameModeDetailsModal>();
                   ScreenManager::Instance()->ShowScreen<LeaderboardsScreen>(
                       std::make_shared<LeaderboardsScreenData>(leaderboard, RewardsMode::Ranks));
               })
        ->SetIcon("mission_rewards");
    return true;
}

void GameModeDetailsModal::Show(GameModeData::Ptr gameMode,
                                std::function<void(const std::string& id)> play,
                                const std::string& playLabel) {
    auto* const screens = ScreenManager::Instance();
    if (!screens) return;
    // `gameMode` is moved from here, so the code below reaches the mode through `data`. It must
    // not be null if `play` is set, because its ID is read.
    const auto data = std::make_shared<GameModeDetailsModalData>(std::move(gameMode));
    // Without `play` the modal gets no buttons, as when GameInfo opens it.
    if (play) {
        data->Buttons = {std::make_shared<StandardButtonData>(
            playLabel, StandardButtonStyle::Primary,
            [play, id = data->GameMode->Id()](BaseButtonData&) {
                ScreenManager::Instance()->CloseOverlay<GameModeDetailsModal>();
                play(id);
            })};
    }
    screens->ShowOverlay<GameModeDetailsModal>(data);
}

void GameModeDetailsModal::OnInit() {
    MustQFromInstance<GameModeDetailsView>(*this, "game-mode-details-modal__details")
        .SetDataSource(Data()->GameMode);
    const auto buttons = std::make_shared<ButtonFlexRowData>();
    buttons->SetButtons(Data()->Buttons);
    MustQFromInstance<ButtonFlexRow>(*this, "game-mode-details-modal__button-row")
        .SetDataSource(buttons);
}

}  // namespace ui
