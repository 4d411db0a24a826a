/*
 * Turns a pose, given in the axes of a side view and partly in shares of limb lengths, into a
 * position and rotation for each bone of a skeleton. The solver does all its work in its
 * constructor: first the trunk, then the legs and arms that hang from it, the face, the spin of
 * the whole body, and last the tools and loose strands. Later steps read bones that earlier ones
 * have written to the shared result, so their order matters. The poses themselves can be blended,
 * mirrored and read from JSON.
 */
#include "fight/figures/Pose.h"

#include "base/Exception.h"

namespace fight {
namespace {

using enum Bones::Bone;
using Bones::ToRight;

// Converts from a pose's axes to the figure's. `Near` is 1 if the figure's right side is near the
// viewer, and −1 if its left side is.
struct View {
    float Near;

    // A pose has x toward the opponent, y up and z toward the viewer, while the figure has z ahead
    // and x to its right. With `Near` at −1, {1, 0, 0.2} becomes {−0.2, 0, 1}.
    Vector3 Point(Vector3 v) const { return {v.z * Near, v.y, v.x}; }
    // Twist first, so that the body always leans toward the opponent.
    Quaternion Turn(Vector3 degrees) const {
        return Quaternion::AngleAxis(degrees.x, {1, 0, 0}) *
               Quaternion::AngleAxis(-degrees.z * Near, {0, 0, 1}) *
               Quaternion::AngleAxis(degrees.y * Near, {0, 1, 0});
    }
};

Quaternion Half(Quaternion a, Quaternion b, float t = 0.5f) { return Slerp(a, b, t); }

// Returns a rotation with the y axis along a limb and the z axis as close as possible to `ahead`.
Quaternion LimbTurn(Vector3 along, Vector3 ahead) {
    const Vector3 y = along.Normalized();
    // Removes the part of `ahead` that runs along the limb. If almost nothing is left, because
    // both have the same direction, some other direction across the limb has to do, as a zero
    // vector has no direction to normalize.
    Vector3 z = ahead - y * Dot(ahead, y);
    if (z.SqrLength() < 1e-6f) z = Cross(y, {1, 0, 0});
    return Quaternion::LookRotation(z.Normalized(), y);
}

// Two bones from `from` to `to`, with the joint between them bent toward `pole`. If `to` is out of
// reach, the bones point at it.
struct Limb {
    Vector3 Middle, End;

    Limb(Vector3 from, Vector3 to, float upper, float lower, Vector3 pole) {
        Vector3 way = to - from;
        // Ends just short of the full length, so that the joint keeps a slight bend, and just
        // above the difference of the two lengths, so that the triangle below exists and `far`
        // isn't zero.
        const float far = std::clamp(way.Length(), std::abs(upper - lower) * 1.02f + 0.01f,
                                     (upper + lower) * 0.997f);
        way = way.Normalized();
        Vector3 aside = pole - way * Dot(pole, way);
        if (aside.SqrLength() < 1e-6f) aside = Cross(way, {1, 0, 0});
        aside = aside.Normalized();
        // The law of cosines gives the distance to the joint along the way, and Pythagoras the one
        // aside from it. With bones of 0.4 and 0.3 and a distance of 0.5, the joint is 0.32 along
        // and 0.24 aside.
        const float along = (upper * upper - lower * lower + far * far) / (2 * far);
        const float off = std::sqrt(std::max(upper * upper - along * along, 0.f));
        Middle = from + way * along + aside * off;
        End = from + way * far;
    }
};

class Solver {
public:
    Solver(const Pose& pose, const Skeleton& skeleton, Viewer viewer, float seconds,
           std::vector<Bent>& bones, const render::MxWindConfig& wind)
        : _pose(pose),
          _skeleton(skeleton),
          _rest(skeleton.Rest()),
          _view{viewer == Viewer::Left ? -1.f : 1.f},
          _facesViewer(viewer != Viewer::Ahead && skeleton.FacesViewer()),
          _bones(bones),
          _wind(wind) {
        // Drops what an earlier call left in the vector and makes room for the bones of tools and
        // strands too.
        _bones.assign(_rest.size(), {});
        // Both are offsets to add to a left bone: 0 keeps it, and `ToRight` leads to its
        // counterpart. The left side leads unless the viewer is on the left.
        const int lead = viewer == Viewer::Left ? ToRight : 0, rear = ToRight - lead;
        Trunk(lead, rear);
        Leg(pose.LeadFoot, lead);
        Leg(pose.RearFoot, rear);
        Arm(pose.LeadHand, lead);
        Arm(pose.RearHand, rear);
        Face();
        // The limbs are solved against the floor before the body is turned, so this must follow
        // them. It must precede the strands, which start from the turned bones but still sink
        // toward the real floor.
        Spin();
        for (const Strand& strand : skeleton.Strands()) {
            if (strand.IsTool) {
                Carry(strand, _bones[LeftHand + rear]);
            } else {
                Flow(strand, seconds);
            }
        }
    }

private:
    // Returns where a point of the rest pose is after the bone has moved.
    Vector3 Carried(int bone, Vector3 rest) const {
        // Takes the offset from the bone in the rest pose, expresses it in the bone's own axes and
        // turns it with the bone. The bone's `Now` must already be set.
        const Joint& now = _bones[bone].Now;
        return now.At + now.Turn * (_rest[bone].Turn.Inverse() * (rest - _rest[bone].At));
    }

