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
    /// Offscreen: frames are drawn, to be read with `ReadScreen`, and take 1/60 s each. None: the
    /// same without a graphics device.
    Outputs Output = Outputs::Window;
};

/// The world with what it is seen and heard through. Made first by `main` and by tests that need
/// pictures.
class Application {
public:
    explicit Application(const ApplicationSettings& settings = {});
    ~Application();

    static Application& Current();

    World& World() { return _world; }
    RenderBackend& Graphics() { return *_graphics; }
    SceneRenderer& Scenes() { return *_scenes; }

    /// Runs frames until the world quits, or so many.
    void Run(int frames = -1);

    /// What was heard since the last call, where there is no sound device: the last ten seconds at
    /// most.
    std::vector<float> TakeSound() { return std::exchange(_heard, {}); }

    /// What the last frame shows. Only where there is no window.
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
