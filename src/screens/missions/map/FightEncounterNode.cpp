/*
 * Shows a fight as a map node with hero cards and a badge for buffs. The data chooses the document
 * and the badge, and the element reacts to each property on its own. Whatever comes from the node
 * itself, its reachability and completion, passes through `ShowNode` to the element and on to the
 * heroes.
 */
#include "screens/missions/map/FightEncounterNode.h"

#include "ui/foundation/cache/AsyncImage.h"
#include "ui/foundation/elements/VisualElementExtensions.h"

namespace ui {

namespace {

// `None` has no row: a search for it finds no badge, and none of the classes matches it.
constexpr struct {
    FightEncounterBuffState State;
    const char *Badge, *ClassName;
} Buffs[] = {
    {FightEncounterBuffState::OnlyPositive, "map_buff_badge", "encounter-node--positive-buff"},
    {FightEncounterBuffState::OnlyNegative, "map_debuff_badge", "encounter-node--negative-buff"},
    {FightEncounterBuffState::Both, "map_mixedbuff_badge", "encounter-node--mixed-buff"}};

}  // namespace

const char* FightEncounterNodeData::TemplateKeyFor(bool isDuo, bool isBoss) {
    if (isBoss) return isDuo ? "DuoBossFightNode" : "SingleBossFightNode";
    return isDuo ? "DuoOpponentsFightNode" : "SingleOpponentFightNode";
}

std::string FightEncounterNodeData::BuffStateAddressable() const {
    for (const auto& buffs : Buffs) {
        if (buffs.State == BuffState()) return buffs.Badge;
    }
    return "";
}

void FightEncounterNode::Bind() {
    auto& badge = MustQ<AsyncImage>(*this, "encounter-node__buff-state");
    RegisterPropertyChangeCallback("BuffState", [this, &badge](FightEncounterNodeData& data) {
        badge.SetImageKey(data.BuffStateAddressable());
        EnableClass("encounter-node--buffed", data.BuffState() != FightEncounterBuffState::None);
        // Goes through all rows to remove the former state's class as well. From `OnlyPositive` to
        // `Both`, the first class goes off and the third goes on.
        for (const auto& buffs : Buffs) {
            EnableClass(buffs.ClassName, buffs.State == data.BuffState());
        }
    });
    const auto follow = [this](const char* property, const char* part, auto hero) {
        // Null if the document lacks this part, as one for a single opponent may. The badge, in
        // contrast, is required.
        auto* const card = Q<OpponentFightNodeHeroCard>(part);
        RegisterPropertyChangeCallback(property, [this, card, hero](FightEncounterNodeData& data) {
            if (card) card->SetDataSource((data.*hero)());
            // A newly set hero doesn't have the node's flags yet, so they are applied again.
            ShowNode(data, *data.NodeElement());
        });
    };
    follow("MainHero", "encounter-node__main-hero", &FightEncounterNodeData::MainHero);
    follow("BenchHero", "encounter-node__bench-hero", &FightEncounterNodeData::BenchHero);
    GridNodeBase::Bind();
}

void FightEncounterNode::ShowNode(FightEncounterNodeData& data, const GridNodeElementData& node) {
    // Completion in an earlier run counts only in the preview. During a run such a node still
    // looks open until it is completed again.
    const bool isCompleted =
        node.CompleteState() == MapElementComplete::Completed ||
        (node.CompleteState() == MapElementComplete::PreviouslyCompleted && node.IsPreview());
    ShowReachability("encounter-node--", node.Reachability());
    EnableClass("encounter-node--completed", isCompleted);
    for (const auto& hero : {data.MainHero(), data.BenchHero()}) {
        if (!hero) continue;
        hero->SetIsUnreachable(node.Reachability() == MapElementReachability::Unreachable);
        hero->SetIsCompleted(isCompleted);
    }
}

}  // namespace ui