    struct Sole {
        Vector3 Ankle;
        Quaternion Flat, Turn;
    };
    // The pose places the ball of the foot, not the ankle. The ankle is found by turning its rest
    // offset around the ball, so lifting the heel leaves the ball where it was. Places are scaled
    // by the leg's length, so that one pose fits bodies of different sizes, and a height of 0
    // means standing on the floor.
    Sole Place(const Pose::Foot& foot, int side) const {
        const Vector3 ball = _rest[LeftToes + side].At;
        Sole sole;
        sole.Flat = _view.Turn({0, foot.Out, 0});
        sole.Turn = _view.Turn({foot.Lift, 0, 0}) * sole.Flat;
        const Vector3 at = _view.Point(foot.At) * _skeleton.Leg() + Vector3{0, ball.y, 0};
        sole.Ankle = at + sole.Turn * (_rest[LeftFoot + side].At - ball);
        return sole;
    }

    // Slightly less than the 0.997 that `Limb` permits, so that a leg within this reach is not cut
    // short there.
    float Reach() const {
        return (_skeleton.Length(LeftUpperLeg) + _skeleton.Length(LeftLowerLeg)) * 0.985f;
    }

    void Trunk(int lead, int rear) {
        const auto turn = [&](Vector3 degrees) {
            // Replaces the pose's own twist of the chest and head; the hips keep theirs.
            if (_facesViewer) degrees.y = 80;
            return _view.Turn(degrees);
        };
        const Quaternion hips = _view.Turn(_pose.HipsTurn), chest = turn(_pose.ChestTurn),
                         head = turn(_pose.HeadTurn);
        Vector3 at = _view.Point(_pose.HipsAt) * _skeleton.Leg();
        // A height of 1 in the pose gives the hips their rest height: with a leg of 0.9 and hips
        // resting at 1.0, it is 0.9 + (1.0 − 0.9).
        at.y += _rest[Hips].At.y - _skeleton.Leg();
        // Lower the hips so that feet on the floor stay there. Lifted feet lower them less, and
        // there is a limit.
        const float lowest = at.y - 0.14f * _skeleton.Leg(), leg = Reach();
        for (const auto& [foot, side] :
             {std::pair(&_pose.LeadFoot, lead), std::pair(&_pose.RearFoot, rear)}) {
            const Vector3 joint = hips * (_rest[LeftUpperLeg + side].At - _rest[Hips].At);
            const Vector3 ankle = Place(*foot, side).Ankle;
            const Vector3 way = at + joint - ankle;
            const float flat = way.x * way.x + way.z * way.z;
            // The greatest height of the hip joint above the ankle at this horizontal distance. A
            // reach of 0.9 and a distance of 0.54 leave 0.72.
            const float high = std::sqrt(std::max(leg * leg - flat, 0.f));
            const float lifted = std::max(foot->At.y - 0.02f, 0.f) * 6;
            // The upper bound is the current height, so each foot can lower the hips further but
            // never raise them again.
            at.y = std::clamp(ankle.y + high - joint.y + lifted, lowest, at.y);
        }
        // Has to be called from the hips upward, since each bone is attached to the one below it,
        // which must be in place.
        const auto set = [&](int bone, int below, Quaternion turn) {
            _bones[bone].Now = {below < 0 ? at : Carried(below, _rest[bone].At), turn};
        };
        set(Hips, -1, hips);
        set(Spine, Hips, Half(hips, chest, 0.55f));
        set(Chest, Spine, chest);
        set(Neck, Chest, Half(chest, head, 0.45f));
        set(Head, Neck, head);
    }

