#pragma once

#include <array>
#include <optional>

#include "engagement/motd/MotdManager.h"
#include "ui/core/utils/CountdownLabelController.h"
#include "ui/foundation/elements/VisualElementWithSubscriptions.h"
#include "ui/foundation/tween/Animation.h"

namespace ui {

class PageMeter;
class TrovImage;

/// Shows the messages of the day one after the other, each for its own duration. A swipe turns the
/// page, and a tap follows the message's link. When no messages are left, the last one remains.
///
/// Its document contains the `TrovImage`s "image-0" and "image-1", the labels "title", "subtitle",
/// "caption" and "ends-in", a `PageMeter`, "input-flash" and, on top of all of them,
/// "input-handler".
class MOTDBanner : public VisualElementWithSubscriptions {
protected:
    void Bind() override;
    void Dispose() override;

private:
    static constexpr int None = -1;
    static constexpr int MostDots = 5;
    // In panel units.
    static constexpr float TapEnds = 10, SwipeCounts = 40, SwipeTurns = 120;

    void SetMessages(std::vector<engagement::MotdMessagePtr> messages);
    /// Turns to the next page for 1, and to the previous one for -1.
    void Turn(int direction);
    void Show(int index, int direction);
    void ShowEnd(const std::optional<base::UtcTime>& end);
    void WaitForNextPage();

    void Press(const toolkit::PointerDownEvent& down);
    void Drag(const toolkit::PointerMoveEvent& move);
    void Lift(const toolkit::PointerUpEvent& up);
    void Swipe(float way);
    /// Stops following the finger, however the drag ended.
    void EndDrag();
    void Follow();

    std::vector<engagement::MotdMessagePtr> _messages;
    engagement::MotdMessagePtr _shown;
    int _index = 0;
    toolkit::ItemPtr _nextPage;
    std::optional<CountdownLabelController> _endsIn;
    std::array<TrovImage*, 2> _images{};  // the front one first
    Animation _animPage{*this}, _animFlash{*this};

    int _pointerId = None;
    float _dragStart = 0;
    bool _isTap = false;
};

}  // namespace ui
