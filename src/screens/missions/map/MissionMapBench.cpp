/*
 * Measures how the cost of opening a mission's map, and of one step on it, grows with the number
 * of nodes. LongMap builds a mission whose nodes form a chain, shows the real screen on a panel
 * and draws frames by hand. Each benchmark compares the median time with 200 nodes to that with
 * 20.
 */
#include "base/Bench.h"
#include "base/MainThread.h"
#include "missions/assets/missions/common/mission_map.pb.h"
#include "missions/services/missions/game/v1/mission.pb.h"
#include "screens/missions/StoriesTesting.h"
#include "screens/missions/map/MissionGridScreen.h"
#include "toolkit/controls/Documents.h"
#include "toolkit/core/Panel.h"

using namespace ui;
using missions::services::missions::game::v1::PROGRESS_STATE_STARTED;

namespace {

/// A map that the player crosses from one end to the other.
class LongMap : public StoriesTest {
public:
    explicit LongMap(int nodes) : _nodes(nodes) {
        missions::Mission mission;
        mission.set_i_d("long");
        auto& map = *mission.mutable_mission_map();
        map.set_width(40);
        map.set_height(40);
        map.set_size(65);
        for (int i = 0; i < nodes; ++i) {
            const std::string id = std::to_string(i);
            auto& node = *map.add_nodes();
            node.set_i_d(id);
            // Fills rows of 20 nodes, two cells apart. Node 25 gets column 25 % 20 * 2 = 10 and
            // row 25 / 20 * 2 = 2. With 200 nodes the last is at column 38 and row 18, inside the
            // 40 by 40 map.
            node.mutable_at()->set_col(i % 20 * 2);
            node.mutable_at()->set_row(i / 20 * 2);
            auto& encounter = *mission.add_encounters();
            encounter.set_i_d(id);
            encounter.set_node_i_d(id);
            encounter.set_encounter_type("unknown");
            // The first node has no predecessor, so n nodes get n - 1 edges.
            if (i == 0) continue;
            auto& edge = *map.add_edges();
            edge.set_i_d("to " + id);
            edge.set_src(std::to_string(i - 1));
            edge.set_dst(id);
        }
        client.Assets.Put("missions", "mission/long", mission);
        client.LoadAssets();
        _mission = Open("long");
        // Puts the player on the first node of a started mission, since the screen treats one that
        // is neither started nor complete as ended.
        Step(0);
        _panel.SetPixels({1280, 720});
    }

    double SecondsToOpen() {
        return base::MedianSeconds(20, [&] {
            const auto screen = Show();
            // Part of the measured time, but needed so that screens don't pile up from one sample
            // to the next.
            screen->RemoveFromHierarchy();
        });
    }
    double SecondsOfAStep() {
        const auto screen = Show();
        int step = 0;
        const double seconds = base::MedianSeconds(200, [&] {
            // Begins at node 1, as the player is already at 0, and wraps around: with 20 nodes,
            // the 20th step leads back to node 0.
            Step(++step % _nodes);
            Draw();
        });
        screen->RemoveFromHierarchy();
        return seconds;
    }

private:
    // Required by the test base class. The benchmarks create the fixture themselves and never run
    // it as a test.
    void TestBody() override {}

    void Step(int to) {
        missions::MissionState state;
        state.set_mission_i_d("long");
        state.set_progress_state(PROGRESS_STATE_STARTED);
        state.set_current_node(std::to_string(to));
        // Every node before the current one is completed: for node 3 these are 0, 1 and 2.
        for (int i = 0; i < to; ++i) state.add_completed_nodes(std::to_string(i));
        state.add_choosable_nodes(std::to_string(to));
        missions.ApplyStateToMission(state);
    }
    toolkit::ElementPtr Show() {
        auto screen = UserInterface::Current().Documents().Instantiate("MissionGridScreen");
        screen->AddClass("layer");
        screen->Q<ScreenBase>()->Setup("MissionGridScreen",
                                       std::make_shared<MissionGridScreenData>(_mission), false);
        _panel.Root().Add(screen);
        while (std::ssize(screen->All<GridNode>()) < _nodes) Draw();
        // One more frame, in case the last nodes were added too late in the previous one to be
        // laid out and painted.
        Draw();
        return screen;
    }
    void Draw() {
        base::MainThread::RunFrame();
        // Time advances by a fixed amount, however long the frame took to compute.
        _panel.Tick(0.016f);
        _panel.Paint();
    }

    const int _nodes;
    missions::MissionPtr _mission;
    toolkit::Panel& _panel = UserInterface::Current().PanelOf({});
};

void AMapOf200NodesAgainst20(benchmark::State& state, double (LongMap::*seconds)()) {
    double few = 0, many = 0;
    for (auto _ : state) {
        // Each map is a temporary, so the small one is gone before the large one is built.
        few = (LongMap(20).*seconds)();
        many = (LongMap(200).*seconds)();
    }
    state.counters["ms_with_20"] = few * 1e3;
    // With ten times the nodes, linear growth gives a ratio of about 10 and quadratic growth about
    // 100.
    base::Goal(state, many / few, 15);
}

}  // namespace

// One iteration is enough, as the measuring functions already take a median of many samples.
BENCHMARK_CAPTURE(AMapOf200NodesAgainst20, Opens, &LongMap::SecondsToOpen)->Iterations(1);
BENCHMARK_CAPTURE(AMapOf200NodesAgainst20, IsSteppedOn, &LongMap::SecondsOfAStep)->Iterations(1);
