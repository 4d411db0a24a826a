#pragma once

#include "screens/social/SocialPlayerData.h"
#include "ui/foundation/elements/VisualElementWithSubscriptionsOf.h"
#include "ui/widgets/buttons/ButtonBase.h"

namespace ui {

/// A dot in the color of a player's status.
class StatusIndicator : public VisualElementWithEditorConfigSwitch<SocialPlayerData> {
protected:
    void Bind() override;
};

/// A player's portrait with status, name and current activity. Contains a `PlayerAvatar` and a
/// `StatusIndicator`; the document binds the texts.
class SocialPlayerElement : public VisualElementWithEditorConfigSwitch<SocialPlayerData> {
protected:
    void Bind() override;
    bool OnDataSourceChanged(SocialPlayerData* data) override;
};

class FriendChatButtonData : public StandardButtonData {
    UI_PROP(std::shared_ptr<ui::SocialPlayerData>, SocialPlayerData)
};

/// A button that shows a player in a `SocialPlayerElement`.
class FriendChatButton : public ButtonBaseOf<FriendChatButtonData> {
protected:
    void Bind() override;
};

}  // namespace ui