    void Leg(const Pose::Foot& foot, int side) {
        Sole sole = Place(foot, side);
        const Vector3 joint = Carried(Hips, _rest[LeftUpperLeg + side].At);
        // Drag a foot along the floor if it is still out of reach.
        const Vector3 way = sole.Ankle - joint;
        // Only the horizontal part is shortened, so the foot keeps its height. If the joint is
        // higher than the leg can reach, `most` is 0 and the ankle ends up right below it. The
        // division is fine, because `far` is greater than `most` and so above 0.
        const float far = std::sqrt(way.x * way.x + way.z * way.z);
        const float most = std::sqrt(std::max(Reach() * Reach() - way.y * way.y, 0.f));
        if (foot.At.y < 0.02f && far > most) {
            sole.Ankle = joint + Vector3{way.x * most / far, way.y, way.z * most / far};
        }
        // The knee bends toward where the foot points, and the pose can push it elsewhere.
        const Vector3 knee = _view.Point(foot.Knee) + sole.Flat * Vector3{0, 0, 0.6f};
        const Limb leg(joint, sole.Ankle, _skeleton.Length(LeftUpperLeg),
                       _skeleton.Length(LeftLowerLeg), knee);
        _bones[LeftUpperLeg + side].Now = {joint, LimbTurn(leg.Middle - joint, knee)};
        _bones[LeftLowerLeg + side].Now = {leg.Middle, LimbTurn(leg.End - leg.Middle, knee)};
        _bones[LeftFoot + side].Now = {leg.End, sole.Turn};
        // On the floor the toes stay flat below a lifted heel.
        const bool isFlat = foot.Lift > 0 && foot.At.y < 0.02f;
        _bones[LeftToes + side].Now = {Carried(LeftFoot + side, _rest[LeftToes + side].At),
                                       isFlat ? sole.Flat : sole.Turn};
    }

