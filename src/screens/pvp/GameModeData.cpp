/*
 * Builds the data of a game mode in one of two ways: CreateFrom takes texts, rewards and schedule
 * from a configured mode, while Duels fills in fixed values and leaves Mode null. Both set the two
 * reward lists, because GameInfo dereferences the winning list without a check.
 */
#include "screens/pvp/GameModeData.h"

#include "multiplayer/assets/matchmaking/common/matchmaking.pb.h"
#include "platform/assets/Presentables.h"
#include "platform/assets/StandardPresentables.h"
#include "ui/core/strings/SocialStrings.h"
#include "zek/assets/brokerage/common/brokerage.pb.h"
#include "zek/assets/presentables/common/presentables/standard.pb.h"

namespace ui {

using zek::assets::presentables::common::presentables::SubtitlePresentable;

GameModeData::Ptr GameModeData::Duels() {
    const auto data = std::make_shared<GameModeData>();
    data->SetId(DuelsId);
    data->SetItemVisualElementNameSpecifier(DuelsId);
    data->SetLabelText(DuelsStrings::DuelsTitle);
    data->SetGameModeDescription(DuelsStrings::DuelsDescription);
    data->SetIcon("icon_gamemode_duels");
    data->RewardsWinningList = data->RewardsLosingList = std::make_shared<const BrokerageList>();
    return data;
}

GameModeData::Ptr GameModeData::CreateFrom(const std::shared_ptr<const GameMode>& mode,
                                           std::optional<base::UtcTime> assetEndDate) {
    const auto data = std::make_shared<GameModeData>();
    // Replaces an empty text with a visible marker: a mode with the ID x and no name is labeled
    // "Missing: 'x'".
    const auto orMissing = [&](const std::string& text, const char* what) {
        return text.empty() ? std::string(what) + ": '" + mode->id() + "'" : text;
    };
    data->Mode = mode;
    data->SetId(mode->id());
    data->SetItemVisualElementNameSpecifier(mode->id());
    data->SetLabelText(orMissing(Name(mode->presentable()), "Missing"));
    data->SetGameModeDescription(
        orMissing(Description(mode->presentable()), "Missing Description"));
    if (const auto subtitle =
            zek::assets::presentables::common::TryGetPresentable<SubtitlePresentable>(
                mode->presentables())) {
        data->SetGameModeSubtitle(SubTitle(*subtitle));
    }
    data->SetIcon(mode->presentable().icon());
    // These pointers share ownership of the whole mode but point into it. Nothing is copied, and
    // the lists stay valid as long as someone holds them.
    data->RewardsWinningList = {mode, &mode->rewards_winning_list()};
    data->RewardsLosingList = {mode, &mode->rewards_losing_list()};
    // Stays null without a cost, which GameModeDetailsView checks.
    if (mode->has_entry_cost()) data->EntryCost = {mode, &mode->entry_cost()};
    data->LeaderboardId = mode->leaderboard_id();
    data->Window = AvailabilityWindow::From(mode->has_start_time() ? &mode->start_time() : nullptr,
                                            mode->has_end_time() ? &mode->end_time() : nullptr)
                       .WithEarlierEnd(assetEndDate);
    // Needs the finished window, including the earlier end.
    data->SetAvailability(data->Window.State());
    data->GameModeOverrides = ui::GameModeOverrides::FromGameMode(mode.get());
    return data;
}

}  // namespace ui
