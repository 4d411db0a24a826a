#pragma once

#include "ui/foundation/screens/Screen.h"
#include "ui/foundation/tween/Animation.h"
#include "ui/foundation/tween/MarbolenTween.h"
#include "ui/modals/ModalConfirmationScreenData.h"

namespace ui {

class CostsRow;
class ModalCloseButton;
class StandardButton;
class StandardButtonRow;

/// The game's standard confirmation dialog, opened as an overlay. Its parts are the labels "title",
/// "description" and "bottom-description", a `StandardButtonRow`, a `CostsRow` and a
/// `ModalCloseButton`.
class ModalConfirmation : public Screen<ModalConfirmationScreenData> {
public:
    /// Takes texts or text ids.
    void SetModalData(const std::string& title, const std::string& description);

    std::shared_ptr<engine::Sequence> ShowSequence(Callback done, Direction direction) override;
    std::shared_ptr<engine::Sequence> HideSequence(Callback done, Direction direction) override;

protected:
    void OnInit() override;
    /// Called when the confirm button is pressed.
    virtual base::Task<> OnConfirm() {
        Answer(Data()->OnConfirmClicked);
        return {};
    }
    /// Called when the cancel button is pressed.
    virtual void OnCancel() { Answer(Data()->OnCancelClicked); }
    /// Returns null if the dialog has no confirm button.
    StandardButton* ConfirmButton() const { return _confirm; }

private:
    void AddButtons();
    /// Closes the dialog and calls `action`. Only the first answer counts.
    void Answer(const std::function<void()>& action);
    void StartCountdown();
    void OnTick();
    void UpdateButtons();
    void ShowCosts();
    void ShowCostOnButton();

    StandardButtonRow* _buttons = nullptr;
    ModalCloseButton* _buttonClose = nullptr;
    StandardButton *_confirm = nullptr, *_cancel = nullptr;
    int _remainingCountdown = 0;  // seconds
    bool _isAnswered = false;
    Animation _animShowHide{*this};
};

}  // namespace ui