    void Arm(const Pose::Hand& hand, int side) {
        const Quaternion chest = _bones[Chest].Now.Turn;
        const int clavicle = LeftShoulder + side;
        const Vector3 root = Carried(Chest, _rest[clavicle].At);
        const Vector3 rest = chest * (_rest[LeftUpperArm + side].At - _rest[clavicle].At);
        const Vector3 reach = _view.Point(hand.At) * _skeleton.Arm();
        // The shoulder follows the arm, which gives attacks their weight.
        const Vector3 pull = reach * (0.22f * rest.Length() / _skeleton.Arm());
        // Scaled back to the rest length, so the shoulder turns without stretching.
        const Vector3 out = (rest + pull + Vector3{0, 0.012f, 0}).Normalized() * rest.Length();
        _bones[clavicle].Now = {
            root, Quaternion::FromToRotation(rest, out) * chest * _rest[clavicle].Turn};
        const Vector3 joint = root + out;
        const Vector3 pole = _view.Point(hand.Elbow);
        // The hand's target stays at least `Fist()` above the floor, even if the pose asks for
        // less.
        const Vector3 to{joint.x + reach.x, std::max(joint.y + reach.y, _skeleton.Fist()),
                         joint.z + reach.z};
        const Limb arm(joint, to, _skeleton.Length(LeftUpperArm), _skeleton.Length(LeftLowerArm),
                       pole);
        _bones[LeftUpperArm + side].Now = {joint, LimbTurn(arm.Middle - joint, -pole)};
        const Quaternion forearm = LimbTurn(arm.End - arm.Middle, -pole);
        // Mirrors the angles, so that equal values of twist and bend look symmetric on both hands.
        const float outwards = side ? -1.f : 1.f;
        const Quaternion twist = Quaternion::AngleAxis(hand.Twist * outwards, {0, 1, 0});
        // The forearm takes 40% of the twist and the hand all of it, which spreads the turn over
        // the arm: 90 degrees at the hand are 36 in the forearm.
        _bones[LeftLowerArm + side].Now = {arm.Middle, forearm * Half({}, twist, 0.4f)};
        _bones[LeftHand + side].Now = {
            arm.End, forearm * twist * Quaternion::AngleAxis(hand.Bend * outwards, {0, 0, 1})};
        // The fist and the open hand are both there, and the hidden one is too small to be seen.
        _bones[LeftPalm + side].Now = _bones[LeftHand + side].Now;
        const bool isOpen = hand.Open > 0.5f && _skeleton.OpensHands();
        for (const int bone : {LeftHand, LeftPalm}) {
            // True for the palm if the hand is open, and for the fist if it is closed, so exactly
            // one of them has its full size.
            const bool shows = (bone == LeftPalm) == isOpen;
            _bones[bone + side].Scale = Vector3::One * (shows ? hand.Size : 0.01f);
            _bones[bone + side].Smear = _view.Point(hand.Rush);
        }
    }

    // Facial features move with the head and are shaped by scale. The mouth goes from 0.18 of its
    // height when shut to its full height at 1, while its width shrinks to 0.85. Eyes keep at
    // least 0.12 of their height, so that closed ones remain visible as slits.
    void Face() {
        const auto set = [&](int bone, Quaternion turn, Vector3 scale) {
            _bones[bone] = {{Carried(Head, _rest[bone].At), _bones[Head].Now.Turn * turn}, scale};
        };
        set(Mouth, {}, {1 - _pose.Mouth * 0.15f, 0.18f + _pose.Mouth * 0.82f, 1});
        for (const int side : {0, ToRight}) {
            const float x = side ? 1.f : -1.f;
            set(LeftEye + side, {}, {1, std::max(_pose.Eyes, 0.12f), 1});
            set(LeftBrow + side, Quaternion::AngleAxis(-_pose.Brow * 16 * x, {0, 0, 1}),
                Vector3::One);
            // A brow value of 1 tilts the brows by 16 degrees in opposite directions and also
            // lifts them a little, along the head's own y axis.
            _bones[LeftBrow + side].Now.At +=
                _bones[Head].Now.Turn * Vector3{0, 0.006f * _pose.Brow, 0};
        }
    }

    // Rotates the whole body, for somersaults and pirouettes.
    void Spin() {
        const Quaternion turn = _view.Turn(_pose.Spin);
        const Vector3 hips = _bones[Hips].Now.At;
        // Stops before the bones of tools and strands, which are placed afterwards.
        for (int bone = 0; bone < Bones::Count; ++bone) {
            Joint& now = _bones[bone].Now;
            now = {hips + turn * (now.At - hips), turn * now.Turn};
        }
    }

