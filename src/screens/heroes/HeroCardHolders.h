#pragma once

#include "screens/heroes/GridHeroCard.h"
#include "ui/foundation/elements/VisualElementExtensions.h"

namespace ui {

class AsyncImage;

/// What a screen puts around a card of the class `Card`, which its document has in the part of that
/// name.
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

/// With the health that a mission has left the hero, in "mission-hero-card__health-meter-fill", and
/// what a heal would bring, in "mission-hero-card__health-meter-fill-next"; where the document has
/// the label "mission-hero-card__health-label", in hit points too.
class MissionHeroCard : public HeroCardHolder<GridHeroCard> {
public:
    MissionHeroCard() : HeroCardHolder("mission-hero-card__hero-card") {}

protected:
    void Bind() override;
};

/// The same in a document that gives it the tall look.
class MissionTallHeroCard : public MissionHeroCard {};

/// One that can be chosen for a fight; "hero-card__slot-container" is there once it is.
class FighterSelectMissionHeroCard : public HeroCardHolder<MissionHeroCard> {
public:
    FighterSelectMissionHeroCard()
        : HeroCardHolder("fighter-select-mission-hero-card__hero-card") {}

protected:
    void Bind() override;
};

/// The `AsyncImage` "hero-card-image" of an opponent on a mission's map: a boss is seen as a whole.
class OpponentFightNodeHeroCard
    : public VisualElementWithEditorConfigSwitch<FightNodeHeroCardData> {
public:
    /// As of the next attach.
    void SetIsBoss(bool isBoss) { _isBoss = isBoss; }
    void DeclareAttributes(toolkit::Attributes& attributes) const override;

protected:
    void Bind() override;

private:
    bool _isBoss = false;
};

}  // namespace ui
