/*
 * Drives the dialogs through a simulated interface: the tests open modals through the `Screens`
 * manager, send clicks, let simulated time pass and then check which overlays remain, which
 * callbacks ran and what the labels say. The waits are part of each scenario, because countdowns,
 * delays and closing take simulated time. The `Modals` fixture holds the shared steps, opening an
 * overlay by its id and listing its buttons as text. Callbacks capture local variables of the test
 * by reference, so a modal must not call them after the test body ends.
 */
#include <gtest/gtest.h>

#include "toolkit/controls/DropDown.h"
#include "toolkit/controls/Label.h"
#include "ui/core/messages/SettingsMessages.h"
#include "ui/core/store/GameUIManager.h"
#include "ui/foundation/InterfaceTesting.h"
#include "ui/foundation/screens/BackButtonManager.h"
#include "ui/modals/GameStatsModal.h"
#include "ui/modals/InventoryFullModal.h"
#include "ui/modals/ModalConfirmation.h"
#include "ui/modals/ModalUtils.h"
#include "ui/modals/ProcessingModal.h"
#include "ui/modals/SalvageRuneModal.h"
#include "ui/modals/SimpleDialog.h"
#include "ui/modals/SubmitTicketModal.h"
#include "ui/modals/TrovBasicModal.h"
#include "ui/widgets/ScreenTesting.h"
#include "ui/widgets/buttons/StandardButtonRow.h"
#include "ui/widgets/inputs/TrovTextField.h"

