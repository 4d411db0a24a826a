#pragma once

#include "ui/widgets/buttons/ButtonOfParts.h"

namespace ui {

/// Two sheets of paper, "bg-bot" and "bg-top", and the label "text", with the button "the-button"
/// over them. It shakes when it is let go.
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
