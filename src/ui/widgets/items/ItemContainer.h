#pragma once

#include "ui/foundation/elements/VisualElementWithSubscriptions.h"

namespace ui {

/// The header of a container: the label "header-label" and the line "div". It is hidden without a
/// text.
class ItemContainerHeader final : public toolkit::Element {
public:
    void SetData(const std::string& text);
};

/// A titled box for elements of any kind, in "container". They are arranged in a column, or in rows
/// that wrap.
class ItemContainer final : public VisualElementWithSubscriptions {
public:
    static constexpr const char *JUSTIFY_START = "Start", *JUSTIFY_SPACE = "Space";

    /// Moves the items from their previous parents into the container. `spacing` is the space
    /// between rows; without it, the previous value is kept.
    void SetData(const std::vector<toolkit::ElementPtr>& items, const std::string& header,
                 std::optional<float> spacing = {}, bool isHorizontal = true);
    /// Takes `JUSTIFY_START` or `JUSTIFY_SPACE`.
    void SetContainerJustify(const std::string& justify);
    /// Sets the space above all items.
    void SetContainerSpacing(float spacing);
    void SetItemSpacing(float spacing);

protected:
    void OnAttach() override;

private:
    void ApplySpacing();

    float _spacing = 0;
};

}  // namespace ui
