/*
 * Builds a tier's row of nodes from three inputs: the authored tier, the fights in the trial's
 * state and the opponents that FightingManager derives from them. SetFights stores the inputs and
 * calls Rebuild only if they differ, and Nodes merges them into one record per fight, from which
 * Rebuild creates slots and connectors in display order. The reward's contents may arrive later,
 * so its slot listens to the reward data instead of causing a rebuild. Bind must run before
 * anything can be built; inputs set earlier are kept for it.
 */
#include "screens/trials/TrialLadder.h"

#include <algorithm>

#include "base/CompositeFormat.h"
#include "engine/device/Log.h"
#include "modes/fighting/FightingManager.h"
#include "screens/missions/map/FightEncounterNode.h"
#include "screens/missions/map/RewardAndSimpleNodes.h"
#include "toolkit/controls/Label.h"
#include "toolkit/controls/ScrollView.h"
#include "ui/core/store/GameUIManager.h"
#include "ui/core/strings/StringUtils.h"
#include "ui/core/strings/TrialsFormat.h"
#include "ui/core/strings/TrialsStrings.h"
#include "ui/foundation/cache/AsyncImage.h"
#include "ui/foundation/elements/LocalizedLabel.h"
#include "ui/foundation/elements/VisualElementExtensions.h"

