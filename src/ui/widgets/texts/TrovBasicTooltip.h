#pragma once

#include "ui/core/store/UIPosition.h"
#include "ui/foundation/tooltips/Tooltip.h"
#include "ui/foundation/tween/Animation.h"
#include "ui/foundation/tween/MarbolenTween.h"

namespace ui {

struct TrovTooltipData : TooltipData {
    std::string Title, SubTitle;
    std::string Description;  ///< a rich text
    std::string IconClass;    ///< style class of the image
    toolkit::ElementPtr FooterElement;
    UIPosition Position = UIPosition::Top;
    toolkit::Align Align = toolkit::Align::FlexStart;  ///< along the target's side
    bool AutoAdjustPosition = true;                    ///< uses another side if there is no room
};

/// A small card that slides out beside its target. Its parts are "background" with "content"
/// inside, the labels "title" and "subtitle", the rich text "description", the divider "div" and
/// "image". The background has a class for its side, such as "position-top".
class TrovBasicTooltip : public Tooltip<TrovTooltipData> {
public:
    void SetData(const TrovTooltipData& data) override;
    void Show(toolkit::Element& target) override;
    void Hide() override;

protected:
    void OnAttach() override;

private:
    void SetText(const char* label, const std::string& text);
    void Place();
    toolkit::Vector2 CornerAt(UIPosition side, const toolkit::Rect& target,
                              toolkit::Vector2 size) const;

    TrovTooltipData _data;
    std::weak_ptr<toolkit::Element> _target;
    Animation _animShowHide{*this};
};

}  // namespace ui
