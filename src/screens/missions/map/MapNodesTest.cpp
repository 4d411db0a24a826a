#include <set>

#include "screens/ScreensTesting.h"
#include "screens/missions/map/FightEncounterNode.h"
#include "screens/missions/map/RewardAndSimpleNodes.h"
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

/// How a node stands, and whether the map is only looked at.
struct State {
    MapElementReachability Reachability;
    MapElementComplete Complete;
    bool IsPreview = false, IsHere = false, IsExit = false;
};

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

std::shared_ptr<FightEncounterNodeData> Fight(bool isDuo, FightEncounterBuffState buffs) {
    const auto fight = std::make_shared<FightEncounterNodeData>();
    fight->SetMainHero(Opponent("aska", Rarity::T4));
    if (isDuo) fight->SetBenchHero(Opponent("borin", Rarity::T2));
    fight->SetBuffState(buffs);
    return fight;
}

/// What the state has added to the classes of its document.
std::string Marks(const toolkit::Element& content) {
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

class MapNodes : public WidgetTest {
protected:
    GridNodeElementData& Show(const std::string& document, const ContentPtr& data) {
        if (Document) Document->RemoveFromHierarchy();
        Document = Test.Interface.Documents().Layout(document)->Instantiate();
        Content = VisualElementFromTemplate(Document.get());
        Content->SetDataSource(data);
        Panel.Root().Add(Document);
        Test.Application.Run(2);
        return *data->NodeElement();
    }

    toolkit::Element* Content = nullptr;
};

TEST_F(MapNodes, SayHowTheyStand) {
    const auto simple = [] { return std::make_shared<GridNodeContentElement>(); };
    const auto fight = [](FightEncounterBuffState buffs) {
        return [buffs] { return Fight(true, buffs); };
    };
    const auto plain = fight(FightEncounterBuffState::None);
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
        {"SingleOpponentFightNode", plain, {Choosable, Attempted}, "choosable"},
        {"SingleBossFightNode", plain, {Reachable, PreviouslyCompleted}, "reachable"},
        {"DuoOpponentsFightNode",
         plain,
         {Reachable, PreviouslyCompleted, true},
         "completed reachable"},
        {"DuoBossFightNode", plain, {Unreachable, Completed}, "completed unreachable"},
        {"SingleOpponentFightNode",
         fight(FightEncounterBuffState::OnlyPositive),
         {Reachable, Incomplete},
         "buffed positive-buff reachable"},
        {"SingleOpponentFightNode",
         fight(FightEncounterBuffState::OnlyNegative),
         {Reachable, Incomplete},
         "buffed negative-buff reachable"},
        {"DuoBossFightNode",
         fight(FightEncounterBuffState::Both),
         {Reachable, Incomplete},
         "buffed mixed-buff reachable"},
    };
    for (const auto& [document, make, state, marks] : cases) {
        const ContentPtr data = make();
        GridNodeElementData& node = Show(document, data);
        Set(node, {Choosable, Completed, false, true, true});  // nothing of it may stay
        Set(node, state);
        EXPECT_EQ(Marks(*Content), marks) << document;
        const auto* const shown = dynamic_cast<FightEncounterNodeData*>(data.get());
        if (!shown) continue;
        EXPECT_EQ(Content->Q<AsyncImage>("encounter-node__buff-state")->ImageKey(),
                  shown->BuffStateAddressable());
        for (const auto& hero : {shown->MainHero(), shown->BenchHero()}) {
            EXPECT_EQ(hero->IsUnreachable(), state.Reachability == Unreachable);
            EXPECT_EQ(hero->IsCompleted(), Content->HasClass("encounter-node--completed"));
        }
    }
}

}  // namespace
}  // namespace ui
