/*
 * Lets the player pause, set the volumes and leave the fight, and reports the decision as a basic
 * message. `PauseMenu` sends its message from `Leave`, or from `Dispose` if it was closed without
 * an answer. `ForfeitScreen` only stores the answer when a button is pressed and sends it from
 * `Dispose`. In both, a flag makes the first answer count, and a missing answer means that the
 * fight resumes. Both block the fight's input from `OnAttach` until `Dispose`.
 */
#include "screens/hud/PauseMenu.h"

#include "engine/core/World.h"
#include "toolkit/controls/Label.h"
#include "ui/core/messages/FightMessages.h"
#include "ui/core/store/GameUIManager.h"
#include "ui/core/strings/CommonStrings.h"
#include "ui/core/strings/FightStrings.h"
#include "ui/core/strings/SettingsStrings.h"
#include "ui/foundation/elements/VisualElementExtensions.h"
#include "ui/foundation/screens/ScreenManager.h"
#include "ui/foundation/services/UIManager.h"
#include "ui/modals/ModalAnimation.h"
#include "ui/widgets/buttons/ModalCloseButton.h"
#include "ui/widgets/buttons/StandardButtonRow.h"
#include "ui/widgets/inputs/Choices.h"
#include "ui/widgets/inputs/VolumeSlider.h"

