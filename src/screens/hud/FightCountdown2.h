#pragma once

#include "ui/foundation/elements/VisualElementWithSubscriptionsOf.h"

namespace ui {

class FightCountdownData : public VisualElementData {
public:
    UI_PROP(std::string, Label)
};

/// A countdown that its document binds to the data. Each new text pulses.
class FightCountdown2 final : public VisualElementWithEditorConfigSwitch<FightCountdownData> {
protected:
    void Bind() override;
};

/// For developers: its button "trigger" counts down in the `FightCountdown2` of "fight-countdown".
class FightCountdownTester final : public VisualElementWithSubscriptions {
protected:
    void Bind() override;

private:
    void OnTriggerClicked();

    std::shared_ptr<FightCountdownData> _data = std::make_shared<FightCountdownData>();
};

}  // namespace ui
