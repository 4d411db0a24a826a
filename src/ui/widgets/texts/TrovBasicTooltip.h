#pragma once

#include "ui/core/store/UIPosition.h"
#include "ui/foundation/tooltips/Tooltip.h"
#include "ui/foundation/tween/Animation.h"
#include "ui/foundation/tween/MarbolenTween.h"

namespace ui {

struct TrovTooltipData : TooltipData {
    std::string Title, SubTitle;
    std::string Description;  ///< a rich text
    std::string IconClass;    ///< for the picture
    toolkit::ElementPtr FooterElement;
    UIPosition Position = UIPosition::Top;
    toolkit::Align Align = toolkit::Align::FlexStart;  ///< along the target's side
    bool AutoAdjustPosition = true;                    ///< takes another side where it has no room
};

/// A small card beside its target, out of which it slides. Its parts are "background" and in it
/// "content", the labels "title" and "subtitle", the rich text "description", the divider "div" and
/// "image". The background gets a class for its side: "position-top" and so on.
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
