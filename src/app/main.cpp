#include <cstdlib>
#include <cstring>
#include <iostream>

#include "base/Exception.h"
#include "base/Files.h"
#include "engine/Application.h"
#include "engine/device/Device.h"
#include "engine/device/Preferences.h"

namespace {

struct Arguments {
    bool Headless = false;
    int Frames = -1;
    std::string Screenshot;
};

Arguments Parse(int count, char** values) {
    Arguments arguments;
    for (int i = 1; i < count; ++i) {
        const std::string name = values[i];
        const auto value = [&]() -> std::string {
            if (i + 1 == count) throw base::ArgumentError(name + " needs a value");
            return values[++i];
        };
        if (name == "--headless") {
            arguments.Headless = true;
        } else if (name == "--frames") {
            arguments.Frames = std::atoi(value().c_str());
        } else if (name == "--screenshot") {
            arguments.Screenshot = value();
        } else {
            throw base::ArgumentError(
                "Unknown argument " + name +
                "\nUse: trov [--headless] [--frames N] [--screenshot FILE.png]");
        }
    }
    if (!arguments.Screenshot.empty() && !arguments.Headless) {
        throw base::ArgumentError("--screenshot needs --headless");
    }
    return arguments;
}

void Run(const Arguments& arguments) {
    using Outputs = engine::ApplicationSettings::Outputs;
    engine::Preferences::Open(engine::Device::Current().DataPath / "preferences.json");
    engine::Application application(
        {.Output = arguments.Headless ? Outputs::Offscreen : Outputs::Window});

    // There is no game to start yet.
    const int frames = arguments.Frames >= 0 ? arguments.Frames : 120;
    application.Run(frames);
    std::cout << "Ended after " << application.World().Clock.frame
              << " empty frames: the game itself isn't built yet.\n";
    if (!arguments.Screenshot.empty()) {
        base::WriteFile(arguments.Screenshot, engine::EncodePng(application.ReadScreen()));
    }
}

}  // namespace

int main(int count, char** values) {
    try {
        Run(Parse(count, values));
        return 0;
    } catch (const std::exception& error) {
        std::cerr << "trov: " << error.what() << "\n";
        return 1;
    }
}
