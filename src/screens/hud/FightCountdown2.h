#pragma once

#include "ui/foundation/elements/VisualElementWithSubscriptionsOf.h"

namespace ui {

class FightCountdownData : public VisualElementData {
public:
    UI_PROP(std::string, Label)
};

/// A countdown whose text is bound by the document. It pulses with each new text.
class FightCountdown2 final : public VisualElementWithEditorConfigSwitch<FightCountdownData> {
protected:
    void Bind() override;
};

/// A developer tool whose button "trigger" starts the countdown of the `FightCountdown2`
/// "fight-countdown".
class FightCountdownTester final : public VisualElementWithSubscriptions {
protected:
    void Bind() override;

private:
    void OnTriggerClicked();

    std::shared_ptr<FightCountdownData> _data = std::make_shared<FightCountdownData>();
};

}  // namespace ui
