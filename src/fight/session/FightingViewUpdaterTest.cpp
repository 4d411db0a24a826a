#include "fight/session/FightingViewUpdater.h"

#include <gtest/gtest.h>

#include "engine/Application.h"
#include "engine/Components.h"
#include "engine/assets/AddressableManager.h"
#include "engine/assets/ContentTesting.h"
#include "engine/cameras/CameraBrain.h"
#include "engine/core/World.h"
#include "engine/graphics/Camera.h"
#include "engine/graphics/PictureTesting.h"
#include "fight/Components.h"
#include "fight/arenas/Arena.h"
#include "fight/camera/GameplayCameraExtension.h"
#include "fight/figures/Figure.h"
#include "fight/session/GameBehaviour.h"
#include "fight/timelines/TimelineController.h"
#include "fight/timelines/TimelineRuntimeManager.h"
#include "fight/visuals/VisualEntityManager.h"
#include "fight/visuals/VisualFighter.h"
#include "fight/visuals/VisualMap.h"
#include "fight/visuals/VisualTeam.h"
#include "fight/visuals/VisualTeamManager.h"
#include "fight/visuals/VisualWorld.h"
#include "render/Renderer.h"
#include "render/pipeline/MxDrawObjectsPass.h"
#include "render/prewarm/MxPsoTrace.h"
#include "render/prewarm/MxShaderPrewarmRun.h"
#include "simulation/model/FightCommands.h"
#include "simulation/model/FightData.h"
#include "simulation/model/MatchComponents.h"
#include "simulation/model/MovementComponents.h"
#include "simulation/testing/TestSimulation.h"

namespace fight {
namespace {

using simulation::FightingEntityState, simulation::Runners;

/// The fight "Computers" with its views, but without an arena.
class FightOnScreen : public testing::Test {
protected:
    using Outputs = engine::ApplicationSettings::Outputs;

    explicit FightOnScreen(Outputs output = Outputs::None)
        : _application({.Width = 640, .Height = 360, .Output = output}) {
        engine::RegisterComponents();
        render::RegisterComponents();
        fight::RegisterComponents();
        engine::Await(_assets.Initialize());
        engine::Node& root = engine::Node::Create("Fight");
        root.SetActive(false);
        root.AddComponent<VisualTeamManager>();
        root.AddComponent<VisualEntityManager>();
        root.AddComponent<TimelineController>().VfxEvents =
            dynamic_cast<VfxTimelineEvents*>(Load<engine::DataAsset>("timelines/Common"));
        root.AddComponent<GameBehaviour>();
        root.AddComponent<FightingViewUpdater>();
        root.SetActive(true);
        Begin();
    }
    ~FightOnScreen() override { Runners::Instance().ShutdownAll(); }

    template <class T>
    static T* Load(const char* address) {
        const auto handle = engine::AddressableManager::Instance().LoadAssetAsync<T>(address);
        handle.Wait();
        return handle.Result();
    }

    void Begin(bool skipIntros = true) {
        const auto& data =
            *_simulation->Assets.FindByPath<simulation::FightData>("Lattix/DB/Fights/Computers");
        auto config = std::make_shared<simulation::RuntimeConfig>();
        config->Map.Id = _simulation->Assets.IdOf("Lattix/DB/Maps/Courtyard");
        config->SimulationConfig.Id =
            _simulation->Assets.IdOf("Lattix/DB/Configs/SimulationConfig");
        config->PlayerCount = 2;
        config->Seed = 7;
        config->SkipIntros = skipIntros;
        Game = Runners::Instance().Start({.Id = simulation::FIGHT_RUNNER,
                                          .Rules = {_simulation, &_simulation->Rules},
                                          .Assets = {_simulation, &_simulation->Assets},
                                          .RuntimeConfig = config,
                                          .PlayerCount = 2});
        Game->AddPlayer(0, data.Left);
        Game->AddPlayer(1, data.Right);
        Step(3);
        for (const int player : {0, 1}) {
            Game->SendCommand(player, std::make_shared<simulation::CommandPlayerReady>());
        }
    }

    void Step(int ticks = 1) {
        for (; ticks > 0; --ticks) {
            Runners::Instance().Update(1.0 / 60);
            _application.Run(1);
        }
    }

