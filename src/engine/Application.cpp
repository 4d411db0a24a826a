/*
 * Builds the running program around one `World`: a window, an offscreen context or no graphics
 * device, the matching backend, and sound. The constructor hooks these into the world's frame
 * loop, so each `_world.Step()` made by `Run` polls events, renders and presents through the
 * entries set here. Without an open sound device, `HearFrame` takes its place and gathers the
 * mixed samples in `_heard`. One static pointer gives access to the instance until its destructor
 * clears it.
 */
#include "engine/Application.h"

#include <algorithm>
#include <cstdlib>
#include <filesystem>

#include "base/Exception.h"
#include "base/Stopwatch.h"
#include "base/Unhandled.h"
#include "engine/Components.h"
#include "engine/device/Device.h"
#include "engine/device/Log.h"
#include "engine/graphics/Camera.h"
#include "engine/graphics/DynamicResolution.h"
#include "engine/graphics/GlesBackend.h"
#include "engine/graphics/QualitySettings.h"

namespace engine {
namespace {

Application* current = nullptr;

/// The graphics driver writes its shader cache through mapped memory, which would crash the program
/// if the disk is full. Disables the cache if there is little space left.
void SpareAFullDisk() {
    constexpr std::uintmax_t Needed = 16 << 20;
    std::filesystem::path folder = Device::Current().CachePath;
    std::error_code error;
    // The cache folder may not exist yet, and free space can only be asked of an existing path, so
    // climb to the nearest existing parent. The climb ends at the root or at an empty path.
    while (!std::filesystem::exists(folder, error) && folder.has_relative_path()) {
        folder = folder.parent_path();
    }
    // If the query fails, `available` is the largest possible value, so the cache stays on.
    if (std::filesystem::space(folder, error).available < Needed) {
        // The last argument, 0, keeps a value that the environment already has.
        setenv("MESA_SHADER_CACHE_DISABLE", "true", 0);
    }
}

/// Returns whether a camera draws on the screen.
bool HasPicture() {
    return std::ranges::any_of(
        Camera::All(), [](const Camera* camera) { return !camera->Target && camera->IsRunning(); });
}

}  // namespace

Application::Application(const ApplicationSettings& settings) {
    current = this;
    base::SetUnhandledHandler([](const std::exception_ptr& error, std::string_view where) {
        Log::Exception(error, where);
    });
    StepComponents(_world.Loop);
    Device& device = Device::Current();
    device.ScreenWidth = settings.Width;
    device.ScreenHeight = settings.Height;
    device.SafeArea = {0, 0, static_cast<float>(settings.Width),
                       static_cast<float>(settings.Height)};

    using enum ApplicationSettings::Outputs;
    if (settings.Output != None) SpareAFullDisk();
    if (settings.Output == Window) {
        _window = std::make_unique<engine::Window>(settings.Title, settings.Width, settings.Height,
                                                   _world);
        _graphics = std::make_unique<GlesBackend>(device.ScreenWidth, device.ScreenHeight, true);
        // Both entries share this stopwatch: `Events` restarts it and `Present` reads it, so it
        // measures the frame from polling to the end of presenting.
        const auto frame = std::make_shared<base::Stopwatch>();
        const auto resolution = std::make_shared<DynamicResolution>();
        // `_scenes` and `_sound` are still null here. The loop must not step before the
        // constructor has finished.
        _world.Loop.Set(FrameLoop::Events, [this, frame] {
            frame->Restart();
            _window->PollEvents();
            if (_window->TakeResized()) {
                _graphics->Resize(Device::Current().ScreenWidth, Device::Current().ScreenHeight);
            }
            _scenes->DrawsCameras = !_window->IsMinimized();
            _sound->Update();
            _world.Input.Dispatch();
        });
        _world.Loop.Set(FrameLoop::Present, [this, frame, resolution] {
            _window->Present();
            // Frames that draw nothing on the screen, or have no target rate to compare with, must
            // not influence the resolution.
            if (!_scenes->DrawsCameras || !HasPicture() || _world.TargetFrameRate <= 0) return;
            const double seconds = std::chrono::duration<double>(frame->Elapsed()).count();
            const float scale = resolution->Step(seconds, _world.TargetFrameRate);
            QualitySettings::Current().DynamicScale = {scale, scale};
        });
        _sound = std::make_unique<SoundDevice>(_audio);
    } else {
        _world.Clock.fixedDelta = 1 / 60.f;
        if (settings.Output == Offscreen) {
            // The context is created before its backend and, by the order of the members,
            // destroyed after it.
            _offscreen = std::make_unique<OffscreenContext>();
            _graphics = std::make_unique<GlesBackend>(settings.Width, settings.Height, false);
        } else {
            device.GraphicsApi = GraphicsApi::None;
            _graphics = std::make_unique<NullBackend>();
        }
    }
    // Also covers a window whose sound device could not be opened.
    if (!_sound || !_sound->IsOpen()) {
        _world.Loop.InsertAfter(FrameLoop::LateUpdate, {"Sound", [this] { HearFrame(); }, {}});
    }
    _scenes = std::make_unique<SceneRenderer>(*_graphics);
    _world.Loop.Set(FrameLoop::Render, [this] { _scenes->RenderFrame(); });
}

Application::~Application() {
    base::SetUnhandledHandler({});
    current = nullptr;
}

Application& Application::Current() {
    if (!current) throw base::InvalidOperationError("No application is running");
    return *current;
}

// Stands in for the sound device, so that sounds advance and end as usual.
void Application::HearFrame() {
    constexpr size_t Second = AudioMixer::Rate * AudioMixer::Channels;
    _heard.reserve(11 * Second);
    // Cutting to 9 seconds only once there are more than 10 avoids moving the samples in every
    // frame. At most one second is added below, so the reserved 11 seconds suffice.
    if (_heard.size() > 10 * Second) _heard.erase(_heard.begin(), _heard.end() - 9 * Second);
    const auto frames = static_cast<size_t>(_world.Clock.unscaledDelta * AudioMixer::Rate);
    const size_t before = _heard.size();
    _heard.resize(before + std::min(frames * AudioMixer::Channels, Second));
    _audio.Render(std::span(_heard).subspan(before));
}

void Application::Run(int frames) {
    // `i` counts up from 0, so -1 sets no limit, 0 runs nothing and 3 runs at most three frames.
    for (int i = 0; i != frames && !_world.HasQuit(); ++i) _world.Step();
}

Image Application::ReadScreen() {
    Image image;
    CommandList list;
    list.Add(CommandList::SetTarget{nullptr});
    list.Add(CommandList::ReadPixels{&image});
    _graphics->Submit(list);
    // Every fourth byte, from index 3 on, is the alpha of a pixel.
    for (size_t i = 3; i < image.Pixels.size(); i += 4)
        image.Pixels[i] = 255;  // opaque: nothing is behind the screen
    return image;
}

}  // namespace engine
