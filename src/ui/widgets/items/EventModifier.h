#pragma once

#include "ui/widgets/base/TrovVisualElement.h"

namespace ui {

/// Shows what an event multiplies, as an icon, and by how much. Its parts are the `TrovImage`
/// "event-modifier__icon" and the label "event-modifier__multipier-label", which is only visible if
/// there is a multiplier. Both values can be set in documents. Style sheets can set "--color-bg" of
/// the `TrovShape` "event-modifier__multiplier-background".
class EventModifier : public TrovVisualElement {
public:
    int Multiplier() const { return _multiplier; }
    void SetMultiplier(int multiplier);
    /// Takes an image key.
    void SetIconAddressable(const std::string& key);

    void DeclareAttributes(toolkit::Attributes& attributes) const override;

protected:
    void ApplicationBind() override;
    void UpdateElement() override;

private:
    int _multiplier = 0;
    std::string _icon;
};

}  // namespace ui
