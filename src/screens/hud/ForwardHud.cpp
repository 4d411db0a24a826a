/*
 * Connects the lower-level HUD elements to the store and to the HudStateManager. Awake sets up the
 * subscriptions, which pass teams, fighter data and the network flag to whichever elements the
 * document contains. Elements are looked up again on each use instead of being cached, so a
 * missing one is simply skipped. Show and Hide share one animation, so both directions go through
 * the same `_animShowHideHud`.
 */
#include "screens/hud/ForwardHud.h"

#include "engine/device/PrefStoreValue.h"
#include "norvu_ui/assets/screens/common/presentables/screens.pb.h"
#include "screens/hud/AbilityPanel.h"
#include "screens/hud/Callouts.h"
#include "screens/hud/DamageNumber.h"
#include "screens/hud/HudStateManager.h"
#include "screens/hud/StatusCallouts.h"
#include "toolkit/controls/Button.h"
#include "ui/core/messages/FightMessages.h"
#include "ui/core/store/GameUIManager.h"
#include "ui/core/store/RootSelectors.h"
#include "ui/core/utils/ScreenUtils.h"
#include "ui/foundation/elements/VisualElementExtensions.h"
#include "ui/foundation/services/UIManager.h"

namespace ui {
namespace {

// These are prefixes: SetTeam appends a suffix such as "-hit-counter" to get an element's full
// name.
constexpr const char *Player = "forward-hud__player", *Enemy = "forward-hud__enemy";
const engine::BoolPref IsInstantWinOffered("debug_enable_instant_win_btn", false);

}  // namespace

void ForwardHud::Bind() {
    auto* const enemyHits =
        TryQFromInstance<HitCounterElement>(*this, std::string(Enemy) + "-hit-counter");
    if (enemyHits) enemyHits->SetHideCallout(true);
}

void ForwardHud::Awake() {
    const auto& store = GameUIManager::Instance().Store;
    if (auto* const label = Q<toolkit::Label>("forward-hud__playtest-identifier")) {
        Subs.Add(store.Select(RootSelectors::SelectPlaytestIdentifier)
                     .Subscribe([label](const std::string& text) { label->SetText(text); }));
    }
    // Without a HudStateManager the section still works, but it gets no teams and offers no
    // countdown to others.
    if (HudStateManager::IsInitialized()) {
        HudStateManager::Instance().Countdown = Q<FightCountdown>();
    }
    // Only the left side's fighters are used, because the ability panel belongs to the player and
    // not to the enemy.
    Subs.Add(store.Select(RootSelectors::SelectFightPresentableData)
                 .Subscribe([this](const auto& fight) {
                     auto* const abilities = Q<SpecialAbilityPanel>();
                     if (!fight || !abilities) return;
                     abilities->SetFighterPresentables(fight->LeftMain, fight->LeftBench);
                 }));
    Subs.Add(store.Select(RootSelectors::SelectIsNetworkGame)
                 .Subscribe([this](const std::optional<bool>& isNetworkGame) {
                     // An empty optional isn't equal to false, so the button isn't added while it
                     // is still unknown whether the fight is a network game.
                     if (isNetworkGame == false) RenderDebugButton();
                 }));
    if (HudStateManager::IsInitialized()) {
        const auto& hud = HudStateManager::Instance();
        Subs.Add(hud.LeftTeam.Subscribe(
            [this](const fight::IVisualTeamUI* team) { SetTeam(Player, team); }));
        Subs.Add(hud.RightTeam.Subscribe(
            [this](const fight::IVisualTeamUI* team) { SetTeam(Enemy, team); }));
    }
    SubscribeToHudVisibility();
    ScreenUtils::ApplyConfigClassesToVisualElement("ForwardHud", "", *this);
    Show(false);
}

void ForwardHud::Dispose() {
    // The manager holds a plain pointer to an element inside this section, so it is cleared before
    // the section is disposed of.
    if (HudStateManager::IsInitialized()) HudStateManager::Instance().Countdown = nullptr;
    TrovHudSection::Dispose();
}

void ForwardHud::SetTeam(const std::string& side, const fight::IVisualTeamUI* team) {
    if (side == Player) {
        if (auto* const abilities = Q<SpecialAbilityPanel>()) abilities->SetTeam(team);
    }
    // The parts have different types, so a generic lambda does the null check for each. A null
    // team is passed on to them.
    const auto hand = [&]<class T>(T* part) {
        if (part) part->SetTeam(team);
    };
    hand(TryQFromInstance<HitCounterElement>(*this, side + "-hit-counter"));
    hand(TryQFromInstance<StatusCalloutGroupElement>(*this, side + "-status-callout-group"));
    hand(TryQFromInstance<GameplayAffirmationElement>(*this, side + "-gameplay-affirmation"));
    // The damage layer needs the team's lineup instead of the team, so with a null team it keeps
    // its previous setup.
    auto* const numbers = TryQFromInstance<DamageLayer>(*this, side + "-damage-layer");
    if (numbers && team) numbers->SetupForEntities(team->Lineup());
}

void ForwardHud::RenderDebugButton() {
    auto* const container = Q("forward-hud__container");
    // The network flag can be reported more than once. The search by name prevents a second
    // button.
    if (!IsInstantWinOffered || !container || container->Q("KnockOutButton")) return;
    const auto button = std::make_shared<toolkit::Button>("Knock Out");
    button->SetName("KnockOutButton");
    for (const char* const name : {"button", "button--small", "forward-hud__knock-out"}) {
        button->AddClass(name);
    }
    button
        ->OnClicked([] {
            GameUIManager::SendUIMessage(
                TrovBasicMessage(TrovBasicMessage::BasicType::KillMainFighter));
        })
        .Keep();
    container->Add(button);
    if (auto* const fight = UIManager::Instance()) fight->RegisterInputBlocker(*button);
}

void ForwardHud::Show(bool isInstant) {
    SetVisible(this, true);
    auto* const abilities = Q<SpecialAbilityPanel>();
    // An instant show ends here with the section visible. So does an animated one if there is no
    // bound, unhidden ability panel to animate.
    if (isInstant || !IsBound() || !abilities || abilities->HasClass("hidden")) return;
    _animShowHideHud.Begin()->Insert(0, abilities->Show());
}

void ForwardHud::Hide(bool isInstant) {
    // Only the instant variant makes the whole section invisible. The animated one hides the
    // abilities, hit counters and callouts individually, and the section itself stays visible.
    if (isInstant) return SetVisible(this, false);
    const auto anim = _animShowHideHud.Begin();
    if (auto* const abilities = Q<SpecialAbilityPanel>()) anim->Insert(0, abilities->Hide());
    for (auto* const hits : All<HitCounterElement>()) hits->Hide();
    for (auto* const callouts : All<StatusCalloutGroupElement>()) callouts->HideAll(false);
}

}  // namespace ui
