#pragma once

#include "ui/foundation/tooltips/Tooltip.h"

namespace ui {

struct TooltipOptions {
    /// The element that receives the pointer events instead of the target.
    toolkit::Element* Hitbox = nullptr;
    /// The key of the tooltip's layout document. If empty, it is the name of the tooltip's class.
    std::string AssetKey;
    /// Shows the tooltip at once, and for as long as the decorator exists.
    bool ShowInstantly = false;
    /// If true, the tooltip stays until the player taps anywhere. If false, it is hidden when the
    /// press ends.
    bool FullscreenOverlay = true;
};

/// Adds a tooltip to an element, which appears when the element is pressed, and is hidden when the
/// element moves. The decorator must be kept by its owner. It stops working when the element leaves
/// its panel.
class AnyTooltipDecorator {
public:
    ~AnyTooltipDecorator() { Dispose(); }
    AnyTooltipDecorator(const AnyTooltipDecorator&) = delete;

    /// Ignores the pointer while suppressed.
    void SuppressTooltip(bool suppress);
    /// Hides the tooltip, and keeps it hidden while the target is in motion.
    void SetInMotion(bool inMotion);
    void Dispose();

protected:
    /// Finds the tooltip in an instance of its document and fills it. Returns null if there is
    /// none.
    using Fill = std::function<AnyTooltip*(toolkit::Element& document)>;
    AnyTooltipDecorator(toolkit::Element& target, std::string tooltipId, std::string typeName,
                        Fill fill, const TooltipOptions& options);

private:
    void Listen();
    void StartTimer();
    void CancelTimer();
    void RequestHide();
    void Show();
    void Hide();
    void ReportDismissed() const;

    const std::weak_ptr<toolkit::Element> _target;
    const std::weak_ptr<toolkit::Element> _hitbox;
    const std::string _tooltipId, _typeName, _assetKey;
    const Fill _fill;
    const bool _fullscreenOverlay;

    toolkit::TemplatePtr _layout;
    toolkit::ElementPtr _container;  // the instance of the document that is visible
    AnyTooltip* _tooltip = nullptr;
    bool _suppressed = false, _inMotion = false;
    toolkit::Rect _targetPlace;
    std::optional<toolkit::Vector2> _pressedAt;  // until the press that opens the tooltip ends
    double _visibleSince = 0;
    std::string _screenName;
    toolkit::ItemPtr _pressTimer, _placeCheck;
    base::DisposableCollection _pointer, _subs;
};

/// `T` is the class of the tooltip, which derives from `Tooltip<U>`.
template <class T>
class TooltipDecorator final : public AnyTooltipDecorator {
public:
    using Data = std::shared_ptr<const typename T::Data>;

    TooltipDecorator(toolkit::Element& target, std::string tooltipId, Data data,
                     const TooltipOptions& options = {})
        : AnyTooltipDecorator(target, std::move(tooltipId), std::string(toolkit::TypeName<T>()),
                              data ? Fill([data](toolkit::Element& document) -> AnyTooltip* {
                                  T* tooltip = document.Q<T>();
                                  if (tooltip) tooltip->SetData(*data);
                                  return tooltip;
                              })
                                   : Fill(),
                              options) {}
};

}  // namespace ui
