#pragma once

#include "pursuits/leaderboards/LeaderboardsManager.h"
#include "ui/foundation/elements/VisualElementWithSubscriptionsOf.h"
#include "ui/foundation/tween/Animation.h"

namespace toolkit {
class ScrollView;
}

namespace ui {

class AvatarData;

/// A player's line on a leaderboard. The score stays as it was, while name and portrait follow the
/// player's profile, and its icon and second value the leaderboard.
class LeaderboardEntryData : public ItemVisualElementData {
public:
    /// The leaderboard, null for an unknown one, says what its scores are.
    LeaderboardEntryData(
        const pursuits::ScoreWithPlayer& line,
        const base::Observable<pursuits::LeaderboardsManager::LeaderboardPtr>& leaderboard,
        bool isLocalPlayer);

    const bool IsLocalPlayer;

    UI_PROP(std::string, RankText, "—")
    UI_PROP(std::string, DisplayName)
    UI_PROP(std::string, LevelText)
    UI_PROP(std::shared_ptr<ui::AvatarData>, AvatarData)
    UI_PROP(std::string, ScoreText)
    UI_PROP(std::string, ScoreIconAddress)
    // Many leaderboards have no second value.
    UI_PROP(bool, HasSecondary, false)
    UI_PROP(std::string, SecondaryLabel)
    UI_PROP(std::string, SecondaryValueText)

private:
    base::Subscription _leaderboard, _profile;
};
using LeaderboardEntryPtr = std::shared_ptr<LeaderboardEntryData>;
using LeaderboardEntries = std::vector<LeaderboardEntryPtr>;

/// Shows such a line: an `Avatar` and the score's icon, the first `AsyncImage` of
/// "leaderboard-entry__score-icon". Its document binds the texts.
class LeaderboardEntry : public VisualElementWithSubscriptionsOf<LeaderboardEntryData> {
protected:
    void Bind() override;
    bool OnDataSourceChanged(LeaderboardEntryData* data) override;
};

/// The lines of a leaderboard, in an `ItemListView`. While the player's own one is scrolled out of
/// sight it stands above or below the others, in "leaderboard-list__self-top" or
/// "leaderboard-list__self-bottom". A short list can do without these.
class LeaderboardList : public VisualElementWithSubscriptions {
public:
    /// Begins with the first line, or with the player's own one in the middle.
    void SetEntries(const LeaderboardEntries& entries, bool centersOnPlayer = false);
    /// The player's present score; null for none.
    void SetSelfEntry(LeaderboardEntryPtr entry);

protected:
    void Bind() override;

private:
    toolkit::ScrollView& Lines();
    float LineHeight();
    void CenterOnEntryIndex(int index);
    /// From the right, one after the other.
    void LetLinesIn();
    void PinSelfEntry();

    int _ownIndex = -1;  ///< among the lines, once they are laid out
    LeaderboardEntryPtr _self;
    toolkit::ItemPtr _laidOut;
    Animation _coming{*this};
};

}  // namespace ui
