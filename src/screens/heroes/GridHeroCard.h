#pragma once

#include "screens/heroes/HeroCardData.h"
#include "ui/foundation/elements/VisualElementWithSubscriptionsOf.h"
#include "ui/widgets/specialmoves/SpecialMoveData.h"

namespace ui {

class AsyncImage;
class NotificationBadge;

/// The frame around a hero's picture, in the look of the hero's rarity.
class GridHeroCardFrame : public VisualElementWithEditorConfigSwitch<HeroCardFrameData> {
public:
    void SetCardType(HeroCardType type);
    void DeclareAttributes(toolkit::Attributes& attributes) const override;

protected:
    void Bind() override;
};

/// The hero's portrait, or on a tall card the full pose, in the `AsyncImage` "hero-card-image"
/// inside the `GridHeroCardFrame` of "hero-card-frame". It is also used alone, for rewards.
class HeroCardPortraitElement : public VisualElementWithEditorConfigSwitch<HeroCardPortraitData> {
public:
    void SetCardType(HeroCardType type);
    void DeclareAttributes(toolkit::Attributes& attributes) const override;

protected:
    void Bind() override;
    bool OnDataSourceChanged(HeroCardPortraitData* data) override;

private:
    HeroCardType _cardType = HeroCardType::Default;
};

/// The card for grids and teams. As long as it is attached, it follows its hero's level, power,
/// health and pips. It shows "hero-card__hero" or, without a hero, "hero-card__empty".
///
/// "hero-card__hero" contains the `HeroCardPortraitElement` in "hero-card-portrait" and the
/// `AsyncImage` "hero-card-class-icon". The document binds the texts. Optional elements are the
/// `NotificationBadge` in "hero-card__red-dot", which marks new heroes, and "hero-card__pips",
/// which shows the pips.
class GridHeroCard : public VisualElementWithEditorConfigSwitch<HeroCardData> {
public:
    /// If true, also shows the two special moves that the hero has equipped.
    void SetWithSpecialMoves(bool with);
    void DeclareAttributes(toolkit::Attributes& attributes) const override;

protected:
    void Bind() override;
    void OnDetach() override;
    bool OnDataSourceChanged(HeroCardData* data) override;

private:
    void Follow(const HeroCardData& data);
    void ApplyPips(const HeroCardData& data);
    void BindRedDot(const HeroCardData& data);

    Element* _pips = nullptr;
    std::vector<toolkit::ElementPtr> _pipElements;
    NotificationBadge* _badge = nullptr;
    SpecialMoveCards _specialMoves;  // empty, or one for each slot
    base::DisposableCollection _following;
    base::Subscription _redDot;
};

/// A `GridHeroCard` with the tall layout, which its document defines.
class TallHeroCard : public GridHeroCard {};

}  // namespace ui
