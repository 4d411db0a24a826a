/*
 * Plays a trial and a battle pass through the real screens with scripted taps, and checks the
 * results in the managers' state. Each test gets its own game at home and tells one long story, in
 * which steps rely on the screen and the numbers left by earlier ones. Debug calls stand in for
 * fights and adjust what the player owns. Several server calls are refused once before they
 * succeed, which shows that the player gets a notice and can repeat the same taps.
 */
#include <gtest/gtest.h>

#include "economy/brokerage/DebugBrokerageManager.h"
#include "economy/inventory/InventoryManager.h"
#include "game/client/ZEK.h"
#include "game/startup/GameTesting.h"
#include "heroes/roster/CharactersManager.h"
#include "localserver/Interceptor.h"
#include "modes/trials/DebugTrialsManager.h"
#include "modes/trials/TrialsManager.h"
#include "pursuits/battlepasses/BattlepassesManager.h"
#include "trov/services/trials/game/v1/trials.pb.h"
#include "ui/foundation/InputScript.h"
#include "ui/foundation/screens/ScreenManager.h"

namespace game {
namespace {

/// A new player on the home screen.
class Pursuits : public testing::Test {
protected:
    // `rest` counts down only when no step is left, because the first condition is checked before
    // it. The game then runs on, so that the last touch can take effect before the caller looks at
    // the result. If the script gets stuck, the message names the step that it is waiting for.
    void Play(const std::string& taps) {
        ui::InputScript player(taps);
        int rest = 60;  // frames to wait until the last touch has ended
        EXPECT_TRUE(Game.RunWhile([&] {
            player.Play(Game.Application->World().Input);
            return !player.Next().empty() || --rest > 0;
        })) << player.Next();
    }
    /// Plays the taps twice, because the server refuses the first call with this name.
    void PlayAgainstRefusal(const std::string& call, const std::string& taps) {
        {
            const localserver::Interceptor refusal(
                [&call](const std::string& path, localserver::Call&) -> std::optional<std::string> {
                    // The slash makes the whole last part of the path count, so a longer name that
                    // merely ends in `call` isn't refused.
                    if (path.ends_with("/" + call)) throw localserver::BadRequest("not now");
                    return std::nullopt;
                });
            Play(taps);
            EXPECT_TRUE(Game.ReadNotice().starts_with("UH OH!")) << call;
        }
        // The refusal has ended with the block above. The same taps work again only if the failed
        // call has left the player on the screen where they start.
        Play(taps);
    }
    void Await(const base::AnyTask& task) {
        ASSERT_TRUE(Game.RunWhile([&] { return !task.IsDone(); }));
        ASSERT_FALSE(task.Error());
    }
    /// Waits for this state of the trial.
    void Expect(const std::string& run) {
        // Keeps the last state seen for the failure message. It is empty while the trial has no
        // state.
        std::string now;
        EXPECT_TRUE(Game.RunWhile([&] {
            auto& trials = ManagerOf<modes::TrialsManager>();
            const auto state = base::FirstAsync(trials.ObserveTrialState("embers")).Get();
            now = !state ? ""
                         : "tier " + std::to_string(state->tier_index()) + ", " +
                               std::to_string(state->at_risk()) + " at risk, " +
                               std::to_string(state->banked_points()) + " banked" +
                               (state->loss_pending() ? ", lost" : "");
            return now != run;
        })) << now
            << " instead of " << run;
    }
    TestGame Game{TestGame::AtHome()};
};

TEST_F(Pursuits, ATrialCanBePlayedLostRecoveredAndCashedOut) {
    Play(R"(
then HomeMenuScreen button-play
then drag HomePanelsScreen rift > 0.9 0.2 to > -1.5 0.2
then HomePanelsScreen trials
then TrialsSelectScreen trials-select-screen__info-button
then TrialsModeDescriptionDialog dialog-with-close__close-button
then TrialsSelectScreen trial-card__embers trial-card__button
then TrialsScreen trial-ladder__node-0
then TrovHeader hamburger-nav
)");
    auto& trials = ManagerOf<modes::TrialsManager>();
    auto& debug = ManagerOf<modes::DebugTrialsManager>();
    // Called at once, so `heroes` is a list: the IDs of the first two characters.
    const auto heroes = [] {
        std::vector<std::string> ids;
        for (const auto& hero : ManagerOf<heroes::CharactersManager>().Characters()) {
            if (ids.size() < 2) ids.push_back(hero->ID());
        }
        return ids;
    }();
    Await(debug.Debug_AdvanceToNextTier("embers", heroes));
    Expect("tier 1, 117 at risk, 0 banked");
    // The loss leaves half of the points, rounded up: 117 / 2 = 58.5, so 59. Recovering brings
    // back all 117.
    Await(debug.Debug_LoseNextFight("embers", heroes));
    Expect("tier 1, 59 at risk, 0 banked, lost");
    PlayAgainstRefusal("Recover", R"(
then TrialsScreen trials-screen__recover
then TrialsRecoveryModal trials-recovery-modal__button-row
)");
    Expect("tier 1, 117 at risk, 0 banked");

    // A player who leaves a fight must give it up before the recovery offer appears.
    Await(trials.StartFight("embers", heroes));
    Await(trials.GetTrialState("embers"));
    // While a fight is open, the cash-out button leads to AbandonLockedFight; without one, further
    // below, it leads to Cashout. Giving up costs as much as losing: 59 points stay at risk.
    PlayAgainstRefusal("AbandonLockedFight", R"(
then TrialsScreen trials-screen__cash-out
then ModalConfirmation confirmation-modal__confirm-button
)");
    Expect("tier 1, 59 at risk, 0 banked, lost");

    // A player without Embers can buy one on the way.
    constexpr const char* embers = "trials/recovery/base";
    const auto count = [] {
        return ManagerOf<economy::InventoryManager>().GetItem(embers)->Quantity();
    };
    // Waits until 2 + 2 - 1 = 3 are in the inventory. Taking exactly these 3 leaves none, so the
    // next recovery leads to ModalNotEnoughResources.
    ASSERT_TRUE(Game.RunWhile([&] { return count() != 2 + 2 - 1; }));
    Await(economy::DebugTake(*ZEK::CurrentRoot(),
                             zek::assets::brokerage::common::NewBrokerageEntry("itm", embers, 3)));
    Play(R"(
then TrialsScreen trials-screen__recover
then TrialsRecoveryModal trials-recovery-modal__button-row
then ModalNotEnoughResources StandardButtonRow .button
)");
    Expect("tier 1, 117 at risk, 0 banked");

    // First the points are shown, then the milestone reached with them.
    PlayAgainstRefusal("Cashout", R"(
then TrialsScreen trials-screen__cash-out
then ModalConfirmation confirmation-modal__confirm-button
)");
    Play(R"(
then BrokerageScreen .button--primary
then BrokerageScreen .button--primary
)");
    Expect("tier 0, 0 at risk, 117 banked");
}

TEST_F(Pursuits, TheBattlePassCanBeClaimedAndPurchased) {
    // Looks up the pass on each call, so that the waits below notice changes.
    const auto season = [] {
        const auto pass = ManagerOf<pursuits::BattlepassesManager>().ActiveBattlepass();
        return "level " + std::to_string(pass->Progress().Level) + ", " +
               std::to_string(pass->UnclaimedLevels().Levels().size()) + " wait" +
               (pass->PremiumUnlocked() ? ", heroic" : "");
    };
    Play("then HomeMenuScreen button-battle-pass");
    EXPECT_EQ(season(), "level 1, 1 wait");
    PlayAgainstRefusal("ClaimAll", "then BattlePassScreen battle-pass__claim-button");
    Play(R"(
then BrokerageScreen banner-buttons .button
then BattlePassScreen bp-screen__add-level-button
)");
    EXPECT_TRUE(Game.RunWhile([&] { return season() != "level 1, 0 wait"; })) << season();
    Play("then ModalUnlockLevels selector-right-button");

    // The currency has to be there before the next tap, which buys the levels selected in the
    // dialog.
    Await(economy::DebugGive(*ZEK::CurrentRoot(), zek::assets::brokerage::common::NewBrokerageEntry(
                                                      "rss", "currency/hc", 1000)));
    Play("then ModalUnlockLevels StandardButtonRow .button");
    PlayAgainstRefusal("PurchaseOffer", R"(
then BattlePassScreen battle-pass__premium-button
then BundleOfferModal StandardButtonRow .button
)");
    EXPECT_TRUE(Game.RunWhile([&] { return season() != "level 3, 3 wait, heroic"; })) << season();
}

}  // namespace
}  // namespace game
