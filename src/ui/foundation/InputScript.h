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

/// Plays scripted input: taps, drags and typed text. It stands in for the player in headless runs
/// and in tests.
///
/// Each line of a script is one tap. It names an element by a path of names, types and classes (the
/// latter with a leading "."), each of them a descendant of the one before. The point to tap may
/// follow after ">", as fractions of the element's size; the default is the center. A line that
/// begins with "drag" moves the finger from there to the element after "to". If only a point
/// follows "to", the drag stays within the same element:
///
///     StartScreen play-button
///     AgeVerificationScreen age-slider > 0.3 0.5
///     drag DuelScreen hero-card to DuelScreen free-slot
///     drag HeroScreen stage > 0.2 0.5 to > 0.8 0.5
///
/// The "to" may be omitted between two single names. If a line begins with quoted text, the text is
/// typed into the element after the tap:
///
///     "Hello!" ChatThread TrovTextField
///
/// Lines that begin with "#" are comments. Lines that begin with a digit are skipped, too: they are
/// timed input for fights, which `game/fight/FightScript.h` describes.
///
/// Each line is played once, as soon as its elements have come to rest and can be tapped. It waits
/// for all earlier lines whose paths begin with the same word. If the tap is obstructed, it is
/// repeated. Lines that begin with "then" are played in the order of the script, each after its
/// element has been at rest for a second; the other lines may be played between them, or never.
/// Main thread.
class InputScript {
public:
    /// Throws `FormatError` if a line names no element, has a malformed point, or drags to nowhere.
    explicit InputScript(std::string_view text);

    /// Plays one frame of the script. Call it once per frame.
    void Play(engine::Input& input);
    /// True while a tap or drag is in progress. If the script is dropped then, the finger stays
    /// down.
    bool IsFingerDown() const { return _pressed.has_value(); }
    /// Returns the path of the next "then" line, or an empty string after the last one.
    std::string Next() const;

private:
    struct Spot {
        std::vector<std::string> Way;
        toolkit::Vector2 Place{0.5f, 0.5f};
        toolkit::Rect LastSeen;

        static Spot Parse(const std::vector<std::string>& words);
        /// Returns null if there is no such element at the moment.
        toolkit::Element* Find() const;
        toolkit::Vector2 In(const toolkit::Element& element) const;
    };
    struct Tap {
        bool IsInOrder = false;  // the line begins with "then"
        Spot At;
        std::optional<Spot> To;  // the target of a drag
        std::string Text;        // the text to type after the tap
        int FramesAtRest = 0;
        float RestsSince = 0;
        std::weak_ptr<toolkit::Element> Target;  // set once the tap is due
    };
    static Tap Parse(std::string_view line);
    /// Returns the point to tap in panel coordinates, or nothing while the tap isn't due.
    static std::optional<toolkit::Vector2> Find(Tap& tap);
    /// Returns true if another element now covers the target, or has replaced it.
    static bool IsLost(const Tap& tap);
    void Press(engine::Input& input);

    std::vector<Tap> _taps;
    std::optional<Tap> _pressed;
    toolkit::Vector2 _down;  // in panel coordinates
    int _frames = 0;         // since the finger went down
};

}  // namespace ui
