#pragma once

#include "screens/heroes/HeroCardData.h"
#include "ui/foundation/elements/VisualElementWithSubscriptionsOf.h"

namespace ui {

/// Keeps the pictures of hero cards in memory for as long as it exists. Screens with many cards
/// hold one while they are attached.
class HeroCardCache {
public:
    HeroCardCache();
    ~HeroCardCache();
    HeroCardCache(const HeroCardCache&) = delete;
};

/// Shows a card for each hero, in order, in the `ItemGridView` "hero-card-grid__grid", and reports
/// which one the player selects.
class HeroCardGrid : public VisualElementWithEditorConfigSwitch<HeroCardGridData> {
protected:
    void Bind() override;
    void OnAttach() override;
    void OnDetach() override;

private:
    void Follow(HeroCardGridData& data);

    std::optional<HeroCardCache> _cache;
    base::Subscription _characters;
};

}  // namespace ui
