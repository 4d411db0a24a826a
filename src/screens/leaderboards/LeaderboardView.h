#pragma once

#include "screens/leaderboards/LeaderboardList.h"

namespace ui {

enum class LeaderboardViewType : int32_t { TopN, AroundYou, Friends };

class LeaderboardViewData : public VisualElementData {
public:
    static constexpr int32_t TopNLimit = 100;

    explicit LeaderboardViewData(std::string leaderboardId, int32_t window = 0,
                                 int32_t numPlayersToFetch = TopNLimit)
        : LeaderboardId(std::move(leaderboardId)),
          Window(window),
          NumPlayersToFetch(numPlayersToFetch) {}

    const std::string LeaderboardId;
    const int32_t Window;
    const int32_t NumPlayersToFetch;  ///< ignored for friends, who are all fetched
    /// If there is nobody around the player, show twice as many of the best players instead.
    bool FallbackToTopNWithNoData = false;

    UI_PROP(LeaderboardViewType, ActiveView, LeaderboardViewType::TopN)
};

/// Fetches the scores of a leaderboard and shows them in a `LeaderboardList` with a
/// `FetchedContent`.
class LeaderboardView : public VisualElementWithSubscriptionsOf<LeaderboardViewData> {
public:
    /// Fetches the scores again if the last attempt failed.
    void Retry();

protected:
    void Bind() override;
    void Dispose() override;
    bool OnDataSourceChanged(LeaderboardViewData* data) override;

private:
    void Refresh(const LeaderboardViewData& data);
    LeaderboardEntryPtr MakeEntry(const pursuits::ScoreWithPlayer& line) const;

    std::string _localPlayerId;
    base::Observable<pursuits::LeaderboardsManager::LeaderboardPtr> _leaderboard;
    base::DisposableCollection _followed;
};

}  // namespace ui
