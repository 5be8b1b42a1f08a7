/*
 * Drives FSMSystem with states that write each call they get into one shared string, so a test can
 * compare the exact order of calls. States are components on a scene object: adding one creates it
 * there, changing state enables one and disables the other, and removal takes it off the object.
 * The Told method hands out the story and empties it, so each check sees just what happened since
 * the last.
 */
#include "core/FSM.h"
#include "core/Messages.h"
#include "engine/core/Engine.h"

namespace {

enum class EMood { Waiting, Angry, Asleep };
std::string story;

struct Mood : FSMState<EMood> {
  void OnInited() override { story += "init "; }
  void OnEnabled() override { story += "on "; }
  void OnDisabled() override { story += "off "; }
  void Enter(const StateParameters& parameters) override {
    // Without a parameter Get gives 0, hence "enter0"; ChangeState with 7 gives "enter7".
    story += "enter" + std::to_string(parameters.Get<int32_t>(0)) + " ";
    ObserverSystem::Handler::RegListner(this, EType::OnLogin);
  }
  void Exit() override {
    story += "exit ";
    // The override has to pass the call on, or the base class would miss the end of the state.
    FSMState::Exit();
  }
  void OnEvent(const ObserverSystem::Msg::Base&) override { story += "heard "; }
};

struct Hasty : Mood {
  void Enter(const StateParameters& parameters) override {
    Mood::Enter(parameters);
    // Asks for the next state while its own change is still running.
    pFsm().ChangeState(EMood::Waiting);
  }
};

struct FSMTest : testing::Test {
  engine::Engine engine;
  engine::SceneObject& object = engine.Create("actor");
  FSMSystem<EMood> fsm;
  FSMTest() { story.clear(); }
  std::string Told() { return std::exchange(story, {}); }
};

TEST_F(FSMTest, ChangesRunInTheirOrder) {
  fsm.AddState<Mood>(&object, EMood::Waiting);
  fsm.AddState<Mood>(&object, EMood::Angry);
  // Adding enables a state just long enough to initialise it, then leaves it disabled until it is
  // entered.
  EXPECT_EQ(Told(), "on init off on init off ");
  fsm.ChangeState(EMood::Waiting);
  fsm.ChangeState(EMood::Angry, true, 7);
  EXPECT_EQ(Told(), "on enter0 exit off on enter7 ");
  ObserverSystem::Handler::Broadcast(ObserverSystem::Msg::OnLogin());
  // Both states registered when they were entered, yet one answer comes: the state that was left
  // no longer listens.
  EXPECT_EQ(Told(), "heard ");
  // With false a change to the current state does nothing; by default it is left and entered anew,
  // and so becomes its own predecessor.
  fsm.ChangeState(EMood::Angry, false);
  EXPECT_EQ(Told(), "");
  fsm.ChangeState(EMood::Angry);
  EXPECT_EQ(Told(), "exit off on enter0 ");
  EXPECT_EQ(fsm.GetPreviousStateID(), EMood::Angry);
}

TEST_F(FSMTest, AChangeInsideEnterNests) {
  fsm.AddState<Mood>(&object, EMood::Waiting);
  fsm.AddState<Hasty>(&object, EMood::Angry);
  Told();
  fsm.ChangeState(EMood::Angry);
  EXPECT_EQ(Told(), "on enter0 exit off on enter0 ");
  EXPECT_EQ(fsm.GetCurrentStateID(), EMood::Waiting);
  // The inner change ends first. What is left of the outer one must not switch the new state off
  // again.
  EXPECT_TRUE(fsm.GetCurrentState()->IsEnabled());
}

TEST_F(FSMTest, MistakesAreLoggedAndChangeNothing) {
  fsm.AddState<Mood>(&object, EMood::Waiting);
  fsm.ChangeState(EMood::Waiting);
  engine::LogCapture log;
  EXPECT_EQ(fsm.AddState<Mood>(&object, EMood::Waiting), nullptr);
  EXPECT_EQ(fsm.AddState<Mood>(nullptr, EMood::Angry), nullptr);
  fsm.ChangeState(EMood::Asleep);
  EXPECT_TRUE(
      log.Contains("FSM ERROR: Impossible to add transition state 'Asleep'. It was not on the list of stateList"));
  EXPECT_EQ(fsm.GetCurrentStateID(), EMood::Waiting);
}

TEST_F(FSMTest, ARemovedStateLeavesNoReference) {
  fsm.AddState<Mood>(&object, EMood::Waiting);
  fsm.ChangeState(EMood::Waiting);
  Told();
  fsm.RemoveState(EMood::Waiting);
  EXPECT_EQ(fsm.GetCurrentState(), nullptr);
  // A frame without time lets the removal finish before the calls are counted.
  engine.Advance(0);
  EXPECT_EQ(Told(), "exit off ");
  EXPECT_EQ(fsm.GetState(EMood::Waiting), nullptr);
}

TEST_F(FSMTest, AllStatesGoButOnlyTheCurrentOneIsLeft) {
  fsm.AddState<Mood>(&object, EMood::Waiting);
  fsm.AddState<Mood>(&object, EMood::Angry);
  fsm.ChangeState(EMood::Angry);
  Told();
  fsm.RemoveAllState();
  EXPECT_EQ(fsm.GetCurrentState(), nullptr);
  EXPECT_EQ(fsm.GetState(EMood::Waiting), nullptr);
  engine.Advance(0);
  // One exit for two states: the other was already disabled and has nothing to leave.
  EXPECT_EQ(Told(), "exit off ");
  EXPECT_FALSE(object.GetComponent<Mood>());
}

}  // namespace
