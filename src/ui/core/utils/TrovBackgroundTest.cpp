/*
 * Runs the background inside the "Main" document and checks which image is visible after changes
 * of type, loading screens and a late download. Each test builds its own interface, whose
 * background starts with NONE, so the first image appears without a wipe. The waiting times are
 * chosen against the wipes of 0.6 s and 0.3 s and the fade of 0.35 s, so a change to those affects
 * the tests.
 */
#include "ui/core/utils/TrovBackground.h"

#include <gtest/gtest.h>

#include "engine/assets/AddressableManager.h"
#include "engine/assets/ContentTesting.h"
#include "engine/assets/ReadAsset.h"
#include "ui/foundation/InterfaceTesting.h"

namespace ui {
namespace {

/// Returns the name of the visible image after a transition, or an empty string.
std::string Seen(TrovBackground& background) {
    const toolkit::Element& front = *background.Q("image-holder-front");
    const toolkit::Element& back = *background.Q("image-holder-back");
    const bool isFront = front.ResolvedStyle().Display == toolkit::Display::Flex;
    // Exactly one holder must be displayed, so this fails in the middle of a wipe and after Clear
    // has hidden both.
    EXPECT_NE(isFront, back.ResolvedStyle().Display == toolkit::Display::Flex);
    const toolkit::ImagePtr& shown = (isFront ? front : back).ResolvedStyle().BackgroundImage;
    for (const char* name : {"screen_bg_01", "screen_bg_04", "screen_bg_dark"}) {
        const auto loaded =
            engine::AddressableManager::Instance().LoadManagedAssetAsync<engine::ImageAsset>(name);
        loaded.Handle().Wait();
        // Compares pointers, which relies on a repeated load of the same asset yielding the same
        // image.
        if (shown && PictureOf(*loaded.Handle().Result()) == shown) return name;
    }
    return shown ? "?" : "";
}

TEST(TrovBackground, ShowsTheNewTypesPictureAfterEachTransition) {
    TestInterface test;
    const auto document = test.Interface.Documents().Layout("Main")->Instantiate();
    test.Interface.PanelOf({}).Root().Add(document);
    auto& background = *document->Q<TrovBackground>();
    constexpr auto forward = ScreenDirection::Forward, backward = ScreenDirection::Backward;
    // "DEFAULT" and "unknown" show the fallback image. The directions given for EMPTY and for the
    // HOME after it are overridden: EMPTY wipes the old image off backward, and the next image
    // comes in forward.
    const std::tuple<const char*, ScreenDirection, const char*> cases[] = {
        {"DEFAULT", forward, "screen_bg_01"},  {"HOME", forward, "screen_bg_04"},
        {"DARK", forward, "screen_bg_dark"},   {"HOME", backward, "screen_bg_04"},
        {"unknown", backward, "screen_bg_01"}, {"EMPTY", forward, ""},
        {"HOME", backward, "screen_bg_04"},    {"DARK", backward, "screen_bg_dark"},
    };
    for (const auto& [type, direction, picture] : cases) {
        background.SetType(type, direction);
        // Longer than the forward wipe of 0.6 s, so that one holder is hidden again.
        test.RunSeconds(0.7f);
        EXPECT_EQ(Seen(background), picture) << type;
    }
}

TEST(TrovBackground, DoesntFlashWhenALoadingScreenComesAndGoes) {
    TestInterface test;
    const auto document = test.Interface.Documents().Layout("Main")->Instantiate();
    test.Interface.PanelOf({}).Root().Add(document);
    auto& background = *document->Q<TrovBackground>();
    constexpr float frame = 1 / 60.f;
    for (const auto& [type, picture] :
         {std::pair("HOME", "screen_bg_04"), {"DARK", "screen_bg_dark"}}) {
        background.SetType(type);
        test.RunSeconds(frame);
        EXPECT_EQ(Seen(background), picture) << "after the loading screen";
        // The wipe must have jumped to its last frame within a single update.
        EXPECT_TRUE(background.Q("mask")->HasClass("bg_mask_14"));
        background.SetType("NONE");
        test.RunSeconds(0.3f);
        EXPECT_EQ(Seen(background), picture) << "while the loading screen fades in";
        // Repeating NONE restarts the fade. Otherwise it would end after 0.35 s, and the check
        // after 0.6 s would find both holders hidden.
        background.SetType("NONE");
        test.RunSeconds(0.3f);
        EXPECT_EQ(Seen(background), picture) << "while another one replaces it";
        test.RunSeconds(0.5f);
        // Both holders are hidden by now, so Seen can't be used here.
        EXPECT_EQ(background.Q("image-holder-front")->InlineStyle().BackgroundImage(), nullptr);
    }
    // NONE and EMPTY_HOME both have no image, so the second leaves the fade of HOME running. At
    // the check, 0.3 s of its 0.35 s have passed.
    for (const char* const type : {"HOME", "NONE", "EMPTY_HOME"}) background.SetType(type);
    test.RunSeconds(0.3f);
    EXPECT_EQ(Seen(background), "screen_bg_04") << "while a screen opens behind the loading screen";
    background.SetType("DARK");
    test.RunSeconds(1);
    EXPECT_EQ(Seen(background), "screen_bg_dark");
}

TEST(TrovBackground, ReplacesAnImageThatIsStillAppearing) {
    TestInterface test;
    const auto document = test.Interface.Documents().Layout("Main")->Instantiate();
    test.Interface.PanelOf({}).Root().Add(document);
    auto& background = *document->Q<TrovBackground>();
    background.SetType("HOME");
    test.RunSeconds(1);
    const auto image = [&](const char* holder) {
        return background.Q(holder)->InlineStyle().BackgroundImage();
    };
    const toolkit::ImagePtr home = image("image-holder-front");
    background.SetType("DARK");
    // Half of the forward wipe has passed, so DEFAULT takes over the front holder while it is
    // still opening. HOME must stay behind it, and the mask must not start again at frame 0.
    test.RunSeconds(0.3f);
    background.SetType("DEFAULT");
    EXPECT_EQ(image("image-holder-back"), home);
    EXPECT_FALSE(background.Q("mask")->HasClass("bg_mask_0"));
    test.RunSeconds(1);
    EXPECT_EQ(Seen(background), "screen_bg_01");
}

TEST(TrovBackground, ShowsAnImageLaterIfItMustBeDownloaded) {
    engine::Content served("content");
    TestInterface test({}, TestInterface::Outputs::None, served.Settings());
    const auto document = test.Interface.Documents().Layout("Main")->Instantiate();
    test.Interface.PanelOf({}).Root().Add(document);
    auto& background = *document->Q<TrovBackground>();
    const std::string bundle = served.BundleOf("illustrations");
    // The bundle can't be fetched while SetType runs, and the call has to return without it. The
    // image must then arrive through the callback of Load.
    served.Server.SetFault(bundle, localserver::Fault::NotFound);
    background.SetType("HARBOUR");
    served.Server.SetFault(bundle, localserver::Fault::NotFound, 0);
    const auto& style = background.Q("image-holder-front")->InlineStyle();
    test.RunUntil([&] { return style.BackgroundImage() != nullptr; });
}

}  // namespace
}  // namespace ui
