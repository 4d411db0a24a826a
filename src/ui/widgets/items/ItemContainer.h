#pragma once

#include "ui/foundation/elements/VisualElementWithSubscriptions.h"

namespace ui {

/// What is in a container: the label "header-label" and the line "div". Not shown without a text.
class ItemContainerHeader final : public toolkit::Element {
public:
    void SetData(const std::string& text);
};

/// A titled box around elements of any kind, in "container": in a column, or in rows as long as
/// there is room.
class ItemContainer final : public VisualElementWithSubscriptions {
public:
    static constexpr const char *JUSTIFY_START = "Start", *JUSTIFY_SPACE = "Space";

    /// The items leave where they were. Between rows there is `spacing`, or what there was before.
    void SetData(const std::vector<toolkit::ElementPtr>& items, const std::string& header,
                 std::optional<float> spacing = {}, bool isHorizontal = true);
    /// One of the two above.
    void SetContainerJustify(const std::string& justify);
    /// Above all items.
    void SetContainerSpacing(float spacing);
    void SetItemSpacing(float spacing);

protected:
    void OnAttach() override;

private:
    void ApplySpacing();

    float _spacing = 0;
};

}  // namespace ui
