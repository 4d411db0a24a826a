/*
 * Checks that the nodes, gates and paths of a map show their state, partly by classes and texts
 * and partly by pictures. Helpers build data with fixed heroes and rewards, the fixture
 * instantiates a document for it, and the tests then change the state and read the elements. As
 * the state is set after the data source, this exercises the reaction to changes and not just the
 * first display. The picture tests build a scene in one function and set its states in a second.
 */
#include <set>

#include "hex/assets/maps/common/maps.pb.h"
#include "missions/assets/missions/common/mission_map.pb.h"
#include "missions/services/missions/game/v1/mission.pb.h"
#include "platform/testing/Parse.h"
#include "screens/ScreensTesting.h"
#include "screens/missions/map/FightEncounterNode.h"
#include "screens/missions/map/GridEdge.h"
#include "screens/missions/map/GridGate.h"
#include "screens/missions/map/GridNode.h"
#include "screens/missions/map/RewardAndSimpleNodes.h"
#include "toolkit/controls/Documents.h"
#include "toolkit/controls/Label.h"
#include "ui/foundation/cache/AsyncImage.h"
#include "ui/foundation/elements/VisualElementExtensions.h"
#include "ui/widgets/PicturesTesting.h"
#include "ui/widgets/WidgetTesting.h"
#include "ui/widgets/heroes/HeroTesting.h"

