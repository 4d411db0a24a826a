#pragma once

#include "simulation/model/Enums.h"
#include "ui/widgets/base/TrovVisualElement.h"

namespace ui {

/// A hero who says something. Its parts are a `HeroPortrait`, a `ComicBubble` and the label
/// "fte-portrait__name".
class FTEPortraitDialogue final : public TrovVisualElement {
public:
    /// An unknown hero leaves the portrait empty.
    void SetData(simulation::BubblePosition bubblePosition, const std::string& heroTemplateId,
                 const std::string& text);
    /// On which side of the portrait the bubble is.
    void SetBubblePosition(simulation::BubblePosition position);

    void DeclareAttributes(toolkit::Attributes& attributes) const override;

protected:
    void UpdateElement() override;

private:
    simulation::BubblePosition _bubblePosition{};
    std::string _heroTemplateId, _dialogueText;
};

}  // namespace ui
