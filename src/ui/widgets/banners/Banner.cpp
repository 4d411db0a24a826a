/*
 * Plays the banner as a timeline. A table row for each state selects the body, decorations, sound
 * and delays, and showing a state turns its row into callbacks on one sequence. If something is on
 * display, its leave steps go in first and everything else moves back. Then the body is filled
 * while the band opens, and the body, icon and buttons are revealed. Hiding reuses the leave
 * steps. Both directions raise a counter that the button callbacks compare.
 */
#include "ui/widgets/banners/Banner.h"

#include "ui/core/messages/FightMessages.h"
#include "ui/core/store/GameUIManager.h"
#include "ui/core/strings/FightStrings.h"
#include "ui/core/strings/HeroStrings.h"
#include "ui/core/strings/StringUtils.h"
#include "ui/foundation/elements/VisualElementExtensions.h"
#include "ui/foundation/services/AudioEvents.h"
#include "ui/widgets/banners/BannerBackground.h"
#include "ui/widgets/banners/BannerBodies.h"
#include "ui/widgets/base/BannerEvents.h"

namespace ui {

using engine::Ease;

namespace {

// The scale applies to the sequence of `Show` only; bodies, icon and band move in sequences of
// their own. At 0.5, the band starts to close after 0.15 / 0.5 = 0.3 seconds, takes 0.15, and is
// closed at 0.45, just before the next content enters at 0.25 / 0.5 = 0.5.
constexpr float TimeScale = 0.5f, LeaveTime = 0.25f;  // of the sequence that shows the banner
constexpr const char* RewardsAppear = "event:/Sfx/_UI/Home/UI_Rewards_Appear";

// Turns a typed query into a plain function pointer that a constant table can hold. The callers
// check the result for null.
template <class T>
BannerBody* Find(toolkit::Element& banner) {
    return banner.Q<T>();
}

StandardButtonRow* ButtonsOf(toolkit::Element& banner) {
    return banner.Q<StandardButtonRow>("banner-buttons");
}

}  // namespace

/// Describes one kind of content. Times are seconds of the banner's sequence, counted from when the
/// previous content has left.
struct Banner::Kind {
    BannerState State;
    const char* Name;  ///< sent to tutorials, and the suffix of the style class
    // A function rather than an element, because all banners share the table and each has its own
    // bodies.
    BannerBody* (*Body)(toolkit::Element& banner);
    BannerMood Mood = BannerMood::Plain;
    bool HasIcon = false, HasButtons = true, HasHalftones = true;
    // `Shown` shapes stay until the content leaves, whereas `Phased` ones fade out by themselves.
    BannerBackground::Shapes Shown = BannerBackground::None, Phased = BannerBackground::None;
    // The last two count from the moment of entering. A level-up that replaces other content
    // enters at 0.15 + 0.25 = 0.4, and its title and buttons follow at 0.4 + 0.15 = 0.55.
    float Enters = 0, RevealsAfter = 0.15f, ButtonsAfter = 0.15f;
    const char* Sound = "";
};

// Rows are found by `State`, so their order doesn't matter. Five kinds share `BannerTitle` and
// differ only in the other fields.
constexpr Banner::Kind Banner::Kinds[] = {
    {.State = BannerState::GENERIC,
     .Name = "generic",
     .Body = Find<BannerTitle>,
     .HasIcon = true,
     .ButtonsAfter = 0.3f},
    {.State = BannerState::TITLE,
     .Name = "title",
     .Body = Find<BannerTitle>,
     .Phased = BannerBackground::Sides},
    {.State = BannerState::CHEST,
     .Name = "chestRewards",
     .Body = Find<BannerChestRewards>,
     .Sound = RewardsAppear},
    {.State = BannerState::REWARDS,
     .Name = "rewards",
     .Body = Find<BannerRewards>,
     .Sound = RewardsAppear},
    {.State = BannerState::CHOOSE_REWARDS,
     .Name = "chooseRewards",
     .Body = Find<BannerChooseRewards>},
    {.State = BannerState::CHOOSE_HERO, .Name = "chooseHero", .Body = Find<BannerChooseHero>},
    {.State = BannerState::UNLOCK,
     .Name = "unlock",
     .Body = Find<BannerFeatureUnlock>,
     .HasIcon = true,
     .HasHalftones = false,
     .Shown = BannerBackground::Center,
     .Phased = BannerBackground::Sides,
     .ButtonsAfter = 0.5f},
    {.State = BannerState::STATS_BATTLE, .Name = "stats", .Body = Find<BannerBattleStats>},
    {.State = BannerState::STATS_UPGRADE,
     .Name = "statsUpgrade",
     .Body = Find<BannerUpgradeStats>,
     .RevealsAfter = 0.1f,
     .ButtonsAfter = 0.35f},
    {.State = BannerState::VICTORY,
     .Name = "victory",
     .Body = Find<BannerTitle>,
     .Mood = BannerMood::Win,
     .HasButtons = false},
    {.State = BannerState::DEFEAT,
     .Name = "defeat",
     .Body = Find<BannerTitle>,
     .Mood = BannerMood::Loss,
     .HasButtons = false},
    {.State = BannerState::LEVEL_UP,
     .Name = "levelUp",
     .Body = Find<BannerTitle>,
     .HasHalftones = false,
     .Shown = BannerBackground::Center,
     .Enters = 0.15f}};

const Banner::Kind& Banner::KindOf(BannerState state) {
    // The state must have a row, since the result is dereferenced unchecked. `NOT_SET` has none,
    // so callers test for it before they add a leave.
    return *std::ranges::find(Kinds, state, &Kind::State);
}

void Banner::Bind() {
    Subs.Add(BannerEvents::OnMaxSelectionsChanged().Subscribe(
        [this](const BannerEvents::MaxSelectionsChange& change) {
            auto* const row = ButtonsOf(*this);
            // Reports can come from lists elsewhere, so only those from a list inside this banner
            // count.
            if (!row || !Contains(*change.List)) return;
            for (StandardButton* const button : row->GetButtons()) {
                const auto data = button->GetOrCreateData();
                // Only the primary button confirms the choice. The others stay enabled, so that the
                // player can leave without choosing.
                if (data->Style() != StandardButtonStyle::Primary) continue;
                // Without a limit, the button is enabled whatever the selection. With one, it
                // waits until the maximum is reached.
                data->SetIsEnabled(change.IsMax || !_data.MaxSelections);
            }
        }));
}

Banner::Sequence Banner::Show(BannerState state, BannerData data, bool skipAnim) {
    const Kind& kind = KindOf(state);
    const Sequence show = _animShowHide.Begin();
    show->TimeScale = TimeScale;
    show->OnComplete = [name = kind.Name] {
        GameUIManager::SendUIMessage(TrovFteEventMessage(FteEventType::BannerUpdated, name));
    };
    float at = kind.Enters;
    if (_curState != BannerState::NOT_SET) {
        // Must come before `_curState` changes, because the leave steps are those of the content
        // still on display.
        AddLeave(*show, skipAnim);
        at += LeaveTime;
    }
    // The state and the counter change at once, while the data and the elements change only when
    // the callback below runs.
    _curState = state;
    ++_shown;
    // The callback keeps the data until the earlier content has left. The reference to `kind`
    // stays valid because it points into the static table.
    show->InsertCallback(at, [this, &kind, skipAnim, data = std::move(data)] {
        _data = data;
        Enter(kind, skipAnim);
    });
    show->InsertCallback(at + kind.RevealsAfter, [this, &kind, skipAnim] {
        if (BannerBody* const body = kind.Body(*this)) body->Show(skipAnim);
        if (auto* const icon = kind.HasIcon ? Q<BannerIcon>() : nullptr) icon->Show(skipAnim);
    });
    // Each callback passes `skipAnim` on, because completing this sequence doesn't by itself
    // complete the separate ones that the callbacks start.
    show->InsertCallback(at + kind.ButtonsAfter, [this, skipAnim] { ShowButtons(true, skipAnim); });
    if (skipAnim) show->Complete();
    return show;
}

void Banner::Enter(const Kind& kind, bool skipAnim) {
    BannerBody* const body = kind.Body(*this);
    auto* const icon = Q<BannerIcon>();
    // The icon is one of the bodies but accompanies another one. It is visible only if the kind
    // allows it and the data names an icon.
    for (BannerBody* const other : All<BannerBody>()) {
        SetVisible(other,
                   other == body || (other == icon && kind.HasIcon && !_data.BannerIcon.empty()));
    }
    // `_look` remembers the class that was added last, such as "banner--victory", so that the next
    // kind replaces it.
    ReplaceClass(this, _look, std::string("banner--") + kind.Name);
    // The buttons must exist before `SetData`, because a choice reports immediately whether it is
    // complete.
    MakeButtons();
    SetVisible(ButtonsOf(*this), kind.HasButtons);
    // Collapses the new buttons without animation, so that they can pop up at their own time
    // later.
    ShowButtons(false, true);
    if (auto* const title = Q<BannerTitle>()) title->Mood = kind.Mood;
    if (body) body->SetData(_data);
    if (icon) icon->SetData(_data);
    if (auto* const background = Q<BannerBackground>()) {
        background->ShowHalftones(kind.HasHalftones);
        // The holder shakes once the band is open.
        background->Open(Q("holder"), skipAnim);
        background->ShowShapes(kind.Shown);
        background->PhaseShapes(kind.Phased);
    }
    PlayAudioEvent(kind.Sound);
}

void Banner::AddLeave(engine::Sequence& into, bool skipAnim) {
    // The kind is looked up now and not in the callback, because `_curState` has already moved on
    // when that runs.
    into.InsertCallback(0, [this, &kind = KindOf(_curState), skipAnim] {
        if (auto* const background = Q<BannerBackground>()) background->HideShapes();
        ShowButtons(false, skipAnim);
        if (BannerBody* const body = kind.Body(*this)) body->Hide(skipAnim);
        if (auto* const icon = Q<BannerIcon>()) icon->Hide(skipAnim);
    });
    // Waits for the body, which fades out in 0.15 seconds, before the band closes over it.
    into.InsertCallback(0.15f, [this, skipAnim] {
        if (auto* const background = Q<BannerBackground>()) background->Close(skipAnim);
    });
}

Banner::Sequence Banner::Hide(std::function<void()> done, bool skipAnim) {
    const Sequence hide = _animShowHide.Begin();
    if (_curState != BannerState::NOT_SET) AddLeave(*hide, skipAnim);
    // Makes the next `Show` start without leave steps.
    _curState = BannerState::NOT_SET;
    ++_shown;
    // The band starts to close at 0.15 and takes 0.15, so it is closed at 0.3. `done` is also
    // called if nothing was on display.
    hide->InsertCallback(0.3f, [done = std::move(done)] {
        if (done) done();
    });
    if (skipAnim) hide->Complete();
    return hide;
}

void Banner::MakeButtons() {
    auto* const row = ButtonsOf(*this);
    if (!row) return;
    row->ClearButtons();
    // Works on a copy, because the callback is replaced below and `_data` should keep the one it
    // was given.
    for (StandardButtonConfig config : _data.Buttons) {
        // The label "Claim All" gives the name "banner-button__Claim-All".
        std::string name = "banner-button__" + config.Label;
        std::ranges::replace(name, ' ', '-');
        // Ignore taps on the buttons of earlier content while it leaves.
        config.Callback = [this, shown = _shown,
                           callback = config.Callback](BaseButtonData& button) {
            if (shown == _shown && callback) callback(button);
        };
        if (auto* const button = row->AddButton(config)) button->SetName(name);
    }
}

// Scales the whole row and leaves its visibility alone. It therefore also runs for kinds without
// buttons, whose row `Enter` has hidden.
void Banner::ShowButtons(bool show, bool skipAnim) {
    auto* const row = ButtonsOf(*this);
    if (!row) return;
    const auto pop = _animButtons.Begin();
    pop->Insert(
        0, MarbolenTween::Scale(*row, show ? 1 : 0, 0.2f, show ? Ease::OutBack : Ease::InBack));
    if (skipAnim) pop->Complete();
}

Banner::Sequence Banner::ShowTitle(BannerData data, const std::string& title,
                                   const std::string& subTitle, bool skipAnim) {
    data.Title = title;
    data.SubTitle = subTitle;
    return Show(BannerState::TITLE, std::move(data), skipAnim);
}

Banner::Sequence Banner::ShowLevelUp(BannerData data, int level, bool skipAnim) {
    // Replaces any title in the data. The text is converted after formatting, so the whole line is
    // in capitals.
    data.Title = StringUtils::ToUpper(StringUtils::Format(RuneStrings::LevelWithValue, level));
    data.SubTitle = BannerStrings::LevelSubtitle;
    return Show(BannerState::LEVEL_UP, std::move(data), skipAnim);
}

}  // namespace ui