namespace ui {

using BasicType = TrovBasicMessage::BasicType;

namespace {

void SendBasic(BasicType type) { GameUIManager::SendUIMessage(TrovBasicMessage(type)); }

// The content's name fills two of the tab's fields. The data may be null, as it is for the
// controls.
TabDataPtr MakeTab(const Text& label, const char* content,
                   std::shared_ptr<VisualElementData> data) {
    const auto button = std::make_shared<StandardButtonData>();
    button->SetLabelText(label);
    button->SetStyle(StandardButtonStyle::Tertiary);
    return std::make_shared<TabData>(TabData{content, button, content, std::move(data)});
}

}  // namespace

void PauseMenu::ShowOverPausedFight() {
    auto* const screens = ScreenManager::Instance();
    // A time scale above 0 means that the fight is running, so there is no pause to show a menu
    // for.
    if (!screens || engine::Time().timeScale > 0) return;
    if (screens->TopOfOverlayStack()) return SendBasic(BasicType::ResumeGame);
    screens->ShowOverlay<PauseMenu>(std::make_shared<ScreenData>());
}

void PauseMenu::Bind() {
    // Lets the menu be answered again if it is bound a second time.
    _isAnswered = false;
    const auto tabs = std::make_shared<TabViewData>();
    tabs->SetTabs({MakeTab(HudStrings::PauseSettingsTab, "PauseMenuSettingsTabContent",
                           std::make_shared<PauseMenuSettingsTabContentData>()),
                   MakeTab(HudStrings::PauseControlsTab, "PauseMenuControlsTabContent", nullptr)});
    MustQFromInstance<TabView>(*this, "pause-menu__tab-view").SetDataSource(tabs);
    MustQ<toolkit::Label>(*this, "pause-menu__title").SetText(SettingsStrings::PauseMenuTitle);
    const auto setup = [this](const char* instance, const Text& label, auto style, bool exitFight) {
        // The handler captures `exitFight` by value, because it runs long after `setup` has
        // returned.
        MustQFromInstance<StandardButton>(*this, instance)
            .SetUp(
                style, label, [this, exitFight] { Leave(exitFight); }, StandardButtonSize::Medium);
    };
    setup("pause-menu__exit-button", SettingsStrings::PauseMenuExitFight,
          StandardButtonStyle::Tertiary, true);
    setup("pause-menu__continue-button", SettingsStrings::ActionButtonContinue,
          StandardButtonStyle::Primary, false);
}

void PauseMenu::OnAttach() {
    if (auto* const fight = UIManager::Instance()) fight->RegisterInputBlocker(*this);
}

void PauseMenu::Leave(bool exitFight) {
    // Two quick presses send only one message. The flag must be set before closing, or `Dispose`
    // would take the menu for unanswered and send `ResumeGame` even if the player chose to quit.
    if (std::exchange(_isAnswered, true)) return;
    // Closing may release the last other reference to the menu, so this one keeps it alive until
    // the message is sent.
    const auto self = shared_from_this();
    OnClose();  // first, so that the screen stays dark until the next dialog opens
    SendBasic(exitFight ? BasicType::QuitGame : BasicType::ResumeGame);
}

void PauseMenu::Dispose() {
    if (auto* const fight = UIManager::Instance()) fight->UnregisterInputBlocker(*this);
    // Covers closing without either button, so that the fight doesn't stay paused. After `Leave`
    // the flag is already set and nothing more is sent.
    if (!std::exchange(_isAnswered, true)) SendBasic(BasicType::ResumeGame);
    Screen::Dispose();
}

void PauseMenuSettingsTabContent::Bind() {
    MustQ<toolkit::Label>(*this, "pause-menu__music-label")
        .SetText(SettingsStrings::MusicLabelText);
    MustQ<toolkit::Label>(*this, "pause-menu__sfx-label").SetText(SettingsStrings::SfxLabelText);
    // The controls can be constructed only now that the sliders and the checkbox can be looked up,
    // which is why the member is optional. Binding again replaces them.
    _volumes.emplace(MustQFromInstance<VolumeSlider>(*this, "pause-menu__music-slider"),
                     MustQFromInstance<VolumeSlider>(*this, "pause-menu__sfx-slider"),
                     MustQFromInstance<Checkbox>(*this, "pause-menu__mute-checkbox"));
}

void ForfeitScreen::OnInit() {
    // Forgets the answer from an earlier use, which would make `Answer` ignore every press.
    _leaves.reset();
    const bool isOnline = Data()->IsNetworkGame;
    MustQ<toolkit::Label>(*this, "title")
        .SetText(isOnline ? HudStrings::PVPFightQuitTitleText : HudStrings::FightQuitTitleText);
    MustQ<toolkit::Label>(*this, "description")
        .SetText(isOnline ? HudStrings::PVPFightQuitDescText : HudStrings::FightQuitDescText);
    auto& buttons = MustQ<StandardButtonRow>(*this);
    // The row may still have the buttons of an earlier initialization, and adding to them would
    // show each one twice.
    buttons.ClearButtons();
    buttons.AddButton(StandardButtonStyle::Secondary, CommonStrings::CancelText,
                      [this] { Answer(false); });
    buttons.AddButton(StandardButtonStyle::Primary, CommonStrings::LeaveText,
                      [this] { Answer(true); });
    if (auto* const close = Q<ModalCloseButton>()) {
        close->Hide(true);
        close->ButtonCallback = [this] { Answer(false); };
    }
    // Keeps the dialog invisible until its show animation starts.
    InlineStyle().SetOpacity(0);
}

void ForfeitScreen::OnAttach() {
    if (auto* const fight = UIManager::Instance()) fight->RegisterInputBlocker(*this);
}

void ForfeitScreen::Answer(bool leave) {
    // Tests whether there is an answer, not which one. After Cancel has stored `false`, a press on
    // Leave during the closing animation changes nothing.
    if (_leaves) return;
    _leaves = leave;
    Close();
}

std::shared_ptr<engine::Sequence> ForfeitScreen::ShowSequence(Callback done, Direction) {
    // The close button is optional, so the pointer may be null here.
    return ModalAnimation::Show(_animShowHide, *this, Q<ModalCloseButton>(), std::move(done));
}

std::shared_ptr<engine::Sequence> ForfeitScreen::HideSequence(Callback done, Direction) {
    return ModalAnimation::Hide(_animShowHide, *this, std::move(done));
}

void ForfeitScreen::Dispose() {
    if (auto* const fight = UIManager::Instance()) fight->UnregisterInputBlocker(*this);
    // No answer counts as staying in the fight.
    const bool leaves = _leaves.value_or(false);
    // Only a player who leaves takes the scrim away from the screen. `Screen::Dispose` then finds
    // the member empty, and the scrim stays until the callback below removes it after the fade.
    // Otherwise the scrim remains the base class's to deal with.
    if (const auto scrim = leaves ? std::exchange(BlockingScrim, nullptr) : nullptr) {
        // Keep the fight dark until the loading screen has covered it.
        MarbolenTween::Fade(*scrim, 0, 0.25f, engine::Ease::OutCirc, 0.4f,
                            [scrim] { scrim->RemoveFromHierarchy(); });
    }
    // Send the answer last, since it may end the fight.
    SendBasic(leaves ? BasicType::ForfeitConfirmed : BasicType::ResumeGame);
    Screen::Dispose();
}

}  // namespace ui
