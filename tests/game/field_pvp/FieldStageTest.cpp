/*
 * Plays the field stage in a loaded scene against the local server and checks what the hero, a
 * visitor, a villager, boasts and a pet do there. A test that needs a running field goes through
 * Open, which sets the static stage number, loads the scene and waits until the player has
 * entered. After that the tests steer the game by broadcasts and direct calls, let frames pass,
 * and read the outcome from the singletons and from the text on the screen.
 */
#include "app/camera/CameraManager.h"
#include "game/field_pvp/field/FieldStageManager.h"
#include "game/hero/pets/PetManager.h"
#include "game/map/objects/MapObjectManager.h"
#include "game/monsters/RegionMonsterManager.h"
#include "game/village/SCNetPlayer.h"
#include "game/village/SCNetPlayerManager.h"
#include "net/messages/player_event.proto.txt.pb.h"
#include "tests/game/field_pvp/InScene.h"

namespace {

// The field's manager without the scene's script, which would turn back for want of a realtime connection.
struct FieldStage : InScene {
  // One id serves the player info, the chat line and the target of the blow, so that all three
  // mean the same visitor.
  static constexpr int32_t kVisitor = 77;

  FieldStage() {
    engine.DefineScene("FieldStage", [this] {
      engine.Create("CameraManager").AddComponent<CameraManager>();
      engine.Create("UI").AddComponent<UIManager>();
      engine.Create("FieldStageManager").AddComponent<FieldStageManager>();
    });
  }
  // The number is static and would outlive the test. Back at zero, it cannot lend a stage to the
  // test that needs none, whatever order they run in.
  ~FieldStage() override { FieldStageManager::_init_field_stage_no = 0; }

  // The number has to be set before the scene loads. The wait asks for the player first, because
  // its instance may still be null in the first frames, and the returned manager is then ready for
  // use.
  FieldStageManager& Open() {
    FieldStageManager::_init_field_stage_no = 3;
    SceneController::LoadScene("FieldStage");
    PassUntil([] { return Player::Instance() && Player::Instance()->Entered().Done(); });
    return *FieldStageManager::Instance();
  }
};

TEST_F(FieldStage, WithoutANumberItLeadsHome) {
  SceneController::LoadScene("FieldStage");
  UntilHome();
}

TEST_F(FieldStage, TheHeroWalksUnderItsNameFromTheStart) {
  EXPECT_TRUE(Open().IsIn(EFieldStageState::Play));
  EXPECT_EQ(player().pCurFieldStageNo(), 3);
  EXPECT_TRUE(player().FindRoom());
  // No release of the button follows, so the hero walks on through the whole 1.2 seconds.
  Tell(ObserverSystem::Msg::OnBtnRight_Down());
  ++hero().stat->level;
  Pass(1.2);
  EXPECT_GT(player().GetPosV2().x, 0.5f);
  EXPECT_EQ(CameraManager::Instance()->object().Position().x, player().GetPosV2().x);
  EXPECT_TRUE(IsShown("Lv61"));
  --hero().stat->level;
  EXPECT_TRUE(IsShown("Lantern Watch"));
  // A null guild means that the hero has none any more. No frame passes before the next check, so
  // the name has to go during the broadcast itself.
  Tell(ObserverSystem::Msg::OnPlayerGuildChanged(nullptr));
  EXPECT_FALSE(IsShown("Lantern Watch"));
}

TEST_F(FieldStage, OthersComeAndTalkAndAreStruckByMonsters) {
  FieldStageManager& field = Open();
  PlayerEvent::PlayerInfo info;
  info.set_id(kVisitor);
  info.set_player_name("Wren");
  info.mutable_position()->set_x(0.5f);
  // Adding a player is a job that can take several frames. GetPlayer is asked only once it is
  // done, as its result is used without a null check.
  const engine::Job<bool> added = field.AddVillagePlayer(info);
  PassUntil([&] { return added.Done(); });
  EXPECT_EQ(SCNetPlayerManager::Instance()->GetPlayer(kVisitor)->GetPosV2().x, 0.5f);

  PlayerEvent::Chat chat;
  chat.set_player_id(kVisitor);
  chat.set_player_name("Wren");
  chat.set_player_level(3);
  chat.set_message("Evening!");
  field.InsertChat(chat, false);
  PassUntil([&] { return IsShown("[Lv.3] Wren : Evening!"); });

  PlayerEvent::Monster monster;
  monster.set_id(1);
  monster.set_monster_id(10001);
  RegionMonsterManager::Instance()->Spawn(monster);
  PlayerEvent::HitResult blow;
  // The caster is the monster's own id 1, given above, and not 10001, which is its monster_id.
  blow.set_caster_id(1);
  blow.set_target_id(kVisitor);
  blow.set_damage(4321);
  blow.set_dmg_txt_type(static_cast<int32_t>(ECharacTextType::PlayerDamage));
  blow.set_dmg_text_duration(1);
  Pass(0.5);
  RegionMonsterManager::Instance()->AttackToNetPlayer(blow);
  EXPECT_TRUE(IsShown("4321"));

  field.OnWindowShown(true);
  EXPECT_FALSE(SCNetPlayerManager::Instance()->Exist(kVisitor));
}

TEST_F(FieldStage, WhoStandsByTheWayCallsAfterAWalkingHero) {
  constexpr int32_t kSmith = 1002;
  Open();
  const auto spawned = MapObjectManager::Instance()->Spawn(kSmith);
  PassUntil([&] { return spawned.Done(); });
  MapObject& smith = *spawned.Result().value();
  smith.SetMapRoomID_CellID(0, 4);
  Tell(ObserverSystem::Msg::OnBtnRight_Down());
  PassUntil([&] {
    // The button stays down and the hero would walk off, so each check puts it back on the smith
    // until the line is spoken.
    player().SetPos(smith.GetPosV2());
    return IsShown(TableManager::GetString(220038 /* Sparks! Mind your sparks! */));
  });
}

TEST_F(FieldStage, BoastsAreShownOneAtATime) {
  constexpr int32_t kSword = 11200;
  Open();
  // Both boasts are told before any frame passes, so the second arrives while the first has yet to
  // be shown.
  for (const char* name : {"Wren", "Lysander"})
    Tell(ObserverSystem::Msg::OnNetwork_BoastItemReinforce("reinforce", name, "30", kSword, 3, ""));
  PassUntil([&] { return IsShown("Wren (Lv. 30) reinforced"); });
  Pass(5);
  // Two were told and one is still held five seconds later, so they are not used up together.
  EXPECT_EQ(GlobalData::Instance()._boast_reinforce_data.size(), 1u);
}

TEST_F(FieldStage, APetWhoseTimeIsUpGoesHome) {
  auto pet = std::make_shared<DBGame_tb_player_pet>();
  // The hero's pet_id and the record's must agree, and both are set before Open so that the pet
  // comes along with the hero.
  hero().pet_id = pet->pet_id = 9101;
  pet->remainsec = 100;
  hero().pets = {pet};
  Open();
  ASSERT_TRUE(PetManager::Instance()->pPlayersPet());
  // The hero's list shares this very record, so the running field sees the time drop from 100 to
  // 0.
  pet->remainsec = 0;
  PassUntil([&] { return engine.FindFirst<UIMessageBox>() && engine.FindFirst<UIMessageBox>()->IsShow(); });
  // The test closes the message first and only then waits for the pet to be gone.
  engine::Start(engine.FindFirst<UIMessageBox>()->HideByBackButton());
  PassUntil([] { return !PetManager::Instance()->pPlayersPet(); });
}

}  // namespace
