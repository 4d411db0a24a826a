#pragma once

#include <map>
#include <string>
#include <string_view>
#include <vector>

#include "base/Json.h"
#include "engine/math/Math.h"
#include "fight/core/ReadText.h"
#include "fight/figures/Bones.h"

namespace fight {

using engine::Quaternion;
using engine::Vector3;

/// Position and rotation of a bone in the figure's space: x points to the figure's right, y up, z
/// ahead.
///
/// The y axis of arms and legs runs along the bone, and their z axis points ahead when they hang
/// down. All other bones have the axes of the figure.
struct Joint {
    Vector3 At;
    Quaternion Turn;
};

/// Hair or cloth that hangs on a bone and follows the figure's movement.
struct Strand {
    std::string Name;
    int On = Bones::Head;
    int First = 0;                ///< index of its first bone; the others follow
    std::vector<Vector3> Points;  ///< in the space of the bone `On`; one more than there are bones
    float Loose = 0.8f;           ///< 0 is stiff, 1 follows the flow completely
    float Weight = 0.5f;          ///< influence of gravity compared to that of the flow
    int Along = -1;               ///< leg bone on which the strand lies, −1 for none
    bool IsTool = false;          ///< rigid; a pose may put it into the rear hand
};

/// The bones of a figure in its rest pose: upright, with half-raised arms.
class Skeleton {
public:
    /// Reads "build", "face" and "strands" of a figure's description. Missing lengths are those of
    /// the standard hero, who is 1.83 m tall.
    explicit Skeleton(const base::Json& figure);

    const std::vector<Joint>& Rest() const { return _rest; }
    const std::vector<Strand>& Strands() const { return _strands; }
    float Length(int bone) const { return _lengths[bone]; }
    /// Returns the length of a bone relative to that of the standard hero.
    float Ratio(int bone) const;
    /// Returns the height of the hip joints above the floor.
    float Leg() const { return _rest[Bones::LeftUpperLeg].At.y; }
    /// Returns false for figures that only have fists.
    bool OpensHands() const { return _opensHands; }
    float Arm() const { return _lengths[Bones::LeftUpperArm] + _lengths[Bones::LeftLowerArm]; }
    /// Returns whether chest and head always turn toward the viewer, regardless of the pose. This
    /// is for flat faces.
    bool FacesViewer() const { return _facesViewer; }
    /// Returns how far in front of the figure's center an attack lands on it.
    float Front() const { return _front; }
    /// Returns how close the wrists can get to the floor.
    float Fist() const { return _fist; }

    /// Returns the bones that a name refers to: "arm" is both arms, "armL" the left one, "scarf2"
    /// the third bone of the strand "scarf". Throws `FormatError` for unknown names.
    std::vector<int> Find(std::string_view name) const;

private:
    std::vector<Joint> _rest;
    std::vector<float> _lengths;
    std::vector<Strand> _strands;
    bool _opensHands, _facesViewer;
    float _front, _fist;
};

}  // namespace fight
