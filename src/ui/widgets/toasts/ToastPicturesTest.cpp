/*
 * Fills a page with toasts of several kinds and checks its look. Add does by hand what
 * ToastPresentationManager does for a stack, so its slot class, scale and offset have to match the
 * manager's.
 */
#include "ui/widgets/PicturesTesting.h"
#include "ui/widgets/items/Avatar.h"
#include "ui/widgets/toasts/TrovToast.h"

namespace ui {
namespace {

TrovToast& Add(toolkit::Element& widgets, const char* layer, const char* title,
               const char* description, const char* icon = "", int depth = 0) {
    const auto slot = UserInterface::Current().Documents().Layout("Toast")->Instantiate();
    slot->AddClass("toast-slot");
    widgets.Q(layer)->Add(slot);
    auto& toast = *slot->Q<TrovToast>();
    toast.Initialize(title, description, icon);
    toast.Show();
    toast.SetPosition(*slot, 1 - 0.05f * static_cast<float>(depth), 8 * static_cast<float>(depth));
    return toast;
}

void Fill(toolkit::Element& widgets) {
    // The oldest toast comes first, since later children lie in front. Depth 2 gives scale 0.9 and
    // offset 16.
    Add(widgets, "stack", "Älteste", "", "", 2);
    Add(widgets, "stack", "Ältere", "", "", 1);
    Add(widgets, "stack", "Die Hafenmeisterschaft beginnt",
        "Kommt an den Kai, bevor die Flut da ist.");
    Add(widgets, "second", "TÄGLICHE ZIELE ABGESCHLOSSEN", "飛鳥と三回戦う", "icon_hs_objectives");
    auto& invite = Add(widgets, "third", "さくら möchte mit dir befreundet sein", "");
    const auto player = std::make_shared<AvatarData>();
    player->SetAsset("default_base_portrait");
    player->SetFrame("frame_starter");
    player->SetLevel(14);
    invite.SetToastStyle(ToastStyle::AVATAR);
    invite.SetAvatarData(player);
    invite.SetHasButtons(true);
    // Add has already shown this toast in the default style. Show picks its tweens by style, so
    // the avatar style needs a second call to bring in the shadow, the tray and the icon.
    invite.Show();
    std::string message;
    for (int line = 1; line < 50; ++line) message += std::to_string(line) + ". Zeile\n";
    Add(widgets, "fourth", "Eine lange Nachricht", message.c_str());
}

TEST(ToastPictures, OfEachKind) {
    EXPECT_TRUE(LooksAsItShould("ui/widgets/toasts", "Toasts", Fill, 1.5f));
}

}  // namespace
}  // namespace ui
