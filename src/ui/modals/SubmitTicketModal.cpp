/*
 * Collects an email address, a category and a description and sends them as a support ticket.
 * OnInit resets the form and creates the buttons, and OnAttach connects the inputs to the fields
 * _email, _description and _category. Changes to the inputs run UpdateButtonStates, which enables
 * the submit button once all three fields are usable. Submit sends the fields, and
 * OnTicketSubmitted informs the player and closes the form.
 */
#include "ui/modals/SubmitTicketModal.h"

#include <algorithm>

#include "base/Text.h"
#include "toolkit/controls/DropDown.h"
#include "ui/core/messages/SettingsMessages.h"
#include "ui/core/store/GameUIManager.h"
#include "ui/core/strings/CommonStrings.h"
#include "ui/core/strings/SettingsStrings.h"
#include "ui/foundation/elements/VisualElementExtensions.h"
#include "ui/foundation/elements/WhileAlive.h"
#include "ui/modals/ModalUtils.h"
#include "ui/widgets/buttons/StandardButtonRow.h"
#include "ui/widgets/inputs/TrovTextField.h"

namespace ui {

namespace {

namespace px = zek::services::px::game::v1;

constexpr const char *EmailBox = "submit-ticket-modal__email-textbox",
                     *CategoryList = "submit-ticket-modal__ticket-type-dropdown",
                     *DescriptionBox = "submit-ticket-modal__description-textbox";

/// The categories to choose from, in display order.
constexpr std::pair<px::SupportTicketCategory, Text> Categories[] = {
    {px::SUPPORT_TICKET_CATEGORY_BUG, SettingsStrings::TicketTypeBug},
    {px::SUPPORT_TICKET_CATEGORY_ABUSE, SettingsStrings::TicketTypeAbuseOrCheating},
    {px::SUPPORT_TICKET_CATEGORY_FEEDBACK, SettingsStrings::TicketTypeFeedback},
    {px::SUPPORT_TICKET_CATEGORY_PAYMENT, SettingsStrings::TicketTypePaymentIssue},
    {px::SUPPORT_TICKET_CATEGORY_OTHER, SettingsStrings::TicketTypeOther}};

}  // namespace

bool SubmitTicketModal::IsValidEmail(std::string_view text) {
    text = base::Trim(text);
    const size_t at = text.find('@');
    if (at == 0 || at == text.npos || text.find_first_of(" \t\r\n") != text.npos) return false;
    const std::string_view domain = text.substr(at + 1);
    if (domain.find('@') != domain.npos) return false;
    // The search starts at index 1 so that a leading dot doesn't count. In the domain b.c the dot
    // is at 1 and 2 < 3 holds; in the domain "b." nothing follows the dot, as 2 < 2 fails.
    const size_t dot = domain.find('.', 1);
    return dot != domain.npos && dot + 1 < domain.size();
}

void SubmitTicketModal::OnInit() {
    ModalBase::OnInit();
    _category = {};
    // Data of another type gives an empty email, which leaves the box editable.
    const auto data = std::dynamic_pointer_cast<const SubmitTicketModalData>(Data());
    _email = data ? data->Email : "";
    _description.clear();
    if (auto* const box = TryQFromInstance<TextBox>(*this, EmailBox)) {
        box->SetTitle(SettingsStrings::EmailTextboxTitle);
        box->SetPlaceholderText(SettingsStrings::EmailTextboxPlaceholder);
        box->SetValue(_email);
        box->SetEnabled(_email.empty());
    }
    if (auto* const box = TryQFromInstance<TextBox>(*this, DescriptionBox)) {
        box->SetTitle(SettingsStrings::SupportTicketDescriptionTitle);
        box->SetPlaceholderText(SettingsStrings::SupportTicketDescriptionPlaceholder);
        box->SetValue("");
    }
    if (auto* const list = TryQFromInstance<toolkit::DropDown>(*this, CategoryList)) {
        list->SetLabel(SettingsStrings::TicketTypeDropdownTitle);
        std::vector<std::string> texts;
        for (const auto& [category, text] : Categories) texts.push_back(text);
        list->SetChoices(std::move(texts));
        // The placeholder isn't one of the choices, so it is set without notifying the change
        // handler.
        list->SetValueWithoutNotify(SettingsStrings::TicketTypePlaceholder);
    }
    // Without a button row _submit isn't set here; UpdateButtonStates copes with a null one.
    if (!Buttons) return;
    Buttons->AddButton(StandardButtonStyle::Secondary, CommonStrings::CancelText,
                       [this] { Close(); });
    _submit = Buttons->AddButton(StandardButtonStyle::Primary, CommonStrings::SubmitText,
                                 [this] { return Submit(); });
    // Brings the new button in line with the reset form, in which category and description are
    // still missing.
    UpdateButtonStates();
}

void SubmitTicketModal::OnAttach() {
    const auto follow = [this](const char* name, std::string& text) {
        auto* const box = TryQFromInstance<TextBox>(*this, name);
        if (!box) return;
        // The reference is to a field of this modal, not to a local variable, so the callback can
        // keep it after this function returns.
        box->SetOnValueChangedCallback([this, &text](const std::string& value) {
            text = value;
            UpdateButtonStates();
        });
    };
    follow(EmailBox, _email);
    follow(DescriptionBox, _description);
    auto* const list = TryQFromInstance<toolkit::DropDown>(*this, CategoryList);
    if (!list) return;
    AddSubscription(list->On<toolkit::ChangeEvent<std::string>>([this, list](auto&) {
        // The choices were added in the order of Categories, so the index finds the category: 2
        // gives feedback. The check keeps a negative index, meaning no selection, away from the
        // array.
        if (list->Index() >= 0) _category = Categories[list->Index()].first;
        UpdateButtonStates();
    }));
}

void SubmitTicketModal::UpdateButtonStates() {
    if (!_submit) return;
    // Category() is the value that OnInit resets to, and stands for no choice made yet.
    _submit->GetOrCreateData()->SetIsEnabled(IsValidEmail(_email) && !_description.empty() &&
                                             _category != Category());
}

base::Task<> SubmitTicketModal::Submit() {
    return GameUIManager::Ask(TrovSupportTicketMessage(
        _email, _category, _description, WhileShown(*this, [this] { OnTicketSubmitted(); })));
}

void SubmitTicketModal::OnTicketSubmitted() {
    ModalUtils::Inform(SettingsStrings::TicketRecievedModalTitle,
                       SettingsStrings::TicketRecievedModalDescription,
                       WhileAlive(*this, [this] { Close(); }));
}

}  // namespace ui
