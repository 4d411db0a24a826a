#pragma once

#include "ui/foundation/elements/VisualElementWithSubscriptions.h"
#include "ui/widgets/items/Avatar.h"

namespace ui {

/// Shows who a player is: an `Avatar`, the labels "name" and "username", "copy-button", which
/// copies the username, and "edit-button", which opens a context menu.
class AvatarPanel final : public VisualElementWithSubscriptions {
public:
    using ContextMenuAction = std::function<void(toolkit::Vector2 position)>;

    /// `contextMenu` is called with the position of the tap in panel coordinates.
    void SetData(std::shared_ptr<AvatarData> avatar, const std::string& name,
                 const std::string& username, bool isLocalPlayer, ContextMenuAction contextMenu);

protected:
    void Bind() override;

private:
    void Copy();

    ContextMenuAction _contextMenu;
};

/// Shows a level in "level-label", and the progress toward the next one as a ring in
/// "level-meter".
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
