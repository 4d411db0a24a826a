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

/// The device and the app on it, as the program sees them. One record, which tests set to pose as
/// any phone. Main thread.
struct Device {
    static Device& Current();

    std::string Model, Name, UniqueId;
    std::string Type = "Desktop";
    std::string OperatingSystem, OperatingSystemFamily = "Linux";
    int Platform = 13;  ///< Linux; 8 and 11 are the phones'
    std::string Processor;
    int ProcessorCount = 1;
    int SystemMemory = 0;  ///< MB
    std::string Language;  ///< "en", "pt-BR"
    /// By what way the network is reached right now.
    std::function<engine::Reachability()> GetReachability;

    // The graphics backend fills these in.
    engine::GraphicsApi GraphicsApi = engine::GraphicsApi::None;
    std::string GraphicsName, GraphicsVendor, GraphicsVersion;
    int GraphicsVendorId = 0, GraphicsDeviceId = 0;
    int GraphicsMemory = 0;  ///< MB
    bool HasCompute = true;  ///< runs shaders that calculate

    int ScreenWidth = 1280, ScreenHeight = 720;  ///< pixels
    float Dpi = 0;                               ///< 0: unknown
    Rect SafeArea{0, 0, 1280, 720};              ///< pixels, y up

    std::string AppId = "com.marbolen.qtrov";
    std::string AppVersion;
    std::filesystem::path DataPath;     ///< stays
    std::filesystem::path CachePath;    ///< the system may empty it
    std::filesystem::path ContentPath;  ///< what is shipped with the program

    /// The mode for games that the phone's user has chosen, by the phone's number; 0 where there is
    /// none.
    int GameMode = 0;

    /// Each link by which the system opens the app.
    base::Subject<std::string> DeepLinks;
    /// Whether the player is in the app and not elsewhere.
    base::BehaviorSubject<bool> HasFocus{true};

    /// The bytes that the app may still write below a folder. Throws where that can't be told.
    std::function<std::int64_t(const std::filesystem::path& folder)> GetFreeBytes;

    // What the device can be asked to do. Until there is a window, texts are only kept.
    std::function<void(const std::string& url)> OpenUrl;
    std::function<std::string()> GetClipboard;
    std::function<void(const std::string&)> SetClipboard;
    /// Opens a page of the system's settings by its name; false where there is none. A desktop has
    /// none at all.
    std::function<bool(const std::string& page)> OpenSettings;
    std::function<void(bool)> KeepAwake;  ///< whether the screen may not go dark
    /// None where the device has no such id.
    std::function<base::Task<std::string>()> GetAdvertisingId;
};

}  // namespace engine
