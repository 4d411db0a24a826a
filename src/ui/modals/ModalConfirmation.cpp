/*
 * Builds a dialog from its data and accepts at most one answer per showing. `OnInit` resets the
 * state and adds the buttons before it starts the countdown and shows the costs, since both work
 * on the buttons that `AddButtons` has stored. By default, a press goes through `OnConfirm` or
 * `OnCancel` to `Answer`, which closes the dialog and then runs the action from the data.
 */
#include "ui/modals/ModalConfirmation.h"

#include "economy/brokerage/BrokeragePresentationManager.h"
#include "toolkit/controls/Label.h"
#include "ui/core/store/GameUIManager.h"
#include "ui/core/strings/CommonStrings.h"
#include "ui/foundation/elements/VisualElementExtensions.h"
#include "ui/foundation/elements/WhileAlive.h"
#include "ui/modals/ModalAnimation.h"
#include "ui/widgets/buttons/ModalCloseButton.h"
#include "ui/widgets/buttons/StandardButtonRow.h"
#include "ui/widgets/items/CostsRow.h"

namespace ui {

void ModalConfirmation::OnInit() {
    // Without this, a dialog that is shown a second time would ignore its buttons, because
    // `Answer` returns early once the flag is set.
    _isAnswered = false;
    _buttons = Q<StandardButtonRow>();
    _buttonClose = Q<ModalCloseButton>();
    if (_buttonClose) {
        _buttonClose->Hide(true);
        _buttonClose->ButtonCallback = [this] {
            // Unless closing confirms, this calls neither the confirm action nor the cancel
            // action.
            Data()->ClosingConfirms ? Answer(Data()->OnConfirmClicked) : Close();
        };
        SetVisible(_buttonClose, Data()->IncludeCloseButton);
    }
    if (Data()->ClosingConfirms) {
        // This callback is stored in the data, which can outlive the dialog, so it must not use
        // `this` after the dialog is gone.
        Data()->OnBackOverride = WhileAlive(*this, [this] { Answer(Data()->OnConfirmClicked); });
    }
    // Keeps the dialog invisible until `ModalAnimation::Show` fades it in from 0.
    InlineStyle().SetOpacity(0);
    CloseOnBlockingScrimClick = false;

    AddButtons();
    StartCountdown();
    ShowCosts();
    ShowText(*this, "bottom-description", Data()->BottomDescriptionText);
    SetModalData(Data()->Title, Data()->Description);
}

void ModalConfirmation::SetModalData(const std::string& title, const std::string& description) {
    WriteText(*this, "title", StringsBase::GetString(title));
    WriteText(*this, "description", StringsBase::GetString(description));
}

void ModalConfirmation::AddButtons() {
    // The old buttons are about to be cleared, and the new data may not ask for both, so no
    // pointer from an earlier showing may remain.
    _confirm = _cancel = nullptr;
    if (!_buttons) return;
    _buttons->ClearButtons();
    const ModalConfirmationScreenData& data = *Data();
    if (data.IncludeCancelButton) {
        _cancel = _buttons->AddButton(StandardButtonStyle::Secondary,
                                      data.CancelButtonText.empty()
                                          ? std::string(CommonStrings::CancelText)
                                          : data.CancelButtonText,
                                      [this] { OnCancel(); });
    }
    // An empty text also means no confirm button, which `ModalUtils::Blocker` relies on.
    // `_confirm` is then null, so code that uses it has to check.
    if (data.ConfirmButtonText.empty() || !data.OnConfirmClicked) return;
    const auto confirm = [this] { return OnConfirm(); };
    constexpr auto style = StandardButtonStyle::Primary;
    const std::string& text = data.ConfirmButtonText;
    const std::string& icon = data.ConfirmationButtonInnerIcon;
    if (data.ShowCostsOnButton) {
        // The button starts without a cost; `ShowCostOnButton` sets it later if the data has
        // costs.
        _confirm = _buttons->AddCostButton(style, text, confirm, std::nullopt);
    } else if (!icon.empty()) {
        _confirm = _buttons->AddInnerIconButton(style, text, confirm, icon);
    } else {
        _confirm = _buttons->AddButton(style, text, confirm);
    }
    if (_confirm) _confirm->SetName("confirmation-modal__confirm-button");
}

void ModalConfirmation::Answer(const std::function<void()>& action) {
    // Sets the flag and tests its old value in one step: the first press finds false and goes on,
    // a second one finds true and returns.
    if (std::exchange(_isAnswered, true)) return;  // the dialog is already closing
    Close();
    if (action) action();  // last, since it may throw
}

void ModalConfirmation::StartCountdown() {
    // A missing or negative countdown counts as 0, which leaves the buttons enabled from the
    // start. With 3, the buttons show " (3)" at once, " (2)" after one second and " (1)" after
    // two; after three seconds the suffix is gone and they are enabled.
    _remainingCountdown = _buttons ? std::max(0, Data()->ButtonCountdown.value_or(0)) : 0;
    if (_remainingCountdown == 0) return;
    UpdateButtons();
    Schedule([this](auto) { OnTick(); })->StartingIn(1000)->Every(1000)->Until([this] {
        return _remainingCountdown == 0;
    });
}

void ModalConfirmation::OnTick() {
    --_remainingCountdown;
    UpdateButtons();
}

void ModalConfirmation::UpdateButtons() {
    const std::string suffix =
        _remainingCountdown > 0 ? " (" + std::to_string(_remainingCountdown) + ")" : "";
    const auto update = [&](StandardButton* button, const std::string& text) {
        if (!button) return;
        const auto data = button->GetOrCreateData();
        data->SetIsEnabled(_remainingCountdown == 0);
        // An empty text leaves the label as it is, so the cancel button keeps its default text.
        if (!text.empty()) data->SetLabelText(StringsBase::GetString(text) + suffix);
    };
    update(_confirm, Data()->ConfirmButtonText);
    update(_cancel, Data()->CancelButtonText);
}

void ModalConfirmation::ShowCosts() {
    auto* const row = Q<CostsRow>();
    // Costs appear either in the row or on the button, not in both. Without costs the row is
    // hidden and the button is left alone.
    const bool inRow = Data()->ConfirmCosts && !Data()->ShowCostsOnButton;
    SetVisible(row, inRow);
    if (row && inRow) row->SetData(Data()->ConfirmCosts, Data()->BrokerageBalances);
    if (Data()->ConfirmCosts && !inRow) ShowCostOnButton();
}

void ModalConfirmation::ShowCostOnButton() {
    auto* const presentations =
        GameUIManager::ManagerOfType<economy::BrokeragePresentationManager>();
    const auto& costs = Data()->ConfirmCosts->BrokerageEntries();
    if (!presentations || !_confirm || costs.empty()) return;
    // The answer may come after the dialog has closed, so the callback captures the button's data
    // and not `this`. Only the first cost is converted; if that gives no entry, the button shows
    // "0".
    presentations->ConvertToPresentationCallback(
        costs.front(), [data = _confirm->GetOrCreateData()](const auto& entries) {
            data->SetCost(entries && !entries->empty()
                              ? CostData::FromBrokeragePresentation(*entries->front())
                              : CostData{"0", "icon-currencies-soft"});
        });
}

std::shared_ptr<engine::Sequence> ModalConfirmation::ShowSequence(Callback done, Direction) {
    return ModalAnimation::Show(_animShowHide, *this, _buttonClose, std::move(done));
}

std::shared_ptr<engine::Sequence> ModalConfirmation::HideSequence(Callback done, Direction) {
    return ModalAnimation::Hide(_animShowHide, *this, std::move(done));
}

}  // namespace ui
