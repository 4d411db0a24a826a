#pragma once

#include <functional>
#include <map>
#include <optional>
#include <string>

#include "base/TestFolder.h"
#include "engine/Application.h"
#include "engine/assets/AssetSystem.h"
#include "toolkit/core/Panel.h"
#include "ui/foundation/UserInterface.h"
#include "ui/foundation/screens/ScreenAssetLoader.h"

namespace ui {

class ScreenManager;

/// For tests: the interface without a display, with the program's content and the documents and
/// style sheets that the test adds ("ShopScreen.xml"). Screens find theirs by their ids. A frame
/// takes 1/60 s. `content` takes the place of the program's content.
class TestInterface {
public:
    using Outputs = engine::ApplicationSettings::Outputs;
    /// Adds the elements of the screens, where a test program has them.
    static inline void (*Screens)(toolkit::ElementRegistry&) = nullptr;

    explicit TestInterface(std::map<std::string, std::string> documents = {},
                           Outputs output = Outputs::None,
                           const std::optional<engine::AssetSettings>& content = {},
                           engine::Vector2 pixels = {1280, 720});
    ~TestInterface();

    /// The game's screens, empty.
    ScreenManager& AddScreens();
    void RunSeconds(float seconds);
    void RunUntil(const std::function<bool()>& condition);
    /// Runs until all pictures in the element are there.
    void LoadPictures(toolkit::Element& element);

    /// What a finger does, and a frame.
    void Touch(toolkit::Panel& panel, toolkit::PointerInput::Kind what, toolkit::Vector2 at,
               int finger = 1);
    /// In the middle of the element.
    void Tap(const toolkit::Element& element);

    base::TestFolder Cache;
    engine::Application Application;
    engine::AssetSystem Assets;
    /// Layout documents that screens haven't given back.
    int LayoutsInUse = 0;
    UserInterface Interface;
};

}  // namespace ui
