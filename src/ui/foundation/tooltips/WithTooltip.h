#pragma once

#include "ui/foundation/tooltips/Tooltip.h"

namespace ui {

/// An element with a built-in tooltip, which is shown while the element is pressed.
class AnyWithTooltip : public VisualElementWithSubscriptions {
public:
    void SuppressTooltip(bool suppress);
    /// Hides the tooltip, and keeps it hidden while the element is in motion.
    void SetInMotion(bool inMotion);

protected:
    void Awake() override;
    void OnDestroy() override { HideTooltip(); }

    virtual void OnPointerDown(toolkit::PointerDownEvent& event);
    virtual void OnPointerUp(toolkit::PointerEvent& event);
    virtual void OnPointerOut(toolkit::PointerOutEvent& event);
    virtual void OnPointerOver(toolkit::PointerOverEvent& event);
    virtual void OnShowTooltip();
    virtual void HideTooltip();

    virtual std::string TooltipTypeName() const = 0;
    virtual AnyTooltip* FindTooltip(toolkit::Element& document) const = 0;
    /// Returns false if there is no data.
    virtual bool FillTooltip(AnyTooltip& tooltip) const = 0;

    int64_t TimeUntilTooltipInMs = 0;  ///< how long the element must be pressed

private:
    void Listen();
    void StartTimer();
    void CancelTimer();
    void ReleaseUp();
    void BeginShow();
    void HideCompleted();

    toolkit::ElementPtr _container;  // the instance of the tooltip's document
    AnyTooltip* _tooltip = nullptr;
    bool _isHiding = false, _inMotion = false, _suppressed = false;
    toolkit::ItemPtr _pressTimer;
    base::Subscription _firstLayout;
    base::DisposableCollection _pointer;
};

/// `T` is the class of the tooltip, which derives from `Tooltip<U>`. Its name is the key of its
/// layout document.
template <class T>
class WithTooltip : public AnyWithTooltip {
public:
    using Data = std::shared_ptr<const typename T::Data>;

    void UpdateTooltipData(Data data) {
        _data = std::move(data);
        if (_data && _data->ToolTipShowDurationInMS) {
            TimeUntilTooltipInMs = *_data->ToolTipShowDurationInMS;
        }
    }

protected:
    std::string TooltipTypeName() const final { return std::string(toolkit::TypeName<T>()); }
    AnyTooltip* FindTooltip(toolkit::Element& document) const final { return document.Q<T>(); }
    bool FillTooltip(AnyTooltip& tooltip) const final {
        if (_data) static_cast<T&>(tooltip).SetData(*_data);
        return _data != nullptr;
    }

private:
    Data _data;
};

}  // namespace ui