namespace ui {

using modes::FightingManager;

namespace {

constexpr const char* Connector = "trial-ladder__connector";

// Only the current fight is choosable and marked as the player's place. A locked fight is
// reachable but incomplete, a won one unreachable and completed.
GridNodeElementDataPtr NodeElement(const TrialLadderNodeData& node) {
    const auto element = std::make_shared<GridNodeElementData>();
    const bool isCurrent = node.State == TrialLadderNodeState::Current;
    const bool isComplete = node.State == TrialLadderNodeState::Complete;
    element->SetID(std::to_string(node.Index));
    element->SetReachability(isCurrent    ? MapElementReachability::Choosable
                             : isComplete ? MapElementReachability::Unreachable
                                          : MapElementReachability::Reachable);
    element->SetCompleteState(isComplete ? MapElementComplete::Completed
                                         : MapElementComplete::Incomplete);
    element->SetIsHere(isCurrent);
    return element;
}

void Fill(toolkit::Element& slot, const std::string& document, const VisualElementDataPtr& data) {
    VisualElementFromTemplate(&AddInstance(slot, document))->SetDataSource(data);
}

}  // namespace

// Derives the two display properties from ClearPoints, so callers set only that; zero or less
// counts as no points.
void TrialRewardNodeData::OnSet() {
    SetHasClearPoints(ClearPoints() > 0);
    SetClearPointsText(TrialsFormat::SignedPoints(ClearPoints()));
}

void TrialRewardNode::Bind() {
    MustQ<LocalizedLabel>(*this, "trial-reward-node__label")
        .SetLocalizationKey(TrialsStrings::TierReward);
    RegisterPropertyChangeCallback("HasRewards", [this](TrialRewardNodeData& data) {
        MustQFromInstance<BrokerageList>(*this, "trial-reward-node__rewards")
            .SetDataSource(data.Rewards);
        EnableClass("trial-reward-node--no-rewards", !data.HasRewards());
    });
    RegisterPropertyChangeCallback("IsClaimed", [this](TrialRewardNodeData& data) {
        EnableClass("trial-reward-node--claimed", data.IsClaimed());
    });
    RegisterPropertyChangeCallback("HasClearPoints", [this](TrialRewardNodeData& data) {
        SetVisible(Q("trial-reward-node__points"), data.HasClearPoints());
    });
    RegisterPropertyChangeCallback("PointsIconAddressable", [this](TrialRewardNodeData& data) {
        MustQ<AsyncImage>(*this, "trial-reward-node__points-icon")
            .SetImageKey(data.PointsIconAddressable());
    });
}

void TrialLadder::Bind() {
    _nodes = &MustQ(*this, "trial-ladder__nodes");
    _centre = Schedule([this](auto) { CentreOnCurrent(); });
    // The ladder or its reward may become visible later.
    Subs.Add(_nodes->On<toolkit::GeometryEvent>([this](auto&) { _centre->ExecuteLater(0); }));
    SetNodesInteractive(_isInteractive);
    Rebuild();
}

void TrialLadder::OnDetach() { _rewardChanges.End(); }

void TrialLadder::SetNodesInteractive(bool interactive) {
    _isInteractive = interactive;
    EnableClass("trial-ladder--read-only", !interactive);
}

// The comparison matters because TrialsScreen also calls this for changes that don't concern the
// ladder, and a rebuild would replay the reveal and scroll back to the current fight. The messages
// are compared by value, the reward by pointer; changes inside the reward reach the ladder through
// the subscription in AddReward.
void TrialLadder::SetFights(const TierInfo* tier, const TrialState& state,
                            const TrialRewardNodePtr& reward) {
    const TierInfo& authored = tier ? *tier : TierInfo::default_instance();
    if (base::Equal(_fights.fights(), state.fights()) && base::Equal(_tier, authored) &&
        _reward == reward) {
        return;
    }
    *_fights.mutable_fights() = state.fights();
    _tier = authored;
    _reward = reward;
    if (_nodes) Rebuild();
}

// The longer of the two sources decides the length: a tier with fight_count 5 and a state with 3
// fights give 5 nodes, of which index 4 is the boss. The Build pointers refer into `_tier`, so the
// result must not outlive the next SetFights that replaces it.
std::vector<TrialLadderNodeData> TrialLadder::Nodes() const {
    std::vector<TrialLadderNodeData> nodes(
        std::max(_tier.fight_count(), static_cast<int32_t>(_fights.fights_size())));
    for (size_t i = 0; i < nodes.size(); ++i) {
        nodes[i].Index = static_cast<int32_t>(i);
        nodes[i].IsBoss = i + 1 == nodes.size();
        if (nodes[i].Index >= _tier.fights_size()) continue;
        const auto& authored = _tier.fights(nodes[i].Index);
        if (authored.has_main()) nodes[i].Build = &authored.main();
        if (authored.has_bench()) nodes[i].BuildBench = &authored.bench();
    }
    // Without a manager the nodes stay locked and without opponents, and show just their
    // configured builds.
    const auto* const fighting = GameUIManager::ManagerOfType<FightingManager>();
    if (!fighting) return nodes;
    for (const auto& fight : fighting->GetTrialTierOpponents(_fights)) {
        if (fight.Index < 0 || fight.Index >= static_cast<int32_t>(nodes.size())) continue;
        TrialLadderNodeData& node = nodes[fight.Index];
        node.State = fight.Won       ? TrialLadderNodeState::Complete
                     : fight.Current ? TrialLadderNodeState::Current
                                     : TrialLadderNodeState::Locked;
        for (const auto& opponent : {fight.Main, fight.Bench}) {
            if (opponent) node.Opponents.push_back(opponent);
        }
    }
    return nodes;
}

void TrialLadder::Rebuild() {
    // Clearing the row removes the slot that `_current` points to and the two elements that the
    // reward callback refers to, so all of these are reset together.
    _nodes->Clear();
    _current = nullptr;
    _rewardChanges.End();
    const auto nodes = Nodes();
    if (nodes.empty()) return;
    const auto unknown = std::ranges::count_if(
        nodes, [](const auto& node) { return node.Opponents.empty() && !node.Build; });
    if (unknown > 0) {
        engine::Log::Warning(base::CompositeFormat(
            "TrialLadder: {0} of {1} fights have neither opponents in the trial's state nor a "
            "description in its config: their nodes are empty",
            static_cast<int>(unknown), static_cast<int>(nodes.size())));
    }
    const auto start = std::make_shared<GridNodeContentElement>();
    start->NodeElement()->SetCompleteState(MapElementComplete::Completed);
    Fill(AddSlot("trial-ladder__start", "trial-ladder__node-holder--start"), "StartGridNode",
         start);
    for (const TrialLadderNodeData& node : nodes) {
        // The line to a fight is drawn as travelled once the fight is current or won: with fights
        // won, current and locked, the first two lines are.
        AddConnector(std::to_string(node.Index), node.State != TrialLadderNodeState::Locked);
        AddNode(node);
    }
    if (_reward) AddReward(nodes.back().State == TrialLadderNodeState::Complete);
    _centre->ExecuteLater(0);
    Reveal();
}

toolkit::Element& TrialLadder::AddSlot(const std::string& name, const std::string& className) {
    const auto slot = std::make_shared<Element>();
    slot->SetName(name);
    slot->AddClass("trial-ladder__node-holder");
    if (!className.empty()) slot->AddClass(className);
    _nodes->Add(slot);
    return *slot;
}

toolkit::Element& TrialLadder::AddConnector(const std::string& to, bool isTravelled) {
    const auto connector = std::make_shared<Element>(), line = std::make_shared<Element>();
    connector->SetName("trial-ladder__connector-" + to);
    connector->AddClass(Connector);
    connector->EnableClass("trial-ladder__connector--travelled", isTravelled);
    line->AddClass("trial-ladder__connector-line");
    connector->Add(line);
    _nodes->Add(connector);
    return *connector;
}

// Fills the slot by what is known. With opponents from the server, the heroes are shown; with only
// a build, a card with a question mark and the build's level is added, in the class of its rarity;
// with neither, the node stays empty, as the warning in Rebuild says.
void TrialLadder::AddNode(const TrialLadderNodeData& node) {
    Element& slot = AddSlot("trial-ladder__node-" + std::to_string(node.Index),
                            node.IsBoss ? "trial-ladder__node-holder--boss" : "");
    const auto fight = std::make_shared<FightEncounterNodeData>();
    fight->SetIsBoss(node.IsBoss);
    fight->SetBuffState(FightEncounterBuffState::None);
    const auto hero = [&node](size_t index) {
        if (index >= node.Opponents.size()) return FightEncounterNodeData::HeroPtr();
        const auto card = std::make_shared<FightNodeHeroCardData>();
        card->SetCharacter(node.Opponents[index]);
        return card;
    };
    fight->SetMainHero(hero(0));
    fight->SetBenchHero(hero(1));
    fight->SetNodeElement(NodeElement(node));
    Fill(slot, FightEncounterNodeData::TemplateKeyFor(node.IsDuo(), node.IsBoss), fight);
    if (node.Opponents.empty() && node.Build) {
        const auto unknown = std::make_shared<Element>();
        for (const std::string& name :
             {std::string("card"), "card--t" + std::to_string(node.Build->rarity()),
              std::string("trial-ladder__unknown")}) {
            unknown->AddClass(name);
        }
        const auto write = [&unknown](const char* style, const std::string& text) {
            const auto label = std::make_shared<toolkit::Label>();
            label->AddClass(style);
            label->AddClass("inked");
            label->SetText(text);
            unknown->Add(label);
        };
        write("trial-ladder__question", "?");
        write("trov-h2", StringUtils::Format(Text{"ID_COMMON_SCREENS_BASE_LVL_WITH_VALUE"},
                                             node.Build->level()));
        slot.Add(unknown);
    }
    if (node.State != TrialLadderNodeState::Current) return;
    _current = &slot;
    // The index is copied, as `node` belongs to a vector that ends with Rebuild. `_isInteractive`
    // is read at the time of the click, so SetNodesInteractive works without a rebuild.
    slot.On<toolkit::ClickEvent>([this, index = node.Index](auto&) {
            if (_isInteractive && OnNodeClicked) OnNodeClicked(index);
        })
        .Keep();
}

// Both elements are added even if the reward is still empty, and hidden until it has rewards or
// clear points. `show` runs once here for contents that are already there, then on each property
// change.
void TrialLadder::AddReward(bool isCleared) {
    Element& connector = AddConnector("reward", isCleared);
    Element& slot = AddSlot("trial-ladder__reward", "trial-ladder__node-holder--reward");
    Fill(slot, "TrialRewardNode", _reward);
    const auto show = [this, &connector, &slot] {
        SetVisible(&connector, _reward->HasAny());
        SetVisible(&slot, _reward->HasAny());
        slot.EnableClass("trial-ladder__node-holder--rewards", _reward->HasSeveral());
    };
    _rewardChanges = _reward->OnPropertyChanged([show](auto&, auto) { show(); });
    show();
}

// Each child starts a little after the one before it, and both gaps shrink by 0.005 per child down
// to 0.015. The start node begins at 0, the first connector at 0.06, the first fight at 0.10, the
// second connector at 0.15 and the second fight at 0.18.
void TrialLadder::Reveal() {
    constexpr float least = 0.015f, less = 0.005f, seconds = 0.3f;
    float at = 0, node = 0.06f, connector = 0.045f;
    const auto reveal = _reveal.Begin();
    // Applies the initial scale of 0 from the beginning, so that nodes whose turn hasn't come
    // don't show at full size.
    reveal->FillsBackwards = true;
    for (const auto& slot : _nodes->Children()) {
        // The line to a fight grows before the fight appears.
        reveal->Insert(
            at, slot->HasClass(Connector)
                    ? MarbolenTween::ScaleXFromTo(*slot, 0, 1, seconds)
                    : MarbolenTween::ScaleFromTo(*slot, seconds, 0, 1, engine::Ease::OutBack));
        at += slot->HasClass(Connector) ? connector : node;
        node = std::max(least, node - less);
        connector = std::max(least, connector - less);
    }
}

void TrialLadder::CentreOnCurrent() {
    if (!_current) return;
    auto& scroll = MustQ<toolkit::ScrollView>(*this, "trial-ladder__scroll");
    const auto& place = _current->Layout();
    const float visible = scroll.Viewport().Layout().width;
    // Puts the middle of the node in the middle of the viewport: a node at 600 with width 100 in a
    // viewport of 400 scrolls to 450. At 50 the result would be -100, so it is raised to 0.
    scroll.SetScrollOffset(
        {std::max(0.f, place.x + place.width / 2 - visible / 2), scroll.ScrollOffset().y});
}

}  // namespace ui
