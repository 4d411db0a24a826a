/*
 * Feeds two number streams, mails and heroes, into the red dot manager and reads from the widgets
 * which dot they show. The fixture registers one source for each key, connects the client to the
 * UI store and turns a widget's badge into text such as "action 2". The tests then change keys,
 * counts or the hierarchy and compare the text at once.
 */
#include "base/DisposableCollection.h"
#include "engagement/reddots/RedDotManager.h"
#include "platform/testing/TestClient.h"
#include "ui/core/store/Actions.h"
#include "ui/core/store/GameUIManager.h"
#include "ui/widgets/WidgetTesting.h"
#include "ui/widgets/base/NotificationBadge.h"
#include "ui/widgets/buttons/StandardButton.h"
#include "ui/widgets/menus/SideMenu.h"

namespace ui {
namespace {

using engagement::RedDotState;

// Comes first among the bases of RedDots, so the client exists before WidgetTest is built and
// outlives it.
struct Player {
    platform::TestClient Client{{platform::CreateManager<engagement::RedDotManager>}};
};

class RedDots : Player, public WidgetTest {
protected:
    RedDots() {
        GameUIManager::Instance().Store.Dispatch(SetZEKRoot(Client.Root));
        const std::pair<const char*, base::Observable<int>> sources[] = {{"mails", Mails},
                                                                         {"heroes", Heroes}};
        for (const auto& [key, counts] : sources) {
            // The std::string makes this compare the text, not two pointers.
            const char* const category = key == std::string("heroes") ? "new" : "claim";
            // Captures by value, since the source outlives this loop's counts and category.
            Subs.Add(Client.Get<engagement::RedDotManager>().RegisterSource(key, [=](const auto&) {
                return counts.Select(
                    [=](int count) { return RedDotState::FromCount(count, category); });
            }));
        }
    }
    ~RedDots() override { GameUIManager::Destroy(); }

    /// Returns the type of the widget's dot, and its number if it shows one.
    static std::string Dot(toolkit::Element& widget) {
        const auto* const badge = widget.Q<NotificationBadge>();
        if (!badge || !badge->IsShowing()) return "none";
        return (badge->HasClass("type-new") ? "new" : "action") +
               (badge->Numeric() ? " " + std::to_string(badge->Count()) : "");
    }

    const base::BehaviorSubject<int> Mails{2}, Heroes{0};
    base::DisposableCollection Subs;
};

TEST_F(RedDots, FollowTheButtonsKeys) {
    auto& button = Show<StandardButton>("StandardButton");
    const auto data = button.GetOrCreateData();
    Test.Application.Run(2);
    // Mails count as "claim" and heroes as "new". With 3 and 1 the dot shows the sum, 4, and
    // "claim" decides the look; with 0 mails only "new 1" is left. Unknown keys add nothing.
    const struct {
        std::vector<std::string> Keys;
        bool ShowsCount;
        int Mails, Heroes;
        const char* Dot;
    } cases[] = {
        {{}, false, 2, 0, "none"},
        {{"mails"}, false, 2, 0, "action"},
        {{"mails"}, true, 2, 0, "action 2"},
        {{"mails", "heroes"}, true, 3, 1, "action 4"},
        {{"mails", "heroes"}, true, 0, 1, "new 1"},
        {{"No key!", "heroes"}, true, 2, 1, "new 1"},
        {{"No key!"}, true, 2, 1, "none"},
    };
    for (const auto& each : cases) {
        // The button is reused, so each case also tests the change from the one before.
        data->SetNotificationKeys(each.Keys);
        data->SetShowNotificationCount(each.ShowsCount);
        Mails.OnNext(each.Mails);
        Heroes.OnNext(each.Heroes);
        EXPECT_EQ(Dot(button), each.Dot) << "case " << &each - cases;
    }
}

TEST_F(RedDots, AreShownBesideMenuEntries) {
    auto& menu = Show<SideMenu>("SideMenu");
    menu.SetData({{.Label = "Mails", .NotificationKeys = {"mails"}, .NotificationShowCount = true},
                  {.Label = "Heroes", .NotificationKeys = {"heroes"}},
                  {.Label = "Others"}});
    const auto dots = [&] {
        std::string all;
        for (auto* const item : menu.All<SideMenuItem>()) all += Dot(*item) + ", ";
        return all;
    };
    EXPECT_EQ(dots(), "action 2, none, none, ");
    LeaveAndComeBack();
    // Changed only after the return, so the dot proves that the entry follows its source again.
    Heroes.OnNext(1);
    EXPECT_EQ(dots(), "action 2, new, none, ");
}

}  // namespace
}  // namespace ui
