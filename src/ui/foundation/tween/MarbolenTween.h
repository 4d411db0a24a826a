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

/// The animations of elements. Each starts with the next frame, or with its place in the sequence
/// that it is put into. `speed` is a duration in seconds.
///
/// An operation without `FromTo` begins at the value that the property has when the tween starts;
/// one with it sets the property to `from` then. What is written stays on the element. Two tweens
/// of one property both go on: whoever starts an animation anew kills the old one first. A tween
/// doesn't keep its element; without it, it does nothing. Main thread.
namespace MarbolenTween {

using Callback = std::function<void()>;
using Tween = engine::TweenPtr;
using Sequence = std::shared_ptr<engine::Sequence>;
using engine::Vector2;
using engine::Vector3;
using toolkit::Element;
using toolkit::Length;

inline constexpr float FlickerSpeed = 0.05f;  ///< seconds from one step to the next
inline constexpr float SlideX = 60;
inline constexpr float Duration = 0.3f;

/// None until the interface's sounds are there.
IAudioForTweens* AudioForTweens();
void SetAudioForTweens(IAudioForTweens* audio);

Sequence MarbolenTweenSequence();
/// Runs the callback at its place in a sequence, `delay` seconds later.
Sequence Func(Callback callback, float delay = 0);
/// Ends it where it is, without its completion callback. None is ignored.
void CancelAnim(const Sequence& anim);
/// Ends all whose `Target` is the element. The operations below set none.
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

// Steps between shown and hidden. The callback comes with the last one.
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

// Lengths of the inline style, which must be laid out anew in each frame: prefer the transform. The
// number that is there is read whatever its unit.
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
/// `From` isn't used.
Tween TopTo(Element& element, const PositionConfiguration& configuration = {},
            Callback callback = {});
/// Width and height, from those that the element is laid out with.
Sequence Size(Element& element, Vector2 size, float speed = 10.75f, Ease ease = Ease::OutCirc,
              float delay = 0, Callback callback = {});
Sequence SizeFromTo(Element& element, Vector2 from, Vector2 to, float speed = 0.75f,
                    Ease ease = Ease::OutCirc, float delay = 0, Callback callback = {});

// The transform. What an operation doesn't animate keeps the value that it has at the call.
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
/// The duration comes first.
Tween ScaleFromTo(Element& element, float speed = 0.75f, float from = 1, float to = 1,
                  Ease ease = Ease::OutCirc, float delay = 0, Callback callback = {});
Tween ScaleIn(Element& element, float speed = 0.75f, Ease ease = Ease::OutCirc, float delay = 0);
Tween ScaleIn(Element& element, const ScaleConfiguration& configuration);
Tween ScaleOut(Element& element, float speed = 0.75f, Ease ease = Ease::OutCirc, float delay = 0,
               Callback callback = {});
/// The inline style's scale: one number for both axes, and 0 for the third.
Tween StyleScale(Element& element, float to = 1, float speed = 0.75f, Ease ease = Ease::OutCirc,
                 float delay = 0, Callback callback = {});
Tween StyleScaleFromTo(Element& element, float from = 1, float to = 1, float speed = 0.75f,
                       Ease ease = Ease::OutCirc, float delay = 0, Callback callback = {});

// These begin at the number that the inline translation has at the call, and write back its other
// axis as it was then. The unit is that of `to`.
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

/// Turns to that many degrees; a looping one starts again and again.
Tween Rotate(Element& element, float rotateAmount = -360, float speed = 4,
             Ease ease = Ease::OutCirc, float delay = 0, Callback callback = {},
             bool isLooping = false);
/// Takes the short way. The element is turned to `from` at once.
Tween Rotation(Element& element, float from, float to, float speed, Ease ease = Ease::Linear,
               float delay = 0, Callback callback = {});

/// Shakes around its untranslated place and ends there.
Tween Shake(Element& element, Callback callback = {}, float duration = 0.3f,
            Vector3 strengths = {10, 10, 1}, int vibrato = 20, float randomness = 0,
            bool fade = true, float delay = 0);
Tween ShakeRotation(Element& element, Callback callback = {}, float duration = 0.3f);

// Texts. Both begin with the label's own text where none is given.
/// Shows a growing number of characters at places drawn anew in each step. The rest is there, but
/// invisible, so the width stays.
Sequence WordInByCharacter(toolkit::TextElement& label, const std::string& text = {},
                           float speed = 1, int steps = 10, Callback callback = {});
/// One more character after each delay.
Sequence TypeInText(toolkit::TextElement& label, const std::string& text = {},
                    Callback callback = {}, float stepDelay = 0.01f);
void UpdateShuffledLabel(toolkit::TextElement& label, const std::string& text);
std::string ShuffleString(const std::string& text);

// Numbers that go to a callback.
Tween IntUpdate(int from, int to = 0, float speed = 1, Ease ease = Ease::OutCirc, float delay = 0,
                std::function<void(int)> updated = {}, Callback callback = {});
Tween FloatUpdate(float from, float to = 0, float speed = 1, Ease ease = Ease::OutCirc,
                  float delay = 0, std::function<void(float)> updated = {}, Callback callback = {});

}  // namespace MarbolenTween
}  // namespace ui
