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

/// Where a bone is and how it is turned, in the figure's space: x to its right, y up, z ahead.
///
/// The y axis of arms and legs runs along the bone, their z axis ahead when they hang down. The
/// axes of all other bones are the figure's.
struct Joint {
    Vector3 At;
    Quaternion Turn;
};

/// Hair or cloth that hangs on a bone and follows the figure's movement.
struct Strand {
    std::string Name;
    int On = Bones::Head;
    int First = 0;                ///< its first bone; the others follow
    std::vector<Vector3> Points;  ///< in the axes of `On`; one more than it has bones
    float Loose = 0.8f;           ///< 0: stiff, 1: goes wherever the flow takes it
    float Weight = 0.5f;          ///< how much of the flow is gravity
    int Along = -1;               ///< a leg's bone that it lies on
    bool IsTool = false;          ///< stiff; a pose may take it into the rear hand
};

/// The bones of one figure as it stands when it is modelled: upright, arms half lifted.
class Skeleton {
public:
    /// Reads "build", "face" and "strands" of a figure's text. Lengths that it leaves out are those
    /// of a hero of 1.83 m.
    explicit Skeleton(const base::Json& figure);

    const std::vector<Joint>& Rest() const { return _rest; }
    const std::vector<Strand>& Strands() const { return _strands; }
    float Length(int bone) const { return _lengths[bone]; }
    /// How much longer the bone is than the hero's.
    float Ratio(int bone) const;
    /// The height of the hips' joints over the floor.
    float Leg() const { return _rest[Bones::LeftUpperLeg].At.y; }
    /// Some only have fists.
    bool OpensHands() const { return _opensHands; }
    float Arm() const { return _lengths[Bones::LeftUpperArm] + _lengths[Bones::LeftLowerArm]; }
    /// Chest and head turn to the viewer whatever a pose wants, for a face that is flat.
    bool FacesViewer() const { return _facesViewer; }
    /// How far ahead of the middle a blow lands on the figure.
    float Front() const { return _front; }
    /// How near its wrists come to the floor.
    float Fist() const { return _fist; }

    /// The bones that a text means: "arm" is both arms, "armL" the left one, "scarf2" the third
    /// bone of a strand. Throws `FormatError`.
    std::vector<int> Find(std::string_view name) const;

private:
    std::vector<Joint> _rest;
    std::vector<float> _lengths;
    std::vector<Strand> _strands;
    bool _opensHands, _facesViewer;
    float _front, _fist;
};

}  // namespace fight
