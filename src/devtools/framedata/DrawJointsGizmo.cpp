/*
 * Draws the skeletons of the two main fighters as flat outlines over the fight. `Tick` chooses the
 * fighters by the draw method, and `AddJoints` projects each skeleton through the main camera into
 * up to four paths: one for the joints and one for each local axis. The content is built anew on
 * each call, so changed poses and settings show at the next one.
 */
#include "devtools/framedata/DrawJointsGizmo.h"

#include "devtools/framedata/FrameDataSettings.h"
#include "devtools/framedata/FrameDataTracker.h"
#include "engine/graphics/Camera.h"
#include "fight/figures/Figure.h"
#include "fight/visuals/GameBehaviour.h"
#include "fight/visuals/VisualFighter.h"
#include "toolkit/core/Panel.h"

namespace devtools {

using engine::Vector3, toolkit::Path, toolkit::PathStep;
using enum fight::Bones::Bone;

namespace {

/// The parent of each joint in the middle and on the left side of the body.
constexpr int Above[] = {-1,       Hips, Spine,        Chest,        Neck,         Head,
                         Head,     Head, Chest,        LeftShoulder, LeftUpperArm, LeftLowerArm,
                         LeftHand, Hips, LeftUpperLeg, LeftLowerLeg, LeftFoot};
// The table is indexed by joint and stops right before `RightEye`. A change in the number of
// joints before that one fails to compile here until the table follows.
static_assert(std::size(Above) == RightEye);

/// Returns the joint's parent, or -1 for the root.
int JointAbove(int joint) {
    // Joints are numbered middle, left, right, and a right joint lies `ToRight` after its left
    // twin. It takes the twin's parent, moved to the right side unless that parent is in the
    // middle: a twin below `LeftUpperArm` gives `LeftUpperArm + ToRight`, but one below `Chest`
    // gives `Chest` itself.
    if (joint < RightEye) return Above[joint];
    const int above = Above[joint - fight::Bones::ToRight];
    return above < LeftEye ? above : above + fight::Bones::ToRight;
}

// Shapes in the joint's local space, before scaling by `JointScale`.
constexpr float JointScale = 0.0025f;
// After `JointScale`, a length of 10 becomes 0.025 in the world.
constexpr Vector3 X{10, 0, 0}, Y{0, 10, 0}, Z{0, 0, 10};
// Four corners around the parent joint in its local YZ plane. Lines from the child joint to them
// form the pyramid.
constexpr Vector3 PyramidBase[] = {-Z, -Y, Z, Y};

using Circle = std::array<Vector3, 12>;
constexpr Circle MakeCircle(Vector3 from, Vector3 over) {
    // The cosines of 0 to 330 degrees in steps of 30. A table lets the circles be built at compile
    // time.
    constexpr float cosines[] = {1,  0.866f,  0.5f,  0, -0.5f, -0.866f,
                                 -1, -0.866f, -0.5f, 0, 0.5f,  0.866f};
    Circle circle;
    for (size_t i = 0; i < circle.size(); ++i) {
        // The second factor is the sine, read from the same table three steps back: for i = 3 the
        // cosine is 0, and index (3 + 9) % 12 = 0 gives a sine of 1.
        circle[i] = -(from * cosines[i] + over * cosines[(i + 9) % 12]);
    }
    return circle;
}
constexpr Circle GimbalSphere[] = {MakeCircle(X, Z), MakeCircle(X, Y), MakeCircle(Z, Y)};

template <class T>
T Chosen(const engine::StringPref& preference) {
    // A name that matches no enumerator gives the value 0, which is `DrawNever` for the method and
    // `Lines` for a style.
    const std::string name = preference;
    for (const auto& known : EnumNamesOf(T())) {
        if (name == known.Name) return static_cast<T>(known.Value);
    }
    return {};
}

}  // namespace

DrawJointsGizmo::Content DrawJointsGizmo::Tick() {
    using enum DrawMethod;
    const auto method = Chosen<DrawMethod>(JointsGizmoSettings::Method);
    Content content;
    // `AddJoints` dereferences the main camera, so it must not be reached without one.
    if (method == DrawNever || !FrameDataTracker::Instance().IsActive() ||
        !engine::Camera::Main()) {
        return content;
    }
    const auto add = [&](const fight::VisualFighter* fighter, bool isSelected) {
        if (fighter && fighter->Figure()) AddJoints(content, *fighter->Figure(), isSelected);
    };
    const auto* const played = fight::GameBehaviour::GetLeftTeamMainFighter();
    // `DrawAlways` passes both conditions, so the left fighter is added twice, first in the
    // default style and then in the selected one.
    if (method != DrawOnSelected) {
        add(fight::GameBehaviour::GetRightTeamMainFighter(), false);
        add(played, false);
    }
    if (method != DrawNotSelected) add(played, true);
    return content;
}

void DrawJointsGizmo::AddJoints(Content& content, const fight::Figure& figure,
                                bool isSelected) const {
    using enum DrawStyle;
    const auto style = Chosen<DrawStyle>(isSelected ? JointsGizmoSettings::SelectedStyle
                                                    : JointsGizmoSettings::DefaultStyle);
    const engine::Camera& camera = *engine::Camera::Main();
    // Depth is dropped here, so joints hidden behind the body are drawn like the others.
    const auto seen = [&](Vector3 world) {
        const Vector3 at = camera.WorldToViewport(world);
        return PanelToLocal(GetPanel()->ViewportToPanel({at.x, at.y}));
    };
    const auto addLine = [&](Path& path, Vector3 from, Vector3 to) {
        path.push_back({PathStep::Move, seen(from)});
        path.push_back({PathStep::Line, seen(to)});
    };
    Path joints, axes[3];
    for (int joint = 0; joint < fight::Bones::Count; ++joint) {
        const engine::Node* const node = figure.FindBone(joint);
        // Shapes are added only after the loop, so returning here leaves `content` unchanged.
        if (!node) return;  // the figure has no skeleton
        const auto placedAt = [](const engine::Node& place, Vector3 point) {
            return place.Position() + place.Rotation() * (point * JointScale);
        };
        if (const int above = JointAbove(joint); above >= 0) {
            const engine::Node& from = *figure.FindBone(above);
            if (style == Lines) addLine(joints, node->Position(), from.Position());
            // `Maya` combines these pyramids with the spheres below.
            if (style == Pyramid || style == Maya) {
                for (const Vector3 corner : PyramidBase) {
                    addLine(joints, node->Position(), placedAt(from, corner));
                }
            }
        }
        if (style == Sphere || style == Maya) {
            for (const Circle& circle : GimbalSphere) {
                PathStep::Kind step = PathStep::Move;
                for (const Vector3 point : circle) {
                    // The first point moves the pen and the other eleven draw lines. `Close` then
                    // joins the last point to the first.
                    joints.push_back(
                        {std::exchange(step, PathStep::Line), seen(placedAt(*node, point))});
                }
                joints.push_back({PathStep::Close, {}});
            }
        }
        // A selected fighter gets its axes in whatever style is set. With `Axis`, `joints` stays
        // empty and `addShape` skips it.
        if (style == Axis || isSelected) {
            addLine(axes[0], node->Position(), placedAt(*node, X));
            addLine(axes[1], node->Position(), placedAt(*node, Y));
            addLine(axes[2], node->Position(), placedAt(*node, Z));
        }
    }
    const auto addShape = [&](Path& path, toolkit::Color color) {
        if (!path.empty()) content.Shapes.push_back({.Path = std::move(path), .Stroke = color});
    };
    addShape(joints, isSelected ? toolkit::Color{0.262f, 1, 0.639f, 1}
                                : toolkit::Color{0.149f, 0, 0.262f, 1});
    addShape(axes[0], {1, 0, 0, 1});
    addShape(axes[1], {0, 1, 0, 1});
    addShape(axes[2], {0, 0, 1, 1});
}

}  // namespace devtools
