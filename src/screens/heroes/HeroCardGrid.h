#pragma once

#include "screens/heroes/HeroCardData.h"
#include "ui/foundation/elements/VisualElementWithSubscriptionsOf.h"

namespace ui {

/// Keeps the pictures of hero cards at hand, for as long as it lives: screens that show many have
/// one while they are attached.
class HeroCardCache {
public:
    HeroCardCache();
    ~HeroCardCache();
    HeroCardCache(const HeroCardCache&) = delete;
};

/// A card for each of the heroes, in their order, in the `ItemGridView` "hero-card-grid__grid". It
/// tells which one the player chooses.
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
