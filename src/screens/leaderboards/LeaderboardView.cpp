/*
 * Loads the scores for the chosen view of one leaderboard and shows them as rows.
 * `OnDataSourceChanged` follows the local player's id and own score, while `Refresh` answers
 * changes of the active view by emptying the list and giving `FetchedContent` one function that
 * fetches and one that shows the result. Both paths build their rows with `MakeEntry`, which needs
 * `_localPlayerId` and `_leaderboard` to be set by then.
 */
#include "screens/leaderboards/LeaderboardView.h"

#include "events/assets/leaderboards/common/leaderboards.pb.h"
#include "events/services/leaderboards/game/v1/leaderboards.pb.h"
#include "ui/core/store/GameUIManager.h"
#include "ui/foundation/elements/VisualElementExtensions.h"
#include "ui/widgets/menus/FetchedContent.h"
#include "zek/assets/profile/common/playerprofile.pb.h"

namespace ui {

using namespace events::services::leaderboards::game::v1;
using platform::PlayerProfileManager;
using pursuits::LeaderboardsManager;
using Lines = std::vector<pursuits::ScoreWithPlayer>;

namespace {

ScoresType ViewToScoresType(LeaderboardViewType view) {
    switch (view) {
        case LeaderboardViewType::AroundYou:
            return SCORES_TYPE_RANK_NEIGHBORS;
        case LeaderboardViewType::Friends:
            return SCORES_TYPE_FRIENDS;
        default:
            return SCORES_TYPE_TOP_N;
    }
}

// The parameters are values because the coroutine goes on after its caller has returned, when
// references could dangle.
base::Task<Lines> FetchScores(std::weak_ptr<platform::Root> root, std::string leaderboard,
                              int32_t window, LeaderboardViewType view, int32_t players,
                              bool orTopN) {
    // The locked pointer lives as long as the coroutine, so the root stays alive across both
    // awaits.
    const auto client = root.lock();
    if (!client) throw base::InvalidOperationError("The platform client doesn't exist");
    auto& manager = client->MustGetManagerOfType<LeaderboardsManager>();
    const int32_t limit = view == LeaderboardViewType::Friends ? 0 : players;
    Lines lines = co_await manager.GetScores(leaderboard, ViewToScoresType(view), window, limit, 0);
    // With 10 players, an empty neighbourhood leads to a second request for the top 20. An empty
    // friends list is returned as it is.
    if (lines.empty() && orTopN && view == LeaderboardViewType::AroundYou) {
        lines = co_await manager.GetScores(leaderboard, SCORES_TYPE_TOP_N, window, 2 * players, 0);
    }
    co_return lines;
}

}  // namespace

void LeaderboardView::Bind() {
    RegisterPropertyChangeCallback("ActiveView",
                                   [this](LeaderboardViewData& data) { Refresh(data); });
}

void LeaderboardView::Dispose() {
    // Ends the callbacks, which look up child elements, before the base class disposes of this
    // one.
    _followed.Clear();
    VisualElementWithSubscriptionsOf::Dispose();
}

bool LeaderboardView::OnDataSourceChanged(LeaderboardViewData* data) {
    // Comes before the checks, so the subscriptions of the previous data end even if the new data
    // is null or unusable.
    _followed.Clear();
    auto* const scores = GameUIManager::ManagerOfType<LeaderboardsManager>();
    auto* const players = GameUIManager::ManagerOfType<PlayerProfileManager>();
    if (!data || !scores || !players || data->LeaderboardId.empty()) return false;
    _followed.Add(players->LocalPlayer().Subscribe(
        [this](const auto& player) { _localPlayerId = player->entity_i_d(); }));
    // Must be assigned before the score is followed, since that callback passes it on through
    // `MakeEntry`.
    _leaderboard = scores->ObserveLeaderboard(data->LeaderboardId);
    // The other players' scores are shown without waiting for the player's own.
    _followed.Add(scores->ObserveScore(data->LeaderboardId, data->Window)
                      .Subscribe([this, player = players->LocalPlayer()](const auto& score) {
                          // The line carries the local player's id, so `MakeEntry` marks it as the
                          // player's own. Without a score, null removes the pinned row.
                          MustQ<LeaderboardList>(*this).SetSelfEntry(
                              score ? MakeEntry({_localPlayerId, score, player}) : nullptr);
                      }));
    return true;
}

LeaderboardEntryPtr LeaderboardView::MakeEntry(const pursuits::ScoreWithPlayer& line) const {
    return std::make_shared<LeaderboardEntryData>(line, _leaderboard,
                                                  line.PlayerId == _localPlayerId);
}

void LeaderboardView::Refresh(const LeaderboardViewData& data) {
    const auto root = GameUIManager::Instance().Store.State()->ZEKRoot;
    auto& content = MustQ<FetchedContent>(*this);
    // Removes the rows of the previous view, so they don't stand for the new one while its scores
    // load.
    MustQ<LeaderboardList>(*this).SetEntries({});
    content.SetState(ContentState::Waiting);
    // The first function holds copies and not `this`, so repeating it sends the same request. Both
    // functions keep the view that was active at the time of the request, so the rows are centred
    // according to the view they were fetched for. The second one returns false if there are no
    // rows.
    content.Fetch(
        [=, id = data.LeaderboardId, window = data.Window, view = data.ActiveView(),
         players = data.NumPlayersToFetch, orTopN = data.FallbackToTopNWithNoData] {
            return FetchScores(root, id, window, view, players, orTopN);
        },
        [this, view = data.ActiveView()](const Lines& lines) {
            LeaderboardEntries entries;
            for (const auto& line : lines) entries.push_back(MakeEntry(line));
            MustQ<LeaderboardList>(*this).SetEntries(entries,
                                                     view == LeaderboardViewType::AroundYou);
            return !entries.empty();
        });
}

// Does nothing while scores are loading or shown, so choosing the current view again doesn't send
// another request.
void LeaderboardView::Retry() {
    const auto& content = MustQ<FetchedContent>(*this);
    if (content.State() == ContentState::Failed) content.OnTryAgain();
}

}  // namespace ui
