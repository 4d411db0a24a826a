#pragma once

#include "pursuits/leaderboards/LeaderboardsManager.h"
#include "ui/foundation/elements/VisualElementWithSubscriptionsOf.h"
#include "ui/foundation/tween/Animation.h"

namespace toolkit {
class ScrollView;
}

namespace ui {

class AvatarData;

/// A player's row on a leaderboard. Rank and score don't change; name, level and portrait follow
/// the player's profile, and the icon and the secondary value's label follow the leaderboard.
class LeaderboardEntryData : public ItemVisualElementData {
public:
    /// `leaderboard` describes what the scores are. It emits null if the leaderboard is unknown.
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
    // A secondary value; many leaderboards have none.
    UI_PROP(bool, HasSecondary, false)
    UI_PROP(std::string, SecondaryLabel)
    UI_PROP(std::string, SecondaryValueText)

private:
    base::Subscription _leaderboard, _profile;
};
using LeaderboardEntryPtr = std::shared_ptr<LeaderboardEntryData>;
using LeaderboardEntries = std::vector<LeaderboardEntryPtr>;

/// Shows a `LeaderboardEntryData` with an `Avatar` and the score's icon, which is the first
/// `AsyncImage` of "leaderboard-entry__score-icon". The document binds the texts.
class LeaderboardEntry : public VisualElementWithSubscriptionsOf<LeaderboardEntryData> {
protected:
    void Bind() override;
    bool OnDataSourceChanged(LeaderboardEntryData* data) override;
};

/// The rows of a leaderboard, in an `ItemListView`. While the player's own row is scrolled out of
/// view, it is pinned above or below the others, in "leaderboard-list__self-top" or
/// "leaderboard-list__self-bottom". Short lists can omit these two.
class LeaderboardList : public VisualElementWithSubscriptions {
public:
    /// Starts at the first row or, if `centersOnPlayer` is set, with the player's own row in the
    /// middle.
    void SetEntries(const LeaderboardEntries& entries, bool centersOnPlayer = false);
    /// Sets the player's current score; null for none.
    void SetSelfEntry(LeaderboardEntryPtr entry);

protected:
    void Bind() override;

private:
    toolkit::ScrollView& Lines();
    float LineHeight();
    void CenterOnEntryIndex(int index);
    /// Slides the rows in from the right, one after the other.
    void LetLinesIn();
    void PinSelfEntry();

    int _ownIndex = -1;  ///< index of the player's own row; -1 until the rows are laid out
    LeaderboardEntryPtr _self;
    toolkit::ItemPtr _laidOut;
    Animation _coming{*this};
};

}  // namespace ui
