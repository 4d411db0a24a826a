#pragma once

#include "ui/core/store/UIPosition.h"
#include "ui/foundation/screens/Screen.h"
#include "ui/foundation/tween/Animation.h"
#include "ui/foundation/tween/MarbolenTween.h"

namespace ui {

class ModalCloseButton;
class StandardButtonRow;

struct ModalBaseScreenData : ScreenData {
    std::string Title;  ///< text or text id
    std::string Description;
};

/// Base class of modals with a title, a description and a row of buttons, which the derived classes
/// add. Its parts are the labels "modal-base__title" and "modal-base__description", a
/// `StandardButtonRow`, a `ModalCloseButton` and, in "modal-base__info-button", an `InfoButton`.
class ModalBase : public Screen<ModalBaseScreenData> {
public:
    const std::string& Title() const { return _title; }
    void SetTitle(const std::string& title);
    const std::string& Description() const { return _description; }
    /// An empty description gives the modal the class "modal-base--no-description".
    void SetDescription(const std::string& description);
    /// Shows the info button, which opens this tooltip.
    void SetTooltipData(const std::string& tooltipId, const std::string& title,
                        const std::string& description, UIPosition position);

    std::shared_ptr<engine::Sequence> ShowSequence(Callback done, Direction direction) override;
    std::shared_ptr<engine::Sequence> HideSequence(Callback done, Direction direction) override;

    void DeclareAttributes(toolkit::Attributes& attributes) const override;

protected:
    /// Overrides must call the base class first, and then add their buttons.
    void OnInit() override;
    /// Called after the closing animation if the modal was hidden with a callback. Override it to
    /// call the callbacks of the data.
    virtual void OnCloseAnimationComplete();

    // Null if the document has no such element.
    StandardButtonRow* Buttons = nullptr;
    ModalCloseButton* ButtonClose = nullptr;

private:
    std::string _title, _description;
    Animation _animShowHide{*this};
};

}  // namespace ui
