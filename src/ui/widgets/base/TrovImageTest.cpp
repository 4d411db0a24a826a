/*
 * Checks that callbacks of `TrovImage` are answered once and in the right order, and that the
 * right picture remains. The tests run the application until loading ends, then compare the
 * collected answers. What is shown is recognized by its width: the pink replacement for a missing
 * image is 1 wide, and 0 means no image.
 */
#include "ui/widgets/base/TrovImage.h"

#include <gtest/gtest.h>

#include "toolkit/look/Image.h"
#include "ui/foundation/InterfaceTesting.h"

namespace ui {
namespace {

// `Answers` has the number of each request, followed by '+' for an image or '-' for null.
TEST(TrovImage, AnswersEachRequestOnceAndShowsTheLast) {
    const struct {
        const char* Name;
        std::vector<std::string> Keys;
        std::string Answers;
        float Width;  // of the image that is shown in the end
    } cases[] = {
        {"one", {"icon-back"}, "1+", 72},
        {"the same image twice", {"icon-back", "icon-back"}, "1+2+", 72},
        {"replaced", {"icon-home", "icon-gift"}, "1-2+", 144},
        {"missing image", {"icon-nowhere"}, "1-", 1},
        {"none", {"icon-bell", ""}, "1-2-", 0},
    };
    // All requests of a case are made without running the application in between. With "icon-home"
    // and then "icon-gift", the second request therefore replaces the first while it is pending,
    // which gives "1-2+".
    TestInterface test;
    toolkit::Panel& panel = test.Interface.PanelOf({});
    for (const auto& each : cases) {
        const auto image = std::make_shared<TrovImage>();
        panel.Root().Add(image);
        std::string answers;
        for (size_t i = 0; i < each.Keys.size(); ++i) {
            image->SetImage(each.Keys[i], [&answers, i](const toolkit::ImagePtr& picture) {
                answers += std::to_string(i + 1) + (picture ? "+" : "-");
            });
        }
        const auto width = [&] {
            // Runs at least once, so that the resolved style is up to date even if nothing is
            // loading.
            do test.Application.Run(2);
            while (image->IsLoading());
            const auto& shown = image->ResolvedStyle().BackgroundImage;
            return shown ? shown->Size().x : 0;
        };
        // The width has to be checked first, since `width` runs the application and so lets the
        // answers arrive.
        EXPECT_EQ(width(), each.Width) << each.Name;
        EXPECT_EQ(answers, each.Answers) << each.Name;
        image->RemoveFromHierarchy();
        panel.Root().Add(image);
        EXPECT_EQ(width(), each.Width) << each.Name << ", after reattaching";
        // The same string as before shows that reattaching the element calls no callback a second
        // time.
        EXPECT_EQ(answers, each.Answers) << each.Name;
        image->RemoveFromHierarchy();
    }
}

TEST(TrovImage, AnswersPendingRequestsWhenDestroyed) {
    TestInterface test;
    auto image = std::make_shared<TrovImage>();
    std::string answers;
    image->SetImage("icon-back", [&](const auto& picture) { answers += picture ? '+' : '-'; });
    // Drops the only reference before the application has run, so the destructor has to answer.
    image = nullptr;
    EXPECT_EQ(answers, "-");
}

TEST(TrovImage, CanReturnToTheVisiblePicture) {
    TestInterface test;
    const auto image = std::make_shared<TrovImage>();
    test.Interface.PanelOf({}).Root().Add(image);
    int answers = 0;
    for (const char* const key : {"icon-back", "icon-home", "icon-back"}) {
        image->SetImage(key, [&](const toolkit::ImagePtr& picture) { answers += picture ? 1 : 0; });
        // Only the first picture is waited for. "icon-home" is still pending when "icon-back"
        // returns, so it gets null and adds 0. The second "icon-back" must be answered within
        // `SetImage`, as nothing runs afterwards: 1 + 0 + 1 = 2.
        if (answers) continue;
        do test.Application.Run(2);
        while (image->IsLoading());
    }
    EXPECT_EQ(answers, 2);
    EXPECT_EQ(image->ReadinessStatus().Status(), ReadinessState::Ready);
}

}  // namespace
}  // namespace ui
