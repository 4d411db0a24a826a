#pragma once

#include <string>

#include "engine/core/Component.h"
#include "toolkit/core/Element.h"

namespace engine {
class Node;
}

namespace ui {

/// What concerns whole trees of elements, and their place in the world.
namespace Utils {

// Whether pointers reach the elements below, and with `includeRoot` the element too.
void IgnoreDownTheHierarchy(toolkit::Element* element, bool includeRoot);
void PositionDownTheHierarchy(toolkit::Element* element, bool includeRoot);
/// Those named `exception` are reached, the element itself too.
void IgnoreDownTheHierarchyExcept(toolkit::Element* element, const std::string& exception,
                                  bool includeRoot);
void TransferStylesFromTemplate(const toolkit::Element& from, toolkit::Element& to);
/// Where the main camera sees the node, in units of the panel's reference size; y grows upwards.
toolkit::Vector2 TransformToScreenPoint(const engine::Node& node, toolkit::Vector2 reference);

/// Whether the asset catalog knows the key.
bool AddressableResourceExists(const std::string& key);
namespace detail {
engine::Object* LoadKept(const std::string& key);
}
/// Loads an asset and waits for it. It is kept for as long as the interface lives. None, with a
/// line in the log, where there is no such asset.
template <class T>
T* LoadAddresableResourceSync(const std::string& key) {
    return dynamic_cast<T*>(detail::LoadKept(key));
}
/// The same for a layout document.
toolkit::TemplatePtr LoadAddressableVisualAssetTreeSync(const std::string& key);

}  // namespace Utils

namespace EmojiGlyphFix {
/// Without the invisible and combining characters of emojis that the fonts can't draw.
std::string PrepareForDisplay(const std::string& text);
}  // namespace EmojiGlyphFix

/// Elements of its document with the class "ignore-multi-click" take one click at a time.
class UIMultiClickDelay final : public engine::Component {
public:
    int multiClickDelayMs = 500;
    OBJECT_FIELDS(UIMultiClickDelay, Component, multiClickDelayMs)

    void OnStart() override;
    void OnDestroy() override { _clicks.End(); }

private:
    base::Subscription _clicks;
};

/// Scales its document's panel so that the screen is 1900 units wide.
class ConstantPixelPanelScaler final : public engine::Component {
public:
    OBJECT_FIELDS(ConstantPixelPanelScaler, Component)

    void OnEnable() override;
    void OnFocus(bool focused) override;

private:
    void Apply() const;
    float _initialScale = 0;  // the screen's width when it was enabled
};

/// Keeps its node when scenes are loaded.
class DontDestroyThisOnLoad final : public engine::Component {
public:
    OBJECT_FIELDS(DontDestroyThisOnLoad, Component)
    void OnCreate() override;
};

}  // namespace ui