namespace ui {

// The smallest dialog that derives from `ModalBase`; it counts how often a closing animation has
// finished.
struct ChestModal : ModalBase {
    // Static, so that it can be read after the modal is gone. Nothing resets it, so a test has to
    // compare it with a value read beforehand.
    static inline int Closed = 0;

protected:
    void OnCloseAnimationComplete() override { ++Closed; }
};

namespace {

class Modals : public ScreenTest {
protected:
    // Supplies a document for `ChestModal` that has a title label but neither a description nor
    // buttons, and registers the element type, so that tests can open it by its id like the other
    // modals.
    Modals()
        : ScreenTest(
              {{"ChestModal.xml",
                "<ui:Document><ChestModal><ui:Label name=\"modal-base__title\"/></ChestModal>"
                "</ui:Document>"}}) {
        Test.Interface.Documents().Registry().Add<ChestModal>();
    }
    // Returns the topmost overlay 0.3 seconds after opening it. That time counts towards
    // countdowns and delays in the tests.
    ScreenBase& Open(const char* id, const ScreenDataPtr& data) {
        Screens->ShowOverlay(id, data);
        Test.RunSeconds(0.3f);
        return *Screens->OverlayScreens().back();
    }
    // Joins the labels of the modal's buttons in the order in which they are found. Each is
    // followed by a space, or by "! " if the button can't be pressed: a disabled "Accept (2)"
    // after a disabled "Decline (2)" gives "Decline (2)! Accept (2)! ".
    std::string Labels(ScreenBase& modal) {
        std::string text;
        for (auto* button : modal.All<StandardButton>()) {
            const auto data = button->GetOrCreateData();
            text += data->LabelText() + (data->CanBePressed() ? " " : "! ");
        }
        return text;
    }
};

TEST_F(Modals, AConfirmationAcceptsOneAnswerAfterItsDelay) {
    std::string answers;
    const auto data = std::make_shared<ModalConfirmationScreenData>();
    data->ConfirmButtonText = "Accept";
    data->CancelButtonText = "Decline";
    data->OnConfirmClicked = [&] { answers += "yes"; };
    data->OnCancelClicked = [&] { answers += "no"; };
    // With the 0.3 seconds from `Open`, the labels are read 0.3, 1.3 and 2.3 seconds after
    // opening, so they show 2, then 1, then no number. Both buttons are locked until then.
    data->ButtonCountdown = 2;
    ScreenBase& modal = Open("ModalConfirmation", data);
    EXPECT_EQ(Labels(modal), "Decline (2)! Accept (2)! ");
    auto* const confirm = modal.All<StandardButton>().back();
    // Falls into the countdown, so it must not count as an answer; `answers` is still empty when
    // the countdown ends.
    confirm->Send(toolkit::ClickEvent());
    Test.RunSeconds(1);
    EXPECT_EQ(Labels(modal), "Decline (1)! Accept (1)! ");
    Test.RunSeconds(1);
    EXPECT_EQ(Labels(modal), "Decline Accept ");
    EXPECT_EQ(answers, "");
    confirm->Send(toolkit::ClickEvent());
    Test.RunSeconds(0.1f);
    // The dialog is still closing 0.1 seconds after the answer and its buttons still exist.
    // Pressing both again must add neither a second "yes" nor a "no".
    for (auto* const button : modal.All<StandardButton>()) button->Send(toolkit::ClickEvent());
    EXPECT_EQ(answers, "yes");
    Test.RunSeconds(0.5f);
    EXPECT_TRUE(Screens->OverlayScreens().empty());
}

TEST_F(Modals, ADoubleTapDoesNotAlsoPressAButtonOfTheModalThatItOpens) {
    // Pairs the age of the dialog at the time of the tap with the expected number of
    // confirmations: a tap after 0.15 seconds is ignored as the rest of a double tap, one after
    // 0.4 seconds counts.
    for (const auto& [seconds, expected] : {std::pair(0.15f, 0), {0.4f, 1}}) {
        int confirmed = 0;
        const auto data = std::make_shared<ModalConfirmationScreenData>();
        data->ConfirmButtonText = "Sell";
        data->OnConfirmClicked = [&] { ++confirmed; };
        Screens->ShowOverlay<ModalConfirmation>(data);
        Test.RunSeconds(seconds);
        Tap(*Screens->OverlayScreens().back()->All<StandardButton>().back());
        Test.RunSeconds(0.5f);
        EXPECT_EQ(confirmed, expected) << seconds;
        // The ignored tap of the first round leaves its dialog open, so the stack is cleared
        // before the next round.
        Screens->ClearStackandQueue();
    }
}

TEST_F(Modals, AConfirmationCanBeShownAsAScreen) {
    // Gives the manager a screen to return to once the confirmation has been answered.
    Screens->ShowScreen("SimpleDialog", std::make_shared<SimpleDialogData>());
    Test.RunSeconds(1);
    const auto data = std::make_shared<ModalConfirmationScreenData>();
    data->ConfirmButtonText = "Accept";
    data->OnConfirmClicked = [] {};
    Screens->ShowScreen("ModalConfirmation", data);
    Test.RunSeconds(1);
    Screens->CurrentScreen()->All<StandardButton>().back()->Send(toolkit::ClickEvent());
    Test.RunSeconds(1);
    EXPECT_EQ(Screens->ActiveScreen(), "SimpleDialog");
}

TEST_F(Modals, ClearingTheOverlaysResetsTheProcessingCount) {
    const auto begin = [&] {
        Screens->ShowOverlay<ProcessingModal>(std::make_shared<ProcessingScreenData>());
    };
    // Two requests are open when the stack is cleared. If their count survived, the third request
    // would raise it to 3 and `ProcessingModal::CanClose` would refuse the single close below.
    begin();
    begin();
    Screens->ClearStackandQueue();
    begin();
    EXPECT_TRUE(Screens->TryCloseScreen("ProcessingModal"));
}

TEST_F(Modals, ADialogsButtonsCanBeReplaced) {
    const auto data = std::make_shared<SimpleDialogData>();
    const auto button = [](const char* text) {
        return std::make_shared<StandardButtonData>(text, StandardButtonStyle::Primary, nullptr);
    };
    data->SetButtons({button("a"), button("b")});
    ScreenBase& dialog = Open("SimpleDialog", data);
    EXPECT_EQ(Labels(dialog), "a b ");
    // Changes the data of the open dialog, which must rebuild its button row without being opened
    // again.
    data->SetButtons({button("c")});
    Test.Application.Run(2);
    EXPECT_EQ(Labels(dialog), "c ");
}

TEST_F(Modals, DerivedDialogsInheritTextsAndClosing) {
    const int closedBefore = ChestModal::Closed;
    const auto data = std::make_shared<ModalBaseScreenData>();
    data->Title = "A chest";
    ScreenBase& modal = Open("ChestModal", data);
    EXPECT_EQ(modal.Q<toolkit::Label>()->Text(), "A chest");
    // Only the title was set, so the modal has to mark itself as having no description.
    EXPECT_TRUE(modal.HasClass("modal-base--no-description"));
    Screens->CloseOverlay<ChestModal>();
    Test.RunSeconds(0.5f);
    EXPECT_TRUE(Screens->OverlayScreens().empty());
    // The counter must rise by exactly one, and only after the closing animation, for which the
    // wait above leaves time.
    EXPECT_EQ(ChestModal::Closed, closedBefore + 1);
}

TEST_F(Modals, ABlockerStaysUntilItIsClosed) {
    const auto first = ModalUtils::Blocker("first", "");
    // Going back must not close a blocker; the overlay count below would be 1 if it did.
    BackButtonManager::Get().TryGoBack();
    Test.RunSeconds(1);
    ModalUtils::Inform("second", "");
    EXPECT_EQ(Screens->OverlayScreens().size(), 2u);
    first.Close();
    // Closing again through the same handle must have no effect, in particular not on the second
    // dialog, which is still open.
    first.Close();
    Test.RunSeconds(1);
    ASSERT_EQ(Screens->OverlayScreens().size(), 1u);
    const auto left = std::dynamic_pointer_cast<ModalConfirmationScreenData>(
        Screens->OverlayScreens()[0]->GetData());
    EXPECT_EQ(left->Title, "second");
    // `Inform` was called without a callback, yet its data must have one: `IsNotice` in
    // ProcessingModal.cpp takes a dialog with neither this callback nor a cancel button for a
    // notice.
    EXPECT_TRUE(left->OnConfirmClicked);
}

TEST_F(Modals, ATapOutsideClosesOnlyDialogsThatAllowIt) {
    // The tap below goes to the overlay's `BlockingScrim`, so the overlays need a scrim in this
    // test.
    Screens->Scrim = "OverlayScrim";
    // Tells whether the overlay stack still holds anything after the tap, not just the dialog that
    // was opened. The dialog that must close therefore comes first, while the stack is empty.
    const auto isOpenAfterATap = [&](const char* id, const ScreenDataPtr& data) {
        const ScreenBase& overlay = Open(id, data);
        Test.RunSeconds(0.5f);
        overlay.BlockingScrim->Send(toolkit::ClickEvent());
        Test.RunSeconds(1);
        return !Screens->OverlayScreens().empty();
    };
    EXPECT_FALSE(isOpenAfterATap("TrovBasicModal", std::make_shared<TrovBasicModalScreenData>()));
    EXPECT_TRUE(isOpenAfterATap("ChestModal", std::make_shared<ModalBaseScreenData>()));
    EXPECT_TRUE(
        isOpenAfterATap("ModalConfirmation", std::make_shared<ModalConfirmationScreenData>()));
}

TEST_F(Modals, EachButtonCanBePressedOnlyOnce) {
    // `sold` is shared by the sale and the salvage dialog, which is why 2 is expected below: one
    // for each, despite two taps on each.
    int sold = 0, redirected = 0, closed = 0;
    const auto sale = TrovBasicModalScreenData::CreateConfirmationModalData([&] { ++sold; }, [] {},
                                                                            "Sell?", "All of them");
    // Has no rune, so no proceeds are looked up, but the dialog still offers its buttons.
    const auto salvage = std::make_shared<SalvageRuneModalScreenData>();
    salvage->OnSalvageConfirmClicked = [&] { ++sold; };
    const auto full =
        std::make_shared<InventoryFullModalData>(InventoryOverflowType::OverflowWithWarning);
    full->OnModalRedirect = [&] { ++redirected; };
    full->OnModalClosed = [&] { ++closed; };
    const std::pair<const char*, ScreenDataPtr> modals[] = {
        {"TrovBasicModal", sale}, {"SalvageRuneModal", salvage}, {"InventoryFullModal", full}};
    for (const auto& [id, data] : modals) {
        ScreenBase& modal = Open(id, data);
        // The second tap comes 0.05 seconds after the first, while the modal is still closing.
        for (int tap = 0; tap < 2; ++tap) {
            modal.All<StandardButton>().back()->Send(toolkit::ClickEvent());
            Test.RunSeconds(0.05f);
        }
        Test.RunSeconds(1);
        EXPECT_TRUE(Screens->OverlayScreens().empty()) << id;
    }
    EXPECT_EQ(sold, 2);
    EXPECT_EQ(redirected, 1);
    // Following the redirect must not be reported as closing the inventory dialog as well.
    EXPECT_EQ(closed, 0);
}

TEST_F(Modals, AConfirmationClosesEvenIfItsCallbackThrows) {
    const auto data = std::make_shared<ModalConfirmationScreenData>();
    data->ConfirmButtonText = "Sell";
    data->OnConfirmClicked = [] { throw base::Exception("sold out"); };
    auto* const sell = Open("ModalConfirmation", data).All<StandardButton>().back();
    // The exception must reach whoever sent the click, and the dialog must close all the same, so
    // that a failed action doesn't leave the player stuck in it.
    EXPECT_THROW(sell->Send(toolkit::ClickEvent()), base::Exception);
    Test.RunSeconds(1);
    EXPECT_TRUE(Screens->OverlayScreens().empty());
}

TEST_F(Modals, FightStatisticsFollowTheirData) {
    const auto hits = std::make_shared<StatsLineData>("Hits", "12");
    const auto numbers = [&](const StatsLines& lines) {
        ScreenBase& modal =
            Open("GameStatsModal", std::make_shared<GameStatsModalScreenData>(lines));
        // The value changes from "12" to "13" after the modal was opened, so the text below
        // contains 13 only if the line follows its data.
        hits->SetStatValue("13");
        Test.RunSeconds(0.1f);
        std::string text;
        for (auto* const line : modal.All<StatsLine>()) {
            for (auto* const label : line->All<toolkit::Label>()) text += label->Text() + " ";
        }
        return text;
    };
    EXPECT_EQ(numbers({hits, std::make_shared<StatsLineData>("Streak", "4")}), "Hits 13 Streak 4 ");
}

TEST_F(Modals, ProcessingAppearsAfterASecondAndLastsUntilTheLastRequestEnds) {
    // An unset delay stands for one second.
    const auto request = [&](std::optional<float> delay = {}) {
        const auto data = std::make_shared<ProcessingScreenData>();
        data->Delay = delay;
        Screens->ShowOverlay("ProcessingModal", data);
    };
    // The modal is an overlay from the first request on, so being open isn't enough: its content
    // must also be displayed.
    const auto isSeen = [&] {
        if (Screens->OverlayScreens().empty()) return false;
        return Screens->OverlayScreens()[0]->Q("processing__content")->ResolvedStyle().Display ==
               toolkit::Display::Flex;
    };
    // Would appear at 3 seconds. The next request comes at 0.5 and brings this forward to 1.5, so
    // the modal is still hidden at 1.4 seconds and visible at 1.6.
    request(3.f);
    Test.RunSeconds(0.5f);
    request();
    Test.RunSeconds(0.9f);
    EXPECT_FALSE(isSeen());
    Test.RunSeconds(0.2f);
    EXPECT_TRUE(isSeen()) << "the later request has a shorter delay";
    // Two requests are open, so this attempt only lowers the count to 1; the next one closes the
    // modal.
    EXPECT_FALSE(Screens->TryCloseScreen("ProcessingModal"));
    Test.RunSeconds(0.1f);
    EXPECT_TRUE(isSeen());
    EXPECT_TRUE(Screens->TryCloseScreen("ProcessingModal"));
    Test.RunSeconds(0.1f);
    EXPECT_TRUE(Screens->OverlayScreens().empty());

    request();
    Test.RunSeconds(0.5f);
    EXPECT_FALSE(isSeen()) << "the delay must start again";

    const auto& all = ScreenManager::AcceptAllScreens;
    // Taken while a request is open. The processing data excludes itself from snapshots, so
    // applying this one succeeds but brings back no overlay.
    Screens->TakeSnapshot("here", all, all, all);
    Screens->CloseAllOverlays();
    Test.RunSeconds(0.5f);
    EXPECT_TRUE(Screens->ApplySnapshot("here", false, true));
    Test.RunSeconds(0.5f);
    EXPECT_TRUE(Screens->OverlayScreens().empty()) << "no request is left that could close it";
}

TEST_F(Modals, ProcessingDoesNotCoverANotice) {
    Screens->Scrim = "OverlayScrim";
    const auto notice = ModalUtils::Blocker("Out of sync", "");
    Screens->ShowOverlay<ProcessingModal>(std::make_shared<ProcessingScreenData>());
    // Longer than the default delay of one second, so the processing modal is visible when the
    // title is picked.
    Test.RunSeconds(1.5f);
    auto* const title = Screens->OverlayScreens()[0]->Q("title");
    // Picking at the centre of the title must hit the title itself, which fails if the processing
    // modal or its background lies above the notice.
    EXPECT_EQ(Test.Interface.PanelOf({}).Pick(title->WorldBound().Center()), title);
}

TEST_F(Modals, ASupportTicketIsSentOnceAndCanBeRepeatedAfterAFailure) {
    std::vector<UICommand> sent;
    const auto listening = GameUIManager::OnUIMessage().Subscribe(
        [&](const UICommand& command) { sent.push_back(command); });
    ScreenBase& modal = Open("SubmitTicketModal", std::make_shared<SubmitTicketModalData>());
    const auto labels = [&] {
        Test.RunSeconds(0.05f);
        return Labels(modal);
    };
    // The first box holds the address, the second the description.
    const auto boxes = modal.All<TextBox>();
    // The description and the choice are filled in first, so that the address alone decides below
    // whether the ticket can be submitted.
    boxes[1]->SetValue("It broke");
    auto* const list = modal.Q<toolkit::DropDown>();
    list->SetValue(list->Choices().at(0));
    // Each of these must keep the button disabled: nothing at all, a space inside, two @ signs, no
    // dot after the @, and an empty part before the @, before the dot or after it.
    for (const char* const address :
         {"", "a b@c.de", "a@b@c.de", "a@cde", "@c.de", "a@.de", "a@c."}) {
        boxes[0]->SetValue(address);
        EXPECT_EQ(labels(), "CANCEL SUBMIT! ") << address;
    }
    boxes[0]->SetValue(" a@c.de ");
    EXPECT_EQ(labels(), "CANCEL SUBMIT ");
    auto* const submit = modal.All<StandardButton>().back();
    submit->Send(toolkit::ClickEvent());
    // Sent without a pause, so the first click itself must lock the button; only one command may
    // go out.
    submit->Send(toolkit::ClickEvent());
    EXPECT_EQ(labels(), "CANCEL SUBMIT! ");
    ASSERT_EQ(sent.size(), 1u);
    // Plays the part of a failed request. The button must become usable again and the description
    // must be kept, so that the player can retry without typing it again.
    sent[0].OnError(*sent[0].Message, nullptr);
    EXPECT_EQ(labels(), "CANCEL SUBMIT ");
    EXPECT_EQ(boxes[1]->GetValue(), "It broke");
    submit->Send(toolkit::ClickEvent());
    Test.RunSeconds(0.05f);
    ASSERT_EQ(sent.size(), 2u);
    const auto& ticket = dynamic_cast<const TrovSupportTicketMessage&>(*sent[1].Message);
    // Reports success for the second attempt. A confirmation then lies on top, and pressing its
    // button must leave no overlay, so the ticket form has to be gone too.
    ticket.OnTicketSubmitted("17");
    Test.RunSeconds(0.5f);
    EXPECT_EQ(Screens->TopOfOverlayStackID(), "ModalConfirmation");
    Screens->OverlayScreens().back()->Q<StandardButton>()->Send(toolkit::ClickEvent());
    Test.RunSeconds(1);
    EXPECT_TRUE(Screens->OverlayScreens().empty());
}

}  // namespace
}  // namespace ui
