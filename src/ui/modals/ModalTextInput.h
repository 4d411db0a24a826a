#pragma once

#include "ui/modals/ModalConfirmation.h"
#include "ui/widgets/inputs/TrovTextField.h"

namespace ui {

struct ModalTextInputScreenData : ModalConfirmationScreenData {
    explicit ModalTextInputScreenData(int textMaxLength = 0) : TextMaxLength(textMaxLength) {}
    int TextMaxLength;  ///< in characters
};

/// Asks for a line of text, in a `TrovTextField`. The label "remaining-chars" counts it.
class ModalTextInput : public ModalConfirmation {
public:
    ScreenDataPtr MakeData() const override { return std::make_shared<ModalTextInputScreenData>(); }

protected:
    void OnInit() override;
    void OnAttach() override;
    /// Now, and whenever it changes.
    virtual void OnInputTextUpdated(const std::string& text);

    std::string Text() const { return _input->Text(); }
    int TextMaxLength() const;
    void SetCounter(const std::string& text, bool isWarning = false);

private:
    const std::shared_ptr<TrovTextFieldData> _input = std::make_shared<TrovTextFieldData>();
};

}  // namespace ui
