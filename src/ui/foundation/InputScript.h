#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "toolkit/core/Element.h"

namespace engine {
class Input;
}

namespace ui {

/// Plays the player where there is none. Each line is one tap: the way to an element by names, tags
/// and classes (with a "." in front), and after ">" where in it, as shares of its size. A line that
/// begins with "drag" moves a finger from there to the element behind "to", which may be only
/// another place in the same one:
///
///     StartScreen play-button
///     AgeVerificationScreen age-slider > 0.3 0.5
///     drag DuelScreen hero-card to DuelScreen free-slot
///     drag HeroScreen stage > 0.2 0.5 to > 0.8 0.5
///
/// Between two single names "to" can be left out. A line that begins with a text in quotes types it
/// into the element after the tap:
///
///     "Hello!" ChatThread TrovTextField
///
/// Lines that begin with a number are for others.
///
/// Each is done once, as soon as its elements stand still and can be tapped, and after those above
/// it that begin in the same way; one that something gets in the way of is repeated. Those behind a
/// "then" come one after the other, each after a second of rest; the others may come between them,
/// or not at all. Main thread.
class InputScript {
public:
    /// Throws `FormatError` for a place that isn't one, or a drag to nowhere.
    explicit InputScript(std::string_view text);

    /// Once a frame.
    void Play(engine::Input& input);
    /// A finger that is down when the script ends stays there.
    bool IsFingerDown() const { return _pressed.has_value(); }
    /// The next one behind a "then"; empty after the last.
    std::string Next() const;

private:
    struct Spot {
        std::vector<std::string> Way;
        toolkit::Vector2 Place{0.5f, 0.5f};
        toolkit::Rect LastSeen;

        static Spot Parse(const std::vector<std::string>& words);
        /// None where there is no such element now.
        toolkit::Element* Find() const;
        toolkit::Vector2 In(const toolkit::Element& element) const;
    };
    struct Tap {
        bool IsInOrder = false;  // behind a "then"
        Spot At;
        std::optional<Spot> To;  // of a drag
        std::string Text;        // to type
        int FramesAtRest = 0;
        float RestsSince = 0;
        std::weak_ptr<toolkit::Element> Target;  // once it is due
    };
    static Tap Parse(std::string_view line);
    /// Where to tap in the panel, once it is due.
    static std::optional<toolkit::Vector2> Find(Tap& tap);
    /// Whether something else lies there now, or another element of that name.
    static bool IsLost(const Tap& tap);
    void Press(engine::Input& input);

    std::vector<Tap> _taps;
    std::optional<Tap> _pressed;
    toolkit::Vector2 _down;  // in the panel
    int _frames = 0;         // since then
};

}  // namespace ui
