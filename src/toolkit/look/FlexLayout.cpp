#include "toolkit/look/FlexLayout.h"

#include "base/Unhandled.h"
#include "toolkit/core/EventHandlers.h"

namespace toolkit {

bool FlexLayout::Update(Element& root) {
    if (!root._dirtyLayout) return false;
    std::vector<ElementPtr> moved;
    const auto place = [&](const auto& self, Element& e, const Rect& rect) -> void {
        e._dirtyLayout = false;
        if (!e.IsDisplayed()) return;
        e._layout = rect;
        if (e._layout != e._reported && e._handlers) moved.push_back(e.shared_from_this());
        for (const ElementPtr& part : e._parts) {
            const Resolved& style = part->_style;
            self(self, *part,
                 {style.Left.Of(rect.Width), style.Top.Of(rect.Height),
                  style.Width.Of(rect.Width, rect.Width),
                  style.Height.Of(rect.Height, rect.Height)});
        }
    };
    place(place, root, {0, 0, root._style.Width.Value, root._style.Height.Value});
    for (const ElementPtr& element : moved) {
        if (!element->GetPanel() || element->_layout == element->_reported) continue;
        GeometryEvent event;
        event.Old = element->_reported;
        event.New = element->_reported = element->_layout;
        try {
            element->Send(event);
        } catch (...) {
            base::ReportUnhandled(std::current_exception(), "a geometry handler");
        }
    }
    return true;
}

}  // namespace toolkit
