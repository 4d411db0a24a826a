/*
 * Connects the data of a text field to the dialog. `OnInit` empties it, sets its limit and gives
 * it to the field; the subscription made in `OnAttach` passes its text to `OnInputTextUpdated`,
 * which writes the counter.
 */
#include "ui/modals/ModalTextInput.h"

#include "base/Text.h"
#include "toolkit/controls/Label.h"

namespace ui {

namespace {
/// How many characters the field accepts beyond the limit, so that the player sees the excess.
constexpr int RoomBeyond = 5;
}  // namespace

void ModalTextInput::OnInit() {
    ModalConfirmation::OnInit();
    _input->SetText("");
    // With a limit of 20 the field accepts 25 characters, so the counter can read "23/20".
    _input->SetMaxLength(TextMaxLength() + RoomBeyond);
    if (auto* const field = Q<TrovTextField>()) field->SetDataSource(_input);
}

void ModalTextInput::OnAttach() {
    // A modal can be attached before it has data, and then nothing is subscribed.
    if (!Data()) return;
    AddSubscription(_input->TextAsObservable().Subscribe(
        [this](const std::string& text) { OnInputTextUpdated(text); }));
}

int ModalTextInput::TextMaxLength() const {
    const auto data = std::dynamic_pointer_cast<const ModalTextInputScreenData>(Data());
    return data ? data->TextMaxLength : 0;
}

void ModalTextInput::OnInputTextUpdated(const std::string& text) {
    // `text.size()` would count bytes, but the limit is in characters.
    SetCounter(std::to_string(base::CountCharacters(text)) + "/" + std::to_string(TextMaxLength()));
}

void ModalTextInput::SetCounter(const std::string& text, bool isWarning) {
    auto* const label = Q<toolkit::Label>("remaining-chars");
    if (!label) return;
    label->SetText(text);
    label->EnableClass("warning", isWarning);
}

}  // namespace ui
