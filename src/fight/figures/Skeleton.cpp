/*
 * Builds the rest pose of a figure from its proportions. The trunk is stacked upward from the
 * hips, whose height follows from the leg lengths, and the limbs are chained joint by joint. Bones
 * of hair and cloth are appended behind the fixed ones, so joints and lengths share one index for
 * both kinds. Name lookup turns the names in descriptions into these indices. The constructor
 * relies on it too, so a strand can only refer to bones that have been added by then.
 */
#include "fight/figures/Skeleton.h"

#include "base/Exception.h"

namespace fight {
namespace {

using enum Bones::Bone;
using Bones::ToRight;

// Indexed by bone after `LeftOf` has mapped right bones to left ones, so the order has to match
// the enum and `HeroLengths`.
constexpr const char* Names[] = {"hips", "belly", "chest",    "neck", "head",    "mouth",
                                 "eye",  "brow",  "clavicle", "arm",  "forearm", "hand",
                                 "palm", "thigh", "shin",     "foot", "toe"};

// Bone lengths of the standard hero, who is 1.83 m tall, each measured to the next bone.
constexpr float HeroLengths[] = {0.10f, 0.13f, 0.27f, 0.08f, 0.25f, 0,     0,     0,    0.16f,
                                 0.28f, 0.25f, 0.09f, 0,     0.44f, 0.43f, 0.12f, 0.06f};
constexpr float Ankle = 0.085f, HipsAboveLegs = 0.025f;

int LeftOf(int bone) { return bone >= RightEye && bone < Bones::Count ? bone - ToRight : bone; }

}  // namespace

Skeleton::Skeleton(const base::Json& figure) {
    const base::Json none = base::Json::object();
    const base::Json& build = figure.contains("build") ? figure["build"] : none;
    const base::Json& face = figure.contains("face") ? figure["face"] : none;
    _rest.resize(Bones::Count);
    _lengths.resize(Bones::Count);
    for (int i = 0; i < Bones::Count; ++i) {
        // One entry such as "arm" sets the length on both sides.
        _lengths[i] = build.value(Names[LeftOf(i)], HeroLengths[LeftOf(i)]);
    }
    const float ankle = build.value("ankle", Ankle), hipWidth = build.value("hipWidth", 0.095f);
    _opensHands = build.value("opensHands", true);
    _front = build.value("front", 0.25f);
    _fist = build.value("fist", 0.09f);
    const float shoulders = build.value("shoulders", 0.185f);

    // The hero's values put the hips at 0.085 + 0.43 + 0.44 + 0.025 = 0.98, slightly above the hip
    // joints at 0.955.
    float height = ankle + _lengths[LeftLowerLeg] + _lengths[LeftUpperLeg] + HipsAboveLegs;
    for (const int bone : {Hips, Spine, Chest, Neck, Head}) {
        _rest[bone].At = {0, height, 0};
        height += _lengths[bone];
    }
    const auto onFace = [&](const char* name, Vector3 usual) {
        // Face positions are offsets from the head joint, which therefore has to be placed first.
        return _rest[Head].At + (face.contains(name) ? ReadVector(face[name]) : usual);
    };
    _facesViewer = face.value("toViewer", false);
    _rest[Mouth].At = onFace("mouth", {0, 0.045f, 0.09f});
    for (const int side : {0, ToRight}) {
        const float x = side ? 1.f : -1.f;
        // Places a bone and returns its far end, where the next one can start. `along` may have
        // any length above zero. It has no z part, so it is perpendicular to the forward direction
        // and can serve as the y axis unchanged.
        const auto limb = [&](int bone, Vector3 at, Vector3 along) {
            const Vector3 y = along.Normalized();
            _rest[bone + side] = {at, Quaternion::LookRotation({0, 0, 1}, y)};
            return at + y * _lengths[bone];
        };
        const Vector3 eye = onFace("eye", {0.033f, 0.115f, 0.09f});
        const Vector3 brow = onFace("brow", {0.036f, 0.14f, 0.09f});
        _rest[LeftEye + side].At = {x * eye.x, eye.y, eye.z};
        _rest[LeftBrow + side].At = {x * brow.x, brow.y, brow.z};

        const float shoulderHeight = _rest[Chest].At.y + _lengths[Chest] * 0.8f;
        const Vector3 inner{x * 0.03f, shoulderHeight, 0}, outer{x * shoulders, shoulderHeight, 0};
        // The shoulder width decides this length and replaces the one read above. The default
        // width gives 0.185 − 0.03 = 0.155.
        _lengths[LeftShoulder + side] = (outer - inner).Length();
        limb(LeftShoulder, inner, outer - inner);
        // Equal parts outward and down hold the arms at 45 degrees.
        const Vector3 elbow = limb(LeftUpperArm, outer, {x, -1, 0});
        const Vector3 wrist = limb(LeftLowerArm, elbow, {x, -1, 0});
        limb(LeftHand, wrist, {x, -1, 0});
        // The open hand replaces the fist when it is shown, but is modeled beside it.
        const Joint& hand = _rest[LeftHand + side];
        _rest[LeftPalm + side] = {hand.At + Vector3{0, 0, 0.5f}, hand.Turn};

        const Vector3 knee = limb(
            LeftUpperLeg,
            {x * hipWidth, ankle + _lengths[LeftLowerLeg] + _lengths[LeftUpperLeg], 0}, {0, -1, 0});
        // The hip joint was set at the sum of ankle, shin and thigh, so the foot ends at ankle
        // height for any build.
        const Vector3 foot = limb(LeftLowerLeg, knee, {0, -1, 0});
        _rest[LeftFoot + side].At = foot;
        _rest[LeftToes + side].At = {foot.x, 0.03f, foot.z + _lengths[LeftFoot]};
    }

    if (!figure.contains("strands")) return;
    for (const auto& [name, text] : figure["strands"].items()) {
        Strand strand{name};
        // For a paired name, the first result is the left bone.
        strand.On = Find(text.at("on").get<std::string>()).front();
        strand.First = static_cast<int>(_rest.size());
        strand.Loose = text.value("loose", strand.Loose);
        strand.Weight = text.value("weight", strand.Weight);
        strand.IsTool = text.value("tool", false);
        if (text.contains("along")) strand.Along = Find(text["along"].get<std::string>()).front();
        for (const base::Json& point : text.at("points"))
            strand.Points.push_back(ReadVector(point));
        for (size_t i = 0; i + 1 < strand.Points.size(); ++i) {
            // Looked up again for each bone, because `push_back` may move the joints in memory.
            const Joint& on = _rest[strand.On];
            // Each bone takes over the turn of the bone that carries the strand, so all points
            // stay in one space. Four points make three bones.
            _rest.push_back({on.At + on.Turn * strand.Points[i], on.Turn});
            _lengths.push_back((strand.Points[i + 1] - strand.Points[i]).Length());
        }
        // From here on, `Find` knows the strand, so later strands can hang on its bones.
        _strands.push_back(std::move(strand));
    }
}

// Strand bones and bones without a standard length, such as the mouth, have the ratio 1, which
// also avoids a division by zero.
float Skeleton::Ratio(int bone) const {
    return bone < Bones::Count && HeroLengths[LeftOf(bone)] > 0
               ? _lengths[bone] / HeroLengths[LeftOf(bone)]
               : 1;
}

// Body bones take precedence over strands. A pair is returned with the left bone first, which
// callers that use only the first result depend on.
std::vector<int> Skeleton::Find(std::string_view name) const {
    for (int i = 0; i < RightEye; ++i) {
        const std::string_view bone = Names[i];
        // A matching prefix is not enough. "headband0" begins with "head", but its rest is no
        // valid suffix, so the search goes on and can reach a strand called "headband".
        if (!name.starts_with(bone)) continue;
        const std::string_view rest = name.substr(bone.size());
        if (rest.empty()) return i < LeftEye ? std::vector{i} : std::vector{i, i + ToRight};
        if (i >= LeftEye && rest == "L") return {i};
        if (i >= LeftEye && rest == "R") return {i + ToRight};
    }
    for (const Strand& strand : _strands) {
        if (!name.starts_with(strand.Name)) continue;
        // A strand's name without a number gives index 0.
        const int index = std::atoi(std::string(name.substr(strand.Name.size())).c_str());
        // There is one bone less than points, so "scarf2" needs at least four points.
        if (index + 1 < static_cast<int>(strand.Points.size())) return {strand.First + index};
    }
    throw base::FormatError("Skeleton: unknown bone " + std::string(name));
}

}  // namespace fight
