#pragma once

#include "heroes/summoning/SummoningManager.h"
#include "ui/foundation/elements/VisualElementWithSubscriptions.h"
#include "ui/widgets/texts/Explanation.h"

namespace ui {

/// How near the player is to a summon that surely brings whom he hopes for: the bar
/// "progress-amount-fill", and the label in "progress-amount" with the pulls. A press tells what it
/// is about.
class GachaGuaranteedProgress : public VisualElementWithSubscriptions {
public:
    void SetData(const heroes::SummonWithState& summon);

protected:
    void Bind() override;
    void OnAttach() override { _explanation.Attach(); }

private:
    Explanation _explanation{*this, false};
};

}  // namespace ui