    /// Who is to be seen, on which side and where, each time that this changes.
    std::string Watch(int ticks) {
        std::string text, last;
        for (; ticks > 0; --ticks) {
            Step();
            std::string now;
            for (const VisualEntityBase* const entity :
                 GameBehaviour::Instance()->EntityManager()->Entities()) {
                const auto* const fighter = dynamic_cast<const VisualFighter*>(entity);
                if (!fighter || !fighter->SceneNode().ActiveInHierarchy()) continue;
                now += " " + base::TextOf(fighter->Side()) + fighter->EntityName() + "@" +
                       std::to_string(std::lround(fighter->SceneNode().Position().x));
            }
            if (now == last) continue;
            last = now;
            subStates.insert(render::MxRendererWorldContext::SubStateId);
            text += std::to_string(Frames::Of(*Game).Shown().Number()) + now + "\n";
        }
        return text;
    }

    engine::Application _application;
    render::Renderer _renderer{_application};
    const engine::Content _content{std::filesystem::path("content")};
    engine::AssetSystem _assets{_content.Settings()};
    const std::shared_ptr<simulation::TestContent> _simulation =
        std::make_shared<simulation::TestContent>();
    std::shared_ptr<simulation::Session> Game;
    std::set<render::MxRendererWorldSubStateId> subStates;  // while somebody watched
};

TEST_F(FightOnScreen, HasTwoTeamsWhoseMainFightersComeFirst) {
    const VisualTeam *const left = GameBehaviour::GetLeftTeam(), *const right =
                                                                     GameBehaviour::GetRightTeam();
    ASSERT_TRUE(left && right);
    EXPECT_TRUE(GameBehaviour::Instance()->IsReady());
    EXPECT_EQ(GameBehaviour::GetCurrentMapData()->Name, "Courtyard");
    for (const VisualTeam* const team : {left, right}) {
        ASSERT_EQ(team->UIEntities().size(), 2u);
        VisualFighter* const main = team->GetMainEntity();
        EXPECT_EQ(team->Entities().front(), main);
        EXPECT_TRUE(main->IsPrimary());
        EXPECT_FALSE(team->GetBenchedEntity()->IsPrimary());
        EXPECT_EQ(GameBehaviour::GetTeammate(*main), team->GetBenchedEntity());
        EXPECT_EQ(GameBehaviour::GetOpponent(main->EntityRef()),
                  (team == left ? right : left)->GetMainEntity());
        const bool isLeft = team == left;
        using enum render::MxRenderingLayerType;
        for (const auto& [fighter, layer] :
             {std::pair(main, isLeft ? LeftPrimary : RightPrimary),
              {team->GetBenchedEntity(), isLeft ? LeftSecondary : RightSecondary}}) {
            EXPECT_EQ(render::MxRenderingLayerMask::GetType(
                          *fighter->SceneNode().GetComponentInChildren<engine::Renderer>(true)),
                      layer);
        }
        EXPECT_EQ(main->Health(), main->MaxHealth());
        EXPECT_GT(main->Health(), 0);
    }
    EXPECT_EQ(left->PlayerNickName(), "Left");
}

// Through blows, freezes, falls, changes of sides and partners who tag in.
TEST_F(FightOnScreen, ShowsEveryFighterAsTheSimulationHasHim) {
    std::set<FightingEntityState> seen;
    std::map<EntityRef, FightingEntityState> last;
    for (int tick = 0; tick < 1500 && !HasFailure(); ++tick) {
        Step();
        std::vector<PlayerSide> attackers;
        const simulation::Frame& f = Frames::Of(*Game).Shown();
        for (const auto& [entity, machine, anim, transform] :
             f.Filter<simulation::FighterStateMachineComponent, simulation::AnimComponent,
                      simulation::Transform3D>()) {
            const VisualFighter* const fighter = GameBehaviour::GetFighter(entity);
            ASSERT_TRUE(fighter);
            seen.insert(machine.State);
            if (std::exchange(last[entity], machine.State) != machine.State &&
                machine.State == FightingEntityState::Attack) {
                attackers.push_back(fighter->Side());
            }
            SCOPED_TRACE(fighter->EntityName() + " in tick " + std::to_string(f.Number()) + ": " +
                         base::TextOf(machine.State));
            const engine::Node& node = fighter->SceneNode();
            EXPECT_EQ(node.ActiveSelf(),
                      machine.State != FightingEntityState::Bench &&
                          machine.State != FightingEntityState::TagOutDeathOutro);
            EXPECT_LT(Distance(node.Position(), ToEngine(transform.Position)), 0.3f);
            EXPECT_EQ(fighter->CurrentSimFSMState(), machine.State);
            EXPECT_EQ(fighter->IsMirrored(), fighter->Side() == PlayerSide::Right);
            const engine::Node* const bone =
                fighter->AttachmentTransforms()->GetTransform(Bones::Head);
            ASSERT_TRUE(bone);
            if (node.ActiveSelf()) {
                EXPECT_LT(Distance(bone->Position(), node.Position()), 3.f);
                EXPECT_GT(bone->Position().y, 0);
            }
        }
        // Who attacks is drawn over the other team.
        if (attackers.size() == 1) {
            EXPECT_EQ(render::MxRenderingLayerMask::IsRightSide(
                          render::MxRenderingLayerMask::FighterLayerIndices.back()),
                      attackers.front() == PlayerSide::Right);
        }
    }
    for (const auto state : {FightingEntityState::Attack, FightingEntityState::HitReact,
                             FightingEntityState::Run, FightingEntityState::Bench}) {
        EXPECT_TRUE(seen.contains(state)) << base::TextOf(state);
    }
}

TEST_F(FightOnScreen, ShowsOneFighterAfterTheOtherBeforeTheyMeet) {
    Runners::Instance().Shutdown(simulation::FIGHT_RUNNER);
    Step();
    Begin(false);
    EXPECT_EQ(Watch(290),
              "10 LeftAska@0\n"
              "100 RightAska@0\n"
              "190 LeftAska@-1 RightAska@1 LeftBorin@-2 RightBorin@2\n"
              "283 LeftAska@-1 RightAska@1\n");
    using enum render::MxRendererWorldSubStateId;
    EXPECT_EQ(subStates, (std::set{FightIntroLeft, FightIntroRight, FightPreStart}));
    // Somebody leaves in the middle of it.
    Runners::Instance().Shutdown(simulation::FIGHT_RUNNER);
    Step();
    Begin(false);
    Step(30);
    engine::DestroyNow(GameBehaviour::GetLeftTeamMainFighter()->SceneNode());
    EXPECT_EQ(Watch(80), "33 RightAska@1\n100 RightAska@0\n");
}

// Both were about to begin it; the other one was faster.
TEST_F(FightOnScreen, GivesACinematicToWhomARollbackGivesIt) {
    Runners::Instance().Shutdown(simulation::FIGHT_RUNNER);
    Step();
    Begin(false);
    EXPECT_EQ(Watch(30), "10 LeftAska@0\n");
    Game->IsUpdateDisabled = true;
    const VisualFighter* const right = GameBehaviour::GetRightTeamMainFighter();
    for (const simulation::Frame* const f :
         {Game->PreviousPredictedFrame(), Game->PredictedFrame()}) {
        for (const auto& [world, cinematic] :
             ForQuery(*f).Filter<simulation::WorldStateCinematicContextComponent>()) {
            cinematic.Driver = right->EntityRef();
        }
    }
    EXPECT_EQ(Watch(2), std::to_string(Frames::Of(*Game).Shown().Number()) + " RightAska@0\n");
}

// Without an intro nothing tells the camera where to begin.
TEST_F(FightOnScreen, IsInThePictureFromItsFirstFrameOn) {
    Runners::Instance().Shutdown(simulation::FIGHT_RUNNER);
    engine::Node& camera = engine::Node::Create("Camera");
    camera.AddComponent<engine::Camera>();
    camera.AddComponent<engine::CameraBrain>();
    engine::Node& place = engine::Node::Create("Gameplay");
    place.SetActive(false);
    place.AddComponent<engine::VirtualCamera>();
    place.AddComponent<GameplayCameraExtension>().Settings =
        dynamic_cast<GameplayCameraSettings*>(Load<engine::DataAsset>("arenas/GameplayCamera"));
    place.SetActive(true);
    Step(5);
    Begin();
    while (!GameBehaviour::GetLeftTeamMainFighter()->SceneNode().ActiveSelf()) Step();
    const engine::Vector3 first = camera.Position();
    Step(30);
    EXPECT_LT(Distance(camera.Position(), first), 0.5f);
}

class FightInPictures : public FightOnScreen {
protected:
    FightInPictures() : FightOnScreen(Outputs::Offscreen) { _renderer.LoadResources(); }
};

TEST_F(FightInPictures, LooksLikeAComic) {
    engine::Random::InitState(1);
    const VisualFighter* const right = GameBehaviour::GetRightTeamMainFighter();
    for (int tick = 0; tick < 1000 && !right->IsHitReacting(); ++tick) Step();
    ASSERT_TRUE(right->IsHitReacting());
    engine::Node& place = engine::Node::Create("Arena");
    place.SetActive(false);
    auto& arena = place.AddComponent<Arena>();
    arena.Text = Load<engine::BytesAsset>("arenas/courtyard");
    arena.Solid = Load<engine::Shader>("shaders/ArenaSolid");
    arena.Sky = Load<engine::Shader>("shaders/ArenaSky");
    arena.Motes = Load<engine::Shader>("shaders/ArenaMotes");
    place.SetActive(true);
    engine::Node& viewer = engine::Node::Create("Camera");
    viewer.SetPosition({right->SceneNode().Position().x - 0.8f, 1.2f, -4.6f});
    viewer.AddComponent<engine::Camera>().FieldOfView = 38;
    Step(2);
    EXPECT_TRUE(engine::LooksLike(_application.ReadScreen(), "fight/session/FightInPictures.png"));
}

// Blows, powers and changes of fighters need nothing that the device hasn't made before.
TEST_F(FightInPictures, HasDrawnEverythingOnceBeforeItBegins) {
    Runners::Instance().Shutdown(simulation::FIGHT_RUNNER);
    Step();
    render::MxRenderingConfig::Instance.psoTraceEnabled = true;
    engine::Node& viewer = engine::Node::Create("Camera");
    viewer.SetPosition({0, 1.2f, -6});
    viewer.AddComponent<engine::Camera>();
    viewer.AddComponent<render::MxCamera>();
    render::MxShaderPrewarmRun::Begin(_application.Graphics(),
                                      render::MxShaderPrewarmPhaseKind::Fight, nullptr);
    Begin();
    auto drawing = render::MxShaderPrewarmRun::Draw([] {
        std::vector<engine::Node*> roots;
        for (int i = 0; i < TimelineRuntimeManager::Get().NumControllers(); ++i) {
            TimelineRuntimeManager::Get().GetControllerAt(i)->CollectPooledPlayerRoots(roots);
        }
        return roots;
    });
    while (!drawing.Step()) _application.Run(1);

    render::MxDrawObjectsPass::ViewportScale = 0.05f;  // nobody looks
    for (int tick = 0; tick < 1500; ++tick) {
        _application.Scenes().DrawsCameras = tick % 6 == 0;
        Step();
    }
    render::MxDrawObjectsPass::ViewportScale = 1;
    const std::string report = render::MxPsoTrace::Instance().BuildReport();
    EXPECT_NE(report.find("\nnot-warmed 0\n"), report.npos) << report;
    EXPECT_NE(report.find("  W render/shaders/CharacterCrit "), report.npos);
    render::MxShaderPrewarmRun::End();
    render::MxPsoTrace::Instance().StopRecording();
    render::MxRenderingConfig::Instance = {};
}

TEST_F(FightOnScreen, EndsWithItsSimulationAndBeginsAnew) {
    Runners::Instance().Shutdown(simulation::FIGHT_RUNNER);
    Step();
    EXPECT_FALSE(GameBehaviour::GetLeftTeam());
    EXPECT_TRUE(GameBehaviour::Instance()->EntityManager()->Entities().empty());
    EXPECT_FALSE(GameBehaviour::Instance()->IsReady());
    Begin();
    EXPECT_TRUE(GameBehaviour::Instance()->IsReady());
    EXPECT_TRUE(GameBehaviour::GetLeftTeamMainFighter());
    EXPECT_EQ(GameBehaviour::Instance()->EntityManager()->Entities().size(), 8u);
}

}  // namespace
}  // namespace fight
