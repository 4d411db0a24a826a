#pragma once

#include <string>

#include "engine/core/Component.h"
#include "toolkit/core/Element.h"

namespace engine {
class Node;
}

namespace ui {

/// Helpers for element trees, for positions in the 3D world, and for assets.
namespace Utils {

// Let all descendants ignore pointers, or receive them again; with `includeRoot`, the element
// itself too.
void IgnoreDownTheHierarchy(toolkit::Element* element, bool includeRoot);
void PositionDownTheHierarchy(toolkit::Element* element, bool includeRoot);
/// The same as `IgnoreDownTheHierarchy`, except that elements named `exception` receive pointers,
/// even the element itself.
void IgnoreDownTheHierarchyExcept(toolkit::Element* element, const std::string& exception,
                                  bool includeRoot);
void TransferStylesFromTemplate(const toolkit::Element& from, toolkit::Element& to);
/// Returns where the main camera sees the node, in units of the panel's reference size, with y
/// pointing up.
toolkit::Vector2 TransformToScreenPoint(const engine::Node& node, toolkit::Vector2 reference);

/// Returns true if the asset catalog contains the key.
bool AddressableResourceExists(const std::string& key);
namespace detail {
engine::Object* LoadKept(const std::string& key);
}
/// Loads an asset and blocks until it is there. The asset stays in memory as long as the interface
/// exists. If it can't be loaded, logs that and returns null.
template <class T>
T* LoadAddresableResourceSync(const std::string& key) {
    return dynamic_cast<T*>(detail::LoadKept(key));
}
/// The same for a layout document.
toolkit::TemplatePtr LoadAddressableVisualAssetTreeSync(const std::string& key);

}  // namespace Utils

namespace EmojiGlyphFix {
/// Removes the invisible and combining characters of emojis, which the fonts can't draw.
std::string PrepareForDisplay(const std::string& text);
}  // namespace EmojiGlyphFix

/// Prevents accidental double clicks: after a click, elements of the class "ignore-multi-click"
/// ignore pointers for a while. Applies to the `UIDocument` on the same node.
class UIMultiClickDelay final : public engine::Component {
public:
    int multiClickDelayMs = 500;
    OBJECT_FIELDS(UIMultiClickDelay, Component, multiClickDelayMs)

    void OnStart() override;
    void OnDestroy() override { _clicks.End(); }

private:
    base::Subscription _clicks;
};

/// Scales the panel of the `UIDocument` on the same node so that the screen is 1900 units wide.
class ConstantPixelPanelScaler final : public engine::Component {
public:
    OBJECT_FIELDS(ConstantPixelPanelScaler, Component)

    void OnEnable() override;
    void OnFocus(bool focused) override;

private:
    void Apply() const;
    float _initialScale = 0;  // the screen's width in pixels when the component was enabled
};

/// Keeps its node alive when another scene is loaded.
class DontDestroyThisOnLoad final : public engine::Component {
public:
    OBJECT_FIELDS(DontDestroyThisOnLoad, Component)
    void OnCreate() override;
};

}  // namespace ui
