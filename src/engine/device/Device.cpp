/*
 * Fills the one device record on first use from what Linux offers: files in /proc, /sys and /etc,
 * system calls and environment variables. A text file that can't be read yields an empty text or a
 * fallback, not an error. Functions that need a window do nothing at first, and the clipboard is
 * kept in memory.
 */
#include "engine/device/Device.h"

#include <sys/utsname.h>
#include <unistd.h>

#include <cstdlib>
#include <fstream>
#include <sstream>
#include <thread>

namespace engine {
namespace {

namespace fs = std::filesystem;

// Returns an empty text if the file can't be opened, since `getline` then leaves `line` empty.
std::string FirstLine(const fs::path& path) {
    std::ifstream file(path);
    std::string line;
    std::getline(file, line);
    return line;
}

// Returns the value of the first line that begins with `key`, in a file with lines of the form "key
// : value".
std::string ValueIn(const fs::path& path, std::string_view key) {
    std::ifstream file(path);
    for (std::string line; std::getline(file, line);) {
        if (!line.starts_with(key)) continue;
        // Skips the separator and an opening quote. In `PRETTY_NAME="Some Linux"` the value runs
        // from index 13 to 22, so 22 + 1 - 13 = 10 characters are returned.
        const size_t start = line.find_first_not_of(" \t:=\"", key.size());
        if (start == line.npos) return {};
        return line.substr(start, line.find_last_not_of(" \"") + 1 - start);
    }
    return {};
}

// `below` is used only with the home folder, because the XDG variables already name the complete
// base folder.
fs::path FolderFrom(const char* variable, const char* below) {
    if (const char* value = std::getenv(variable); value && *value) return fs::path(value) / "trov";
    const char* home = std::getenv("HOME");
    return fs::path(home && *home ? home : "/tmp") / below / "trov";
}

std::string LanguageOfEnvironment() {
    for (const char* variable : {"LC_ALL", "LC_MESSAGES", "LANG"}) {
        const char* value = std::getenv(variable);
        if (!value || !*value) continue;
        std::string language = std::string(value).substr(0, std::string_view(value).find('.'));
        // These locales name no language, so the search ends with English even if a later variable
        // is set. Otherwise "pt_BR.UTF-8" becomes "pt-BR".
        if (language == "C" || language == "POSIX") break;
        std::replace(language.begin(), language.end(), '_', '-');
        return language;
    }
    return "en";
}

Reachability RouteToEverywhere() {
    std::ifstream routes("/proc/net/route");
    std::string line;
    std::getline(routes, line);
    while (std::getline(routes, line)) {
        std::istringstream columns(line);
        std::string interface, destination;
        columns >> interface >> destination;
        // A destination of zeros is the default route; routes to particular networks don't count.
        if (destination != "00000000") continue;
        return interface.starts_with("ww") || interface.starts_with("rmnet")
                   ? Reachability::ReachableViaCarrierDataNetwork
                   : Reachability::ReachableViaLocalAreaNetwork;
    }
    return Reachability::NotReachable;
}

Device ThisDevice() {
    Device device;
    utsname system{};
    uname(&system);
    device.Model = FirstLine("/sys/devices/virtual/dmi/id/product_name");
    if (device.Model.empty()) device.Model = system.machine;
    device.Name = system.nodename;
    device.UniqueId = FirstLine("/etc/machine-id");
    device.OperatingSystem = ValueIn("/etc/os-release", "PRETTY_NAME") + " " + system.release;
    device.Processor = ValueIn("/proc/cpuinfo", "model name");
    device.ProcessorCount = static_cast<int>(std::max(1u, std::thread::hardware_concurrency()));
    // Dividing the page size first gives KB: 4,194,304 pages of 4 KB are 16,777,216 KB or 16,384
    // MB.
    device.SystemMemory =
        static_cast<int>(sysconf(_SC_PHYS_PAGES) * (sysconf(_SC_PAGESIZE) / 1024) / 1024);
    device.Language = LanguageOfEnvironment();
    device.AppVersion = TROV_VERSION;
    device.DataPath = FolderFrom("XDG_DATA_HOME", ".local/share");
    device.CachePath = FolderFrom("XDG_CACHE_HOME", ".cache");
    std::error_code error;
    device.ContentPath = fs::read_symlink("/proc/self/exe", error).parent_path() / "content/app";
    // This overload of `space` throws on failure, which the declaration promises.
    device.GetFreeBytes = [](const fs::path& folder) {
        return static_cast<std::int64_t>(fs::space(folder).available);
    };
    device.OpenUrl = [](const std::string&) {};
    device.GetClipboard = [] { return std::string(); };
    // Changes the shared record, because the local one is gone by the time this is called.
    device.SetClipboard = [](const std::string& text) {
        Device::Current().GetClipboard = [text] { return text; };
    };
    device.KeepAwake = [](bool) {};
    device.AcceptText = [](bool) {};
    device.GetReachability = &RouteToEverywhere;
    return device;
}

}  // namespace

Device& Device::Current() {
    static Device device = ThisDevice();
    return device;
}

}  // namespace engine
