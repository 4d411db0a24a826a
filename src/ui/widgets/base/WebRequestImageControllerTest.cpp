/*
 * Checks downloads from a local server together with the resizing of the element, using a wide
 * picture, a high one and a file that is no picture.
 */
#include "ui/widgets/base/WebRequestImageController.h"

#include <gtest/gtest.h>

#include "base/MainThread.h"
#include "engine/graphics/Image.h"
#include "localserver/ContentServer.h"
#include "ui/foundation/InterfaceTesting.h"

namespace ui {
namespace {

TEST(WebRequestImageController, ShowsTheLatestPictureWithItsAspectRatio) {
    using ImageAspectRatioFitter::AspectMode, ImageAspectRatioFitter::ResizeToFitTexture;
    localserver::ContentServer server;
    server.Put("/wide.png", engine::EncodePng(engine::Image(20, 10)));
    server.Put("/high.png", engine::EncodePng(engine::Image(10, 20)));
    server.Put("/broken.png", "no picture");
    TestInterface test;
    const auto image = std::make_shared<toolkit::Element>();
    // The width stays 50, so high.png has to give a height of 20 / 10 * 50 = 100.
    image->InlineStyle().SetWidth(toolkit::Length(50));
    image->InlineStyle().SetAlignSelf(toolkit::Align::FlexStart);
    test.Interface.PanelOf({}).Root().Add(image);
    test.Application.Run(1);

    auto controller = std::make_unique<WebRequestImageController>(*image);
    std::string answers;
    const auto show = [&](const std::string& name) {
        controller->SetImageUrl(server.Url("/" + name), [&, name](toolkit::Element& shown) {
            ResizeToFitTexture(shown, AspectMode::WidthControlsHeight);
            answers += name + " ";
        });
    };
    const auto heightAfter = [&](const std::string& expected) {
        base::MainThread::PumpUntil([&] { return answers == expected; });
        // The callback only sets the inline height. Layout shows it after another run.
        test.Application.Run(1);
        return image->Layout().height;
    };
    // The second request replaces the first before it has answered, so wide.png must not appear in
    // the answers.
    show("wide.png");
    show("high.png");
    EXPECT_EQ(heightAfter("high.png "), 100);
    show("broken.png");
    EXPECT_EQ(heightAfter("high.png broken.png "), 0);
    show("high.png");
    EXPECT_EQ(answers, "high.png broken.png high.png ") << "the image was already loaded";

    // The picture is already loaded, so the callback destroys the controller while SetImageUrl is
    // still running.
    controller->SetImageUrl(server.Url("/high.png"), [&](auto&) { controller = nullptr; });
    EXPECT_FALSE(image->ResolvedStyle().BackgroundImage) << "the image must be released";
}

}  // namespace
}  // namespace ui
