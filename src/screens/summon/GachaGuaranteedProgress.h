#pragma once

#include "heroes/summoning/SummoningManager.h"
#include "ui/foundation/elements/VisualElementWithSubscriptions.h"
#include "ui/widgets/texts/Explanation.h"

namespace ui {

/// Shows the progress toward the next guaranteed hero: the bar "progress-amount-fill" and the
/// number of pulls in "progress-amount". Pressing it opens an explanation.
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
