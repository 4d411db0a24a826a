#pragma once

#include "ui/foundation/elements/VisualElementWithSubscriptions.h"
#include "ui/widgets/items/Avatar.h"

namespace ui {

/// Who a player is: an `Avatar`, the labels "name" and "username", "copy-button", which copies the
/// username, and "edit-button" for all that can be done with him.
class AvatarPanel final : public VisualElementWithSubscriptions {
public:
    using ContextMenuAction = std::function<void(toolkit::Vector2 position)>;

    /// The action gets the place of the tap in the panel.
    void SetData(std::shared_ptr<AvatarData> avatar, const std::string& name,
                 const std::string& username, bool isLocalPlayer, ContextMenuAction contextMenu);

protected:
    void Bind() override;

private:
    void Copy();

    ContextMenuAction _contextMenu;
};

/// A level, "level-label", in a ring that closes towards the next one, "level-meter".
class ProfileBadge final : public VisualElementWithSubscriptions {
public:
    void SetData(int level, float progress);
    void SetLevel(int level);
    /// From 0 to 1.
    void SetProgress(float progress);

protected:
    void Bind() override;

private:
    float _progress = 0;
};

}  // namespace ui
