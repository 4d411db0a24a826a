/*
 * Tests the roster screen with heroes that the fixture gives to the player. The tests read the
 * cards' data and badges, count the columns, listen for the message that a tap causes, and compare
 * the screen with a picture. Time passes only through player->Run, so a test decides how far the
 * screen has got before it looks.
 */
#include "screens/herodetails/CharacterRoster.h"

#include "screens/herodetails/HeroScreensTesting.h"
#include "screens/heroes/GridHeroCard.h"
#include "ui/core/messages/HeroMessages.h"
#include "ui/foundation/elements/SafeArea.h"
#include "ui/foundation/elements/VisualElementExtensions.h"
#include "ui/foundation/items/ItemGridView.h"
#include "ui/widgets/base/NotificationBadge.h"

namespace ui {
namespace {

TEST_F(HeroScreens, TheRosterIsSortedByPowerAndMarksNewHeroes) {
    dots.Acknowledge(engagement::RedDotKeys::RosterCharactersNew, Own("torv")->ID());
    Begin();
    auto& screen = player->Show<CharacterRoster>();
    const auto look = [&] {
        player->Run(0.5f);
        std::string cards;
        for (GridHeroCard* const card : screen.All<GridHeroCard>()) {
            const auto* const data = card->DataSourceOfType();
            if (!data) continue;
            cards += data->Character()->TemplateID() + " ";
            const auto& badge = *card->Q<NotificationBadge>();
            if (!badge.IsShowing()) continue;
            // A badge of another type appears as "(?)" and so fails the comparison.
            cards += badge.BadgeType() == NotificationBadgeType::NEW ? "(new) " : "(?) ";
        }
        return cards;
    };
    EXPECT_EQ(look(), "torv ");
    // These heroes arrive while the roster is open, so the next check also covers the live update
    // and the new sort order.
    Own("aska");
    Own("borin");
    EXPECT_EQ(look(), "borin (new) torv aska (new) ");
}

TEST_F(HeroScreens, TheRosterShowsFourHeroesInARowBesideANotch) {
    Begin();
    auto& screen = player->Show<CharacterRoster>();
    // The padding takes width from one side, which the cards must make up for by shrinking.
    screen.Q<SafeAreaContentFitter>()->InlineStyle().SetPaddingLeft(60);
    player->Run(0.1f);
    EXPECT_EQ(MustQ<ItemGridView>(screen).NumColumns(), 4);
}

TEST_F(HeroScreens, TheTappedHeroIsOnTheStageBeforeTheRosterDisappears) {
    const std::string hero = Own("borin")->ID();
    Begin();
    auto& screen = player->Show<CharacterRoster>();
    player->Run(0.5f);
    std::string staged;
    const auto listening = GameUIManager::OnUIMessage<TrovHeroDetailsMessage>().Subscribe(
        [&](const auto& message) { staged = message.HeroId; });
    // No time passes between the click and the check, so the message has to be sent while the
    // click is being handled.
    screen.All<GridHeroCard>()[0]->Send(toolkit::ClickEvent());
    EXPECT_EQ(staged, hero);
}

TEST_F(HeroScreens, TheRosterMatchesItsPicture) {
    dots.Acknowledge(engagement::RedDotKeys::RosterCharactersNew, Own("torv")->ID());
    Own("aska");
    Own("borin");
    EXPECT_TRUE(Look("Roster", [&] { player->Show<CharacterRoster>(); }));
}

}  // namespace
}  // namespace ui
