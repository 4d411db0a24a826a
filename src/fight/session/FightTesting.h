#pragma once

#include <filesystem>
#include <functional>
#include <memory>
#include <string>

#include "engine/Application.h"
#include "engine/assets/AddressableManager.h"
#include "engine/assets/AssetSystem.h"
#include "engine/assets/ContentTesting.h"
#include "engine/core/Node.h"
#include "render/Renderer.h"
#include "simulation/session/Session.h"
#include "simulation/testing/TestSimulation.h"

namespace fight {

/// Runs a fight between computer players with its views, for tests. At first there is no arena and
/// no camera.
class FightScreen {
public:
    using Outputs = engine::ApplicationSettings::Outputs;

    explicit FightScreen(const engine::ApplicationSettings& settings,
                         const std::filesystem::path& content = "content");
    ~FightScreen();

    template <class T>
    static T* Load(const char* address) {
        const auto handle = engine::AddressableManager::Instance().LoadAssetAsync<T>(address);
        handle.Wait();
        return handle.Result();
    }

    /// Both start the fight. `Begin` also tells the simulation that the players are ready.
    void Begin(bool skipIntros = true);
    void Start(bool skipIntros = true);

    void Step(int ticks = 1);

    static void AddArena();
    /// Adds a camera that follows the fighters.
    static engine::Node& AddCamera();

    std::string Fight = "Computers";  ///< name of the next fight
    int Energy = 0;                   ///< of both teams when the next fight starts
    bool IsTraining = false;          ///< whether the next fight is for training
    /// The buttons that each player presses in the next fight, instead of the computer.
    std::function<simulation::InputButtons(simulation::PlayerRef)> Buttons;
    engine::Application Application;
    render::Renderer Renderer{Application};
    std::shared_ptr<simulation::Session> Game;

private:
    const engine::Content _content;
    engine::AssetSystem _assets{_content.Settings()};
    const std::shared_ptr<simulation::TestContent> _simulation =
        std::make_shared<simulation::TestContent>();
};

}  // namespace fight
