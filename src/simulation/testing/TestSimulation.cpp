#include "simulation/testing/TestSimulation.h"

#include "base/Files.h"
#include "simulation/model/MatchComponents.h"

namespace simulation {

TestContent::TestContent() {
    for (const auto& file : std::filesystem::directory_iterator("content/simulation")) {
        Assets.AddContent(base::ReadFile(file.path()));
    }
}

TestSimulation::TestSimulation(std::string_view content, std::string_view config)
    : _simulation([&] {
          if (!content.empty()) Content.Assets.AddContent(content);
          auto settings = std::make_shared<RuntimeConfig>();
          settings->Seed = 1;
          settings->PlayerCount = 2;
          settings->SimulationConfig = AssetRef<SimulationConfigBase>(Content.Assets.IdOf(config));
          return std::make_unique<Simulation>(Content.Rules, Content.Assets, settings, 60);
      }()),
      _frame(std::make_unique<Frame>(_simulation->Context())),
      F(*_frame) {
    _simulation->Start(F);
}

void TestSimulation::Run(int ticks) {
    for (int i = 0; i < ticks; ++i) _simulation->Tick(F, _input, true);
}

EntityRef TestSimulation::World() const { return F.SingletonEntity<WorldComponent>(); }

}  // namespace simulation
