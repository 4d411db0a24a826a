#pragma once

#include "ui/foundation/tooltips/TooltipDecorator.h"
#include "ui/widgets/texts/TrovBasicTooltip.h"

namespace ui {

/// The tooltip of a widget. It still works after the widget has been detached and attached again.
class Explanation {
public:
    explicit Explanation(toolkit::Element& widget, bool fullscreenOverlay = true)
        : _widget(widget), _fullscreenOverlay(fullscreenOverlay) {}

    /// Replaces the previous tooltip.
    void Set(const std::string& tooltipId, const std::string& title, const std::string& description,
             UIPosition position, const std::string& subtitle = {}) {
        const auto data = std::make_shared<TrovTooltipData>();
        data->Title = title;
        data->SubTitle = subtitle;
        data->Description = description;
        data->Position = position;
        _tooltipId = tooltipId;
        _data = data;
        if (_widget.GetPanel()) Attach();
    }
    bool IsSet() const { return _data != nullptr; }
    void Clear() {
        _decorator = nullptr;
        _data = nullptr;
    }
    /// Must be called in the widget's `OnAttach`, because a decorator ends when its element leaves
    /// the panel.
    void Attach() {
        _decorator = nullptr;  // must end first, because the new one has the same id
        if (!_data) return;
        _decorator = std::make_unique<TooltipDecorator<TrovBasicTooltip>>(
            _widget, _tooltipId, _data, TooltipOptions{.FullscreenOverlay = _fullscreenOverlay});
    }

private:
    toolkit::Element& _widget;
    const bool _fullscreenOverlay;
    std::string _tooltipId;
    std::shared_ptr<const TrovTooltipData> _data;
    std::unique_ptr<TooltipDecorator<TrovBasicTooltip>> _decorator;
};

}  // namespace ui