    // Puts a tool into the rear hand, or diagonally on the back over the rear shoulder.
    void Carry(const Strand& tool, const Bent& hand) {
        const Joint& on = _bones[tool.On].Now;
        // The tool's points are defined for one side of the body, and this moves them to the other
        // when the view changes.
        const auto aside = [&](Vector3 v) { return Vector3{v.x * _view.Near, v.y, v.z}; };
        const Vector3 rest = tool.Points[1] - tool.Points[0];
        Vector3 at = on.At + on.Turn * aside(tool.Points[0]), way = on.Turn * aside(rest);
        // A tool direction longer than 0.5 means that the tool is held. In a blend from none to a
        // direction of length 1, it therefore changes place just after the middle.
        const bool isHeld = _pose.Tool.SqrLength() > 0.25f;
        if (isHeld) {
            at = hand.Now.At + hand.Now.Turn * Vector3{0, 0.07f, 0};
            // The hand has already been spun, but the direction from the pose has not, so the spin
            // is applied here.
            way = _view.Turn(_pose.Spin) * _view.Point(_pose.Tool.Normalized()) * rest.Length();
        }
        at.y = std::max(at.y, Floor);
        way.y = std::max(way.y, Floor - at.y);
        const Quaternion turn = Quaternion::FromToRotation(on.Turn * rest, way) * on.Turn;
        _bones[tool.First] = {{at, turn}, Vector3::One, isHeld ? hand.Smear : Vector3()};
    }

    void Flow(const Strand& strand, float seconds) {
        const Quaternion on = _bones[strand.On].Now.Turn;
        // The rotation of the bone since the rest pose. It turns the strand's rest directions into
        // those it would have if it were completely stiff.
        const Quaternion frame = on * _rest[strand.On].Turn.Inverse();
        Vector3 at = Carried(strand.On, _rest[strand.First].At);
        const auto count = static_cast<int>(strand.Points.size()) - 1;
        for (int i = 0; i < count; ++i) {
            const Vector3 rest =
                (_rest[strand.On].Turn * (strand.Points[i + 1] - strand.Points[i])).Normalized();
            const Vector3 stiff = frame * rest;
            // The wind changes from `Flow` at the root toward `Trail` at the tip. Of four links,
            // the last one gets three quarters of the difference.
            const Vector3 wind = _view.Point(_pose.Flow + (_pose.Trail - _pose.Flow) *
                                                              (static_cast<float>(i) / count));
            // Weight divides the pull between gravity and wind. The tiny upward part keeps the sum
            // from being zero if there is neither.
            const Vector3 drawn = Vector3{0, -1, 0} * strand.Weight + wind * (1 - strand.Weight) +
                                  Vector3{0, 1e-4f, 0};
            Vector3 to = drawn;
            // Such a strand is also pulled along the y axis of a second bone, and gravity and wind
            // count half.
            if (strand.Along >= 0) {
                to = _bones[strand.Along].Now.Turn * Vector3{0, 1, 0} * 0.7f + drawn * 0.5f;
            }
            // Each link yields more than the one before it, and a wave runs along the strand.
            const float give = strand.Loose * (0.45f + 0.55f * static_cast<float>(i + 1) /
                                                           static_cast<float>(count));
            // Subtracting the link's index delays each link against the one before it, which makes
            // the wave travel toward the tip.
            const float phase =
                (seconds * _wind.speed * 5 - static_cast<float>(i) * _wind.frequency * 1.1f) / 3;
            const float wave =
                std::sin(phase) * _wind.amplitude * 1.6f * give * (1 - strand.Weight);
            // Mixes the stiff direction with the pull by `give`. The wave pushes across the link,
            // within the plane that is seen from the side.
            to = stiff * (1 - give) + to * give + Cross(to, _view.Point({0, 0, 1})) * wave;
            to = to.Normalized();
            const float length = _skeleton.Length(strand.First + i);
            if (at.y + to.y * length < Floor) {  // lies on the floor
                // Picks the slope that makes the link end at floor height and stretches the
                // horizontal part to keep the direction's length at 1. A link of 0.2 that starts
                // at 0.13 gets −0.5 down and about 0.87 sideways.
                const float down = std::clamp((Floor - at.y) / length, -1.f, 1.f);
                const float flat = std::sqrt(to.x * to.x + to.z * to.z) + 1e-4f;
                const float wide = std::sqrt(1 - down * down) / flat;
                to = {to.x * wide, down, to.z * wide};
            }
            _bones[strand.First + i].Now = {at, Quaternion::FromToRotation(stiff, to) * on};
            // The next link starts where this one ends.
            at += to * length;
        }
    }

