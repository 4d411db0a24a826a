#pragma once

#include <chrono>
#include <functional>
#include <optional>
#include <string>

#include "base/Clock.h"
#include "base/Json.h"
#include "base/Subscription.h"
#include "base/TestFolder.h"
#include "engine/Application.h"
#include "engine/assets/AssetSystem.h"
#include "localserver/ContentServer.h"
#include "localserver/Server.h"
#include "render/Renderer.h"
#include "ui/foundation/UserInterface.h"

namespace game {

/// The whole game for tests, with the program's real content, an empty data folder and a local
/// server of its own. Each frame advances the game's time by 1/60 s.
class TestGame {
public:
    using Outputs = engine::ApplicationSettings::Outputs;

    /// `config` is the start-up config, such as {{"FirstGameState", "GameStateHome"}}.
    explicit TestGame(const base::Json& config, Outputs output = Outputs::None);
    ~TestGame();

    /// Returns the config of a game that starts on the home screen, without tutorials.
    static base::Json AtHome();

    /// Runs frames while `isGoingOn` returns true. Returns false if it still does so after a minute
    /// and 100,000 frames.
    bool RunWhile(const std::function<bool()>& isGoingOn);
    /// Waits for a confirmation dialog, confirms it and returns its text as "title: description".
    std::string ReadNotice();

    /// Called before each frame of `RunWhile`, for example to play scripted input.
    std::function<void()> EachFrame;

    /// The folder for the device's data and cache.
    const base::TestFolder Folder;

private:
    localserver::ContentServer _content;

public:
    localserver::Server Server;
    std::optional<engine::Application> Application;

private:
    base::Subscription _discord;
    std::optional<engine::AssetSystem> _assets;
    std::optional<ui::UserInterface> _interface;
    std::optional<render::Renderer> _renderer;
};

/// Lets time pass only in the frames of a game, and at most 1/60 s in each. So on a busy machine,
/// assets are still loaded within the game's time limits, and an online fight doesn't end because
/// the device seems to have been suspended.
class FrameClock {
public:
    /// Extends `EachFrame`.
    explicit FrameClock(TestGame& game);

    base::TestClock Clock{base::Clock::Now()};

private:
    std::chrono::steady_clock::time_point _lastFrame = std::chrono::steady_clock::now();
};

}  // namespace game
