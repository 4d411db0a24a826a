#pragma once

#include <functional>
#include <string>

#include "engine/core/Tween.h"
#include "toolkit/look/StyleTypes.h"
#include "ui/foundation/tween/TweenConfigurations.h"

namespace toolkit {
class Element;
class TextElement;
}  // namespace toolkit

namespace ui {

/// Plays the sounds that tweens ask for.
class IAudioForTweens {
public:
    virtual ~IAudioForTweens() = default;
    virtual void PlaySoundForTween(const std::string& sound) = 0;
};

/// Animations of elements. A tween starts in the next frame or, if it is part of a sequence, at its
/// place there. `speed` is a duration in seconds.
///
/// A tween starts at the current value of the property or, if its name ends in `FromTo`, at `from`.
/// The element keeps the final value. Two tweens of the same property would run at the same time,
/// so kill the old one before you start another. A tween doesn't keep its element alive, and does
/// nothing once that has been destroyed. Main thread.
namespace MarbolenTween {

using Callback = std::function<void()>;
using Tween = engine::TweenPtr;
using Sequence = std::shared_ptr<engine::Sequence>;
using engine::Vector2;
using engine::Vector3;
using toolkit::Element;
using toolkit::Length;

inline constexpr float FlickerSpeed = 0.05f;  ///< the duration of a step, in seconds
inline constexpr float SlideX = 60;
inline constexpr float Duration = 0.3f;

/// Null until the interface's sounds are available.
IAudioForTweens* AudioForTweens();
void SetAudioForTweens(IAudioForTweens* audio);

Sequence MarbolenTweenSequence();
/// Calls the callback at its place in a sequence, `delay` seconds later.
Sequence Func(Callback callback, float delay = 0);
/// Stops the sequence where it is, without calling its completion callback. Null is ignored.
void CancelAnim(const Sequence& anim);
/// Kills all tweens whose `Target` is the element. The functions below don't set a target.
void Kill(const Element& target, bool complete = false);

// Opacity.
Tween FadeFromTo(Element& element, float from = 1, float to = 1, float speed = 0.75f,
                 Ease ease = Ease::OutCirc, float delay = 0, Callback callback = {});
Sequence Fade(Element& element, float to = 1, float speed = 0.75f, Ease ease = Ease::OutCirc,
              float delay = 0, Callback callback = {});
Tween FadeOut(Element& element, const FadeConfiguration& configuration = FadeOutConfiguration(),
              Callback callback = {});
Tween FadeIn(Element& element, const FadeConfiguration& configuration = FadeInConfiguration(),
             Callback callback = {});

// These alternate between visible and invisible in steps. The callback is called with the last
// step.
Sequence FlickerIn(Element& element, float delay = 0, Callback callback = {});
Sequence FlickerOut(Element& element, float delay = 0, float flickerAlpha = 0.25f,
                    Callback callback = {});
Sequence FlickerInOut(Element& element, float delay = 0, Callback callback = {});
Sequence Flicker(Element& element, int flickers = 0, float time = 0, float delay = 0,
                 Callback callback = {}, bool endOnFullOpacity = true);
Sequence FlickerInWithAudio(Element& element, int flickers, float delay = 0,
                            const std::string& sound = {}, Callback callback = {});
Sequence FlickerInWithAudio(Element& element, float delay = 0, const std::string& sound = {},
                            Callback callback = {});

// Whole screens.
Sequence ScreenIn(Element& screen, Callback callback = {});
Sequence ScreenInBack(Element& screen, Callback callback = {});
Sequence ScreenOut(Element& screen, Callback callback = {});
Sequence ScreenOutBack(Element& screen, Callback callback = {});

// Lengths in the inline style. They require a new layout in each frame, so prefer the transform.
// The start value is the current number, whatever its unit.
#define UI_LENGTH_TWEEN(Name, from, ...)                                            \
    Tween Name(                                                                     \
        Element& element, float to = 0, float speed = 1, Ease ease = Ease::OutCirc, \
        float delay = 0, Callback callback = {} __VA_OPT__(, ) __VA_ARGS__);        \
    Tween Name##FromTo(                                                             \
        Element& element, float nFrom = from, float to = 0, float speed = 1,        \
        Ease ease = Ease::OutCirc, float delay = 0,                                 \
        Callback callback = {} __VA_OPT__(, ) __VA_ARGS__);
UI_LENGTH_TWEEN(Left, 0, bool isPercentage = false)
UI_LENGTH_TWEEN(Right, 0, bool isPercentage = false)
UI_LENGTH_TWEEN(Top, -100, bool isPercentage = false)
UI_LENGTH_TWEEN(Bottom, 0, bool isPercentage = false)
UI_LENGTH_TWEEN(Width, 0, bool isPercentage = false)
UI_LENGTH_TWEEN(Height, 0, bool isPercentage = false)
UI_LENGTH_TWEEN(MarginTop, 0)
UI_LENGTH_TWEEN(MarginRight, 0)
UI_LENGTH_TWEEN(MarginBottom, 0)
UI_LENGTH_TWEEN(MarginLeft, 0)
UI_LENGTH_TWEEN(PaddingLeft, 0)
UI_LENGTH_TWEEN(PaddingRight, 0)
UI_LENGTH_TWEEN(FontSize, 0)
UI_LENGTH_TWEEN(LetterSpacing, 0)
#undef UI_LENGTH_TWEEN
Tween Left(Element& element, const PositionConfiguration& configuration, Callback callback = {});
/// Ignores `From`.
Tween TopTo(Element& element, const PositionConfiguration& configuration = {},
            Callback callback = {});
/// Width and height, starting at those of the current layout.
Sequence Size(Element& element, Vector2 size, float speed = 10.75f, Ease ease = Ease::OutCirc,
              float delay = 0, Callback callback = {});
Sequence SizeFromTo(Element& element, Vector2 from, Vector2 to, float speed = 0.75f,
                    Ease ease = Ease::OutCirc, float delay = 0, Callback callback = {});

// The transform. Its other components keep the values that they have at the time of the call.
Tween PosX(Element& element, float to = 0, float speed = 1, Ease ease = Ease::OutCirc,
           float delay = 0, Callback callback = {});
Tween PosXFromTo(Element& element, float from = 0, float to = 0, float speed = 1,
                 Ease ease = Ease::OutCirc, float delay = 0, Callback callback = {});
Tween PosY(Element& element, float to = 0, float speed = 1, Ease ease = Ease::OutCirc,
           float delay = 0, Callback callback = {});
Tween PosYFromTo(Element& element, float from = 0, float to = 0, float speed = 1,
                 Ease ease = Ease::OutCirc, float delay = 0, Callback callback = {});
Tween PosXY(Element& element, Vector2 to, float speed = 1, Ease ease = Ease::OutCirc,
            float delay = 0, Callback callback = {});
Tween PosXYFromTo(Element& element, Vector2 from, Vector2 to, float speed = 1,
                  Ease ease = Ease::OutCirc, float delay = 0, Callback callback = {});

Tween ScaleX(Element& element, float to = 1, float speed = 0.75f, Ease ease = Ease::OutCirc,
             float delay = 0, Callback callback = {});
Tween ScaleXFromTo(Element& element, float from = 0, float to = 1, float speed = 0.75f,
                   Ease ease = Ease::OutCirc, float delay = 0, Callback callback = {});
Tween ScaleY(Element& element, float to = 1, float speed = 0.75f, Ease ease = Ease::OutCirc,
             float delay = 0, Callback callback = {});
Tween ScaleYFromTo(Element& element, float from = 1, float to = 1, float speed = 0.75f,
                   Ease ease = Ease::OutCirc, float delay = 0, Callback callback = {});
Tween Scale(Element& element, float to = 1, float speed = 0.75f, Ease ease = Ease::OutCirc,
            float delay = 0, Callback callback = {});
/// Note that the duration comes first.
Tween ScaleFromTo(Element& element, float speed = 0.75f, float from = 1, float to = 1,
                  Ease ease = Ease::OutCirc, float delay = 0, Callback callback = {});
Tween ScaleIn(Element& element, float speed = 0.75f, Ease ease = Ease::OutCirc, float delay = 0);
Tween ScaleIn(Element& element, const ScaleConfiguration& configuration);
Tween ScaleOut(Element& element, float speed = 0.75f, Ease ease = Ease::OutCirc, float delay = 0,
               Callback callback = {});
/// The scale in the inline style: the same number for x and y, and 0 for z.
Tween StyleScale(Element& element, float to = 1, float speed = 0.75f, Ease ease = Ease::OutCirc,
                 float delay = 0, Callback callback = {});
Tween StyleScaleFromTo(Element& element, float from = 1, float to = 1, float speed = 0.75f,
                       Ease ease = Ease::OutCirc, float delay = 0, Callback callback = {});

// The translation in the inline style. These start at the number that it has at the time of the
// call, and reset the other axis to its value at that time. The unit is that of `to`.
Tween TranslateX(Element& element, Length to = {}, float speed = 1, Ease ease = Ease::OutCirc,
                 float delay = 0, Callback callback = {});
Tween TranslateXFromTo(Element& element, Length from = {}, Length to = {}, float speed = 1,
                       Ease ease = Ease::OutCirc, float delay = 0, Callback callback = {});
Tween TranslateY(Element& element, Length to = {}, float speed = 1, Ease ease = Ease::OutCirc,
                 float delay = 0, Callback callback = {});
Tween TranslateYFromTo(Element& element, Length from = {}, Length to = {}, float speed = 1,
                       Ease ease = Ease::OutCirc, float delay = 0, Callback callback = {});
Tween TranslateXY(Element& element, Vector2 to, float speed = 1, Ease ease = Ease::OutCirc,
                  float delay = 0, Callback callback = {});

/// Rotates the element to the given angle in degrees. If `isLooping` is true, the tween repeats
/// forever.
Tween Rotate(Element& element, float rotateAmount = -360, float speed = 4,
             Ease ease = Ease::OutCirc, float delay = 0, Callback callback = {},
             bool isLooping = false);
/// Rotates the element along the shorter arc. It is rotated to `from` immediately.
Tween Rotation(Element& element, float from, float to, float speed, Ease ease = Ease::Linear,
               float delay = 0, Callback callback = {});

/// Shakes the element around its untranslated position, where it also ends.
Tween Shake(Element& element, Callback callback = {}, float duration = 0.3f,
            Vector3 strengths = {10, 10, 1}, int vibrato = 20, float randomness = 0,
            bool fade = true, float delay = 0);
Tween ShakeRotation(Element& element, Callback callback = {}, float duration = 0.3f);

// Texts. If `text` is empty, both use the label's current text.
/// Reveals the text in steps. In each step a growing number of characters is visible, at random
/// places. The others are transparent, so that the width doesn't change.
Sequence WordInByCharacter(toolkit::TextElement& label, const std::string& text = {},
                           float speed = 1, int steps = 10, Callback callback = {});
/// Adds one character after each delay.
Sequence TypeInText(toolkit::TextElement& label, const std::string& text = {},
                    Callback callback = {}, float stepDelay = 0.01f);
void UpdateShuffledLabel(toolkit::TextElement& label, const std::string& text);
std::string ShuffleString(const std::string& text);

// Numbers that are passed to a callback.
Tween IntUpdate(int from, int to = 0, float speed = 1, Ease ease = Ease::OutCirc, float delay = 0,
                std::function<void(int)> updated = {}, Callback callback = {});
Tween FloatUpdate(float from, float to = 0, float speed = 1, Ease ease = Ease::OutCirc,
                  float delay = 0, std::function<void(float)> updated = {}, Callback callback = {});

}  // namespace MarbolenTween
}  // namespace ui
