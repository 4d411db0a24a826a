/*
 * Drives the header between hidden, full and back layouts. SetState finishes the running
 * animation, stores the new data, and builds one sequence in which elements slide, fade and scale
 * at staggered times while callbacks swap classes, icons and text. The navigation button has no
 * callback from the start of a change until the sequence for a visible layout ends. Player data
 * and notifications arrive through subscriptions that Init starts and Dispose ends, and back and
 * home presses prefer the current data's callbacks to the defaults.
 */
#include "screens/home/TrovHeader.h"

#include <algorithm>

#include "engagement/links/LinkRoutingManager.h"
#include "engagement/reddots/TrovRedDots.h"
#include "engine/device/Log.h"
#include "screens/boot/DownloadProgressBar.h"
#include "screens/home/SettingsBackNav.h"
#include "toolkit/controls/Label.h"
#include "ui/core/store/GameUIManager.h"
#include "ui/core/store/RootSelectors.h"
#include "ui/core/strings/StringUtils.h"
#include "ui/core/utils/TrovUtils.h"
#include "ui/foundation/elements/VisualElementExtensions.h"
#include "ui/foundation/screens/ScreenManager.h"
#include "ui/foundation/services/AudioEvents.h"
#include "ui/widgets/base/NotificationBadge.h"
#include "ui/widgets/base/RedDotBadge.h"
#include "ui/widgets/buttons/ButtonIcon.h"
#include "ui/widgets/items/Avatar.h"
#include "ui/widgets/items/ResourceBar.h"

namespace ui {

using engine::Ease;

namespace {

constexpr float HeaderYPosHidden = -70, TitleXPosHidden = -80, ProfileXPosHidden = -440;

const std::map<TrovHeader::BackgroundState, std::string> BackgroundClasses = {
    {TrovHeader::BackgroundState::Hidden, "trov-header--bg-hidden"},
    {TrovHeader::BackgroundState::Hub, "trov-header--bg-hub"},
    {TrovHeader::BackgroundState::Clean, "trov-header--bg-clean"}};

constexpr const char *Container = "trov-header__animated-container",
                     *HomeContainer = "trov-header__home-container",
                     *Divider = "trov-header__screen-title-divider",
                     *Title = "trov-header__screen-title-label", *Profile = "profile-name",
                     *HubBackground = "trov-header__hub-background-container",
                     *CleanBackground = "trov-header__clean-background-container";

// Built on the first call, so the list does not depend on the order in which other files' globals
// are initialised.
const std::vector<std::string>& HamburgerRedDotKeys() {
    namespace Keys = engagement::RedDotKeys;
    static const std::vector<std::string> keys = {Keys::Inbox,
                                                  Keys::ObjectivesTag("achievements").Value()};
    return keys;
}

// SetState compares this with the label's text to detect a repeated title, so ShowTitle has to
// write the same upper-case form.
std::string TitleOf(const HeaderData& data) {
    return StringUtils::ToUpper(StringsBase::GetString(data.Title, EnglishText(data.Title)));
}

// False as well when there is no screen manager, which lets PressBack use its pointer unchecked
// after this test.
bool IsShowingScreen() {
    const auto* const screens = ScreenManager::Instance();
    return screens && screens->CurrentState() == ScreenStates::ShowingScreen;
}

/// Adds animations of the header's elements to a sequence. Elements missing from the document are
/// skipped.
class Moves {
public:
    // Keeps references only, so an instance serves while the sequence is built and must not be
    // captured by a callback that runs later.
    Moves(toolkit::Element& header, engine::Sequence& sequence)
        : _header(header), _sequence(sequence) {}

