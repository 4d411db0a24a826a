/*
 * Tests both toast services. The first test checks that a silent `ToastService` holds toasts back
 * and then delivers them in order, even if a consumer throws. The second runs a `ToastrService` on
 * a node with a real document and follows messages through the queue, the close button, the timer
 * and a disabled phase, and ends with the icon cache.
 */
#include <gtest/gtest.h>

#include "base/Exception.h"
#include "base/Unhandled.h"
#include "toolkit/controls/Label.h"
#include "ui/foundation/InterfaceTesting.h"
#include "ui/foundation/UIDocument.h"
#include "ui/foundation/elements/VisualElementExtensions.h"
#include "ui/foundation/toasts/ToastService.h"
#include "ui/foundation/toasts/ToastrService.h"

namespace ui {
namespace {

TEST(ToastService, DelaysToastsWhileSilenced) {
    ToastService service;
    std::string shown;
    service.RegisterToastConsumer<std::string>([&](const std::string& text) {
        // Records the text before throwing, so that the failed delivery shows up in the order as
        // well.
        shown += text + " ";
        if (text == "bad") throw base::IoError("no view");
    });
    for (const char* text : {"bad", "b", "c"}) service.ProduceToast<std::string>(text);
    EXPECT_EQ(shown, "");
    std::string reported;
    const auto handler =
        base::SetUnhandledHandler([&](const std::exception_ptr& error, std::string_view) {
            reported = base::MessageOf(error);
        });
    service.SetSilent(false);
    // Puts the previous handler back, since the test's one refers to a local variable.
    base::SetUnhandledHandler(handler);
    EXPECT_EQ(shown, "bad b c ") << "each once, in their order";
    EXPECT_EQ(reported, "no view");
    service.ProduceToast<std::string>("d");
    EXPECT_EQ(shown, "bad b c d ");
    service.Dispose();
}

TEST(ToastrService, ShowsTextsInSequence) {
    TestInterface test;
    engine::Node& node = engine::Node::Create();
    // The node stays inactive until the layout is set, because `OnEnable` looks for the container
    // in the finished document.
    node.SetActive(false);
    UIDocument& document = node.AddComponent<UIDocument>();
    document.Layout = "Toastr";
    ToastrService& service = node.AddComponent<ToastrService>();
    node.SetActive(true);
    const auto text = [&](const char* name) {
        auto* label = document.Root()->Q<toolkit::Label>(name);
        return label ? label->Text() : "none";
    };

    EXPECT_EQ(service.AddToast(""), -1);
    const int first = service.AddToast("[ERROR] it broke\nat Frame.cpp\nat main.cpp",
                                       {.Duration = ToastrConfig::Indefinite});
    EXPECT_EQ(service.AddToast("A plain message that goes on and on"), first + 1);
    EXPECT_EQ(text("header"), "[ERROR] it broke");
    EXPECT_EQ(text("text"), "at Frame.cpp");
    EXPECT_EQ(text("toastr-queued-label"), "1 more");
    document.Root()->Q("toastr-close")->Send(toolkit::ClickEvent());
    EXPECT_EQ(text("header"), "A plain message that goes on a...");
    EXPECT_EQ(text("text"), "nd on");
    // Slightly longer than the default duration of 5 seconds, which applies to the second message.
    test.RunSeconds(5.2f);
    EXPECT_EQ(text("header"), "none");

    // While the component is disabled, no toasts are shown. The queued ones appear when it is
    // enabled again.
    service.AddToast("first");
    service.AddToast("second");
    node.SetActive(false);
    EXPECT_EQ(service.AddToast("third"), -1);
    node.SetActive(true);
    // "first" was active and got lost on disabling, "second" was waiting and survived, and "third"
    // was refused.
    EXPECT_EQ(text("header"), "second...");

    toolkit::ImagePtr icon;
    service.LoadToastrIcon(
        "game-logo", [&](const auto& loaded) { icon = loaded; }, true);
    while (!icon) test.Application.Run(1);
    toolkit::ImagePtr again;
    service.LoadToastrIcon(
        "game-logo", [&](const auto& loaded) { again = loaded; }, true);
    // The cached image arrives during the call, without running the application again.
    EXPECT_EQ(again, icon);
}

}  // namespace
}  // namespace ui
