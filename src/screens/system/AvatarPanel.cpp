/*
 * Fills two small profile elements from values that their owner passes in. The panel keeps only
 * the context menu action and reads the username back from its label when it is copied. The badge
 * keeps its progress, because the ring is drawn later, in a callback that runs on repaint.
 */
#include "screens/system/AvatarPanel.h"

#include <algorithm>

#include "engine/device/Device.h"
#include "toolkit/controls/Label.h"
#include "toolkit/core/DrawContext.h"
#include "ui/core/messages/PlatformMessages.h"
#include "ui/core/store/GameUIManager.h"
#include "ui/core/strings/SocialStrings.h"
#include "ui/foundation/elements/VisualElementExtensions.h"
#include "ui/foundation/services/AudioEvents.h"

namespace ui {

void AvatarPanel::Bind() {
    Subs.Add(MustQ(*this, "edit-button").On<toolkit::ClickEvent>([this](auto& event) {
        // Calls a copy, so the action stays valid while it runs even if it leads to SetData, which
        // replaces the member. An empty action is skipped.
        if (const auto open = _contextMenu) open(event.Position);
    }));
    Subs.Add(MustQ(*this, "copy-button").On<toolkit::ClickEvent>([this](auto&) { Copy(); }));
}

void AvatarPanel::SetData(std::shared_ptr<AvatarData> avatar, const std::string& name,
                          const std::string& username, bool isLocalPlayer,
                          ContextMenuAction contextMenu) {
    MustQ<Avatar>(*this).SetDataSource(std::move(avatar));
    MustQ<toolkit::Label>(*this, "name").SetText(name);
    MustQ<toolkit::Label>(*this, "username").SetText(username);
    auto& icon = MustQFromInstance(*this, "edit-button", "icon");
    // The same button serves both cases, so exactly one of the two icon classes is on at a time.
    icon.EnableClass("edit-button__icon", isLocalPlayer);
    icon.EnableClass("contextmenu-button_icon", !isLocalPlayer);
    _contextMenu = std::move(contextMenu);
}

void AvatarPanel::Copy() {
    PlayAudioEvent(AudioEvents::Click);
    const auto& username = MustQ<toolkit::Label>(*this, "username").Text();
    engine::Device::Current().SetClipboard(username);
    GameUIManager::SendUIMessage(TrovToastMessage({.Title = PlayerProfileStrings::IDCopied}));
}

void ProfileBadge::Bind() {
    auto& meter = MustQ(*this, "level-meter");
    Subs.Add(meter.OnDraw([this, &meter](toolkit::DrawContext& context) {
        const toolkit::Rect bound = meter.LocalBound();
        toolkit::Painter& painter = context.Painter;
        painter.LineWidth = 2;
        painter.StrokeColor = {121 / 255.f, 1, 1, 1};
        painter.BeginPath();
        // The sweep is in degrees: a progress of 0.25 gives an arc from 0 to 90, and 1 closes the
        // ring.
        painter.Arc(bound.Center(), bound.width / 2, 0, _progress * 360);
        painter.Stroke();
    }));
}

void ProfileBadge::SetData(int level, float progress) {
    SetLevel(level);
    SetProgress(progress);
}

void ProfileBadge::SetLevel(int level) {
    MustQ<toolkit::Label>(*this, "level-label").SetText(std::to_string(level));
}

void ProfileBadge::SetProgress(float progress) {
    // Values out of range are limited, so 1.3 draws a full ring and -0.2 draws none.
    _progress = std::clamp(progress, 0.f, 1.f);
    // The draw callback reads the new progress only when the meter is painted again.
    MustQ(*this, "level-meter").Repaint();
}

}  // namespace ui
