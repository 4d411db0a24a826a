/*
 * Turns JSON into keyframed moves and samples them at a point in time. Read stores the poses
 * first, since the keys of moves copy them; Approach then notes how far each attack reaches, and
 * Stand rewrites the feet into coordinates of where the move began. At asks Between for the pose
 * at several nearby frames. Between picks the two keys around a frame, has Reached shift them
 * toward the opponent and blends them with an easing or a curve. Sampling changes no stored data,
 * so the opponent is passed in with each call.
 */
#include "fight/figures/PoseBook.h"

#include "base/Exception.h"

namespace fight {
namespace {

using enum Bones::Bone;
using Bones::ToRight;

constexpr float FramesPerSecond = 60;
constexpr Pose::Foot Pose::*Feet[] = {&Pose::LeadFoot, &Pose::RearFoot};

bool IsOnFloor(const Pose::Foot& foot) { return foot.At.y < 0.02f; }

/// Returns a point on a smooth curve through four poses, between the second and the third.
Pose Curve(const Pose (&p)[4], const float (&at)[4], float now) {
    // Two poses at the same time get weight 0 instead of a division by zero. Between relies on
    // this when it repeats an end pose because a neighbor is absent.
    const auto mix = [&](const Pose& a, const Pose& b, float from, float to) {
        return Pose::Blend(a, b, to > from ? (now - from) / (to - from) : 0);
    };
    const Pose a = mix(p[0], p[1], at[0], at[1]), b = mix(p[1], p[2], at[1], at[2]),
               c = mix(p[2], p[3], at[2], at[3]);
    // Blending the blends makes the curve meet the second pose at at[1] and the third at at[2],
    // while the outer two only shape the direction in which it passes them.
    return mix(mix(a, b, at[0], at[2]), mix(b, c, at[1], at[3]), at[1], at[2]);
}

}  // namespace

PoseBook::Way PoseBook::ReadWay(const std::string& name) {
    // The position in this list is cast to Way, so the names must keep the order of the
    // enumerators.
    constexpr std::string_view Names[] = {"soft", "snap", "fall", "hit", "spring", "flow", "graze"};
    const auto way = std::find(std::begin(Names), std::end(Names), name);
    if (way == std::end(Names)) throw base::FormatError("PoseBook: unknown way " + name);
    return static_cast<Way>(way - std::begin(Names));
}

// Maps 0 to 0 and 1 to 1. Halfway, Snap is at 0.78, Fall and Hit at 0.25, Spring at 1.09 and Soft
// at 0.5. Spring peaks near 1.1 before it returns, so callers must accept results above 1. Flow
// and Graze don't get here, because Between sends them through Curve.
float PoseBook::Ease(Way way, float t) {
    const float left = 1 - t;
    switch (way) {
        case Way::Snap:
            return 1 - left * left * left * (1 + 1.5f * t);
        case Way::Fall:
        case Way::Hit:
            return t * t;
        case Way::Spring:
            return 1 - left * left * (left * 2.7f - 1.7f);
        default:
            return t * t * (3 - 2 * t);
    }
}

void PoseBook::Read(const base::Json& text) {
    if (text.contains("poses")) {
        for (const auto& [name, changes] : text["poses"].items()) {
            Pose pose;
            // The base must already be stored when its name is looked up, otherwise Get throws. If
            // both "from" and "mirrors" are given, the mirrored pose wins; the changes are applied
            // last in either case.
            if (changes.contains("from")) pose = Get(changes["from"].get<std::string>());
            if (changes.contains("mirrors")) {
                pose = Get(changes["mirrors"].get<std::string>()).Mirrored();
            }
            pose.Read(changes);
            _poses.insert_or_assign(name, pose);
        }
    }
    if (!text.contains("moves")) return;
    for (const auto& [name, keys] : text["moves"].items()) {
        Move move;
        Vector3 spun;
        for (const base::Json& key : keys) {
            const Way way = key.size() > 2 ? ReadWay(key[2].get<std::string>()) : Way::Soft;
            move.Keys.push_back({Get(key.at(0).get<std::string>()), key.at(1).get<float>(), way});
            Pose& pose = move.Keys.back().To;
            if (key.size() > 3) pose.Read(key[3]);
            // The spin of each key is relative to the key before, but is stored as a running
            // total. Spins of 0, 360 and 0 become 0, 360 and 360, so the body doesn't unwind on
            // the way to the last key.
            pose.Spin = spun += pose.Spin;
        }
        if (text.contains("travel") && text["travel"].contains(name)) {
            const base::Json& travel = text["travel"][name];
            move.Until = travel.at(1).get<float>();
            // Converts meters over the whole move to leg lengths per frame: 0.3 m until frame 11
            // with a leg of 0.9 m gives about 0.03.
            move.Speed = travel.at(0).get<float>() / move.Until / _skeleton.Leg();
        }
        // Approach must see the feet relative to the figure, since it adds the distance traveled
        // itself. After Stand, that distance is already part of the feet, and a kick would count
        // it twice.
        Approach(move);
        Stand(move);
        _moves.insert_or_assign(name, std::move(move));
    }
}

void PoseBook::Stand(Move& move) {
    // A foot that is further behind than this is dragged along. In loops such as runs, it isn't.
    const float drag = move.Loops() ? 9 : 0.1f;
    for (const auto foot : Feet) {
        Pose::Foot before;
        float stood = 0;
        for (Key& key : move.Keys) {
            Pose::Foot& now = key.To.*foot;
            const Pose::Foot asked = now;
            // Compares the places that the keys ask for, not the shifted ones. The first key is
            // excluded because `before` is still a default foot then, which lies on the floor at
            // the origin.
            const bool stays = &key != &move.Keys.front() && IsOnFloor(asked) &&
                               IsOnFloor(before) && (asked.At - before.At).SqrLength() < 1e-6f;
            now.At.x = asked.At.x + move.Gone(key.At);
            // With a drag of 0.1, a foot that stood at 0.2 and is now asked to be at 0.28 stays at
            // 0.2, but one asked to be at 0.5 is pulled along to 0.4.
            if (stays) now.At.x = std::max(stood, now.At.x - drag);
            stood = now.At.x;
            before = asked;
        }
    }
}

void PoseBook::Approach(Move& move) const {
    const auto isHit = [](const Key& key) { return key.Way == Way::Hit || key.Way == Way::Graze; };
    const auto first = std::find_if(move.Keys.begin(), move.Keys.end(), isHit);
    if (first == move.Keys.end()) return;
    constexpr float SteppingIn = 0.45f;  // part of the step that is made while winding up
    float reach = 0, high = 0;
    std::vector<Bent> bones;
    // The last key is left out and keeps a Lunge of 0, which brings the fighter back. Keys between
    // two hits keep the reach of the earlier one, so the fighter doesn't slide in the meantime.
    for (auto key = first; key != move.Keys.end() - 1; ++key) {
        if (isHit(*key)) {
            Solve(key->To, _skeleton, Viewer::Right, 0, bones);
            // Only the bones of the body are searched, so blown hair or cloth can't count as the
            // striking part. A tool is considered separately below.
            const auto foremost = std::max_element(
                bones.begin(), bones.begin() + Bones::Count,
                [](const Bent& a, const Bent& b) { return a.Now.At.z < b.Now.At.z; });
            const auto bone = foremost - bones.begin();
            const bool isFist = bone == LeftHand || bone == RightHand;
            reach = move.Gone(key->At) * _skeleton.Leg() + foremost->Now.At.z;
            high = isFist ? foremost->Now.At.y : 0;
            for (const Strand& strand : _skeleton.Strands()) {
                if (!strand.IsTool) continue;
                const Joint& tool = bones[strand.First].Now;
                const Vector3 tip = tool.At + tool.Turn * (strand.Points[1] - strand.Points[0]);
                reach = std::max(reach, move.Gone(key->At) * _skeleton.Leg() + tip.z);
            }
        }
        key->Lunge = 1;
        key->Reach = reach;
        key->High = high;
    }
    for (auto key = move.Keys.begin(); key < first; ++key) {
        key->Lunge = key == move.Keys.begin() ? 0 : SteppingIn;
        key->Reach = first->Reach;
    }
}

const Pose& PoseBook::Get(const std::string& name) const {
    const auto pose = _poses.find(name);
    if (pose == _poses.end()) throw base::FormatError("PoseBook: no pose " + name);
    return pose->second;
}

Pose PoseBook::Reached(const Key& key, const Opponent& opponent) const {
    constexpr float Farthest = 0.95f;
    // With the default opponent and a reach of 1.2 m, 2.1 - 0.25 - 1.2 leaves a step of 0.65 m; a
    // key with a Lunge of 0.45 makes 0.29 m of it. An attack that already reaches far enough
    // doesn't move back.
    const float way = std::clamp(opponent.Distance - opponent.Front - key.Reach, 0.f, Farthest);
    Pose pose = key.To;
    for (Vector3* at : {&pose.HipsAt, &pose.LeadFoot.At, &pose.RearFoot.At}) {
        at->x += way * key.Lunge / _skeleton.Leg();
    }
    const float above = std::max(key.High - opponent.Head, 0.f) / _skeleton.Arm();
    for (Pose::Hand* hand : {&pose.LeadHand, &pose.RearHand}) {
        // Only a hand stretched well ahead is lowered, so a guarding hand stays where it is. High
        // is 0 unless a fist lands foremost, and then nothing is lowered.
        if (hand->At.x > 0.6f) hand->At.y -= above;
    }
    return pose;
}

Pose PoseBook::Between(const Move& move, float frame, const Opponent& opponent) const {
    const std::vector<Key>& keys = move.Keys;
    const float length = keys.back().At;
    // Rounding down also wraps negative frames, which At asks for near the start: frame -5 of a
    // loop of 20 becomes 15.
    if (move.Loops()) frame -= std::floor(frame / length) * length;
    frame = std::clamp(frame, 0.f, length);
    const auto reached = [&](size_t index) { return Reached(keys[index], opponent); };
    size_t next = 1;
    while (next + 1 < keys.size() && keys[next].At <= frame) ++next;
    if (next >= keys.size()) return reached(0);
    const Key &from = keys[next - 1], &to = keys[next];
    const Pose begin = reached(next - 1), end = reached(next);
    const float t = std::min((frame - from.At) / (to.At - from.At), 1.f);

    Pose pose;
    if (to.Way == Way::Flow || to.Way == Way::Graze) {
        // A loop continues beyond its ends.
        Pose poses[4] = {begin, begin, end, end};
        float at[4] = {from.At, from.At, to.At, to.At};
        // Takes a neighboring key, shifted by whole rounds of the loop. Its feet are shifted by
        // the distance of a round too, because they are relative to where the move began.
        const auto take = [&](int i, size_t key, float turns) {
            poses[i] = reached(key);
            at[i] = keys[key].At + length * turns;
            for (const auto foot : Feet) (poses[i].*foot).At.x += move.Gone(length) * turns;
        };
        if (next > 1) {
            take(0, next - 2, 0);
        } else if (move.Loops()) {
            // The last key is the same moment as the first, so the neighbor is the one before it.
            // With keys at 0, 10, 20 and 30, it is the key at 20, placed at -10.
            take(0, keys.size() - 2, -1);
        }
        if (next + 1 < keys.size()) {
            take(3, next + 1, 0);
        } else if (move.Loops()) {
            take(3, 1, 1);
        }
        pose = Curve(poses, at, frame);
    } else {
        // After a fast movement, the body swings on a little.
        Pose start = begin;
        const float swing = from.Way == Way::Fall || from.Way == Way::Hit ? 0.1f
                            : from.Way == Way::Snap                       ? 0.05f
                                                                          : 0;
        if (swing > 0 && next > 1) {
            const float on = swing * std::sin((frame - from.At) * 0.6f) * (1 - t);
            // A weight above 1 goes beyond the reached pose, in the direction of the movement that
            // led to it. The spin is restored afterwards, since a tenth of a full turn would be a
            // visible 36 degrees.
            start = Pose::Blend(reached(next - 2), begin, 1 + on);
            start.Spin = begin.Spin;
        }
        // The hips move first and the hands last, but all arrive at the same time.
        const auto ease = [&](float ahead) { return Ease(to.Way, std::min(t * ahead, 1.f)); };
        // The hips finish at a t of about 0.77 and the chest at 0.87; the limit in `ease` then
        // holds them until the hands finish.
        pose = Pose::Blend(start, end, {ease(1.3f), ease(1.15f), ease(1)});
    }
    // Feet on the floor either stay in place or make a step.
    for (const auto foot : Feet) {
        const Pose::Foot &a = begin.*foot, &b = end.*foot;
        Pose::Foot& now = pose.*foot;
        if (IsOnFloor(a) && IsOnFloor(b)) {
            const float far = (b.At - a.At).Length();
            if (far < 0.01f) now.At = a.At;
            // Steps shorter than 0.1 leg lengths slide. One of 0.3 lifts the foot by 0.08, and
            // from 0.45 on the lift stays at 0.14.
            const float high = std::clamp((far - 0.1f) * 0.4f, 0.f, 0.14f);
            now.At.y = high * std::sin(t * engine::Pi);
        }
        // The feet were relative to where the move began. The figure itself has moved on by this
        // distance, so subtracting it keeps a standing foot in place.
        now.At.x -= move.Gone(frame);
        now.At.y = std::max(now.At.y, 0.f);
    }
    return pose;
}

Pose PoseBook::At(std::string_view name, float seconds, const Opponent& opponent) const {
    const auto entry = _moves.find(name);
    if (entry == _moves.end()) throw base::FormatError("PoseBook: no move " + std::string(name));
    constexpr float Late = 5;  // frames by which the tips of hair and cloth lag behind
    const float frame = seconds * FramesPerSecond;
    const auto at = [&](float when) { return Between(entry->second, when, opponent); };
    Pose pose = at(frame);
    const Pose before = at(frame - Late);
    const Vector3 moved = pose.HipsAt - before.HipsAt;
    pose.Trail = before.Flow - moved * 1.6f;
    pose.Flow -= moved * 0.7f;
    // Remove full turns, so that blending into the next move doesn't rotate the body all the way
    // back.
    for (float* turn : {&pose.Spin.x, &pose.Spin.y, &pose.Spin.z}) {
        *turn = std::remainder(*turn, 360.f);
    }
    // Use the slower of the movements before and after, so that limbs smear while they fly but not
    // when they land.
    const Pose last = at(frame - 1), next = at(frame + 1);
    // Compares one frame back with one ahead. At the ends of a move that doesn't loop, Between
    // clamps the frame, so one of the two movements is zero and nothing smears.
    const auto rush = [&](auto limb, float share) {
        const auto place = [&](const Pose& p) { return p.HipsAt * 0.5f + (p.*limb).At; };
        const Vector3 came = place(pose) - place(last), goes = place(next) - place(pose);
        (pose.*limb).Rush = (came.SqrLength() < goes.SqrLength() ? came : goes) * share;
    };
    for (const auto hand : {&Pose::LeadHand, &Pose::RearHand}) rush(hand, 1);
    for (const auto foot : Feet) rush(foot, 0.6f);
    return pose;
}

float PoseBook::Duration(std::string_view move) const {
    const auto entry = _moves.find(move);
    return entry == _moves.end() ? 0 : entry->second.Keys.back().At / FramesPerSecond;
}

}  // namespace fight
