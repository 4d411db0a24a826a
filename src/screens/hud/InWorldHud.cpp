/*
 * Connects the hero panels, match timer, pause button and intro skip controls to the state of the
 * fight. Bind finds the elements and attaches the click handlers, then Awake subscribes to the
 * store and to the team streams, which feed the panels. Changes of game state, network mode or the
 * pausing flag all lead to OfferButtons, which decides whether skip and pause are displayed. Show
 * and Hide animate the panels together and switch the buttons partway through. Dispose withdraws
 * what was registered with UIManager and HudStateManager, both of which may be absent.
 */
#include "screens/hud/InWorldHud.h"

#include "screens/hud/AbilityPanel.h"
#include "screens/hud/HeroPanel.h"
#include "screens/hud/HudStateManager.h"
#include "screens/hud/PauseMenu.h"
#include "ui/core/messages/FightMessages.h"
#include "ui/core/store/GameUIManager.h"
#include "ui/core/store/RootSelectors.h"
#include "ui/foundation/elements/VisualElementExtensions.h"
#include "ui/foundation/services/AudioEvents.h"
#include "ui/foundation/services/UIManager.h"
#include "ui/widgets/buttons/ButtonBase.h"

namespace ui {
namespace {

constexpr const char *PauseButton = "button-pause", *SkipButton = "button-skip",
                     *SkipTapCatcher = "forward-hud__skip-tap-catcher";
/// Touches on these elements don't control the fighters.
constexpr const char* Blockers[] = {PauseButton, "ai-toggle"};
constexpr float ButtonsAt = 0.4f;  // seconds into the section's animations
constexpr int PauseMenuDelay = 100;

void SendBasic(TrovBasicMessage::BasicType type) {
    GameUIManager::SendUIMessage(TrovBasicMessage(type));
}

void SkipIntro() { SendBasic(TrovBasicMessage::BasicType::SkipIntro); }

}  // namespace

// Must run before Awake, whose subscriptions use _left and _right without a null check. The hero
// panels are required, while the buttons and the tap catcher may be missing from the layout.
void InWorldHud::Bind() {
    _left = &MustQFromInstance<HeroPanel>(*this, "forward-hud__hero-panel-left");
    _right = &MustQFromInstance<HeroPanel>(*this, "forward-hud__hero-panel-right");
    _left->SetSide(UIPosition::Left);
    _right->SetSide(UIPosition::Right);
    SetupButton(SkipButton, "icon_skip", &SkipIntro);
    SetupButton(PauseButton, "icon_pause", [this] { OnPauseGame(); });
    if (Element* const catcher = Q(SkipTapCatcher)) {
        Subs.Add(catcher->On<toolkit::PointerDownEvent>([catcher](auto&) {
            // Hiding the catcher first keeps a second tap from sending SkipIntro again. The ui::
            // prefix is needed because the member function Hide would otherwise be found instead.
            ui::Hide(catcher);
            PlayAudioEvent(AudioEvents::Click);
            SkipIntro();
        }));
    }
    if (HudStateManager::IsInitialized()) {
        // The manager keeps a plain pointer to an element of this section, which is why Dispose
        // resets it.
        HudStateManager::Instance().FightMatchTimer =
            &MustQFromInstance<MatchTimer>(*this, "match-timer");
    }
    OfferButtons();
}

void InWorldHud::Awake() {
    if (auto* const fight = UIManager::Instance()) {
        for (const char* const name : Blockers) fight->RegisterInputBlocker(MustQ(*this, name));
    }
    const auto& store = GameUIManager::Instance().Store;
    Subs.Add(store.Select(RootSelectors::SelectFightPresentableData)
                 .Subscribe([this](const auto& fight) {
                     // Without a fight, the panels keep the data they had before.
                     if (!fight) return;
                     // The cast drops fractions, so a limit of 90.5 is kept as 90. GoToState uses
                     // the value later, when the countdown begins.
                     _secondsAtFirst = static_cast<int>(fight->TimeLimitSeconds.ToFloat());
                     _left->SetPresentableData(fight);
                     _right->SetPresentableData(fight);
                     // The enemy panel is optional and is looked up on each update. It mirrors the
                     // right side, so it gets the same fighters here and the same team below.
                     auto* const enemy = Q<EnemyPanel>();
                     if (enemy) enemy->SetFighterPresentables(fight->RightMain, fight->RightBench);
                 }));
    if (HudStateManager::IsInitialized()) {
        const auto& hud = HudStateManager::Instance();
        Subs.Add(hud.LeftTeam.Subscribe(
            [this](const fight::IVisualTeamUI* team) { _left->SetTeam(team); }));
        Subs.Add(hud.RightTeam.Subscribe([this](const fight::IVisualTeamUI* team) {
            _right->SetTeam(team);
            if (auto* const enemy = Q<EnemyPanel>()) enemy->SetTeam(team);
        }));
    }
    // This and the next two subscriptions ignore the value they receive; a change merely triggers
    // a new decision about the buttons.
    Subs.Add(store.Select(RootSelectors::SelectIsNetworkGame).Subscribe([this](const auto&) {
        OfferButtons();
    }));
    Subs.Add(store.Select(RootSelectors::SelectIsPausingDisabled).Subscribe([this](bool) {
        OfferButtons();
    }));
    Subs.Add(store.Select(RootSelectors::SelectGameState).Subscribe([this](const auto&) {
        OfferButtons();
    }));
    SubscribeToHudVisibility();
}

// Undoes the registrations while the elements can still be queried, and only then calls the base
// class.
void InWorldHud::Dispose() {
    if (auto* const fight = UIManager::Instance()) {
        for (const char* const name : Blockers) {
            // Uses Q where Awake uses MustQ, so an element that has since left the tree is
            // skipped.
            if (Element* const blocker = Q(name)) fight->UnregisterInputBlocker(*blocker);
        }
    }
    if (HudStateManager::IsInitialized()) HudStateManager::Instance().FightMatchTimer = nullptr;
    TrovHudSection::Dispose();
}

// Does nothing if the layout lacks the button, so callers need no check. The click handler is
// moved into the button's data, and the event argument is dropped.
void InWorldHud::SetupButton(const char* instance, const char* icon, std::function<void()> click) {
    auto* const button = TryQFromInstance<IconButton>(*this, instance);
    if (!button) return;
    const auto data = button->GetOrCreateData();
    data->SetIcon(icon);
    data->OnClick = [click = std::move(click)](auto&) { click(); };
}

void InWorldHud::OfferButtons(const FightOffers& offers) {
    // The button and the tap catcher switch together, so a tap can skip the intro only while the
    // button is offered.
    SetVisible(Q(SkipButton), offers.Skip);
    SetVisible(Q(SkipTapCatcher), offers.Skip);
    // An inline "flex" would also show a button that a tutorial hides by its class.
    if (Element* const pause = Q(PauseButton)) {
        // An offer clears the inline value and leaves the decision to the style sheet; otherwise
        // an inline None overrides it.
        pause->InlineStyle().SetDisplay(offers.Pause ? std::nullopt
                                                     : std::optional(toolkit::Display::None));
    }
}

void InWorldHud::GoToState(const std::string& state, Done done) {
    // Show the full time before the clock starts.
    auto* const timer = Q<MatchTimer>();
    // With a limit of 90, the timer reads 90 from the countdown on. A limit below one second was
    // cut to 0 and leaves the timer untouched.
    if (timer && state == "VisualWorldStateCountdown" && _secondsAtFirst > 0) {
        timer->SetSeconds(_secondsAtFirst);
    }
    // Nothing here waits for an animation, so done is called before this method returns.
    if (done) done(*this);
}

void InWorldHud::OnPauseGame() {
    SendBasic(TrovBasicMessage::BasicType::PauseGame);
    // The pause message goes out at once and the menu follows after the delay. The callback
    // captures nothing, so it doesn't depend on this section's members.
    Schedule([](auto) { PauseMenu::ShowOverPausedFight(); })->StartingIn(PauseMenuDelay);
}

void InWorldHud::Show(bool isInstant) {
    if (isInstant) return;
    const auto anim = _animShowHideHud.Begin();
    RemoveClass("hidden");
    for (HeroPanel* const panel : {_left, _right}) {
        // A panel that carries its own "hidden" class stays out of the animation, so showing the
        // section does not reveal it. The others all start at time 0.
        if (!panel->HasClass("hidden")) anim->Insert(0, panel->Show());
    }
    auto* const enemy = Q<EnemyPanel>();
    if (enemy && !enemy->HasClass("hidden")) anim->Insert(0, enemy->Show());
    // The offers are worked out when the callback fires, so a state change during the first 0.4
    // seconds is taken into account.
    anim->InsertCallback(ButtonsAt, [this] { OfferButtons(); });
}

void InWorldHud::Hide(bool isInstant) {
    if (isInstant) {
        // The animation ends before the buttons are removed; a Show still in progress could
        // otherwise offer them again from its callback at 0.4 seconds.
        _animShowHideHud.End();
        OfferButtons({});
        return AddClass("hidden");
    }
    _animShowHideHud.End(true);
    const auto anim = _animShowHideHud.Begin();
    anim->Insert(0, _left->Hide());
    anim->Insert(0, _right->Hide());
    if (auto* const enemy = Q<EnemyPanel>()) anim->Insert(0, enemy->Hide());
    // The buttons remain for the first 0.4 seconds, then a default FightOffers replaces the
    // current offers. Unlike the instant path, this one leaves the section's "hidden" class alone.
    anim->InsertCallback(ButtonsAt, [this] { OfferButtons({}); });
}

}  // namespace ui
