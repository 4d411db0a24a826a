#pragma once

#include "ui/foundation/tooltips/TooltipDecorator.h"
#include "ui/widgets/texts/TrovBasicTooltip.h"

namespace ui {

/// A widget's tooltip, which the widget still has when it comes back from elsewhere.
class Explanation {
public:
    explicit Explanation(toolkit::Element& widget, bool fullscreenOverlay = true)
        : _widget(widget), _fullscreenOverlay(fullscreenOverlay) {}

    /// Sets the explanation, in the place of an earlier one.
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
    /// For the widget's `OnAttach`: a decorator ends when its element leaves the panel.
    void Attach() {
        _decorator = nullptr;  // before there is a new one of that id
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
