#pragma once

#include "ui/modals/ModalTextInput.h"

namespace ui {

/// Lets players change their name, which costs a voucher. If the player has none, the button leads
/// to an offer for vouchers. The label "description" also shows errors, and "warning-message" says
/// what a name must not contain. `OnConfirmClicked` is called when the name has changed.
class ChangeNameModal : public ModalTextInput {
public:
    static constexpr const char* TokenId = "general/namechange/base";
    static constexpr int MinChars = 3, MaxChars = 15;

    ScreenDataPtr MakeData() const override;

protected:
    void OnInit() override;
    void OnAttach() override;
    void OnInputTextUpdated(const std::string& text) override;
    base::Task<> OnConfirm() override;

private:
    void Update();
    void OnChanged();

    std::optional<int64_t> _vouchers;  // unset until the inventory is known
    std::string _voucherIcon;
    std::string _error;
    bool _mayTryAgain = false;  // whether the same name can be submitted again
    bool _isChanged = false;    // the dialog is closing after a successful change
};

}  // namespace ui
