/*
 * Turns the tracker's state into two strips of colored squares, rebuilt from scratch in each tick.
 * For each side, AddStrip first settles the strip's length, then the layout, then the playhead,
 * and finally adds the squares and captions. A side that attacked shows its own move; otherwise it
 * shows its stun, placed on the time axis of the opponent's move. Both strips use the same scale,
 * so squares above each other belong to the same frame number.
 */
#include "devtools/framedata/FrameMeterOverlay.h"

#include <algorithm>

#include "devtools/framedata/FrameDataSettings.h"
#include "devtools/framedata/FrameDataTracker.h"

namespace devtools {

using toolkit::Color, toolkit::Vector2;

namespace {

constexpr float SquareHeight = 12;

constexpr Color ColorStartup{0.95f, 0.85f, 0.2f, 0.9f};
constexpr Color ColorActive{0.95f, 0.25f, 0.2f, 0.9f};
constexpr Color ColorRecovery{0.3f, 0.55f, 1, 0.9f};
constexpr Color ColorHitStun{0.9f, 0.25f, 0.9f, 0.9f};
constexpr Color ColorBlockStun{0.25f, 0.85f, 0.95f, 0.9f};
constexpr Color ColorNeutral{0.6f, 0.6f, 0.6f, 0.35f};
constexpr Color ColorPlayhead{1, 1, 1, 0.95f};
constexpr Color ColorAdvPlus{0.3f, 1, 0.3f, 1};
constexpr Color ColorAdvMinus{1, 0.4f, 0.35f, 1};

// Callers rely on the null check, as they dereference the timeline when this is true. A fighter
// that attacked and was then hit still shows its move, not the stun.
bool ShowsOwnMove(const SideState& side) { return side.AttackedThisExchange && side.Timeline; }

int FramesOf(const MoveTimeline* move) { return move ? move->TotalFrames : 0; }

/// Returns the strip's length in frames; 0 if there is nothing to show.
int StripFrames(const SideState& side, const SideState& opponent) {
    if (!side.Valid) return 0;
    if (ShowsOwnMove(side)) return side.Timeline->TotalFrames;
    if (side.StunStartElapsed < 0 || side.StunFrames <= 0) return 0;
    // Frame 0 gets no square, hence the + 1: a stun of 20 from frame 4 needs 25 frames, so that
    // the last square is frame 24.
    return std::max(side.StunStartElapsed + side.StunFrames + 1, FramesOf(opponent.Timeline));
}

/// Returns how many frames the axis needs to fit the stun of the last hit, too.
int AxisFrames(const SideState& side, const SideState& opponent) {
    const int frames = StripFrames(side, opponent);
    return ShowsOwnMove(side) ? std::max(frames, side.Timeline->StunAxisFrames) : frames;
}

/// Returns how many of the strip's frames have passed.
int PlayheadOf(const SideState& side, const SideState& opponent, int frames) {
    if (ShowsOwnMove(side)) return side.ElapsedFrames;
    const int elapsed = opponent.Timeline ? opponent.ElapsedFrames : frames;
    // The stun can outlast the opponent's move, so the later of the two counts leads. With a move
    // that stopped at 16 and 18 frames of a stun from 4, the playhead is at 22.
    return std::min(std::max(elapsed, side.StunStartElapsed + side.StunElapsedFrames), frames);
}

Color ColorOf(const SideState& side, int frame) {
    if (ShowsOwnMove(side)) {
        const MoveTimeline& move = *side.Timeline;
        const FramePhase phase = move.PhaseAt(frame);
        if (!move.HasHits() || phase == FramePhase::Startup) return ColorStartup;
        if (phase == FramePhase::Active) return ColorActive;
        // The fighter can already start its next move after the attack window, so the rest of the
        // animation is neutral. If the move defines no window, the end is 0 and no frame gets the
        // recovery color.
        return frame <= move.AttackWindowEnd ? ColorRecovery : ColorNeutral;
    }
    const bool isStunned =
        side.StunStartElapsed < frame && frame <= side.StunStartElapsed + side.StunFrames;
    if (!isStunned) return ColorNeutral;
    return side.StunIsBlock ? ColorBlockStun : ColorHitStun;
}

/// The horizontal layout of the squares, shared by both strips so that they line up.
struct Axis {
    // Squares are 8 wide with a gap of 1 if they fit into 80% of the width, and shrink otherwise.
    // For 25 frames in a width of 1000, a step is 9 and Left is (1000 - 224) / 2 = 388. The frame
    // count must not be 0.
    Axis(int frames, float width) {
        const float each = 0.8f * width / static_cast<float>(frames);
        if (each < 3) {
            // Too narrow for a gap. Below a width of 1 the squares stop shrinking, and the strip
            // may exceed the 80%.
            Square = std::max(each, 1.f);
            Gap = 0;
        } else {
            Square = std::min(each - Gap, Square);
        }
        Left = (width - (Step() * static_cast<float>(frames) - Gap)) / 2;
    }
    float Step() const { return Square + Gap; }
    float At(int frame) const { return Left + Step() * static_cast<float>(frame); }

