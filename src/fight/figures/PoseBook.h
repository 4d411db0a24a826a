#pragma once

#include <map>
#include <string>
#include <vector>

#include "fight/figures/Pose.h"

namespace fight {

/// Poses and the moves between them, by name.
///
///     {"poses": {"jab": {"from": "guard", ...changes}, "runOther": {"mirrors": "run"}},
///      "travel": {"attack_light_1": [0.3, 11]},
///      "moves": {"attack_light_1": [["guard", 0], ["jab", 6, "snap"], ["guard", 22]]}}
///
/// A key is a pose, the frame (60 a second) when it is reached, how, and perhaps changes to the
/// pose. The ways: "soft" (the usual), "snap" (fast, then still), "fall" (ever faster), "spring"
/// (too far and back), "flow" (passes through without a stop); "hit" and "graze" are "fall" and
/// "flow" that touch the opponent. A move whose first key flows loops. "spin" in a key is how far
/// the whole body turns on the way to it: somersaults and pirouettes.
///
/// "travel" says how far the simulation moves the fighter meanwhile: metres, and until which frame.
/// A foot that two keys put at the same place of the floor stays there; others make steps. Who hits
/// steps up to the opponent, and back with the last key.
class PoseBook {
public:
    /// Whom the blows of a move shall meet, in metres.
    struct Opponent {
        float Distance = 2.1f;  ///< between the two when the move began
        float Head = 1.62f;     ///< the height of his head's bone: no fist flies above it
        float Front = 0.25f;    ///< his skeleton's
    };

    /// A book for figures of that build, which must outlive it.
    explicit PoseBook(const Skeleton& skeleton) : _skeleton(skeleton) {}

    void Read(const base::Json& text);
    /// Throws `FormatError` where there is none.
    const Pose& Get(const std::string& name) const;

    bool Has(std::string_view move) const { return _moves.contains(move); }
    Pose At(std::string_view move, float seconds) const { return At(move, seconds, Opponent()); }
    Pose At(std::string_view move, float seconds, const Opponent& opponent) const;
    /// How many seconds the move lasts.
    float Duration(std::string_view move) const;

private:
    enum class Way { Soft, Snap, Fall, Hit, Spring, Flow, Graze };
    struct Key {
        Pose To;  ///< its feet are seen from where the move began
        float At;
        PoseBook::Way Way;
        float Lunge = 0;  ///< the share of the way up to the opponent that is gone
        float Reach = 0;  ///< how far the blow comes without that way, in metres
        float High = 0;   ///< how high a fist lands
    };
    struct Move {
        std::vector<Key> Keys;
        float Speed = 0;  ///< in leg's lengths a frame
        float Until = 0;  ///< when it stops

        bool Loops() const { return Keys.front().Way == Way::Flow; }
        float Gone(float frame) const { return Speed * std::min(frame, Until); }
    };
    static Way ReadWay(const std::string& name);
    static float Ease(Way way, float t);
    /// Finds how far each key steps up to the opponent.
    void Approach(Move& move) const;
    /// Leaves feet behind that stand still.
    static void Stand(Move& move);
    /// A key's pose, as far ahead as the opponent makes it.
    Pose Reached(const Key& key, const Opponent& opponent) const;
    Pose Between(const Move& move, float frame, const Opponent& opponent) const;

    const Skeleton& _skeleton;
    std::map<std::string, Pose> _poses;
    std::map<std::string, Move, std::less<>> _moves;
};

}  // namespace fight
