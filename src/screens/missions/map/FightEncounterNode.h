#pragma once

#include "screens/heroes/HeroCardHolders.h"
#include "screens/missions/map/GridNodeBase.h"

namespace ui {

/// How a fight's buffs affect the player's team.
enum class FightEncounterBuffState : int32_t { OnlyPositive, OnlyNegative, Both, None };

class FightEncounterNodeData : public GridNodeContentElement {
public:
    using HeroPtr = std::shared_ptr<FightNodeHeroCardData>;

    /// Returns the layout document for this kind of fight.
    static const char* TemplateKeyFor(bool isDuo, bool isBoss);
    /// Returns the badge's image key, or an empty string if there are no buffs.
    std::string BuffStateAddressable() const;

    UI_PROP(HeroPtr, MainHero)
    UI_PROP(HeroPtr, BenchHero)  ///< null for a single opponent
    UI_PROP(bool, IsBoss, false)
    UI_PROP(FightEncounterBuffState, BuffState)
};

/// A fight on the map. Shows the opponents in "encounter-node__main-hero" and, if the document has
/// it, "encounter-node__bench-hero", and a badge for buffs.
class FightEncounterNode : public GridNodeBase<FightEncounterNodeData> {
protected:
    void Bind() override;
    void ShowNode(FightEncounterNodeData& data, const GridNodeElementData& node) override;
};

}  // namespace ui
