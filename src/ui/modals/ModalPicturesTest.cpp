/*
 * Tests the look of modals, each taken from a named document and filled with data made for the
 * test. `Looks` takes the modal out of its parent, sets it up, puts it back and starts its opening
 * animation, while `LooksAsItShould` gives the verdict.
 */
#include "ui/core/strings/SettingsStrings.h"
#include "ui/modals/InventoryFullModal.h"
#include "ui/modals/SubmitTicketModal.h"
#include "ui/widgets/PicturesTesting.h"

namespace ui {
namespace {

/// `makeData` is called after the interface is created, because there are no texts before.
testing::AssertionResult Looks(const char* name, const std::function<ScreenDataPtr()>& makeData) {
    return LooksAsItShould(
        "ui/modals", name,
        [&](toolkit::Element& widgets) {
            auto& modal = *widgets.Q<ScreenBase>();
            // The parent may hold the only reference, so without this the modal could be destroyed
            // when it is removed.
            const auto hold = modal.shared_from_this();
            toolkit::Element& parent = *modal.Parent();
            modal.RemoveFromHierarchy();
            modal.Setup("modal", makeData ? makeData() : modal.MakeData(), true);
            // Added back only after `Setup`, so that the modal is attached with its data in place.
            // `ModalTextInput::OnAttach`, for one, does nothing without data.
            parent.Add(hold);
            modal.ShowSequence({}, {});
        },
        1.5f);
}

// With no function given, the modal's own `MakeData` supplies the data.
TEST(ModalPictures, ANewName) { EXPECT_TRUE(Looks("Modals", {})); }

TEST(ModalPictures, AFullInventory) {
    EXPECT_TRUE(Looks("Rewards", [] {
        economy::PresentationEntries rewards;
        for (const char* const icon :
             {"icon-gear-might-t3", "icon-chest", "icon-currencies-hard"}) {
            rewards.push_back(
                std::make_shared<economy::StandardPresentationEntry>(nullptr, icon, 3));
        }
        // The type matters here: with `NoSpaceInbox` the modal would ignore these rewards and show
        // no cards.
        return std::make_shared<InventoryFullModalData>(InventoryOverflowType::OverflowWithWarning,
                                                        rewards);
    }));
}

TEST(ModalPictures, ATicket) {
    EXPECT_TRUE(Looks("Ticket", [] {
        const auto data = std::make_shared<SubmitTicketModalData>();
        data->Title = SettingsStrings::SupportModalTitle;
        data->Description = SettingsStrings::SupportModalDescription;
        return data;
    }));
}

}  // namespace
}  // namespace ui
