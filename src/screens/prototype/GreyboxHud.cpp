/*
 * Runs the prototype's pause menu, settings overlay, hero inspection and AI switch, and hands
 * their actions to callbacks or UI messages. The pause menu slides away when settings open and
 * returns when the overlay's OK button reports completion. Hero inspection is a small state
 * machine: SetState redraws the parts and then tells the owner which side was opened or that
 * inspection ended. The AI switch takes its first status from the preferences and its visibility
 * from the store.
 */
#include "screens/prototype/GreyboxHud.h"

#include "engine/device/Preferences.h"
#include "screens/prototype/FormControls.h"
#include "screens/prototype/GreyboxBars.h"
#include "screens/prototype/GreyboxButtons.h"
#include "screens/prototype/GreyboxPanels.h"
#include "toolkit/controls/Button.h"
#include "ui/core/messages/FightMessages.h"
#include "ui/core/store/GameUIManager.h"
#include "ui/core/store/RootSelectors.h"
#include "ui/foundation/elements/VisualElementExtensions.h"
#include "ui/foundation/elements/WhileAlive.h"
#include "ui/foundation/screens/ScreenManager.h"

namespace ui {

using engine::Ease;

namespace {

// The top position of the hidden pause menu; the shown one is at 0.
constexpr float OutOfSight = -92;
constexpr const char* AfterTheFight = "VisualWorldStatePostFight";

// Ignores an empty callback. Calling a copy lets the callback replace the original while it runs.
void Call(const std::function<void()>& callback) {
    if (const auto called = callback) called();
}

}  // namespace

void GreyboxSettingsPanel::OnInit() {
    constexpr struct {
        const char *Part, *Icon, *Label;
    } sliders[] = {{"slider-0", "icon-music", "MUSIC"}, {"slider-1", "icon-volume-2", "SOUND"}};
    for (const auto& [part, icon, label] : sliders) {
        auto* const slider = TryQFromInstance<GreyboxSlider>(*this, part);
        if (!slider) continue;
        slider->SetIcon(icon);
        slider->SetLabel(label);
    }
    if (auto* const confirm = Q<GreyboxButtonSolid>()) {
        confirm->SetLabel("OK");
        confirm->SetCallback([this] {
            // Taken out before closing, so the call afterwards doesn't depend on the screen's
            // data.
            const auto complete = Data()->OnCompleteCallback;
            OnClose();
            Call(complete);
        });
    }
}

void GreyboxPauseMenu::Bind() {
    const toolkit::Color white = toolkit::Color::White, blue = {0.47f, 0.69f, 0.97f, 1},
                         ink = {0.02f, 0.07f, 0.11f, 1};
    // A button missing from the document is skipped, and the others still work.
    const auto setUp = [this](const char* part, const char* icon, toolkit::Color ground,
                              toolkit::Color tint, std::function<void()> act) {
        auto* const button = TryQFromInstance<GreyboxButtonIcon>(*this, part);
        if (!button) return;
        button->SetIcon(icon);
        button->SetColors(ground, tint);
        button->SetCallback(std::move(act));
    };
    setUp("button-restart", "icon-refresh-cw", blue, white, [this] { Call(CallbackRestart); });
    setUp("button-quit", "icon-log-out", blue, white, [this] { Call(CallbackQuit); });
    setUp("button-settings", "icon-settings", blue, white, [this] { OnSettings(); });
    // Resuming hides the menu itself, whereas restart and quit leave that to their callbacks.
    setUp("button-resume", "icon-play", white, ink, [this] {
        Hide(false);
        Call(CallbackResume);
    });
    // The menu starts out hidden, without a visible slide.
    Hide(true);
}

// Show and Hide share one animation and differ only in the target position. Skipping completes the
// move at once.
void GreyboxPauseMenu::Drop(float top, bool skipAnimation) {
    const auto drop = _animShowHide.Begin();
    if (Element* const menu = Q("background")) {
        drop->Insert(0, MarbolenTween::Top(*menu, top, 0.2f));
    }
    if (skipAnimation) drop->Complete();
}

void GreyboxPauseMenu::Show(bool skipAnimation) { Drop(0, skipAnimation); }

void GreyboxPauseMenu::Hide(bool skipAnimation) { Drop(OutOfSight, skipAnimation); }

void GreyboxPauseMenu::GoToState(const std::string& state, Done done) {
    // The slide isn't tied to `done`, which goes to the base class for this state as for others.
    if (state == AfterTheFight) Hide(false);
    HudSection::GoToState(state, std::move(done));
}

// The menu leaves first, then the owner is told, and then the overlay opens.
void GreyboxPauseMenu::OnSettings() {
    Hide(false);
    Call(CallbackSettings);
    const auto data = std::make_shared<CallbackScreenData>();
    data->ClickBlockerToDismiss = false;
    // The overlay may outlast this menu, so the callback is bound to the menu's lifetime. It runs
    // after the panel has closed.
    data->OnCompleteCallback = WhileAlive(*this, [this] { Show(false); });
    if (auto* const screens = ScreenManager::Instance()) {
        screens->ShowOverlay<GreyboxSettingsPanel>(data);
    }
}

Modal* HeroInspect::HeroModal() { return Q<Modal>(); }

void HeroInspect::Bind() {
    if (auto* const hint =
            TryQFromInstance<GreyboxButtonSolid>(*this, "button-show-inspect-panel")) {
        hint->SetLabel("Tap on a hero to inspect");
    }
    if (auto* const close =
            TryQFromInstance<GreyboxButtonIcon>(*this, "button-close-inspect-panel")) {
        close->SetIcon("icon-x");
        close->SetCallback([this] { SetState(InspectState::START); });
    }
    for (const auto& [part, state] : {std::pair("button-inspect-left", InspectState::LEFT),
                                      std::pair("button-inspect-right", InspectState::RIGHT)}) {
        if (auto* const area = Q<toolkit::Button>(part)) {
            Subs.Add(area->OnClicked([this, state] { SetState(state); }));
        }
    }
    // Draws the initial state directly, because SetState would return early for an unchanged state
    // and would otherwise call the owner.
    ShowState();
}

void HeroInspect::SetState(InspectState state) {
    const InspectState last = std::exchange(_state, state);
    // Selecting the current state again neither restarts the slide nor repeats a callback.
    if (state == last) return;
    ShowState();
    // The end is reported only when a panel was open and none follows. Going from LEFT to RIGHT
    // reports just the start on the right, and START after LEFT reports the end.
    const bool hadPanel = last == InspectState::LEFT || last == InspectState::RIGHT;
    if (state == InspectState::LEFT) {
        Call(OnStartInspectionLeftCallback);
    } else if (state == InspectState::RIGHT) {
        Call(OnStartInspectionRightCallback);
    } else if (hadPanel) {
        Call(OnEndInspectionCallback);
    }
}

void HeroInspect::ShowState() {
    const bool isLeft = _state == InspectState::LEFT, isRight = _state == InspectState::RIGHT;
    for (const char* const part :
         {"button-inspect-left", "button-inspect-right", "button-show-inspect-panel"}) {
        SetVisible(Q(part), _state == InspectState::START);
    }
    // The panel sits opposite the inspected hero: inspecting the left one puts it on the right.
    // When the panel closes, the holder keeps its last side.
    if (Element* const holder = Q("panel-holder"); holder && (isLeft || isRight)) {
        holder->EnableClass("panel-holder-right", isLeft);
        holder->EnableClass("panel-holder-left", isRight);
    }
    Element* const panel = Q("hero-inspect-panel");
    if (!panel) return;
    SetVisible(panel, isLeft || isRight);
    const auto slide = _animShowHide.Begin();
    // The panel slides inwards from its own side, from 150 for the left hero and from -150 for the
    // right one, while it fades in.
    slide->Insert(0,
                  MarbolenTween::PosXFromTo(*panel, isLeft ? 150 : -150, 0, 0.25f, Ease::OutQuad));
    slide->Insert(0, MarbolenTween::FadeFromTo(*panel, 0, 1, 0.25f));
}

void AIToggle::Bind() {
    if (auto* const toggle = Q<UIToggle>()) {
        toggle->SetColors("bg-fuchsia", "bg-grey");
        // Anything but "None" counts as on, including a missing entry, which reads as empty.
        // SetStatus doesn't notify, so this sends no message.
        toggle->SetStatus(engine::Preferences::GetString("last_ai_right", "") != "None");
        // The new status is ignored because the message toggles rather than sets. The switch
        // therefore matches the AI only if both start out in the same state.
        toggle->ValueChangeEvent = [](bool) {
            GameUIManager::SendUIMessage(
                TrovBasicMessage(TrovBasicMessage::BasicType::ToggleRightTeamAI));
        };
    }
    Subs.Add(GameUIManager::Instance()
                 .Store.Select(RootSelectors::SelectAIToggleVisiblity)
                 .Subscribe([this](bool isVisible) { SetVisible(this, isVisible); }));
}

}  // namespace ui
