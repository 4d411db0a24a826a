/*
 * Turns scores into rows and keeps the player's own row in sight. Each entry fixes its rank and
 * score when it is built, then subscribes to the leaderboard and the profile for the rest.
 * `SetEntries` hands the rows to the list view but keeps them transparent until a scheduled step
 * has scrolled them into place, stored the index of the player's row and started the slide.
 * `PinSelfEntry` alone decides whether a pinned copy shows, so it runs after every change to the
 * scroll offset, the viewport, the rows or the player's entry.
 */
#include "screens/leaderboards/LeaderboardList.h"

#include <algorithm>
#include <cmath>

#include "events/assets/leaderboards/client/leaderboards.pb.h"
#include "events/assets/leaderboards/common/leaderboards.pb.h"
#include "platform/assets/StandardPresentables.h"
#include "pursuits/username/TrovPlayerProfile.h"
#include "toolkit/controls/ScrollView.h"
#include "ui/core/strings/SocialStrings.h"
#include "ui/core/strings/StringUtils.h"
#include "ui/foundation/cache/AsyncImage.h"
#include "ui/foundation/elements/VisualElementExtensions.h"
#include "ui/foundation/items/ItemListView.h"
#include "ui/widgets/items/Avatar.h"

namespace ui {

using events::assets::leaderboards::common::AGGREGATION_TYPE_UNSPECIFIED;

namespace {

/// The styles of the first three ranks.
constexpr const char* RankClasses[] = {"leaderboard-entry--first", "leaderboard-entry--second",
                                       "leaderboard-entry--third"};

// Halves round away from zero: 699.5 is shown as 700.
std::string Rounded(double value) {
    return StringUtils::FormatNumber(int64_t{std::llround(value)});
}

}  // namespace

LeaderboardEntryData::LeaderboardEntryData(
    const pursuits::ScoreWithPlayer& line,
    const base::Observable<pursuits::LeaderboardsManager::LeaderboardPtr>& leaderboard,
    bool isLocalPlayer)
    : IsLocalPlayer(isLocalPlayer) {
    const int64_t rank = line.Score->rank();
    // A rank of 0 or less keeps the default dash and gets no style. Rank 3 takes `RankClasses[2]`;
    // rank 4 has a number but no style.
    if (rank > 0) SetRankText(std::to_string(rank));
    if (rank > 0 && rank <= std::ssize(RankClasses)) SetItemClassName(RankClasses[rank - 1]);
    SetScoreText(Rounded(line.Score->score()));
    SetSecondaryValueText(Rounded(line.Score->secondary_value()));
    // A null leaderboard gives the trophy icon, an empty label and no secondary value. The label
    // must be set before `SetHasSecondary`, which reads it back.
    _leaderboard = leaderboard.Subscribe([this](const auto& shown) {
        const std::string icon = shown ? shown->presentable().icon() : "";
        SetScoreIconAddress(icon.empty() ? "icon_leaderboard_trophies" : icon);
        SetSecondaryLabel(shown ? Name(shown->secondary_presentable()) : "");
        SetHasSecondary(shown && shown->secondary_agg_type() != AGGREGATION_TYPE_UNSPECIFIED &&
                        !SecondaryLabel().empty());
    });
    // Until a profile arrives, name, level and portrait stay unset while rank and score already
    // show.
    _profile = line.PlayerProfile.Subscribe([this](const auto& profile) {
        if (!profile) return;
        const auto player = pursuits::TrovPlayerProfile::Map(*profile);
        SetDisplayName(player.ShortName());
        SetLevelText(std::string(FriendsStrings::LevelText) + " " + std::to_string(player.Level));
        SetAvatarData(ui::AvatarData::FromProfile(player));
    });
}

void LeaderboardEntry::Bind() {
    RegisterPropertyChangeCallback("AvatarData", [this](LeaderboardEntryData& entry) {
        MustQ<Avatar>(*this).SetDataSource(entry.AvatarData());
    });
    RegisterPropertyChangeCallback("ScoreIconAddress", [this](LeaderboardEntryData& entry) {
        MustQ<AsyncImage>(*this, "leaderboard-entry__score-icon")
            .SetImageKey(entry.ScoreIconAddress());
    });
}

bool LeaderboardEntry::OnDataSourceChanged(LeaderboardEntryData* data) {
    if (!data) return false;
    // Set from the flag in both directions, so an element that is given another player's entry
    // loses the highlight. The flag is const, so once per entry is enough.
    EnableClass("leaderboard-entry--self", data->IsLocalPlayer);
    return true;
}

void LeaderboardList::Bind() {
    // Scrolling and resizing both change which rows are in view. The direct call afterwards sets
    // the pinned places before either event has occurred.
    toolkit::ScrollView& lines = Lines();
    Subs.Add(lines.VerticalScroller().On<toolkit::ChangeEvent<float>>(
        [this](auto&) { PinSelfEntry(); }));
    Subs.Add(lines.Viewport().On<toolkit::GeometryEvent>([this](auto&) { PinSelfEntry(); }));
    PinSelfEntry();
}

toolkit::ScrollView& LeaderboardList::Lines() {
    return MustQ<toolkit::ScrollView>(MustQ<ItemListView>(*this));
}

float LeaderboardList::LineHeight() { return MustQ<ItemListView>(*this).FixedItemHeight(); }

void LeaderboardList::SetEntries(const LeaderboardEntries& entries, bool centersOnPlayer) {
    const auto player = std::ranges::find_if(
        entries, [](const LeaderboardEntryPtr& entry) { return entry->IsLocalPlayer; });
    // -1 means that the player isn't among the rows, and `PinSelfEntry` then pins nothing.
    const int own = player == entries.end() ? -1 : static_cast<int>(player - entries.begin());
    auto& lines = MustQ<ItemListView>(*this);
    lines.SetItemsSource(toolkit::MakeItems(entries));
    // Transparent rather than hidden, because the rows must still be laid out for the scheduled
    // step to scroll to them.
    lines.InlineStyle().SetOpacity(0);
    // The old index doesn't fit the new rows, so nothing is pinned until the scheduled step sets
    // it again.
    _ownIndex = -1;
    PinSelfEntry();
    // The scroll range is unknown until the rows are laid out.
    if (_laidOut) _laidOut->Pause();
    // An earlier step that is still waiting has just been paused, so it can't apply its index to
    // these rows. The order matters: scroll first, then store the index and pin, so that the
    // pinned row is judged by the new offset.
    _laidOut = Schedule([this, &lines, own, centersOnPlayer](auto) {
        CenterOnEntryIndex(centersOnPlayer ? own : 0);
        _ownIndex = own;
        PinSelfEntry();
        lines.InlineStyle().SetOpacity(1);
        LetLinesIn();
    });
}

void LeaderboardList::SetSelfEntry(LeaderboardEntryPtr entry) {
    _self = std::move(entry);
    PinSelfEntry();
}

// Puts the middle of the row in the middle of the viewport. With rows of 50 in a view of 500,
// index 19 gives 950 - 225 = 725. Index 0 gives -225, so starting at the first row relies on the
// scroll view to keep the offset in its range.
void LeaderboardList::CenterOnEntryIndex(int index) {
    const toolkit::Rect& view = Lines().Viewport().Layout();
    if (!toolkit::IsPlaced(view)) return;  // hidden, for example while the screen is still loading
    const float height = LineHeight();
    Lines().SetScrollOffset({0, height * static_cast<float>(index) - (view.height - height) / 2});
}

void LeaderboardList::LetLinesIn() {
    const auto coming = _coming.Begin();
    // Rows whose turn hasn't come take their starting state at once. Otherwise they would stand in
    // place and then jump aside when their own tween begins.
    coming->FillsBackwards = true;
    float at = 0;
    for (auto* const line : MustQ<ItemListView>(*this).All<LeaderboardEntry>()) {
        coming->Insert(at, MarbolenTween::TranslateXFromTo(*line, 60, 0, 0.3f));
        coming->Insert(at, MarbolenTween::FadeFromTo(*line, 0, 1, 0.2f));
        at += 0.03f;
    }
}

// Compares the player's row with the visible range. With rows of 50, a view of 500 and index 19,
// the row spans 950 to 1000: at offset 0 it is pinned below, at 1000 above, and at 725 not at all.
// A row that is partly visible isn't pinned.
void LeaderboardList::PinSelfEntry() {
    auto* const above = Q("leaderboard-list__self-top");
    auto* const below = Q("leaderboard-list__self-bottom");
    if (!above || !below) return;
    const float top = Lines().ScrollOffset().y, view = Lines().Viewport().Layout().height;
    const float height = LineHeight(), own = height * static_cast<float>(_ownIndex);
    // Without the check of `view`, a list that has no height yet would count the row as below.
    const bool canPin = _self && _ownIndex >= 0 && view > 0;
    const bool isAbove = canPin && own + height <= top;
    const bool isBelow = canPin && own >= top + view;
    for (const auto& [place, isThere] : {std::pair(above, isAbove), {below, isBelow}}) {
        SetVisible(place, isThere);
        if (isThere) MustQ<LeaderboardEntry>(*place).SetDataSource(_self);
    }
}

}  // namespace ui