    float Square = 8, Gap = 1, Left = 0;
};

}  // namespace

void FrameMeterOverlay::AddStrip(Content& content, const SideState& side, const SideState& opponent,
                                 float top) {
    const int frames = StripFrames(side, opponent);
    if (frames == 0) return;
    // The maximum is the same whichever side comes first, which is what lines up the two strips.
    const Axis axis(std::max(AxisFrames(side, opponent), AxisFrames(opponent, side)),
                    ContentRect().width);
    const int playhead = PlayheadOf(side, opponent, frames);
    const size_t first = content.Shapes.size();
    for (int frame = 1; frame < frames; ++frame) {
        Color color = ColorOf(side, frame);
        if (frame > playhead) color.a *= 0.35f;
        // Neighbors of equal color share a shape. The comparison with first keeps this strip from
        // extending a shape of the other one, and avoids calling back() on an empty list.
        const bool isNew = content.Shapes.size() == first || content.Shapes.back().Fill != color;
        Shape& run =
            isNew ? content.Shapes.emplace_back(Shape{.Fill = color}) : content.Shapes.back();
        AddRect(run.Path, {axis.At(frame), top, axis.Square, SquareHeight});
    }
    // The line stands at the left edge of the first frame that hasn't passed, and disappears once
    // the strip is complete.
    if (playhead < frames) {
        const float x = axis.At(playhead + 1);
        Shape& line = content.Shapes.emplace_back(Shape{.Stroke = ColorPlayhead, .StrokeWidth = 2});
        line.Path = {{toolkit::PathStep::Move, {x, top - 2}},
                     {toolkit::PathStep::Line, {x, top + SquareHeight + 2}}};
    }
    content.Captions.push_back({side.TeamID == 1 ? "T1" : "T2", {axis.Left - 24, top}});
    // Waits for the end of the exchange, because until then the number is that of an earlier one.
    if (!FrameDataTracker::Instance().ExchangeInProgress() && side.AttackedThisExchange &&
        side.LastMeasuredAdvantage) {
        const int advantage = *side.LastMeasuredAdvantage;
        content.Captions.push_back({(advantage < 0 ? "" : "+") + std::to_string(advantage),
                                    {axis.At(frames) - axis.Gap + 8, top},
                                    advantage < 0 ? ColorAdvMinus : ColorAdvPlus});
    }
}

FrameMeterOverlay::Content FrameMeterOverlay::Tick() {
    const FrameDataTracker& tracker = FrameDataTracker::Instance();
    Content content;
    // Written as a negation so that a width of NaN is rejected, too.
    if (!FrameDataDebugSettings::FrameMeter || !tracker.IsActive() || !(ContentRect().width > 0)) {
        return content;
    }
    const float top = 0.74f * ContentRect().height;
    AddStrip(content, tracker.Left(), tracker.Right(), top);
    AddStrip(content, tracker.Right(), tracker.Left(), top + SquareHeight + 6);
    return content;
}

}  // namespace devtools
