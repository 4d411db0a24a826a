#include <gtest/gtest.h>

#include "engine/core/World.h"
#include "toolkit/controls/Label.h"
#include "ui/foundation/InterfaceTesting.h"
#include "ui/foundation/UIDocument.h"
#include "ui/foundation/screens/ScreenManager.h"
#include "ui/modals/ModalBase.h"
#include "ui/modals/ModalConfirmation.h"
#include "ui/modals/ModalUtils.h"
#include "ui/modals/SimpleDialog.h"
#include "ui/widgets/buttons/StandardButtonRow.h"

namespace ui {

struct ChestModal : ModalBase {
    static inline int Closed = 0;

protected:
    void OnCloseAnimationComplete() override { ++Closed; }
};

namespace {

class Modals : public testing::Test {
protected:
    Modals() {
        Test.Interface.Documents().Registry().Add<ChestModal>();
        engine::Node& node = engine::Node::Create("Interface");
        node.SetActive(false);
        node.AddComponent<UIDocument>().Layout = "Main";
        Screens = &node.AddComponent<ScreenManager>();
        node.SetActive(true);
    }
    ScreenBase& Open(const char* id, const ScreenDataPtr& data) {
        Screens->ShowOverlay(id, data);
        Test.RunSeconds(0.1f);
        return *Screens->OverlayScreens().back();
    }
    std::string Labels(ScreenBase& modal) {
        std::string text;
        for (auto* button : modal.All<StandardButton>()) {
            const auto data = button->GetOrCreateData();
            text += data->LabelText() + (data->IsEnabled() ? " " : "! ");
        }
        return text;
    }

    TestInterface Test{
        {{"ChestModal.xml",
          "<ui:Document><ChestModal><ui:Label name=\"modal-base__title\"/></ChestModal>"
          "</ui:Document>"}}};
    ScreenManager* Screens;
};

TEST_F(Modals, AQuestionWaitsForItsTimeAndIsAnsweredOnce) {
    std::string answers;
    const auto data = std::make_shared<ModalConfirmationScreenData>();
    data->ConfirmButtonText = "Accept";
    data->CancelButtonText = "Decline";
    data->OnConfirmClicked = [&] { answers += "yes"; };
    data->OnCancelClicked = [&] { answers += "no"; };
    data->ButtonCountdown = 2;
    ScreenBase& modal = Open("ModalConfirmation", data);
    EXPECT_EQ(Labels(modal), "Decline (2)! Accept (2)! ");
    auto* const confirm = modal.All<StandardButton>().back();
    confirm->Send(toolkit::ClickEvent());
    Test.RunSeconds(1);
    EXPECT_EQ(Labels(modal), "Decline (1)! Accept (1)! ");
    Test.RunSeconds(1);
    EXPECT_EQ(Labels(modal), "Decline Accept ");
    EXPECT_EQ(answers, "");
    confirm->Send(toolkit::ClickEvent());
    Test.RunSeconds(0.1f);
    for (auto* const button : modal.All<StandardButton>()) button->Send(toolkit::ClickEvent());
    EXPECT_EQ(answers, "yes");
    Test.RunSeconds(0.5f);
    EXPECT_TRUE(Screens->OverlayScreens().empty());
}

TEST_F(Modals, ADialogsButtonsMayChange) {
    const auto data = std::make_shared<SimpleDialogData>();
    const auto button = [](const char* text) {
        return std::make_shared<StandardButtonData>(text, StandardButtonStyle::Primary, nullptr);
    };
    data->SetButtons({button("a"), button("b")});
    ScreenBase& dialog = Open("SimpleDialog", data);
    EXPECT_EQ(Labels(dialog), "a b ");
    data->SetButtons({button("c")});
    Test.Application.Run(2);
    EXPECT_EQ(Labels(dialog), "c ");
}

TEST_F(Modals, OnesOfTheirOwnHaveTheBasesTextsAndEnd) {
    const int closedBefore = ChestModal::Closed;
    const auto data = std::make_shared<ModalBaseScreenData>();
    data->Title = "A chest";
    ScreenBase& modal = Open("ChestModal", data);
    EXPECT_EQ(modal.Q<toolkit::Label>()->Text(), "A chest");
    EXPECT_TRUE(modal.HasClass("modal-base--no-description"));
    Screens->CloseOverlay<ChestModal>();
    Test.RunSeconds(0.5f);
    EXPECT_TRUE(Screens->OverlayScreens().empty());
    EXPECT_EQ(ChestModal::Closed, closedBefore + 1);
}

TEST_F(Modals, ABlockerStaysUntilItIsClosed) {
    const auto first = ModalUtils::Blocker("first", "");
    ModalUtils::Inform("second", "");
    EXPECT_EQ(Screens->OverlayScreens().size(), 2u);
    first();
    first();
    Test.RunSeconds(1);
    ASSERT_EQ(Screens->OverlayScreens().size(), 1u);
    const auto left = std::dynamic_pointer_cast<ModalConfirmationScreenData>(
        Screens->OverlayScreens()[0]->GetData());
    EXPECT_EQ(left->Title, "second");
    EXPECT_TRUE(left->OnConfirmClicked);
}

}  // namespace
}  // namespace ui
