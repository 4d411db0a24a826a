#pragma once

#include "screens/heroes/HeroCardData.h"
#include "ui/foundation/elements/VisualElementWithSubscriptionsOf.h"
#include "ui/widgets/specialmoves/SpecialMoveData.h"

namespace ui {

class AsyncImage;
class NotificationBadge;

/// The rim around a hero's picture, as rare as the hero.
class GridHeroCardFrame : public VisualElementWithEditorConfigSwitch<HeroCardFrameData> {
public:
    void SetCardType(HeroCardType type);
    void DeclareAttributes(toolkit::Attributes& attributes) const override;

protected:
    void Bind() override;
};

/// The hero's portrait, or on a tall card the whole pose, in the `AsyncImage` "hero-card-image",
/// inside the `GridHeroCardFrame` of "hero-card-frame". It also stands alone, as a reward.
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

/// The card of grids and teams, which follows its hero for as long as it is there: level, power,
/// health and pips. It shows "hero-card__hero" or, without a hero, "hero-card__empty".
///
/// In the first are the `HeroCardPortraitElement` of "hero-card-portrait" and the `AsyncImage`
/// "hero-card-class-icon". The document binds the texts. Where it has them, the `NotificationBadge`
/// in "hero-card__red-dot" tells that the hero is new, and "hero-card__pips" shows the pips.
class GridHeroCard : public VisualElementWithEditorConfigSwitch<HeroCardData> {
public:
    /// Adds the two that the hero has equipped.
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
    SpecialMoveCards _specialMoves;  // none, or one for each slot
    base::DisposableCollection _following;
    base::Subscription _redDot;
};

/// The same in a document that gives it the tall look.
class TallHeroCard : public GridHeroCard {};

}  // namespace ui
