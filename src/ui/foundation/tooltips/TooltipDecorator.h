#pragma once

#include "ui/foundation/tooltips/Tooltip.h"

namespace ui {

struct TooltipOptions {
    /// Receives the pointer instead of the target.
    toolkit::Element* Hitbox = nullptr;
    /// The key of the tooltip's layout document; if empty, that is its class name.
    std::string AssetKey;
    /// At once, and for as long as the decorator lives.
    bool ShowInstantly = false;
    /// It stays until the player taps anywhere; otherwise it goes with the press.
    bool FullscreenOverlay = true;
};

/// Gives an element a tooltip, which shows on a press. It goes when the element moves. The owner
/// keeps the decorator; it falls silent when the element leaves its panel.
class AnyTooltipDecorator {
public:
    ~AnyTooltipDecorator() { Dispose(); }
    AnyTooltipDecorator(const AnyTooltipDecorator&) = delete;

    /// Takes no notice of the pointer.
    void SuppressTooltip(bool suppress);
    /// Hides it, and keeps it hidden while the target moves.
    void SetInMotion(bool inMotion);
    void Dispose();

protected:
    /// Finds the tooltip in its document and fills it; none when it isn't there.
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
    toolkit::ElementPtr _container;  // the document's instance on show
    AnyTooltip* _tooltip = nullptr;
    bool _suppressed = false, _inMotion = false;
    toolkit::Rect _targetPlace;
    double _visibleSince = 0;
    std::string _screenName;
    toolkit::ItemPtr _pressTimer, _placeCheck;
    base::DisposableCollection _pointer, _subs;
};

/// `T` is the tooltip's class, a `Tooltip<U>`.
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
