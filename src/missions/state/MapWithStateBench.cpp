#include "missions/state/MapWithState.h"

#include "base/Bench.h"
#include "missions/assets/missions/common/mission_map.pb.h"
#include "missions/services/missions/game/v1/mission.pb.h"
#include "platform/testing/TestClient.h"

namespace missions {
namespace {

/// The time to apply a state to a map of 300 nodes, relative to a map of 30. Larger maps don't fit
/// into a core's own cache, so their time depends on what else the machine does.
void StateOfAMap(benchmark::State& state) {
    const platform::TestClient client({});
    const MissionKinds kinds(*client.Root);
    // Both functions take about equally long, so that other load on the machine affects them alike.
    const auto apply = [&kinds](int count) {
        Mission mission;
        MissionState first, second;
        for (int i = 0; i < count; ++i) {
            const std::string id = "node/" + std::to_string(i);
            mission.mutable_mission_map()->add_nodes()->set_i_d(id);
            auto& edge = *mission.mutable_mission_map()->add_edges();
            edge.set_i_d("edge/" + std::to_string(i));
            auto& encounter = *mission.add_encounters();
            encounter.set_i_d("encounter/" + std::to_string(i));
            encounter.set_node_i_d(id);
            encounter.mutable_success_awards()->mutable_immediate()->add_entries()->set_type("itm");
            auto& gate = *mission.add_gates();
            gate.set_i_d("gate/" + std::to_string(i));
            gate.set_edge_i_d(edge.i_d());

            (i % 2 ? first : second).add_completed_nodes(id);
            first.add_reachable_nodes(id);
            first.add_completed_edges(edge.i_d());
            first.add_gate_states()->set_gate_i_d(gate.i_d());
            first.add_encounter_resolve_datas()->set_encounter_i_d(encounter.i_d());
            if (i % 10 == 0) {
                first.add_map_adjustments()->mutable_remove_node()->set_i_d(id);
                auto& added = *first.add_map_adjustments()->mutable_add_node()->mutable_node();
                added.set_i_d("added/" + id);
            }
        }
        first.set_progress_state(services::missions::game::v1::PROGRESS_STATE_STARTED);
        const auto map = std::make_shared<MapWithState>(
            "m", std::make_shared<const Mission>(std::move(mission)), kinds);
        const auto a = std::make_shared<const MissionState>(first);
        const auto b = std::make_shared<const MissionState>(second);
        return [=] {
            for (int i = 0; i < 9'000 / count; ++i) {
                map->OnState(StateLists(i % 2 ? a : b), nullptr);
                map->Publish();
            }
        };
    };
    const auto few = apply(30), many = apply(300);
    for (auto _ : state) base::Goal(state, 10 * base::TimesOf(51, many, few), 15);
}
BENCHMARK(StateOfAMap)->Iterations(1);

}  // namespace
}  // namespace missions
