#pragma once

#include "ui/modals/ModalTextInput.h"

namespace ui {

/// Where the player changes his name, which costs a voucher. Without one the button leads to where
/// there are some. The label "description" also tells what is wrong with a name, and
/// "warning-message" what not to put into it. `OnConfirmClicked` follows once the name has changed.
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

    std::optional<int64_t> _vouchers;  // none before they are known
    std::string _voucherIcon;
    std::string _error;
    bool _mayTryAgain = false;  // with the same name
    bool _isChanged = false;    // so the dialog is on its way out
};

}  // namespace ui
