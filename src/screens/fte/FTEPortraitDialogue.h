#pragma once

#include "simulation/model/Enums.h"
#include "ui/widgets/base/TrovVisualElement.h"

namespace ui {

/// A hero's portrait with a speech bubble. Its document contains a `HeroPortrait`, a `ComicBubble`
/// and the label "fte-portrait__name".
class FTEPortraitDialogue final : public TrovVisualElement {
public:
    /// If the hero is unknown, the portrait stays empty.
    void SetData(simulation::BubblePosition bubblePosition, const std::string& heroTemplateId,
                 const std::string& text);
    /// Sets the side of the portrait at which the bubble is.
    void SetBubblePosition(simulation::BubblePosition position);

    void DeclareAttributes(toolkit::Attributes& attributes) const override;

protected:
    void UpdateElement() override;

private:
    simulation::BubblePosition _bubblePosition{};
    std::string _heroTemplateId, _dialogueText;
};

}  // namespace ui
