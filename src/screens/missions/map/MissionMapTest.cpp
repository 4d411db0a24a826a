#include "base/Files.h"
#include "base/TestFolder.h"
#include "heroes/roster/CharactersManager.h"
#include "localserver/PackConfig.h"
#include "localserver/missions.pb.h"
#include "missions/services/missions/game/v1/mission.pb.h"
#include "modes/fighting/FightingManager.h"
#include "screens/missions/StoriesTesting.h"
#include "screens/missions/map/MissionGridScreen.h"
#include "ui/core/messages/MissionMessages.h"
#include "ui/foundation/ShapesTesting.h"
#include "zek/assets/data/common/chunker.pb.h"

namespace ui {
namespace {

class MissionMap : public StoriesTest {
protected:
    static constexpr const char* Id = "night-market";

    MissionMap() {
        client.Server.Players.Run(client.Id, [](localserver::Player& player) {
            auto& saved = player.State<localserver::SavedMissions>();
            (*saved.mutable_completions())["harbor-lights"] = 1;  // else it is locked
        });
        LoadHeroes();
        for (const char* const hero : {"aska", "nyala", "torv", "borin"}) Give("chr", hero, 1);
        auto& heroes = client.Get<heroes::CharactersManager>();
        Await(heroes.OnLogin());
        RunUntil([&] { return heroes.Characters().size() >= 4; });
        auto team = heroes.Characters();
        std::ranges::sort(team, {}, [](const auto& hero) { return hero->TemplateID(); });
        Await(client.Get<modes::FightingManager>().StartFightMission(
            Id, modes::FightingManager::CharacterList{team.begin(), team.end()}));
    }

    void Win(const std::string& node) {
        using missions::services::missions::common::v1::RESOLVE_STATE_SUCCESS;
        Await(missions.MoveToAndStartEncounter(Id, node));
        if (Mission->Map()->GetNode(node)->Complete() == MapElementComplete::Completed) return;
        Await(missions.ResolveEncounter(Id, node, RESOLVE_STATE_SUCCESS));
    }

    const missions::MissionPtr Mission = Open(Id);

private:
    void LoadHeroes() {
        const base::TestFolder folder;
        for (const std::string name : {"characters", "inventory", "stat_types", "tags"}) {
            const auto config = base::ReadFile("content/config/" + name + ".json");
            base::WriteFile(folder / (name + ".chunk"),
                            localserver::ReadConfig(config).SerializeAsString());
        }
        client.Assets.Load(folder / "");
        client.LoadAssets();
    }
};

TEST_F(MissionMap, Looks) {
    Win("night-market-fight");
    Win("crate");
    const auto map = [this](float width) {
        Reopen(Outputs::Offscreen, width);
        auto& screen =
            Stage->Show<MissionGridScreen>(std::make_shared<MissionGridScreenData>(Mission));
        Run();
        auto& view = *screen.Q<GridMap>();
        view.SetOffset(view.Offset() - toolkit::Vector2{130, 0});
        Run(2);
        return Stage->Test.Application.ReadScreen();
    };
    EXPECT_TRUE(LooksInEachShape("screens/missions/map/testing/Map", map));
}

}  // namespace
}  // namespace ui
