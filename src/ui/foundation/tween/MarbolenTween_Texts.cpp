/*
 * Reveals the text of a label step by step, and counts numbers from one value to another. The text
 * functions work out every intermediate text up front and place each in a sequence as a timed step
 * that replaces the label's text. They cut texts into UTF-8 characters first, so that no step
 * shows a part of one. The number functions touch no element and pass each value to the caller's
 * function.
 */
#include <cmath>

#include "engine/math/Math.h"
#include "toolkit/controls/Label.h"
#include "ui/foundation/tween/Animate.h"

namespace ui::MarbolenTween {

namespace {

// The views point into the given text, so it must outlive them.
std::vector<std::string_view> Characters(std::string_view text) {
    std::vector<std::string_view> all;
    while (!text.empty()) {
        // Bytes of the form 10xxxxxx continue a UTF-8 character and are taken along with its first
        // byte. At least one byte is removed per round, so the loop ends even on malformed text.
        size_t size = 1;
        while (size < text.size() && (text[size] & 0xC0) == 0x80) ++size;
        all.push_back(text.substr(0, size));
        text.remove_prefix(size);
    }
    return all;
}

template <class T>
void Shuffle(std::vector<T>& all) {
    // Swaps a random item into the last open place, then shrinks the open part by one. Range has
    // to leave out its upper bound, as all[left] is no longer open.
    for (int left = static_cast<int>(all.size()); left > 1; --left) {
        std::swap(all[engine::Random::Range(0, left)], all[left - 1]);
    }
}

Tween Show(toolkit::TextElement& label, std::string text) {
    // Holds the label weakly, so a step that comes due after the label is gone does nothing.
    return Func([weak = label.weak_from_this(), text = std::move(text)] {
        if (const auto element = weak.lock()) {
            UpdateShuffledLabel(static_cast<toolkit::TextElement&>(*element), text);
        }
    });
}

}  // namespace

void UpdateShuffledLabel(toolkit::TextElement& label, const std::string& text) {
    label.SetRichText(true);
    label.SetText(text);
}

std::string ShuffleString(const std::string& text) {
    std::vector<std::string_view> characters = Characters(text);
    Shuffle(characters);
    std::string shuffled;
    for (const std::string_view character : characters) shuffled += character;
    return shuffled;
}

Sequence WordInByCharacter(toolkit::TextElement& label, const std::string& text, float speed,
                           int steps, Callback callback) {
    Sequence sequence = MarbolenTweenSequence();
    sequence->OnComplete = std::move(callback);
    // Copied before the label is cleared below, since the label's own text may be the one to show.
    const std::string whole = text.empty() ? label.Text() : text;
    const std::vector<std::string_view> characters = Characters(whole);
    label.SetText("");
    for (int step = 1; step <= steps; ++step) {
        const float share = static_cast<float>(step) / static_cast<float>(steps);
        // Ties round to the even number by default: five characters at half time give 2.5 and so 2
        // visible ones.
        const auto visible =
            static_cast<size_t>(std::nearbyint(share * static_cast<float>(characters.size())));
        std::vector<char> shown(characters.size());
        std::fill_n(shown.begin(), visible, 1);
        // Each step draws anew, so a character seen in one step may be hidden again in the next.
        Shuffle(shown);
        std::string now;
        for (size_t i = 0; i < characters.size(); ++i) {
            // Hidden characters stay in the text but fully transparent, so they keep their room.
            if (!shown[i]) now += "<color=#00000000>";
            now += characters[i];
            if (!shown[i]) now += "</color>";
        }
        sequence->Insert(speed / static_cast<float>(steps) * static_cast<float>(step),
                         Show(label, std::move(now)));
    }
    // Ends on the text without tags; with no steps at all, this is the only one.
    sequence->Insert(speed, Show(label, whole));
    return sequence;
}

Sequence TypeInText(toolkit::TextElement& label, const std::string& text, Callback callback,
                    float stepDelay) {
    Sequence sequence = MarbolenTweenSequence();
    sequence->OnComplete = std::move(callback);
    const std::string whole = text.empty() ? label.Text() : text;
    float at = 0;
    size_t size = 0;
    for (const std::string_view character : Characters(whole)) {
        size += character.size();
        // The first character waits one delay too, and size falls on a character's end.
        sequence->Insert(at += stepDelay, Show(label, whole.substr(0, size)));
    }
    // Adds one more delay before completion: four characters at 0.1 are done at 0.5 seconds.
    sequence->Insert(at + stepDelay, Show(label, whole));
    return sequence;
}

namespace {
template <class T>
Tween Count(T from, T to, std::function<void(T)> updated, Run run) {
    // The start is a copy, so a delay doesn't change where the count begins.
    Tween tween = engine::TweenTo<T>([from] { return from; },
                                     [updated = std::move(updated)](T value) {
                                         if (updated) updated(value);
                                     },
                                     to, run.Speed);
    return Set(std::move(tween), std::move(run));
}
}  // namespace

Tween IntUpdate(int from, int to, float speed, Ease ease, float delay,
                std::function<void(int)> updated, Callback callback) {
    return Count(from, to, std::move(updated), {speed, ease, delay, std::move(callback)});
}

Tween FloatUpdate(float from, float to, float speed, Ease ease, float delay,
                  std::function<void(float)> updated, Callback callback) {
    return Count(from, to, std::move(updated), {speed, ease, delay, std::move(callback)});
}

}  // namespace ui::MarbolenTween
