#pragma once

#include "screens/summon/GachaData.h"
#include "ui/foundation/elements/VisualElementWithSubscriptions.h"
#include "ui/foundation/tween/Animation.h"
#include "ui/widgets/base/PressHandler.h"

namespace ui {

/// A hero in the summary of a summon, as a tall tile with what he brought along. One whom the
/// player had already shows how his Oversurge has grown, a new one has a dot.
class GachaSummaryLegend : public VisualElementWithSubscriptions {
public:
    GachaSummaryLegend();

    void SetData(const GachaOpenHeroPage& page);
    /// Lets it come, after a while.
    void Show(float delay);

protected:
    void Bind() override { _press.SetTarget(Q("hero-details-btn")); }

private:
    void ShowCard(const char* instance, const economy::BrokerageListPtr& rewards);

    std::optional<GachaHeroData> _hero;
    Animation _animShowHide{*this};
    PressHandler _press;
};

}  // namespace ui
