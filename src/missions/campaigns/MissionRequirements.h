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

/// One thing that must hold before a mission of a campaign can be played. The server decides
/// whether it does. Features derive their kinds from `WrappedMissionRequirement`. Main thread.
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
    /// True until the server says otherwise.
    bool IsSatisfied() const;
    /// Whether the requirement is met; nothing before the first result.
    base::Observable<bool> IsSatisfiedAsObservable() const;
    base::Observable<ResultPtr> EvaluationResultAsObservable() const;
    /// Null before the first.
    const ResultPtr& EvaluationResult() const { return *_result; }
    base::Observable<std::shared_ptr<const MissionRequirementWithState>> Changed() const override;

    /// Nothing for a result that says the same as the last.
    virtual void OnEvaluationResult(ResultPtr result);
    void Publish() const { _result.Publish(); }

    const DataPtr Asset;

protected:
    virtual bool IsEquivalentResult(const Result& current, const Result& incoming) const;

private:
    platform::Staged<ResultPtr> _result;
};

/// The base of kinds that have data of the message type `TData`.
template <class TData>
class WrappedMissionRequirement : public MissionRequirementWithState {
public:
    explicit WrappedMissionRequirement(DataPtr data)
        : MissionRequirementWithState(std::move(data)),
          MissionRequirementAsset(
              zek::assets::proto2any::common::TryUnpack<TData>(Asset->type_data().data())) {}

    /// None for data of another type.
    const std::optional<TData> MissionRequirementAsset;
};

/// Other missions must have been completed.
class MissionProgressRequirement
    : public WrappedMissionRequirement<
          assets::missions::common::requirements::MissionProgressRequirement> {
public:
    static constexpr const char* TypeName = "missions:progress";
    using Details = services::missions::game::v1::MissionPrerequisiteEvaluationDetails;
    using DetailsPtr = std::shared_ptr<const Details>;

    MissionProgressRequirement(platform::Root& root, DataPtr data);

    /// How far the missions are; null for a result without it.
    static DetailsPtr ResultDetails(const Result& result);
    /// The details of the last result that had any.
    const DetailsPtr& EvaluationResultDetails() const { return _details; }
    std::vector<std::string> PrerequisiteMissions() const;
    /// The missions that the player has never completed, as far as is known.
    std::vector<std::string> MissingMissions() const;

    void OnEvaluationResult(ResultPtr result) override;

protected:
    /// How often a mission was completed doesn't matter, nor when the result ends.
    bool IsEquivalentResult(const Result& current, const Result& incoming) const override;

private:
    DetailsPtr _details;
};

/// What a mission requires, all of it, or a book, of which one thing is enough. Never changes, but
/// its requirements do.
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
    /// Whether all requirements are met; nothing before all have a result.
    base::Observable<bool> IsSatisfiedAsObservable() const;

    const std::vector<Requirement> Requirements;
    /// Tells the player why he can't go on; null for nothing.
    const PresentablePtr Presentable;

private:
    const bool _useOrLogic;
};

/// The kinds of requirements by the type codes in the config data. Features add theirs in their
/// `Init`. A code that nobody knows makes a plain requirement.
class MissionRequirementKinds {
public:
    using RequirementPtr = std::shared_ptr<MissionRequirementWithState>;
    using DataPtr = MissionRequirementWithState::DataPtr;

    explicit MissionRequirementKinds(platform::Root& root);

    /// T is made of the root and its data. It replaces an earlier kind of that code.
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
