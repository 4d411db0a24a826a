#pragma once

#include "screens/summon/GachaData.h"
#include "ui/foundation/elements/VisualElementWithSubscriptions.h"
#include "ui/foundation/tween/Animation.h"
#include "ui/widgets/base/PressHandler.h"

namespace ui {

/// A tall tile for a hero in the summary of a summon, with the extras that came along. A hero whom
/// the player already had shows the progress of Oversurge; a new one has a red dot.
class GachaSummaryLegend : public VisualElementWithSubscriptions {
public:
    GachaSummaryLegend();

    void SetData(const GachaOpenHeroPage& page);
    /// Animates the tile in after `delay` seconds.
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
