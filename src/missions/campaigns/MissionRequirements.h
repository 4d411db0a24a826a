#pragma once

#include <functional>
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "missions/assets/missions/common/requirements/requirements.pb.h"
#include "missions/services/missions/game/v1/mission.fwd.h"
#include "platform/assets/Any.h"
#include "platform/statestore/Staged.h"
#include "platform/statestore/WithChanges.h"
#include "zek/assets/presentables/common/presentables/standard.fwd.h"
#include "zek/assets/providers/common/data.pb.h"

namespace platform {
class Root;
}

namespace missions::campaigns {

/// A requirement that must be met before a campaign mission can be played. The server evaluates it.
/// Features derive their own kinds from `WrappedMissionRequirement`. Main thread.
class MissionRequirementWithState
    : public platform::IWithChanges<MissionRequirementWithState>,
      public std::enable_shared_from_this<MissionRequirementWithState> {
public:
    using Data = zek::assets::providers::common::ProviderData;
    using DataPtr = std::shared_ptr<const Data>;
    using Result = services::missions::game::v1::MissionRequirementEvaluationResult;
    using ResultPtr = std::shared_ptr<const Result>;

    explicit MissionRequirementWithState(DataPtr data) : Asset(std::move(data)) {}

    const std::string& RequirementType() const { return Asset->type(); }
    bool IsEvaluated() const { return EvaluationResult() != nullptr; }
    /// True until the server reports otherwise.
    bool IsSatisfied() const;
    /// Emits whether the requirement is met, starting with the first result.
    base::Observable<bool> IsSatisfiedAsObservable() const;
    base::Observable<ResultPtr> EvaluationResultAsObservable() const;
    /// Null before the first result.
    const ResultPtr& EvaluationResult() const { return *_result; }
    base::Observable<std::shared_ptr<const MissionRequirementWithState>> Changed() const override;

    /// Ignores a result that is equivalent to the last one.
    virtual void OnEvaluationResult(ResultPtr result);
    void Publish() const { _result.Publish(); }

    const DataPtr Asset;

protected:
    virtual bool IsEquivalentResult(const Result& current, const Result& incoming) const;

private:
    platform::Staged<ResultPtr> _result;
};

/// Base class for requirements whose data is a message of type `TData`.
template <class TData>
class WrappedMissionRequirement : public MissionRequirementWithState {
public:
    explicit WrappedMissionRequirement(DataPtr data)
        : MissionRequirementWithState(std::move(data)),
          MissionRequirementAsset(
              zek::assets::proto2any::common::TryUnpack<TData>(Asset->type_data().data())) {}

    /// Not set if the data has another type.
    const std::optional<TData> MissionRequirementAsset;
};

/// Requires the player to have completed other missions.
class MissionProgressRequirement
    : public WrappedMissionRequirement<
          assets::missions::common::requirements::MissionProgressRequirement> {
public:
    static constexpr const char* TypeName = "missions:progress";
    using Details = services::missions::game::v1::MissionPrerequisiteEvaluationDetails;
    using DetailsPtr = std::shared_ptr<const Details>;

    MissionProgressRequirement(platform::Root& root, DataPtr data);

    /// Returns the progress in the required missions, or null if the result doesn't contain it.
    static DetailsPtr ResultDetails(const Result& result);
    /// The details of the last result that had any.
    const DetailsPtr& EvaluationResultDetails() const { return _details; }
    std::vector<std::string> PrerequisiteMissions() const;
    /// Returns the required missions that the player has never completed, as far as is known.
    std::vector<std::string> MissingMissions() const;

    void OnEvaluationResult(ResultPtr result) override;

protected:
    /// Ignores how often the missions were completed and when the result expires.
    bool IsEquivalentResult(const Result& current, const Result& incoming) const override;

private:
    DetailsPtr _details;
};

/// The requirements of a mission, all of which must be met, or of a book, where one is enough. The
/// list never changes, but the requirements in it do.
class MissionRequirementsWithState {
public:
    using Requirement = std::shared_ptr<const MissionRequirementWithState>;
    using PresentablePtr = std::shared_ptr<
        const zek::assets::presentables::common::presentables::NameDescriptionIconPresentable>;

    explicit MissionRequirementsWithState(std::vector<Requirement> requirements = {},
                                          PresentablePtr presentable = nullptr,
                                          bool useOrLogic = false)
        : Requirements(std::move(requirements)),
          Presentable(std::move(presentable)),
          _useOrLogic(useOrLogic) {}

    bool IsSatisfied() const;
    /// Emits whether the requirements are met, as soon as all of them have a result.
    base::Observable<bool> IsSatisfiedAsObservable() const;

    const std::vector<Requirement> Requirements;
    /// Explains to the player what is missing; null if there is no explanation.
    const PresentablePtr Presentable;

private:
    const bool _useOrLogic;
};

/// The kinds of requirements, by their type codes in the config data. Features register theirs in
/// `Init`. Unknown codes result in a plain `MissionRequirementWithState`.
class MissionRequirementKinds {
public:
    using RequirementPtr = std::shared_ptr<MissionRequirementWithState>;
    using DataPtr = MissionRequirementWithState::DataPtr;

    explicit MissionRequirementKinds(platform::Root& root);

    /// Registers `T`, which is constructed from the root and the requirement's data. Replaces an
    /// earlier kind with the same code.
    template <class T>
    void AddSpecificMissionRequirementProvider(const std::string& requirementType) {
        _kinds[requirementType] = [this](DataPtr data) {
            return std::make_shared<T>(_root, std::move(data));
        };
    }
    RequirementPtr CreateSpecificMissionRequirement(DataPtr data) const;

private:
    platform::Root& _root;
    std::map<std::string, std::function<RequirementPtr(DataPtr)>> _kinds;
};

}  // namespace missions::campaigns
