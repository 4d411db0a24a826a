/*
 * Tests what the player sees of a FetchedContent through loading, failure, retry, emptiness and
 * replacement. Seen walks the visible parts of the document and joins their texts, while the test
 * ends the pending requests by hand, at the moment it needs.
 */
#include "ui/widgets/menus/FetchedContent.h"

#include "platform/login/LoginErrors.h"
#include "toolkit/controls/Label.h"
#include "ui/core/utils/Loaders.h"
#include "ui/foundation/elements/VisualElementExtensions.h"
#include "ui/widgets/WidgetTesting.h"
#include "ui/widgets/buttons/StandardButton.h"
#include "zek/assets/login/common/login_errors.pb.h"

namespace ui {
namespace {

class FetchedContents : public WidgetTest {
protected:
    FetchedContents()
        : WidgetTest({{"Friends.xml",
                       "<ui:Document><FetchedContent class=\"flex-grow\" empty-text=\"Nobody\">"
                       "<ui:Label name=\"list\"/></FetchedContent></ui:Document>"}}) {}

    std::string Seen() {
        Test.Application.Run(2);
        return SeenIn(*Document);
    }
    static std::string SeenIn(toolkit::Element& element) {
        // A hidden element hides its parts as well, so the walk stops here.
        if (element.ResolvedStyle().Display == toolkit::Display::None) return "";
        if (dynamic_cast<HeroLoader*>(&element)) return "...;";
        const auto* const label = dynamic_cast<toolkit::Label*>(&element);
        std::string seen = label && !label->Text().empty() ? label->Text() + ";" : "";
        for (const auto& part : element.Parts()) seen += SeenIn(*part);
        return seen;
    }
};

TEST_F(FetchedContents, ShowLoadingFailedOrReadyContent) {
    auto& friends = Show<FetchedContent>("Friends");
    // Each call of the fetch function adds an entry, also when the button calls it: 0 and 1 come
    // from fetch(), 2 to 4 from the three taps, 5 and 6 from fetch() again.
    std::vector<base::TaskCompletionSource<std::string>> answers;
    const auto fetch = [&] {
        friends.Fetch([&] { return answers.emplace_back().Task(); },
                      [&](const std::string& names) {
                          MustQ<toolkit::Label>(friends, "list").SetText(names);
                          return !names.empty();
                      });
    };
    fetch();
    EXPECT_EQ(Seen(), "") << "the loading indicator appears only after a delay";
    // Longer than the delay of 300 ms.
    Test.RunSeconds(0.4f);
    EXPECT_EQ(Seen(), "...;");
    fetch();
    answers[0].SetResult("Old");
    EXPECT_EQ(Seen(), "") << "a newer request has replaced this one";
    answers[1].SetError(std::make_exception_ptr(base::IoError("no server")));
    EXPECT_EQ(Seen(), "This couldn't be loaded.;TRY AGAIN;");
    Tap(*friends.Q<StandardButton>());
    answers[2].SetError(
        std::make_exception_ptr(platform::LoginException_Maintenance("", "Back at noon")));
    EXPECT_EQ(Seen(), "Back at noon;TRY AGAIN;");
    Tap(*friends.Q<StandardButton>());
    // The version error is wrapped in another exception and must be found inside it.
    answers[3].SetError(std::make_exception_ptr(platform::RenewalException(
        std::make_exception_ptr(platform::LoginException_MinVersion("", {})))));
    EXPECT_NE(Seen().find("Please update"), std::string::npos);
    Tap(*friends.Q<StandardButton>());
    // For an empty text `show` returns false, which leads to the state Empty.
    answers[4].SetResult("");
    EXPECT_EQ(Seen(), "Nobody;");
    fetch();
    answers[5].SetResult("Ann");
    EXPECT_EQ(Seen(), "Ann;");
    // There is content now, so this request doesn't go through Waiting.
    fetch();
    EXPECT_EQ(Seen(), "Ann;") << "until there is something newer";
    answers[6].SetResult("Bea");
    EXPECT_EQ(Seen(), "Bea;");
}

}  // namespace
}  // namespace ui
