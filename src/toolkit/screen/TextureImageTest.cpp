/*
 * Follows a camera's picture from its texture through the delayed read and the panel to the
 * screen. The camera renders nothing but its background color, so the pixel sampled in the middle
 * of the box tells whether the image or the blue box behind it is visible.
 */
#include "toolkit/screen/TextureImage.h"

#include <gtest/gtest.h>

#include "base/Files.h"
#include "engine/core/Node.h"
#include "engine/graphics/Camera.h"
#include "toolkit/core/Element.h"
#include "toolkit/screen/PanelScreen.h"

using namespace toolkit;

TEST(TextureImage, ShowsACamerasTextureOverThePanel) {
    engine::Application application(
        {.Width = 100, .Height = 50, .Output = engine::ApplicationSettings::Outputs::Offscreen});
    engine::Shader shader("Interface", base::ReadFile("content/shaders/Interface.glsl"));
    PanelScreen screen(application, shader);
    Panel panel({1, 1}, {.FixedScale = 1});
    screen.Add(panel);
    const auto box = std::make_shared<Element>();
    box->InlineStyle().SetWidth(40);
    box->InlineStyle().SetHeight(20);
    box->InlineStyle().SetBackgroundColor(Color{0, 0, 1, 1});
    // As large as the box, so the image covers it exactly. It has to be made as a shared pointer,
    // since its reads refer back to it weakly.
    const auto image = std::make_shared<TextureImage>(40, 20);
    box->InlineStyle().SetBackgroundImage(image);
    panel.Root().Add(box);

    auto& camera = engine::Node::Create("Camera").AddComponent<engine::Camera>();
    camera.Target = image->Target();
    const auto shows = [&](engine::Color background) {
        camera.Background = background;
        application.Run(8);  // the device is some frames behind
        const engine::Image shown = application.ReadScreen();
        // `At` points to the red byte, with green and blue after it.
        return std::array<int, 3>{*shown.At(20, 10), shown.At(20, 10)[1], shown.At(20, 10)[2]};
    };
    EXPECT_EQ(shows({1, 0.5f, 0, 1}), (std::array{255, 127, 0}));
    // With an alpha of 0 the camera's picture is transparent, so the box's blue must come through.
    EXPECT_EQ(shows({0, 0, 0, 0}), (std::array{0, 0, 255}));
    application.Scenes().DrawsCameras = false;  // on the screen; textures are still drawn
    EXPECT_EQ(shows({0, 1, 0, 1}), (std::array{0, 255, 0}));
    screen.Remove(panel);
}