    static constexpr float Floor = 0.03f;  // height of things that lie on the floor
    // The references belong to the caller, so a solver must not outlive the call that makes it.
    const Pose& _pose;
    const Skeleton& _skeleton;
    const std::vector<Joint>& _rest;
    const View _view;
    const bool _facesViewer;
    std::vector<Bent>& _bones;
    const render::MxWindConfig& _wind;
};

}  // namespace

namespace {

// Moves a hand around its shoulder instead of through it. `outwards` is the direction away from the
// body along z.
Vector3 Swing(Vector3 from, Vector3 to, float t, float outwards) {
    const float a = from.Length(), b = to.Length();
    // Equal directions give 0, so the hand goes straight. For opposite ones of length 1, the
    // middle of the straight way would be the shoulder itself; there the detour adds 2 × 0.25 =
    // 0.5 along z.
    const float turned = 1 - Dot(from, to) / std::max(a * b, 1e-4f);  // 2 for opposite directions
    const Vector3 way = from + (to - from) * t + Vector3{0, 0, outwards * turned * t * (1 - t)};
    // The length is blended on its own, so the detour doesn't bring the hand nearer or farther. A
    // share outside 0 to 1 could make it negative, hence the lower limit.
    return way.Normalized() * std::max(a + (b - a) * t, 0.f);
}

}  // namespace

// Parts of the body have their own shares, so that, for example, the hips can be ahead of the
// hands. Fields that aren't mixed here, such as a hand's `Rush`, keep the value of a new pose.
Pose Pose::Blend(const Pose& a, const Pose& b, const Shares& t) {
    Pose pose;
    const auto mix = [&](float share, auto... fields) {
        ((pose.*fields = a.*fields + (b.*fields - a.*fields) * share), ...);
    };
    const auto mixLimb = [&](float share, auto limb, auto... fields) {
        ((pose.*limb.*fields = a.*limb.*fields + (b.*limb.*fields - a.*limb.*fields) * share), ...);
    };
    mix(t.Hips, &Pose::HipsAt, &Pose::HipsTurn, &Pose::Spin, &Pose::Stretch);
    mix(t.Chest, &Pose::ChestTurn, &Pose::HeadTurn, &Pose::Mouth, &Pose::Brow, &Pose::Eyes);
    mix(t.Hands, &Pose::Flow, &Pose::Trail);
    pose.Tool = Swing(a.Tool, b.Tool, t.Hands, 1);
    for (const auto hand : {&Pose::LeadHand, &Pose::RearHand}) {
        // `At` is mixed in a straight line here and then replaced by the swing around the
        // shoulder, where the lead hand swings toward negative z and the rear hand toward positive
        // z.
        mixLimb(t.Hands, hand, &Hand::At, &Hand::Elbow, &Hand::Twist, &Hand::Bend, &Hand::Size,
                &Hand::Open);
        (pose.*hand).At =
            Swing((a.*hand).At, (b.*hand).At, t.Hands, hand == &Pose::LeadHand ? -1 : 1);
    }
    // The feet use the share of the hips, so that the legs fit the trunk throughout the blend.
    for (const auto foot : {&Pose::LeadFoot, &Pose::RearFoot}) {
        mixLimb(t.Hips, foot, &Foot::At, &Foot::Knee, &Foot::Out, &Foot::Lift);
    }
    return pose;
}

// Exchanges the lead and rear limbs and reverses depth: a lead hand at {0.5, 0.2, −0.1} becomes a
// rear hand at {0.5, 0.2, 0.1}. Turns around x stay, as leaning ahead is the same on both sides.
// Mirroring twice returns the same pose.
Pose Pose::Mirrored() const {
    Pose pose = *this;
    std::swap(pose.LeadHand, pose.RearHand);
    std::swap(pose.LeadFoot, pose.RearFoot);
    for (Vector3* turn : {&pose.HipsTurn, &pose.ChestTurn, &pose.HeadTurn, &pose.Spin}) {
        turn->y = -turn->y;
        turn->z = -turn->z;
    }
    pose.HipsAt.z = -pose.HipsAt.z;
    pose.Tool.z = -pose.Tool.z;
    for (Hand* hand : {&pose.LeadHand, &pose.RearHand}) {
        hand->At.z = -hand->At.z;
        hand->Elbow.z = -hand->Elbow.z;
    }
    for (Foot* foot : {&pose.LeadFoot, &pose.RearFoot}) {
        foot->At.z = -foot->At.z;
        foot->Knee.z = -foot->Knee.z;
        foot->Out = -foot->Out;
    }
    return pose;
}

// Fields that the text doesn't mention keep their values, so a pose can be read on top of another
// one.
void Pose::Read(const base::Json& text) {
    const auto vector = [](const base::Json& from, const char* name, Vector3& value) {
        if (from.contains(name)) value = ReadVector(from[name]);
    };
    const auto number = [](const base::Json& from, const char* name, float& value) {
        value = from.value(name, value);
    };
    // Missing parts share one empty object. It is static because a reference to it is returned.
    const auto part = [&](const char* name) -> const base::Json& {
        static const base::Json None = base::Json::object();
        return text.contains(name) ? text[name] : None;
    };
    vector(part("hips"), "at", HipsAt);
    vector(part("hips"), "turn", HipsTurn);
    vector(text, "chest", ChestTurn);
    vector(text, "head", HeadTurn);
    vector(text, "spin", Spin);
    vector(text, "flow", Flow);
    vector(text, "tool", Tool);
    // Until someone sets it differently, the tip of a strand gets the same wind as its root.
    Trail = Flow;
    number(text, "stretch", Stretch);
    for (const auto& [name, hand] : {std::pair("leadHand", &LeadHand), {"rearHand", &RearHand}}) {
        vector(part(name), "at", hand->At);
        vector(part(name), "elbow", hand->Elbow);
        number(part(name), "twist", hand->Twist);
        number(part(name), "bend", hand->Bend);
        number(part(name), "size", hand->Size);
        number(part(name), "open", hand->Open);
    }
    for (const auto& [name, foot] : {std::pair("leadFoot", &LeadFoot), {"rearFoot", &RearFoot}}) {
        vector(part(name), "at", foot->At);
        vector(part(name), "knee", foot->Knee);
        number(part(name), "out", foot->Out);
        number(part(name), "lift", foot->Lift);
    }
    // Raises the hips and feet together, after their own places have been read. The hands need no
    // change, as they are relative to the shoulders. It adds to the current height, so reading the
    // same text twice raises the pose twice.
    if (text.contains("up")) {
        for (Vector3* at : {&HipsAt, &LeadFoot.At, &RearFoot.At}) at->y += text["up"].get<float>();
    }
    number(part("face"), "mouth", Mouth);
    number(part("face"), "brow", Brow);
    number(part("face"), "eyes", Eyes);
}

// `bones` is overwritten completely, so callers can use one vector again for many frames.
void Solve(const Pose& pose, const Skeleton& skeleton, Viewer viewer, float seconds,
           std::vector<Bent>& bones, const render::MxWindConfig& wind) {
    Solver(pose, skeleton, viewer, seconds, bones, wind);
}

}  // namespace fight