namespace ui {
namespace {

using enum MapElementComplete;
using enum MapElementReachability;
using ContentPtr = std::shared_ptr<GridNodeContentElement>;

/// The state of a node, and whether the map is a preview.
struct State {
    MapElementReachability Reachability;
    MapElementComplete Complete;
    // The tables fill this struct by position: {Reachable, Completed, true} is a preview, a fourth
    // value is IsHere and a fifth IsExit.
    bool IsPreview = false, IsHere = false, IsExit = false;
};

// Writes all five fields, so flags that the given state leaves out return to false instead of
// keeping an earlier value.
void Set(GridNodeElementData& node, const State& state) {
    node.SetReachability(state.Reachability);
    node.SetCompleteState(state.Complete);
    node.SetIsPreview(state.IsPreview);
    node.SetIsHere(state.IsHere);
    node.SetIsExit(state.IsExit);
}

std::shared_ptr<FightNodeHeroCardData> Opponent(const char* hero, Rarity rarity) {
    const auto card = std::make_shared<FightNodeHeroCardData>();
    card->SetCharacter(MakeHero(hero, rarity));
    return card;
}

std::shared_ptr<FightEncounterNodeData> Fight(bool isDuo, bool isBoss,
                                              FightEncounterBuffState buffs) {
    const auto fight = std::make_shared<FightEncounterNodeData>();
    fight->SetIsBoss(isBoss);
    fight->SetMainHero(Opponent("aska", Rarity::T4));
    // The bench hero is set for duos alone, and the tests take its presence as the sign of a duo.
    if (isDuo) fight->SetBenchHero(Opponent("borin", Rarity::T2));
    fight->SetBuffState(buffs);
    return fight;
}

// The quantity goes in twice, to the card and to the entry behind its presentation; the icon goes
// to the entry alone.
BrokerageItemCardDataPtr Reward(const std::string& icon, int quantity) {
    const auto card = std::make_shared<BrokerageItemCardData>();
    card->SetQuantity(quantity);
    card->SetTemplateKey("MapNodeBrokeragePresentation");
    card->TemplateData = std::make_shared<StandardBrokeragePresentationData>(
        std::make_shared<economy::StandardPresentationEntry>(nullptr, icon, quantity));
    return card;
}

// Claimed rewards are expressed by selecting both cards. A bundle node then shows
// "previously-completed" even while its state is Incomplete.
std::shared_ptr<BrokerageGridNodeData> Rewards(bool isClaimed = false, bool isPremium = false) {
    const auto rewards = std::make_shared<BrokerageGridNodeData>();
    rewards->SetPrimary(Reward("icon-chest", 25'000));
    rewards->SetSecondary(Reward("icon-energy", 10));
    for (const auto& card : {rewards->Primary(), rewards->Secondary()}) {
        card->SetIsItemSelected(isClaimed);
    }
    rewards->SetIsPremium(isPremium);
    return rewards;
}

std::shared_ptr<IconGridNodeData> Icon(const std::string& icon) {
    const auto data = std::make_shared<IconGridNodeData>();
    data->SetIcon(icon);
    return data;
}

/// Returns the suffixes of the classes that depend on the node's state.
std::string Marks(const toolkit::Element& content) {
    // The set sorts the marks and merges a suffix found under both prefixes, so the result doesn't
    // depend on the order of the classes. Expected texts must list their marks alphabetically.
    std::set<std::string> marks;
    for (const toolkit::Atom name : content.Classes()) {
        std::string text(name.Text());
        if (text.starts_with("encounter-node--") || text.starts_with("grid-node--")) {
            marks.insert(text.substr(text.find("--") + 2));
        }
    }
    std::string all;
    for (const std::string& mark : marks) all += (all.empty() ? "" : " ") + mark;
    return all;
}

// Holds one document at a time. Content points into Document, so each call of Show replaces it,
// and pointers into the earlier document mustn't be used afterwards.
class MapNodes : public WidgetTest {
protected:
    void Show(const std::string& document, const VisualElementDataPtr& data) {
        if (Document) Document->RemoveFromHierarchy();
        Document = Test.Interface.Documents().Layout(document)->Instantiate();
        Content = VisualElementFromTemplate(Document.get());
        Content->SetDataSource(data);
        Panel.Root().Add(Document);
        Test.Application.Run(2);
    }

    toolkit::Element* Content = nullptr;
};

// Each case names a document, a factory for its data, a state and the marks expected. The kinds of
// nodes differ: PreviouslyCompleted in a preview marks a fight as "completed" but a ChoiceGridNode
// as "previously-completed", and a Completed IconGridNode shows just "choosable".
TEST_F(MapNodes, HaveAClassForEachState) {
    const auto simple = [] { return std::make_shared<GridNodeContentElement>(); };
    const auto fight = [](bool isDuo, bool isBoss,
                          FightEncounterBuffState buffs = FightEncounterBuffState::None) {
        // Captures copies, because the factory runs in the loop below, after this outer lambda has
        // returned.
        return [=] { return Fight(isDuo, isBoss, buffs); };
    };
    const auto rewards = [](bool isClaimed = false, bool isPremium = false) {
        return [=] { return Rewards(isClaimed, isPremium); };
    };
    const struct {
        const char* Document;
        std::function<ContentPtr()> Data;
        State Now;
        const char* Marks;
    } cases[] = {
        {"StartGridNode", simple, {Unreachable, Completed}, "completed unreachable"},
        {"StartGridNode", simple, {Choosable, Attempted, false, true}, "choosable is-here"},
        {"StartGridNode", simple, {Reachable, PreviouslyCompleted}, "reachable"},
        {"ChoiceGridNode", simple, {Reachable, Completed, true}, "previously-completed reachable"},
        {"ChoiceGridNode",
         simple,
         {Reachable, PreviouslyCompleted, true, false, true},
         "is-exit previously-completed reachable"},
        {"SingleOpponentFightNode", fight(false, false), {Choosable, Attempted}, "choosable"},
        {"SingleBossFightNode", fight(false, true), {Reachable, PreviouslyCompleted}, "reachable"},
        {"DuoOpponentsFightNode",
         fight(true, false),
         {Reachable, PreviouslyCompleted, true},
         "completed reachable"},
        {"DuoBossFightNode", fight(true, true), {Unreachable, Completed}, "completed unreachable"},
        {"SingleOpponentFightNode",
         fight(false, false, FightEncounterBuffState::OnlyPositive),
         {Reachable, Incomplete},
         "buffed positive-buff reachable"},
        {"SingleOpponentFightNode",
         fight(false, false, FightEncounterBuffState::OnlyNegative),
         {Reachable, Incomplete},
         "buffed negative-buff reachable"},
        {"DuoBossFightNode",
         fight(true, true, FightEncounterBuffState::Both),
         {Reachable, Incomplete},
         "buffed mixed-buff reachable"},
        {"IconGridNode", [] { return Icon("icon-chest"); }, {Choosable, Completed}, "choosable"},
        {"BrokerageGridSingleNode", rewards(), {Choosable, Completed}, "choosable completed"},
        {"BrokerageGridSingleNode", rewards(), {Reachable, PreviouslyCompleted}, "reachable"},
        {"BrokerageGridPairNode",
         rewards(),
         {Reachable, Completed, true},
         "previously-completed reachable"},
        {"BrokerageGridBundleNode",
         rewards(true, true),
         {Reachable, Incomplete},
         "premium previously-completed reachable"},
    };
    for (const auto& [document, make, state, marks] : cases) {
        const ContentPtr data = make();
        Show(document, data);
        GridNodeElementData& node = *data->NodeElement();
        Set(node, {Choosable, Completed, false, true, true});  // must leave no trace
        Set(node, state);
        // Compares the whole set of marks, so an "is-exit" left over from the first state fails
        // just like a missing mark.
        EXPECT_EQ(Marks(*Content), marks) << document;
        const auto* const shown = dynamic_cast<FightEncounterNodeData*>(data.get());
        if (!shown) continue;
        // Checks the opposite direction, from data to document: a bench hero and a boss together
        // have to give "DuoBossFightNode".
        EXPECT_EQ(
            FightEncounterNodeData::TemplateKeyFor(shown->BenchHero() != nullptr, shown->IsBoss()),
            std::string(document));
        EXPECT_EQ(Content->Q<AsyncImage>("encounter-node__buff-state")->ImageKey(),
                  shown->BuffStateAddressable());
        for (const auto& hero : {shown->MainHero(), shown->BenchHero()}) {
            if (!hero) continue;
            // The hero cards must agree with their node. Completion is compared with the class and
            // not with the raw state, because PreviouslyCompleted counts as completed in a preview
            // only.
            EXPECT_EQ(hero->IsUnreachable(), state.Reachability == Unreachable);
            EXPECT_EQ(hero->IsCompleted(), Content->HasClass("encounter-node--completed"));
        }
    }
}

// The Rewards helper doesn't touch SuppressDetailsModal, so the flag has to come from the node's
// data or its element.
TEST_F(MapNodes, RewardsOpenNoDetails) {
    const auto rewards = Rewards();
    Show("BrokerageGridPairNode", rewards);
    EXPECT_TRUE(rewards->Primary()->SuppressDetailsModal);
    EXPECT_TRUE(rewards->Secondary()->SuppressDetailsModal);
    // The first quantity label found shows the 10 of the secondary reward. The 25'000 of the
    // primary one is checked on its data, where it is shortened.
    EXPECT_EQ(Content->Q<toolkit::Label>("brokerage-item-card__quantity")->Text(), "10");
    EXPECT_EQ(rewards->Primary()->QuantityLabel(), "25K");
}

TEST_F(MapNodes, GatesListTheRequiredHeroTags) {
    const auto gate = std::make_shared<CharacterTagGridGateData>();
    Show("CharacterTagGridGate", gate);
    // The second list is shorter than the first, so a label kept from "TWO STARS" would show up in
    // the comparison.
    for (const std::vector<std::string>& lines :
         {std::vector<std::string>{"MIGHT", "TWO STARS"}, {"MIND"}}) {
        gate->SetRestrictions(lines);
        std::vector<std::string> shown;
        for (const auto* const label : Content->All<toolkit::Label>()) {
            shown.push_back(label->Text());
        }
        EXPECT_EQ(shown, lines);
    }
}

// Drives the display through mission objects instead of setting states by hand: one node, and one
// edge that depends on a gate. Mission states are written as protobuf text.
TEST_F(MapNodes, NodesAndPathsFollowTheirMission) {
    using missions::StateLists;
    const auto asset = std::make_shared<missions::NodeWithState::Asset>();
    asset->set_i_d("pier");
    const auto live = std::make_shared<missions::NodeWithState>(
        "m", asset, missions::NodeWithState::WithEncounter, true);
    const auto gateAsset = std::make_shared<missions::GateAsset>();
    gateAsset->set_i_d("gate");
    const auto gate = std::make_shared<missions::GateWithState>(
        "m", gateAsset, missions::GateWithState::ConditionList());
    const auto way = std::make_shared<missions::EdgeWithState::Asset>();
    way->set_i_d("way");
    const auto edge = std::make_shared<missions::EdgeWithState>(way, gate);
    const auto tell = [&](const std::string& text) {
        // Each text is a complete state, not an addition to the last one. The second no longer
        // lists the node as choosable, and so it becomes unreachable.
        const StateLists state(
            std::make_shared<const missions::MissionState>(platform::Parse<missions::MissionState>(
                "progress_state: PROGRESS_STATE_STARTED " + text)));
        // All three take in the new state before the first is published, so that listeners don't
        // meet a new node beside an old gate.
        live->OnState(state, true);
        edge->OnState(state);
        gate->OnState(state);
        live->Publish();
        edge->Publish();
        gate->Publish();
    };

    const auto node = std::make_shared<GridNodeData>();
    node->SetTemplateData(std::make_shared<GridNodeContentElement>());
    node->TemplateData()->NodeElement()->SetNode(live);
    node->SetTemplateKey("ChoiceGridNode");
    Show("GridNode", node);
    Test.Application.Run(2);
    const GridEdgeData path(edge);

    tell("choosable_nodes: 'pier' reachable_edges: 'way'");
    // The marks are on the content inside the overlay. This reference stays valid for the second
    // check, since only a change of TemplateKey rebuilds the overlay.
    auto& content = *Content->Q<SimpleGridNode>();
    EXPECT_EQ(Marks(content), "choosable is-exit is-here");
    EXPECT_TRUE(Content->Q("grid-node-frame__here")->HasClass("here-pin-animate-in"));
    EXPECT_FALSE(Content->Q("grid-node-frame__exit")->HasClass("hidden"));
    EXPECT_EQ(path.State(), GridEdgeState::Locked);
    tell("completed_nodes: 'pier' gate_states {gate_i_d: 'gate' opened: true}");
    EXPECT_EQ(Marks(content), "completed is-exit is-here unreachable");
    // The open gate is enough: the edge is unlocked although this state doesn't list it as
    // reachable any more.
    EXPECT_EQ(path.State(), GridEdgeState::Unlocked);
}

// Class and image follow from reachability, completion, preview and gate together. An unreachable
// path that is Completed is "travelled", but "previously-travelled" in a preview; the same path as
// a gate in a preview is "unlocked". Gates have the slash image in all three of their cases.
TEST_F(MapNodes, PathsShowTheStateOfTheirNodes) {
    const struct {
        State Now;
        bool IsGate;
        const char *ClassName, *Image;
    } cases[] = {
        {{Choosable, PreviouslyCompleted}, false, "choice", "node_path_soft"},
        {{Reachable, Attempted}, false, "reachable", "node_path_dashed"},
        {{Reachable, PreviouslyCompleted}, false, "previously-travelled", "node_path_solid"},
        {{Unreachable, Incomplete}, false, "unreachable", "node_path_dashed"},
        {{Unreachable, PreviouslyCompleted},
         false,
         "unreachable-previously-travelled",
         "node_path_solid"},
        {{Unreachable, Completed}, false, "travelled", "node_path_soft"},
        {{Unreachable, Completed, true}, false, "previously-travelled", "node_path_solid"},
        {{Unreachable, PreviouslyCompleted}, true, "unreachable-locked", "node_path_slash"},
        {{Choosable, Incomplete}, true, "locked", "node_path_slash"},
        {{Unreachable, Completed, true}, true, "unlocked", "node_path_slash"},
    };
    // One element goes through all cases in turn, so each case also has to undo the one before.
    const auto path = std::make_shared<GridEdgeData>();
    Show("GridEdge", path);
    const auto& strip = *Content->Q("grid-edge__transform");
    for (const auto& [state, isGate, className, image] : cases) {
        path->SetIsGate(isGate);
        path->SetReachability(state.Reachability);
        path->SetCompleteState(state.Complete);
        path->SetIsPreview(state.IsPreview);
        EXPECT_TRUE(strip.HasClass(std::string("grid-edge--") + className)) << className;
        // The strip has the state's class and one other; a class left from the previous case would
        // make three.
        EXPECT_EQ(strip.Classes().size(), 2u) << className;
        EXPECT_EQ(Content->Q<AsyncImage>()->ImageKey(), image) << className;
    }
    // Paths keep 8 units away from both ends: from x = 0 to 100 the strip starts at 8 and is 100 -
    // 2 * 8 = 84 long. For the vertical path the inset moves to Top and the strip is rotated by 90
    // degrees. Equal ends give a length of 0, not a negative one, and no inset.
    const struct {
        toolkit::Vector2 From, To;
        float Left, Top, Width, Degrees;
    } places[] = {{{0, 0}, {100, 0}, 8, 0, 84, 0},
                  {{10, 0}, {10, 100}, 10, 8, 84, 90},
                  {{5, 5}, {5, 5}, 5, 5, 0, 0}};
    for (const auto& [from, to, left, top, width, degrees] : places) {
        path->SetStart(from);
        path->SetEnd(to);
        // The new ends reach the layout only when the application runs, so this has to come before
        // the values are read.
        Test.Application.Run(2);
        EXPECT_FLOAT_EQ(Document->Layout().x, left);
        EXPECT_FLOAT_EQ(Document->Layout().y, top);
        EXPECT_FLOAT_EQ(strip.Layout().width, width);
        EXPECT_FLOAT_EQ(strip.TransformRotation().z, degrees);
    }
}

// Draws a table with a row for each of the five states and a column for each of the ten kinds of
// content, 50 nodes in all.
TEST(MapNodesPictures, InAllStates) {
    using enum FightEncounterBuffState;
    const std::pair<const char*, std::function<GridNodeData::ContentPtr()>> kinds[] = {
        {"StartGridNode", [] { return std::make_shared<GridNodeContentElement>(); }},
        {"ChoiceGridNode", [] { return std::make_shared<GridNodeContentElement>(); }},
        {"IconGridNode", [] { return Icon("icon-chest"); }},
        {"BrokerageGridSingleNode", [] { return Rewards(); }},
        {"BrokerageGridPairNode", [] { return Rewards(false, true); }},
        {"BrokerageGridBundleNode", [] { return Rewards(true); }},
        {"SingleOpponentFightNode", [] { return Fight(false, false, OnlyPositive); }},
        {"DuoOpponentsFightNode", [] { return Fight(true, false, OnlyNegative); }},
        {"SingleBossFightNode", [] { return Fight(false, true, Both); }},
        {"DuoBossFightNode", [] { return Fight(true, true, None); }}};
    const State states[] = {{Reachable, Incomplete, false, false, true},
                            {Choosable, Incomplete},
                            {Unreachable, Incomplete},
                            {Reachable, Completed, false, true},
                            {Reachable, PreviouslyCompleted, true}};
    // Pairs the state object of each node with the state it is to get. The first function below
    // fills the list and the second reads it, so their order matters.
    std::vector<std::pair<GridNodeElementDataPtr, State>> nodes;
    const auto add = [&](toolkit::Element& all) {
        nodes.clear();
        for (const State& state : states) {
            const auto row = std::make_shared<toolkit::Element>();
            row->AddClass("row");
            row->InlineStyle().SetHeight(toolkit::Length(114));
            all.Q("nodes")->Add(row);
            for (const auto& [document, make] : kinds) {
                const auto node = std::make_shared<GridNodeData>();
                node->SetTemplateData(make());
                node->SetTemplateKey(document);
                AddInstance<GridNode>(*row).SetDataSource(node);
                nodes.emplace_back(node->TemplateData()->NodeElement(), state);
            }
        }
    };
    const auto tell = [&](toolkit::Element&) {
        // Applied once the whole table stands, because a choosable node's glow and the player's
        // pin start endless animations.
        for (const auto& [node, state] : nodes) Set(*node, state);
    };
    EXPECT_TRUE(LooksAsItShould("screens/missions/map", "Nodes", add, 1, tell));
}

TEST(MapNodesPictures, WithAllPaths) {
    // These centers place the nodes and also serve as the ends of the paths, so moving one takes
    // its paths along.
    const toolkit::Vector2 start{80, 230}, crate{290, 230}, twins{400, 60}, alley{400, 400},
        cellar{500, 230}, stall{610, 60}, cards{610, 400}, vault{720, 230};
    const struct {
        toolkit::Vector2 At;
        const char* Document;
        State Now;
    } nodes[] = {{start, "StartGridNode", {Unreachable, Completed}},
                 {crate, "BrokerageGridSingleNode", {Unreachable, Completed, false, true}},
                 {twins, "DuoOpponentsFightNode", {Choosable, Incomplete}},
                 {alley, "SingleOpponentFightNode", {Choosable, Incomplete}},
                 {cellar, "IconGridNode", {Unreachable, Incomplete}},
                 {stall, "BrokerageGridPairNode", {Reachable, Incomplete}},
                 {cards, "ChoiceGridNode", {Reachable, Incomplete}},
                 {vault, "SingleBossFightNode", {Reachable, Incomplete, false, false, true}}};
    // A path's state is chosen independently of its nodes: the one from stall to vault is
    // Completed although stall itself is Incomplete.
    const struct {
        toolkit::Vector2 From, To;
        State Now;
        bool IsGate = false;
    } paths[] = {{start, crate, {Unreachable, Completed}},
                 {crate, twins, {Choosable, Incomplete}},
                 {crate, alley, {Choosable, Incomplete}},
                 {crate, cellar, {Reachable, Incomplete}, true},
                 {cellar, vault, {Unreachable, Incomplete}},
                 {twins, stall, {Reachable, Incomplete}},
                 {alley, cards, {Reachable, PreviouslyCompleted}},
                 {stall, vault, {Unreachable, Completed}, true},
                 {cards, vault, {Unreachable, PreviouslyCompleted}}};
    std::vector<std::function<void()>> states;  // set last, because they start animations
    const auto add = [&](toolkit::Element& all) {
        states.clear();
        for (const auto& [from, to, now, isGate] : paths) {
            const auto path = std::make_shared<GridEdgeData>();
            path->SetStart(from);
            path->SetEnd(to);
            path->SetIsGate(isGate);
            // The captured state refers to the table's entry, because the loop binds by reference,
            // and the table outlives these functions. The preview flag isn't set, as no path here
            // uses it.
            states.push_back([path, &state = now] {
                path->SetReachability(state.Reachability);
                path->SetCompleteState(state.Complete);
            });
            AddInstance<GridEdge>(all).SetDataSource(path);
        }
        for (const auto& [at, document, now] : nodes) {
            const auto node = std::make_shared<GridNodeData>();
            const std::string key = document;
            // Derives the data from the document's name: "DuoOpponentsFightNode" gives a duo
            // without a boss, "SingleBossFightNode" the reverse. The last branch yields the base
            // type, to which the others convert.
            node->SetTemplateData(key.ends_with("FightNode")
                                      ? Fight(key.starts_with("Duo"), key.find("Boss") != key.npos,
                                              FightEncounterBuffState::None)
                                  : key.starts_with("Brokerage") ? Rewards()
                                  : key.starts_with("Icon")
                                      ? Icon("icon-chest")
                                      : std::make_shared<GridNodeContentElement>());
            node->SetTemplateKey(key);
            // The outer instance is kept because it is the part to be positioned; the GridNode
            // that takes the data is inside it.
            toolkit::Element& instance = AddInstance(all, "GridNode");
            instance.Q<GridNode>()->SetDataSource(node);
            AbsoluteCenteredAt(instance, at.x, at.y);
            states.push_back(
                [node, &state = now] { Set(*node->TemplateData()->NodeElement(), state); });
        }
    };
    // Runs what the other function has stored, paths first and then nodes, when the map is
    // complete.
    const auto tell = [&](toolkit::Element&) {
        for (const auto& begin : states) begin();
    };
    EXPECT_TRUE(LooksAsItShould("screens/missions/map", "Paths", add, 1, tell));
}

}  // namespace
}  // namespace ui
