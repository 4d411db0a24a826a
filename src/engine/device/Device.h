#pragma once

#include <cstdint>
#include <filesystem>
#include <functional>
#include <string>

#include "base/Fields.h"
#include "base/Observable.h"
#include "base/Task.h"
#include "engine/math/Math.h"

namespace engine {

enum class Reachability {
    NotReachable,
    ReachableViaCarrierDataNetwork,
    ReachableViaLocalAreaNetwork,
};
ENUM_NAMES(Reachability, NotReachable, ReachableViaCarrierDataNetwork, ReachableViaLocalAreaNetwork)

enum class GraphicsApi { None, OpenGLES3, Vulkan, Metal };

/// Describes the device and the app on it. There is one record, which tests can change to simulate
/// any phone. Main thread only.
struct Device {
    static Device& Current();

    std::string Model, Name, UniqueId;
    std::string Type = "Desktop";
    std::string OperatingSystem, OperatingSystemFamily = "Linux";
    int Platform = 13;  ///< 13 for Linux; phones have 8 and 11
    std::string Processor;
    int ProcessorCount = 1;
    int SystemMemory = 0;  ///< MB
    std::string Language;  ///< such as "en" or "pt-BR"
    /// Returns how the network can be reached at the moment.
    std::function<engine::Reachability()> GetReachability;

    // Set by the graphics backend.
    engine::GraphicsApi GraphicsApi = engine::GraphicsApi::None;
    std::string GraphicsName, GraphicsVendor, GraphicsVersion;
    int GraphicsVendorId = 0, GraphicsDeviceId = 0;
    int GraphicsMemory = 0;  ///< MB
    bool HasCompute = true;  ///< supports compute shaders

    int ScreenWidth = 1280, ScreenHeight = 720;  ///< pixels
    float Dpi = 0;                               ///< 0 if unknown
    Rect SafeArea{0, 0, 1280, 720};              ///< pixels, y up

    std::string AppId = "com.marbolen.qtrov";
    std::string AppVersion;
    std::filesystem::path DataPath;     ///< for permanent data
    std::filesystem::path CachePath;    ///< may be emptied by the system
    std::filesystem::path ContentPath;  ///< content shipped with the program

    /// The game mode that the phone's user has chosen, as the phone's own number for it; 0 if there
    /// is none.
    int GameMode = 0;

    /// Sent for each link that opens the app.
    base::Subject<std::string> DeepLinks;
    /// True while the player is using the app.
    base::BehaviorSubject<bool> HasFocus{true};

    /// Returns how many bytes the app can still write below a folder. Throws if that is unknown.
    std::function<std::int64_t(const std::filesystem::path& folder)> GetFreeBytes;

    // What the program can ask of the device. Until there is a window, URLs aren't opened, and the
    // clipboard exists only within the program.
    std::function<void(const std::string& url)> OpenUrl;
    std::function<std::string()> GetClipboard;
    std::function<void(const std::string&)> SetClipboard;
    /// Opens a page of the system's settings by name, and returns false if there is none. Not set
    /// on a desktop.
    std::function<bool(const std::string& page)> OpenSettings;
    std::function<void(bool)> KeepAwake;  ///< keeps the screen from turning off
    /// Starts or stops text input. Only in between may an input method, such as one for Japanese,
    /// take the keys and compose characters.
    std::function<void(bool)> AcceptText;
    /// Not set if the device has no such id.
    std::function<base::Task<std::string>()> GetAdvertisingId;
};

}  // namespace engine
