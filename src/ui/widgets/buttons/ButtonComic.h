#pragma once

#include "ui/widgets/buttons/ButtonOfParts.h"

namespace ui {

/// A button that looks like two sheets of paper, "bg-bot" and "bg-top", with the label "text" and
/// the button "the-button" on top. It shakes when it is released.
class ButtonComic : public ButtonOfParts {
public:
    ButtonComic();

    void UpdateText(const std::string& text);

protected:
    void Dispose() override;

private:
    MarbolenTween::Tween _shake;
};

}  // namespace ui
