#pragma once

#include <map>

#include "base/Files.h"
#include "engine/Application.h"
#include "engine/graphics/Shader.h"
#include "ui/foundation/UserInterface.h"

namespace ui {

/// For tests: an interface without a display, with the program's content and the documents that the
/// test adds. A frame takes 1/60 s.
class TestInterface {
public:
    explicit TestInterface(std::map<std::string, std::string> files = {},
                           engine::ApplicationSettings::Outputs output =
                               engine::ApplicationSettings::Outputs::None)
        : Application({.Width = 1280, .Height = 720, .Output = output}),
          Shader("Interface", base::ReadFile("content/shaders/Interface.glsl")),
          Interface(Application, Shader,
                    [files = std::move(files),
                     content = toolkit::Documents::ReadFolder("content")](const std::string& name) {
                        const auto own = files.find(name);
                        return own == files.end() ? content(name) : std::optional(own->second);
                    }) {}

    void RunSeconds(float seconds) { Application.Run(static_cast<int>(seconds * 60 + 0.5f)); }

    engine::Application Application;
    engine::Shader Shader;
    UserInterface Interface;
};

}  // namespace ui
