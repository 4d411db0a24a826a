#pragma once

#include "ui/foundation/elements/VisualElementWithSubscriptions.h"

namespace ui {

/// How far the device's safe area lies from each edge of the screen, in units of a panel.
struct SafeAreaRectOffset {
    float Left = 0, Right = 0, Top = 0, Bottom = 0;
    bool operator==(const SafeAreaRectOffset&) const = default;
};

/// Measures the safe area once, at its first layout. The first one there is measures for all.
class SafeAreaHandler : public toolkit::Element {
public:
    SafeAreaHandler();
    ~SafeAreaHandler() override;

    static SafeAreaHandler* Instance();
    static SafeAreaRectOffset GetSafeArea(const toolkit::Panel& panel);

    /// Told as soon as it is measured.
    base::Observable<SafeAreaRectOffset> SafeArea() const { return _safeArea; }

    /// Shows the measured area in colours, for developers.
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

/// Moves what stands at the left or right edge of the screen as far from it as the safe area is.
void KeepOffEdge(toolkit::Element& element, bool isRight);

/// Keeps its content inside the safe area, and at least so far from the edges.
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
