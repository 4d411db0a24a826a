#pragma once

#include "ui/widgets/base/TrovVisualElement.h"

namespace ui {

/// What an event multiplies, as an icon, and by how much. Its parts are the `TrovImage`
/// "event-modifier__icon" and the label "event-modifier__multipier-label", which shows beside it
/// while there is a multiplier. Documents set both.
class EventModifier : public TrovVisualElement {
public:
    int Multiplier() const { return _multiplier; }
    void SetMultiplier(int multiplier);
    /// An image's key.
    void SetIconAddressable(const std::string& key);

    void DeclareAttributes(toolkit::Attributes& attributes) const override;

protected:
    void UpdateElement() override;

private:
    int _multiplier = 0;
    std::string _icon;
};

}  // namespace ui
