#pragma once

#include <functional>

#include "ui/widgets/base/PressHandler.h"
#include "ui/widgets/base/TrovVisualElement.h"

namespace ui {

enum class TagStyle : int32_t { defaultTag, setTag };
ENUM_NAMES(TagStyle, defaultTag, setTag)

/// A word in a small frame, with an icon or without. A click selects it, or takes that back; a
/// disabled one only informs.
class Tag : public TrovVisualElement {
private:
    PressHandler _press;

public:
    Tag();

    /// Called after each click.
    std::function<void()> ToggleCallback;

    void SetStyle(TagStyle style);
    /// An image's key.
    void SetIconAddress(const std::string& key);
    const std::string& TagLabel() const { return _tagLabel; }
    void SetTagLabel(const std::string& text);
    bool Selected() const { return _selected; }
    void SetSelected(bool selected);
    bool Disabled() const { return !_press.IsEnabled; }
    void SetDisabled(bool disabled);
    /// With `values` it is selected as those say, too.
    void Init(const std::string& text, std::function<void()> toggleCallback, bool value,
              const std::optional<base::Observable<bool>>& values = {});

    void DeclareAttributes(toolkit::Attributes& attributes) const override;

protected:
    void ApplicationBind() override { _press.SetTarget(this); }
    void UpdateElement() override;

private:
    std::string _iconAddress, _tagLabel;
    bool _selected = false;
    base::Subscription _values;
};

enum class TagListStyle : int32_t { Default, Compact };
ENUM_NAMES(TagListStyle, Default, Compact)

/// A row of tags that inform, in its part "tag-list__container".
class TagList : public TrovVisualElement {
public:
    /// Sets the style of the tags that come next.
    void SetStyle(TagListStyle style) { _style = style; }
    /// Shows these tags in the place of those there are.
    void InitializeTags(const std::vector<std::string>& tags);
    /// By the names of those that the catalog knows; without any the list is hidden.
    void InitializeTagIds(const std::vector<std::string>& tagIds);

    void DeclareAttributes(toolkit::Attributes& attributes) const override;

private:
    TagListStyle _style = TagListStyle::Default;
};

}  // namespace ui
