#pragma once

#include "screens/heroes/HeroCardHolders.h"
#include "screens/missions/map/GridNodeBase.h"

namespace ui {

/// What a fight's buffs do to the player's team.
enum class FightEncounterBuffState : int32_t { OnlyPositive, OnlyNegative, Both, None };

class FightEncounterNodeData : public GridNodeContentElement {
public:
    using HeroPtr = std::shared_ptr<FightNodeHeroCardData>;

    /// The layout document for such a fight.
    static const char* TemplateKeyFor(bool isDuo, bool isBoss);
    /// The badge's image key; empty for no buffs.
    std::string BuffStateAddressable() const;

    UI_PROP(HeroPtr, MainHero)
    UI_PROP(HeroPtr, BenchHero)  ///< none for a single opponent
    UI_PROP(bool, IsBoss, false)
    UI_PROP(FightEncounterBuffState, BuffState)
};

/// A fight on the map: those who wait there, in "encounter-node__main-hero" and, where the document
/// has it, "encounter-node__bench-hero", and a badge for its buffs.
class FightEncounterNode : public GridNodeBase<FightEncounterNodeData> {
protected:
    void Bind() override;
    void ShowNode(FightEncounterNodeData& data, const GridNodeElementData& node) override;
};

}  // namespace ui
