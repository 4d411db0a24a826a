#pragma once

#include <functional>
#include <optional>
#include <string>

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

/// For tests: the whole game on a new device, with the program's content and a platform of its own.
/// A frame takes 1/60 s of the game's time.
class TestGame {
public:
    using Outputs = engine::ApplicationSettings::Outputs;

    /// `config` is the start-up config: {{"FirstGameState", "GameStateHome"}}.
    explicit TestGame(const base::Json& config, Outputs output = Outputs::None);
    ~TestGame();

    /// Runs frames for as long as `isGoingOn` says so; false if that takes too many.
    bool RunWhile(const std::function<bool()>& isGoingOn);
    /// Runs until the player is told something, and confirms it. Gives the text, title first.
    std::string ReadNotice();

    /// Called before each of those frames: whoever plays along.
    std::function<void()> EachFrame;

    /// The device's own files.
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

}  // namespace game
