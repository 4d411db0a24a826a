#pragma once

#include "ui/foundation/elements/VisualElementWithSubscriptions.h"

namespace ui {

/// The distances of the device's safe area from the edges of the screen, in panel coordinates.
struct SafeAreaRectOffset {
    float Left = 0, Right = 0, Top = 0, Bottom = 0;
    bool operator==(const SafeAreaRectOffset&) const = default;
};

/// Measures the device's safe area once, at its first layout. The first instance serves the whole
/// interface.
class SafeAreaHandler : public toolkit::Element {
public:
    SafeAreaHandler();
    ~SafeAreaHandler() override;

    static SafeAreaHandler* Instance();
    static SafeAreaRectOffset GetSafeArea(const toolkit::Panel& panel);

    /// Emits the safe area once it has been measured, and immediately to later subscribers.
    base::Observable<SafeAreaRectOffset> SafeArea() const { return _safeArea; }

    /// Displays the safe area in color, for debugging.
    void EnableSafeArea(bool show);

private:
    void MeasureArea();
    void CreateAreaDisplay();

    std::optional<SafeAreaRectOffset> _rect;
    base::ReplaySubject<SafeAreaRectOffset> _safeArea;
    bool _showSafeArea = false;
    toolkit::ElementPtr _areaDisplay;
    base::Subscription _firstLayout;
};

/// Positions an element at the left or right edge of the safe area instead of the screen's edge.
void KeepOffEdge(toolkit::Element& element, bool isRight);

/// Keeps its content within the safe area, including absolute children. `PaddingX` and `PaddingY`
/// are the minimum distances from the edges of the screen.
class SafeAreaContentFitter : public VisualElementWithSubscriptions {
public:
    int PaddingX = 0, PaddingY = 0;

    void DeclareAttributes(toolkit::Attributes& attributes) const override;

protected:
    void Awake() override;

private:
    void UpdatePadding(const SafeAreaRectOffset& offset);
};

}  // namespace ui
