#pragma once

#include <map>
#include <string>
#include <vector>

#include "fight/figures/Pose.h"

namespace fight {

/// Named poses and the moves between them, read from JSON.
///
///     {"poses": {"jab": {"from": "guard", ...changes}, "runOther": {"mirrors": "run"}},
///      "travel": {"attack_light_1": [0.3, 11]},
///      "moves": {"attack_light_1": [["guard", 0], ["jab", 6, "snap"], ["guard", 22]]}}
///
/// A key of a move consists of a pose, the frame in which it is reached (at 60 frames per second),
/// optionally an easing, and optionally changes to the pose. The easings are "soft" (the default),
/// "snap" (fast, then still), "fall" (accelerates), "spring" (overshoots and returns) and "flow"
/// (passes through without stopping). "hit" and "graze" are like "fall" and "flow", but the fighter
/// touches the opponent. A move loops if its first key flows. "spin" is how far the whole body
/// rotates on the way to the key, for somersaults and pirouettes.
///
/// "travel" says how many meters the simulation moves the fighter during the move, and until which
/// frame. A foot that two successive keys put at the same place on the floor stays there; otherwise
/// it makes a step. A fighter who hits steps up to the opponent, and back with the last key.
class PoseBook {
public:
    /// The target that the attacks of a move should reach. Lengths are in meters.
    struct Opponent {
        float Distance = 2.1f;  ///< between the fighters when the move began
        float Head = 1.62f;     ///< height of the head bone, above which no fist rises
        float Front = 0.25f;    ///< the opponent's `Skeleton::Front`
    };

    /// Creates a book for figures with this skeleton, which must outlive the book.
    explicit PoseBook(const Skeleton& skeleton) : _skeleton(skeleton) {}

    void Read(const base::Json& text);
    /// Throws `FormatError` if there is no such pose.
    const Pose& Get(const std::string& name) const;

    bool Has(std::string_view move) const { return _moves.contains(move); }
    Pose At(std::string_view move, float seconds) const { return At(move, seconds, Opponent()); }
    Pose At(std::string_view move, float seconds, const Opponent& opponent) const;
    /// Returns the length of a move in seconds, or 0 if there is no such move.
    float Duration(std::string_view move) const;

private:
    enum class Way { Soft, Snap, Fall, Hit, Spring, Flow, Graze };
    struct Key {
        Pose To;  ///< with feet relative to where the move began
        float At;
        PoseBook::Way Way;
        float Lunge = 0;  ///< which part of the step up to the opponent is done, 0 to 1
        float Reach = 0;  ///< how far the attack reaches without that step, in meters
        float High = 0;   ///< height at which a fist lands, otherwise 0
    };
    struct Move {
        std::vector<Key> Keys;
        float Speed = 0;  ///< in leg lengths per frame
        float Until = 0;  ///< frame in which the movement stops

        bool Loops() const { return Keys.front().Way == Way::Flow; }
        float Gone(float frame) const { return Speed * std::min(frame, Until); }
    };
    static Way ReadWay(const std::string& name);
    static float Ease(Way way, float t);
    /// Computes how far each key steps up to the opponent.
    void Approach(Move& move) const;
    /// Makes feet that stand still stay behind while the fighter moves on.
    static void Stand(Move& move);
    /// Returns the pose of a key, moved ahead to reach the opponent.
    Pose Reached(const Key& key, const Opponent& opponent) const;
    Pose Between(const Move& move, float frame, const Opponent& opponent) const;

    const Skeleton& _skeleton;
    std::map<std::string, Pose> _poses;
    std::map<std::string, Move, std::less<>> _moves;
};

}  // namespace fight
