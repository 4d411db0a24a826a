#pragma once

#include "screens/heroes/GridHeroCard.h"
#include "ui/foundation/elements/VisualElementExtensions.h"

namespace ui {

class AsyncImage;

/// The base of elements that add something to a hero card. The card, of the class `Card`, is in the
/// element of the document whose name is passed to the constructor.
template <class Card>
class HeroCardHolder : public VisualElementWithEditorConfigSwitch<HeroCardData> {
protected:
    explicit HeroCardHolder(const char* part) : _part(part) {}

    Card& HeldCard() { return MustQFromInstance<Card>(*this, _part); }
    bool OnDataSourceChanged(HeroCardData*) override {
        HeldCard().SetDataSource(OwnDataSource());
        return true;
    }

private:
    const char* const _part;
};

class FighterSelectHeroCard : public HeroCardHolder<GridHeroCard> {
public:
    FighterSelectHeroCard() : HeroCardHolder("fighter-select-hero-card__hero-card") {}
};

class TeamSelectHeroCard : public HeroCardHolder<GridHeroCard> {
public:
    TeamSelectHeroCard() : HeroCardHolder("team-select-hero-card__hero-card") {}
};

/// Adds the hero's health in a mission, in "mission-hero-card__health-meter-fill", and the health
/// after a heal, in "mission-hero-card__health-meter-fill-next". The optional label
/// "mission-hero-card__health-label" shows it in hit points.
class MissionHeroCard : public HeroCardHolder<GridHeroCard> {
public:
    MissionHeroCard() : HeroCardHolder("mission-hero-card__hero-card") {}

protected:
    void Bind() override;
};

/// A `MissionHeroCard` with the tall layout, which its document defines.
class MissionTallHeroCard : public MissionHeroCard {};

/// A card that can be selected for a fight. Shows "hero-card__slot-container" while it is selected.
class FighterSelectMissionHeroCard : public HeroCardHolder<MissionHeroCard> {
public:
    FighterSelectMissionHeroCard()
        : HeroCardHolder("fighter-select-mission-hero-card__hero-card") {}

protected:
    void Bind() override;
};

/// An opponent on a mission's map, in the `AsyncImage` "hero-card-image". A boss is shown in full
/// pose, the others as portraits.
class OpponentFightNodeHeroCard
    : public VisualElementWithEditorConfigSwitch<FightNodeHeroCardData> {
public:
    /// Takes effect when the element is attached next.
    void SetIsBoss(bool isBoss) { _isBoss = isBoss; }
    void DeclareAttributes(toolkit::Attributes& attributes) const override;

protected:
    void Bind() override;

private:
    bool _isBoss = false;
};

}  // namespace ui
