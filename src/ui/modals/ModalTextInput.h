#pragma once

#include "ui/modals/ModalConfirmation.h"
#include "ui/widgets/inputs/TrovTextField.h"

namespace ui {

struct ModalTextInputScreenData : ModalConfirmationScreenData {
    explicit ModalTextInputScreenData(int textMaxLength = 0) : TextMaxLength(textMaxLength) {}
    int TextMaxLength;  ///< in characters
};

/// Asks for a line of text, in a `TrovTextField`. The label "remaining-chars" shows its length.
class ModalTextInput : public ModalConfirmation {
public:
    ScreenDataPtr MakeData() const override { return std::make_shared<ModalTextInputScreenData>(); }

protected:
    void OnInit() override;
    void OnAttach() override;
    /// Called with the initial text, and then with every change.
    virtual void OnInputTextUpdated(const std::string& text);

    std::string Text() const { return _input->Text(); }
    int TextMaxLength() const;
    void SetCounter(const std::string& text, bool isWarning = false);

private:
    const std::shared_ptr<TrovTextFieldData> _input = std::make_shared<TrovTextFieldData>();
};

}  // namespace ui
