#pragma once

#include "toolkit/controls/Label.h"
#include "ui/foundation/elements/IconBase.h"
#include "ui/foundation/tween/MarbolenTween.h"

namespace ui {

/// Animates an element and calls `done` at the end.
using FlyUpAnimaton = std::function<void(toolkit::Element& container, std::function<void()> done)>;

struct TextFlyUpData {
    enum class Sizing { Small, Medium, Large };

    std::string FlyUp;  ///< the text
    Sizing Size = Sizing::Small;
    toolkit::Color Color = toolkit::Color::White, Outline = toolkit::Color::Black;
    std::string Icon;          ///< the style class for the icon's image; empty for no icon
    std::string IconStyleDoc;  ///< the style class for the icon's color
    FlyUpAnimaton Animation;   ///< used instead of the caller's animation
    /// The position in the world, for the code that places the element.
    std::optional<toolkit::Vector3> Position;
};

/// A short text, such as a damage number, that flies up once and then removes itself. Its parts are
/// "container-small", "container-medium" and "container-large", each with the labels "valueField"
/// and "valueShadowField" and an icon in "icon".
class TextFlyUp : public VisualElementWithSubscriptions {
public:
    void SetFlyupData(const TextFlyUpData& data, const FlyUpAnimaton& animation = {});

protected:
    void Awake() override { Initialize(); }

private:
    struct SizedContainer {
        toolkit::Element* Container = nullptr;
        toolkit::Label *ValueField = nullptr, *ValueShadowField = nullptr;
        IconBase* Icon = nullptr;
    };
    void Initialize();
    SizedContainer Find(const std::string& name, float outlineWidth);

    SizedContainer _sizes[3];
};

struct StandardFadeUpConfiguration {
    std::optional<MarbolenTween::FadeConfiguration> Fade;
    std::optional<MarbolenTween::ScaleConfiguration> Scale;
    std::optional<MarbolenTween::TopToConfiguration> Top;
    std::optional<MarbolenTween::LeftConfiguration> Left;  ///< if empty, the text only rises
};

namespace TextFlyUpAnimations {
FlyUpAnimaton StandardFadeUp(const StandardFadeUpConfiguration& configuration = {});
/// These fly to the right and to the left.
FlyUpAnimaton StandardDamage();
FlyUpAnimaton StandardDamageLeft();
}  // namespace TextFlyUpAnimations

}  // namespace ui
