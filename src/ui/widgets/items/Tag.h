#pragma once

#include <functional>

#include "ui/widgets/base/PressHandler.h"
#include "ui/widgets/base/TrovVisualElement.h"

namespace ui {

enum class TagStyle : int32_t { defaultTag, setTag };
ENUM_NAMES(TagStyle, defaultTag, setTag)

/// A short text in a small frame, optionally with an icon. Clicks select and deselect it. A
/// disabled tag is only informative.
class Tag : public TrovVisualElement {
private:
    PressHandler _press;

public:
    Tag();

    /// Called after each click.
    std::function<void()> ToggleCallback;

    void SetStyle(TagStyle style);
    /// Takes an image key.
    void SetIconAddress(const std::string& key);
    const std::string& TagLabel() const { return _tagLabel; }
    void SetTagLabel(const std::string& text);
    bool Selected() const { return _selected; }
    void SetSelected(bool selected);
    bool Disabled() const { return !_press.IsEnabled; }
    void SetDisabled(bool disabled);
    /// If there are `values`, they also change the selection.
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

/// A row of informative tags, in its part "tag-list__container".
class TagList : public TrovVisualElement {
public:
    /// Sets the style of the tags that are added afterward.
    void SetStyle(TagListStyle style) { _style = style; }
    /// Replaces the current tags.
    void InitializeTags(const std::vector<std::string>& tags);
    /// Shows the names of the tags that the catalog knows. If there are none, the list is hidden.
    void InitializeTagIds(const std::vector<std::string>& tagIds);

    void DeclareAttributes(toolkit::Attributes& attributes) const override;

private:
    TagListStyle _style = TagListStyle::Default;
};

}  // namespace ui
