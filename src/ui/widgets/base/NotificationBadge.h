#pragma once

#include "ui/foundation/tween/Animation.h"
#include "ui/widgets/base/TrovVisualElement.h"

namespace toolkit {
class Label;
}

namespace ui {

enum class NotificationBadgeType : int32_t { ACTION, NEW, MESSAGE };
ENUM_NAMES(NotificationBadgeType, ACTION, NEW, MESSAGE)
enum class NotificationBadgeSize : int32_t { DEFAULT, SMALL };
ENUM_NAMES(NotificationBadgeSize, DEFAULT, SMALL)

/// The dot that marks something new: plain, with a number or with an icon. All visible badges pulse
/// in sync. Its parts are the rings "outer", "mid" and "inner", "icon" and "iconShadow", and a
/// label inside "notification-badge__outlined-label".
class NotificationBadge : public TrovVisualElement {
public:
    NotificationBadgeType BadgeType() const { return _badgeType; }
    void SetBadgeType(NotificationBadgeType type);
    NotificationBadgeSize Size() const { return _size; }
    void SetSize(NotificationBadgeSize size);
    bool Numeric() const { return _numeric; }
    void SetNumeric(bool numeric);
    int Count() const { return _count; }
    /// Sets the number without making it visible; `SetCount` does both.
    void SetCountValue(int count);
    const std::string& IconClass() const { return _iconClass; }
    void SetIconClass(const std::string& iconClass);

    bool IsShowing() const { return _isShowing || _needsShow; }
    void SetVisible(bool visible);
    void SetCount(int count);
    void SetNew();
    /// Returns null if the badge hasn't been in a panel yet. In that case, it appears when it is
    /// added to one.
    MarbolenTween::Sequence Show();
    MarbolenTween::Sequence Hide();

    void DeclareAttributes(toolkit::Attributes& attributes) const override;

protected:
    void Bind() override;
    void Awake() override;
    void UpdateElement() override;
    void AnimateSetup() override;
    void Dispose() override;

private:
    bool HasRings() const { return _outer && _mid && _inner; }
    void Pulse();

    NotificationBadgeType _badgeType = NotificationBadgeType::ACTION;
    NotificationBadgeSize _size = NotificationBadgeSize::DEFAULT;
    bool _numeric = false;
    int _count = 0;
    std::string _iconClass;
    Element *_outer = nullptr, *_mid = nullptr, *_inner = nullptr, *_icon = nullptr,
            *_iconShadow = nullptr;
    toolkit::Label* _label = nullptr;
    bool _isShowing = false, _needsShow = false;
    base::Subscription _pulses;
    Animation _animShowHide{*this}, _animPulse{*this};
};

}  // namespace ui
