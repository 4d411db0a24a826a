#pragma once

#include <memory>
#include <optional>
#include <string>

#include "engine/core/World.h"
#include "engine/desktop/SoundDevice.h"
#include "engine/desktop/Window.h"
#include "engine/graphics/OffscreenContext.h"
#include "engine/graphics/RenderBackend.h"
#include "engine/graphics/SceneRenderer.h"
#include "engine/sound/AudioMixer.h"

namespace engine {

struct ApplicationSettings {
    enum class Outputs { Window, Offscreen, None };

    std::string Title = "trov";
    int Width = 1280, Height = 720;
    /// `Offscreen` draws frames that can be read with `ReadScreen`; `None` has no graphics device.
    /// With either of them, every frame takes 1/60 s.
    Outputs Output = Outputs::Window;
};

/// The world together with its window, graphics and sound. `main`, and each test that needs
/// pictures, creates it before anything else.
class Application {
public:
    explicit Application(const ApplicationSettings& settings = {});
    ~Application();

    static Application& Current();

    World& World() { return _world; }
    RenderBackend& Graphics() { return *_graphics; }
    SceneRenderer& Scenes() { return *_scenes; }

    /// Runs frames until the world quits, or at most `frames` if that isn't negative.
    void Run(int frames = -1);

    /// Returns the sound since the last call, at most the last ten seconds. Only available if there
    /// is no sound device.
    std::vector<float> TakeSound() { return std::exchange(_heard, {}); }

    /// Returns a picture of the last frame. Only available without a window.
    Image ReadScreen();

private:
    void HearFrame();

    AudioMixer _audio;
    engine::World _world;
    std::unique_ptr<Window> _window;
    std::unique_ptr<SoundDevice> _sound;
    std::unique_ptr<OffscreenContext> _offscreen;
    std::unique_ptr<RenderBackend> _graphics;
    std::unique_ptr<SceneRenderer> _scenes;
    std::vector<float> _heard;
};

}  // namespace engine