    void X(float at, const char* part, float to, float seconds, Ease ease) const {
        if (auto* const element = _header.Q(part)) {
            _sequence.Insert(at, TrovUtils::TranslateX(*element, to, seconds, ease));
        }
    }
    void Y(float at, const char* part, float to, Ease ease) const {
        if (auto* const element = _header.Q(part)) {
            _sequence.Insert(at, TrovUtils::TranslateY(*element, to, 0.25f, ease));
        }
    }
    void Fade(float at, const char* part, float to, float seconds, Ease ease) const {
        if (auto* const element = _header.Q(part)) {
            _sequence.Insert(at, MarbolenTween::Fade(*element, to, seconds, ease));
        }
    }
    void ScaleY(float at, const char* part, float to, Ease ease) const {
        if (auto* const element = _header.Q(part)) {
            _sequence.Insert(at, MarbolenTween::ScaleY(*element, to, 0.25f, ease));
        }
    }
    void Scale(float at, const char* part, float to, Ease ease) const {
        if (auto* const element = _header.Q(part)) {
            _sequence.Insert(at, MarbolenTween::Scale(*element, to, 0.25f, ease));
        }
    }

private:
    toolkit::Element& _header;
    engine::Sequence& _sequence;
};

}  // namespace

TrovHeader::TrovHeader() { SetHeaderBackgroundState(_backgroundState); }
TrovHeader::~TrovHeader() = default;

void TrovHeader::Bind() {
    if (auto* const avatar = Q<Avatar>()) {
        avatar->SetSize(AvatarSize::SMALL);
        avatar->SetCallback([this] { PressPortrait(); });
    }
    if (auto* const home = TryQFromInstance<ButtonIcon>(*this, "button-home")) {
        home->SetIcon("icon-home");
        home->SetButtonCallback([this] { PressHome(); });
    }
    SetResourceBarState(ResourceBarState::Currencies);
    if (auto* const bar =
            TryQFromInstance<DownloadProgressBar>(*this, "download-progress-bar-icon")) {
        const auto data = std::make_shared<DownloadProgressBarData>();
        bar->SetDataSource(data);
        _downloads = std::make_unique<DownloadProgressBarUpdaterAny>(data);
    }
    // Gives the parts the poses from which ShowBack scales them up: the divider has no height and
    // the home button no size.
    if (_curState == HeaderState::HIDDEN) {
        if (auto* const divider = Q(Divider)) divider->SetTransformScale({1, 0, 1});
        if (auto* const home = Q(HomeContainer)) home->SetTransformScale({0, 0, 1});
        ui::Hide(this);
    }
    // `_didInit` outlives Dispose, so a later Bind restores the subscriptions that Dispose ended.
    if (_didInit) Init();
}

void TrovHeader::Init() {
    _didInit = true;
    _player = GameUIManager::Instance()
                  .Store.Select(RootSelectors::SelectPlayerData)
                  .Subscribe([this](const PlayerData& player) { ShowPlayer(player); });
    RefreshBadge();
}

void TrovHeader::Dispose() {
    _player.End();
    _dots.End();
    _downloads = nullptr;
    Header::Dispose();
}

void TrovHeader::ShowPlayer(const PlayerData& player) {
    WriteText(*this, "profile-name-label", player.Name);
    if (auto* const avatar = Q<Avatar>()) avatar->SetDataSource(AvatarData::FromPlayer(player));
}

void TrovHeader::RefreshBadge() {
    auto* const badge = Q<NotificationBadge>();
    if (!badge) return;
    // Only the full layout shows the menu icon, so the other states follow an empty list of keys.
    const bool isFull = _curState == TrovHeaderState::SHOW_FULL;
    _dots =
        FollowRedDots(*badge, isFull ? HamburgerRedDotKeys() : std::vector<std::string>(), false);
}

void TrovHeader::SetHeaderBackgroundState(BackgroundState state) {
    _backgroundState = state;
    SwapInClassList(*this, state, BackgroundClasses);
}

void TrovHeader::SetResourceBarState(ui::ResourceBarState state) {
    if (auto* const bar = Q<ResourceBar>()) bar->SetState(state);
}

void TrovHeader::SetNav(SettingsBackNavState state) {
    if (auto* const nav = Q<SettingsBackNav>()) nav->SetState(state);
}

void TrovHeader::SetNavCallback(Callback callback) {
    if (auto* const nav = Q<SettingsBackNav>()) nav->SetCallback(std::move(callback));
}

void TrovHeader::SetState(const HeaderDataPtr& data) {
    auto& title = MustQ<toolkit::Label>(*this, Title);
    toolkit::Style& look = title.InlineStyle();
    // Records what is on screen, because completing the animation moves the title to its final
    // text, opacity and place.
    const std::string shown = title.Text();
    const float opacity = look.Opacity();
    const toolkit::Translation place = look.Translate();
    // Complete the previous animation first, since its callbacks use the previous data.
    _animState.End(true);
    // False if completing the animation changed the text or opacity, meaning that the title was
    // still on its way in or out.
    const bool isSettled = title.Text() == shown && look.Opacity() == opacity;
    // With an empty title nothing will replace the old one, so its completed look stays.
    if (!data->Title.empty()) {
        // If the previous title hasn't appeared yet, the new one replaces it.
        title.SetText(shown);
        look.SetOpacity(opacity);
        look.SetTranslate(place);
    }
    // Must follow the completion above, since that runs the old sequence's last callback, which
    // may install a press handler. Until the new sequence ends, presses on the button do nothing.
    SetNavCallback({});
    _curHeaderData = data;
    // The two back states count as different here, so switching between them plays the full
    // entrance.
    const std::string previous = std::exchange(_curState, data->State);
    const auto sequence = _animState.Begin();
    if (_curState == TrovHeaderState::HIDDEN) {
        Moves(*this, *sequence).Y(0, Container, HeaderYPosHidden, Ease::InCirc);
        sequence->AppendCallback([this, &look] {
            ui::Hide(this);
            look.SetOpacity(0);  // the title will be outdated when the header returns
        });
    } else if (_curState == TrovHeaderState::SHOW_FULL) {
        ShowFull(*sequence);
    } else if (_curState == TrovHeaderState::SHOW_BACK ||
               _curState == TrovHeaderState::SHOW_BACK_AND_RESOURCES) {
        // If INBOX is shown and settled and the new title also resolves to INBOX, this is false
        // and the label stays still; had INBOX still been fading in, it would be true and the
        // title would animate again.
        const bool isNewTitle = !data->Title.empty() && !(isSettled && TitleOf(*data) == shown);
        ShowBack(*sequence, _curState != previous, isNewTitle);
    }
    // Data of another type, or without this value, leaves the resource bar as it was.
    const auto* const own = dynamic_cast<const TrovHeaderData*>(data.get());
    if (own && own->ResourceBarState) SetResourceBarState(*own->ResourceBarState);
    RefreshBadge();
}

void TrovHeader::ShowFull(engine::Sequence& sequence) {
    ui::Show(this);
    if (auto* const hub = Q(HubBackground)) hub->InlineStyle().SetOpacity(0);
    const Moves moves(*this, sequence);
    moves.Y(0, Container, 0, Ease::OutCirc);
    moves.X(0, Title, TitleXPosHidden, 0.25f, Ease::InCirc);
    moves.Y(0, CleanBackground, HeaderYPosHidden, Ease::InCirc);
    moves.Scale(0.1f, HomeContainer, 0, Ease::InCirc);
    moves.Fade(0.1f, Title, 0, 0.2f, Ease::InCirc);
    moves.ScaleY(0.2f, Divider, 0, Ease::InCirc);
    moves.X(0.3f, Profile, 0, 0.25f, Ease::OutCirc);
    // The button ignores presses for 0.5 s while its lines move, so it reacts from about 0.8 s,
    // when the handler is already in place.
    sequence.InsertCallback(0.3f, [this] {
        SetHeaderBackgroundState(BackgroundState::Hub);
        SetNav(SettingsBackNavState::HAMBURGER);
    });
    moves.Y(0.3f, HubBackground, 0, Ease::OutCirc);
    moves.Fade(0.3f, HubBackground, 1, 0.25f, Ease::OutCirc);
    sequence.InsertCallback(0.4f, [this] {
        if (auto* const avatar = Q<Avatar>()) avatar->Show();
    });
    sequence.AppendCallback([this] { SetNavCallback([this] { PressHamburger(); }); });
}

// `changed` plays the whole entrance; otherwise only the title is exchanged, and only if it is
// new. The entrance ends at 0.75 s, when the title's slide of 0.35 s from 0.4 s is over; the
// exchange ends at 0.65 s.
void TrovHeader::ShowBack(engine::Sequence& sequence, bool changed, bool isNewTitle) {
    const Moves moves(*this, sequence);
    if (auto* const avatar = Q<Avatar>()) avatar->Hide();
    if (changed) {
        ui::Show(this);
        moves.X(0, Title, TitleXPosHidden, 0.25f, Ease::InCirc);
        moves.Fade(0, Title, 0, 0.15f, Ease::InCirc);
        moves.Y(0, Container, 0, Ease::OutCirc);
        moves.X(0.05f, Profile, ProfileXPosHidden, 0.25f, Ease::InCirc);
        moves.Y(0.05f, CleanBackground, HeaderYPosHidden, Ease::InCirc);
        moves.Y(0.05f, HubBackground, HeaderYPosHidden, Ease::InCirc);
        moves.ScaleY(0.2f, Divider, 1, Ease::OutCirc);
        moves.Scale(0.3f, HomeContainer, 1, Ease::OutCirc);
        sequence.InsertCallback(0.3f, [this] { SetNav(SettingsBackNavState::ARROW); });
        // The hub background has slid away by 0.3 s, so the class change at 0.4 s does not cut its
        // movement short.
        sequence.InsertCallback(0.4f,
                                [this] { SetHeaderBackgroundState(BackgroundState::Hidden); });
        ShowTitle(sequence, 0.4f, 0.4f);
    } else {
        SetHeaderBackgroundState(BackgroundState::Hidden);
        if (isNewTitle) {
            // The title is gone by 0.2 s, gets its new text at 0.25 s and returns from 0.3 s, so
            // the change of text is not seen.
            moves.X(0, Title, TitleXPosHidden, 0.2f, Ease::InCirc);
            moves.Fade(0, Title, 0, 0.15f, Ease::InCirc);
            ShowTitle(sequence, 0.25f, 0.3f);
        }
    }
    sequence.AppendCallback([this] { SetNavCallback([this] { PressBack(); }); });
}

// The caller must have faded the title out before `textAt`, and `at` must not be earlier than
// `textAt`, or the old text would slide back in.
void TrovHeader::ShowTitle(engine::Sequence& sequence, float textAt, float at) {
    sequence.InsertCallback(textAt, [this] {
        if (auto* const label = Q<toolkit::Label>(Title)) label->SetText(TitleOf(*_curHeaderData));
    });
    const Moves moves(*this, sequence);
    moves.X(at, Title, 0, 0.35f, Ease::OutCirc);
    moves.Fade(at, Title, 1, 0.1f, Ease::OutCirc);
}

void TrovHeader::PressBack() {
    const auto* const screens = ScreenManager::Instance();
    if (!IsShowingScreen()) {
        return engine::Log::Warning(
            "HEADER: - Spam click detected. Button click was ignored because it was pressed either "
            "during a screen transition or while the screen was idle.");
    }
    // Copied, because the callback may lead to SetState, which replaces `_curHeaderData` and could
    // destroy the function while it runs.
    const Callback own = _curHeaderData->OnBackCallback;
    if (const Callback callback = own ? own : _defaultBack) {
        callback();
        _curHeaderData->Title = screens->TopScreenTitle();
    }
    PlayAudioEvent("event:/Sfx/_UI/Home/UI_Home_Select");
}

void TrovHeader::PressHome() {
    if (!IsShowingScreen()) return;
    const Callback own = _curHeaderData->OnHomeCallback;
    if (const Callback callback = own ? own : _defaultHome) callback();
}

void TrovHeader::PressHamburger() {
    const auto* const screens = ScreenManager::Instance();
    if (screens && screens->IsShowing("SideDrawerProfile")) return;
    if (const Callback callback = _defaultHamburger) callback();
}

// A second press while the profile is open would otherwise process the link again.
void TrovHeader::PressPortrait() {
    const auto* const screens = ScreenManager::Instance();
    if (screens && screens->IsShowing("PlayerProfile")) return;
    engagement::LinkRoutingManager::Instance().ProcessForBundle("player_profile");
}

void TrovHeader::DeclareAttributes(toolkit::Attributes& attributes) const {
    Header::DeclareAttributes(attributes);
    attributes.Add("header-background-state", &TrovHeader::SetHeaderBackgroundState);
}

}  // namespace ui
