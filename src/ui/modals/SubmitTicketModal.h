#pragma once

#include "ui/modals/ModalBase.h"
#include "zek/services/px/game/v1/px.pb.h"

namespace ui {

class StandardButton;

struct SubmitTicketModalData : ModalBaseScreenData {
    std::string Email;  ///< the player can't change it if it is given
};

/// The form for messages to customer support. Its parts are the `TextBox`es in
/// "submit-ticket-modal__email-textbox" and "submit-ticket-modal__description-textbox" and the
/// drop-down in "submit-ticket-modal__ticket-type-dropdown".
class SubmitTicketModal : public ModalBase {
public:
    ScreenDataPtr MakeData() const override { return std::make_shared<SubmitTicketModalData>(); }
    /// Ignores leading and trailing spaces.
    static bool IsValidEmail(std::string_view text);

protected:
    void OnInit() override;
    void OnAttach() override;

private:
    using Category = zek::services::px::game::v1::SupportTicketCategory;

    void UpdateButtonStates();
    base::Task<> Submit();
    void OnTicketSubmitted();

    std::string _email, _description;
    Category _category{};
    StandardButton* _submit = nullptr;
};

}  // namespace ui
