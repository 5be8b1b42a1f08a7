// An evening of a diligent player: the story as far as the hero can, and whatever makes him stronger when he cannot.
#include <filesystem>
#include <iostream>

#include "data/PlayedHero.h"
#include "data/lookups/Buffs.h"
#include "data/lookups/DungeonIds.h"
#include "data/lookups/Mail.h"
#include "data/lookups/Missions.h"
#include "data/lookups/Stages.h"
#include "data/tables/TableManager.h"
#include "engine/value/TextFormat.h"
#include "game/combat/skills/SkillManager.h"
#include "game/dungeon/DungeonManager.h"
#include "game/hero/Player.h"
#include "game/items/inventory/Inventory.h"
#include "game/map/MapRoom.h"
#include "game/map/objects/MapObject.h"
#include "game/quests/NpcQuestChecker.h"
#include "journey/Fingers.h"
#include "journey/Sight.h"
#include "journey/words/Story.h"
#include "records/Account.h"
#include "records/Player.h"
#include "records/Quest.h"
#include "tables/Buff.h"
#include "tables/Item.h"
#include "ui/stages/StageRules.h"
#include "ui/tutorial/Lesson.h"
#include "ui/tutorial/UIPanel_SmartTutorial.h"

namespace journey {
namespace {

using Stage = Table_Stage_Stage::Values;

// The first stage of the story that the hero has never cleared; none after the last.
const Stage* NextStageOfStory() {
  // The order of the story is the order of the dungeon ids, and within a dungeon that of
  // StagesOfDungeon.
  for (int32_t dungeon = kFirstDungeonId; dungeon <= kLastDungeonId; dungeon += kDungeonIdStep)
    for (const Stage* stage : StagesOfDungeon(dungeon))
      if (!StageRules::HasClear(dungeon, stage->_stage_no)) return stage;
  return nullptr;
}

// What the villages offer beside the daily round: the files of a folder, some of them each evening in turn.
std::vector<std::string> ErrandsOf(int64_t day) {
  constexpr int32_t kAnEvening = 3;
  std::vector<std::string> all, chosen;
  for (const auto& file : std::filesystem::directory_iterator("journeys/steps/errands"))
    all.push_back("errands/" + file.path().stem().string());
  // A directory is listed in no fixed order, and without sorting the turns would differ from one
  // machine to another.
  std::ranges::sort(all);
  // With seven files day 0 takes 0, 1, 2, day 1 takes 3, 4, 5 and day 2 takes 6, 0, 1. The folder
  // must hold at least one file, since its size is the divisor.
  for (int32_t i = 0; i < kAnEvening; ++i) chosen.push_back(all[(day * kAnEvening + i) % all.size()]);
  return chosen;
}

// The errand on which the hero uses the service that a quest asks for; none for what takes more than a walk.
const char* ErrandFor(EQuestType service) {
  // The names have the form that ErrandsOf gives, so an errand that is wanted twice falls together
  // in a set. Callers have to check for null before they make a string of it.
  switch (service) {
    case EQuestType::Item_Disassemble: return "errands/smith";
    case EQuestType::Item_Make: return "errands/craft";
    case EQuestType::Item_Buy:
    case EQuestType::Item_Sell: return "stalls";
    case EQuestType::Item_Warehouse_Put: return "errands/storeroom";
    case EQuestType::Item_Warehouse_Get: return "errands/coalhearth";
    case EQuestType::Market_Buy:
    case EQuestType::Market_Register: return "errands/market";
    case EQuestType::Soulstone_Buy: return "errands/alchemist";
    case EQuestType::Soulstone_Use: return "errands/sweep";
    case EQuestType::Explorer: return "errands/tower";
    case EQuestType::Character_Training: return "league";
    default: return nullptr;
  }
}

// For the reports, such as "2-5 (level 14)".
std::string NameOf(const Stage& stage) {
  return engine::Format("{0}-{1} (level {2})", StageRules::Chapter(stage._dungeon_id), stage._stage_no,
                        stage._cover_level);
}

// Plays one evening: a fixed round first, then quests and stages until the time is up. Most deeds
// go through Attempt, which turns a Failure into a report and a walk back to the street, so the
// next deed can start from there. What went wrong is remembered in the counters and sets below,
// which keep the loop from choosing the same hopeless thing again.
class Evening {
 public:
  Evening(Journey& journey, double minutes) : _journey(journey), _minutes(minutes) {}

  void Play() {
    ReturnToStreet();
    _journey.Wait(5);  // a calendar may open by itself
    ReturnToStreet();
    for (const std::string& errand : ErrandsOfToday()) RunErrandInWickhollow(errand);
    // Each line is an attempt of its own, so trouble with one does not cost the others.
    for (const char* line : {"to-wickhollow", "do village-round", FightOfTheDay()})
      Attempt(line, [&] { _journey.Do(line); });
    FollowMission();
    // The time is looked at only between two deeds; a stage begun just before the end is still
    // played out.
    while (MinutesPlayed() < _minutes) {
      Prepare();
      // Quests go before stages, but after a defeat QuestToFollow() returns 0 until enough easier
      // stages are won.
      if (const int32_t quest = QuestToFollow(); quest != 0)
        FollowQuest(quest);
      else if (const Stage* stage = StageToPlay())
        PlayStage(*stage);
      else
        Wait();
    }
    // Once more, so that the report shows the gear from the last stage as worn.
    Prepare();
    TellOfIt();
  }

 private:
  // All of them would take half of the evening.
  const char* FightOfTheDay() const {
    constexpr std::array kFights = {"attempt mining", "attempt colossus", "attempt league", "attempt parade"};
    // The day number picks one of the four in turn: day 20000 leaves 0 and means mining, day 20001
    // the colossus.
    return kFights[Day() % kFights.size()];
  }

  // Whole days in UTC, so what is chosen by the day does not depend on the local time zone.
  int64_t Day() const {
    constexpr int64_t kDay = 86'400'000;
    return _journey.engine().clock.UtcMilliseconds() / kDay;
  }

  // They come before the merchant buys what they may need.
  std::set<std::string> ErrandsOfToday() const {
    // A set, so that an errand which a quest wants and whose turn it is as well is run once.
    std::set<std::string> errands;
    // Only quests that are begun and not yet paid. WantsService() also makes sure that ErrandFor()
    // is not null, from which no string may be made.
    for (const auto& [id, record] : TheHero().npcquests)
      if (record->is_begin && !record->is_taken_reward && WantsService(id))
        errands.insert(ErrandFor(Table_NpcQuest::GetItem(id)->_quest_type));
    for (const std::string& errand : ErrandsOf(Day())) errands.insert(errand);
    return errands;
  }

  void RunErrandInWickhollow(const std::string& errand) {
    // The result is not looked at: after a failed walk Attempt has led back to a street, and the
    // errand is tried from there.
    Attempt("the way to " + errand, [this] { _journey.Do("to-wickhollow"); });
    _journey.Do("attempt " + errand);
  }

  double MinutesPlayed() const { return _journey.Minutes(); }

  void Say(const std::string& text) const {
    std::cout << engine::Format("  {0:00.0}  level {1}  {2}", MinutesPlayed(), Lesson::Level(), text) << std::endl;
  }

  // What fails costs a few minutes of the evening, and is told.
  bool Attempt(const std::string& what, const std::function<void()>& deed) {
    // Only a Failure is caught; any other exception ends the evening.
    try {
      deed();
      return true;
    } catch (const Failure& failure) {
      ++_troubles;
      Say("TROUBLE with " + what + ": " + failure.what());
      // Described before the way back, while the screen still shows where it got stuck.
      std::cout << DescribeScreen() << std::flush;
    }
    // Outside the try, so a Failure from here reaches the caller: without a way home the evening
    // cannot go on.
    ReturnToStreet();
    return false;
  }

  void ReturnToStreet() {
    // Each failed try ends the game and starts it again by the steps of next-evening. That happens
    // after the third failure too, before the evening is given up.
    for (int32_t tries = 3; tries > 0; --tries) {
      try {
        // Patience is not put back afterwards, so whoever needs another value sets it after coming
        // home.
        _journey.patience = 500;
        _journey.Do("home");
        return;
      } catch (const Failure& failure) {
        ++_troubles;
        Say(std::string("TROUBLE on the way back to the street: ") + failure.what());
        std::cout << DescribeScreen() << std::flush;
      }
      _journey.End();
      _journey.patience = 60;
      _journey.Do("do next-evening");
    }
    throw Failure("no way leads back to the street");
  }

  // Gets the hero ready between two deeds. The order matters: the mail may bring gear to put on,
  // and there must be room in the bags before potions are bought.
  void Prepare() {
    const auto holds_goods = [](const auto& mail) { return HoldsGoods(*mail); };
    if (std::ranges::any_of(TheHero().mails, holds_goods)) _journey.Do("attempt empty-mailbox");
    _journey.patience = 30;
    const int32_t levels_before = LevelsWorn();
    Attempt("dressing", [this] { _journey.Do("dress"); });
    // Sharpening follows only when dressing has raised the sum of the levels, from 40 to 43 for
    // instance; an exchange of equal pieces does not count.
    if (LevelsWorn() > levels_before) _journey.Do("attempt sharpen");
    const bool is_knight = TheHero().player_class == static_cast<int32_t>(EClass::Knight);
    if (TheHero().stat->remain_stat > 0)
      Attempt("the points", [&] { _journey.Do(is_knight ? "spend-points STR STR CON" : "spend-points INT INT CON"); });
    if (TheHero().stat->remain_skill_point > 0)
      Attempt("the perks", [this] { LearnPerks(PerkTreeOfClass(TheHero().player_class)); });
    UnpackAndRead();
    MakeRoom();
    // A visit that leaves him short of potions notes the gold he has left. With 120 noted he stays
    // away until he owns more than 120, instead of walking there before every stage; a visit that
    // helps sets it back to 0.
    if (HasFewPotions() && TheHero().gold > _gold_without_potions) {
      Attempt("the way to the merchant", [this] { _journey.Do("to-wickhollow"); });
      _journey.Do("attempt stalls");
      _gold_without_potions = HasFewPotions() ? TheHero().gold : 0;
    }
  }

  // Empty slots add nothing, so filling one raises the sum too.
  static int32_t LevelsWorn() {
    int32_t sum = 0;
    for (const auto& slot : Inventory::Instance().pEquipSlots())
      if (slot->_itemInfo) sum += slot->_itemInfo->_baseInfo->_item_level;
    return sum;
  }

  static bool HasFewPotions() {
    constexpr int32_t kFew = 10;
    const int32_t level = Lesson::Level();
    int32_t count = 0;
    // Below level 10 the potions 1001 to 1004 count, from then on only 1002 to 1004. Twelve of
    // 1001 are enough at level 9 and worth nothing at level 10.
    for (int32_t potion = level < 10 ? 1001 : 1002; potion <= 1004; ++potion)
      count += Inventory::Instance().GetItemCountInInventory(potion);
    return count < kFew;
  }

  // ---- Perks, boxes and books ----

  // The first perk of a sign, then the way on its left side.
  void LearnPerks(int32_t sign) {
    // The sign is found by its label, so its name comes from the text table.
    const std::string name = TableManager::GetString(Table_Perk_Group::GetItem(sign)->_name);
    for (const std::string& line : {std::string("tap Button Skill"), std::string("tap TabPerks"), "tap " + name,
                                    std::string("panel Panel_SkillManage_Perk_Detail"), std::string("wait 0.5")})
      _journey.Do(line);
    // Shared by the three perks: if the first takes 3 of 5 points before its button is gone, 2 are
    // left for the next.
    int32_t points = TheHero().stat->remain_skill_point;
    // "#2" and "#4" count the slots that can be reached at that moment, as FindTarget does.
    for (const char* perk : {"UISkillManage_PerkSlot", "UISkillManage_PerkSlot#2", "UISkillManage_PerkSlot#4"}) {
      TapIfThere(_journey, perk);
      for (; points > 0 && TapIfThere(_journey, "_btnLearn"); --points) _journey.Wait(0.2);
    }
    // If nothing was learned there may be nothing to save, and then no OK is to be expected.
    if (TapIfThere(_journey, "_btnSave")) _journey.Do("tap OK");
    // From the inner panel to the outer, each awaited until it is gone, so that no tap falls on
    // one that is still closing.
    for (const char* line : {"tap Panel_SkillManage_Perk_Detail/_btnClose", "gone Panel_SkillManage_Perk_Detail",
                             "tap Button Close(Main)", "gone Panel_SkillManage"})
      _journey.Do(line);
  }

  // With full bags nobody sells him potions. Another one costs soul stones.
  void MakeRoom() {
    constexpr int32_t kFewCells = 6, kPriceOfBag = 300;
    constexpr size_t kMostBags = 9;
    const Inventory& inventory = Inventory::Instance();
    const auto is_empty = [](const auto& slot) { return !slot->_itemInfo; };
    // Six free cells are enough; with five he goes on to buy.
    if (std::ranges::count_if(inventory.pInvenSlots(), is_empty) >= kFewCells) return;
    // At nine bags, or with less than the price, he makes do with the room he has.
    if (inventory.pInvenBagIDs().size() >= kMostBags || TheAccount().Cash() < kPriceOfBag) return;
    Attempt("another bag", [this] {
      for (const char* line : {"tap Button Inventory", "tap _addBagBtn", "panel Panel_CashShop", "wait 1",
                               "tap ticket_bag", "tap _btnConfirm", "panel Panel_CashShopItem_PurchasedResult"})
        _journey.Do(line);
    });
    // Needed after a success, too, as the shop is still open then; Attempt goes home only after a
    // failure.
    ReturnToStreet();
  }

  void UnpackAndRead() {
    // Sets of item ids, so each kind is used once in a round however many slots hold it.
    std::set<int32_t> boxes, books;
    for (const auto& slot : Inventory::Instance().pInvenSlots()) {
      const auto* row = slot->_itemInfo ? slot->_itemInfo->_baseInfo : nullptr;
      if (!row || _not_now.contains(row->_key)) continue;
      if (row->_item_type == EItemType::GiftBox) boxes.insert(row->_key);
    }
    // What would be left after the books chosen so far. With 1000 gold and books for 600 and 500,
    // the first is taken and the second passed over, as only 400 remain.
    int64_t purse = TheHero().gold;
    for (const auto& slot : Inventory::Instance().GetInvenSkillBookSlots()) {
      const int32_t price = PriceOfReading(*slot).value_or(0);
      if (_not_now.contains(slot->ItemKey()) || price > purse) continue;
      // Only 0 lets the book be read; any other answer leaves it in the bag.
      if (Player::Instance()->_skillmanager->CheckReadSkill(slot.get()) != 0) continue;
      // A second copy of a book is not chosen again and so costs nothing here.
      if (books.insert(slot->ItemKey()).second) purse -= price;
    }
    for (const int32_t box : boxes) Use(box, {"tap _btn_use", "tap Tap to go on", "gone Panel_UsingBox"});
    for (const int32_t book : books) {
      const std::string& name = TableManager::GetItemName(book);
      // Turns the pages until the name of the book is on screen, and only then taps it.
      Use(book, {"tap _btn_learnSkill", "panel Panel_Witchcraft", "wait 1", "keep-tapping \"Next page\" " + name,
                 "tap \"" + name + "\"", "do yes", "keep-tapping Line You have learned"});
    }
    // The boxes may have held better gear. Books bring none, so they need no second dressing.
    if (!boxes.empty()) _journey.Do("dress");
  }

  void Use(int32_t item, const std::vector<std::string>& lines) {
    _journey.patience = 20;
    const bool is_well = Attempt(TableManager::GetItemName(item), [&] {
      _journey.Do("tap Button Inventory");
      _journey.Do(engine::Format("look-at {0}", item));
      for (const std::string& line : lines) _journey.Do(line);
    });
    // Kept for the rest of the evening; otherwise each Prepare() would fail on the same item
    // again.
    if (!is_well) _not_now.insert(item);
    ReturnToStreet();
  }

  // ---- Quests ----

  // Not every service that somebody asks for is to be had on one evening.
  static bool LeadsOn(const NpcQuest& quest) {
    // Learning a skill passes although no errand exists for it. Other services need one.
    return AimOf(quest._quest_type) != QuestAim::Service || quest._quest_type == EQuestType::Skill_Learn ||
           ErrandFor(quest._quest_type);
  }

  // Worked out anew at each call, because the next step changes while the quest goes on.
  static QuestStep::Deed NextDeed(int32_t quest) {
    return NpcQuestChecker::NextStep(*Table_NpcQuest::GetItem(quest)).deed;
  }
  static bool WantsService(int32_t quest) {
    return (NextDeed(quest) == QuestStep::Use || NextDeed(quest) == QuestStep::Duel) &&
           ErrandFor(Table_NpcQuest::GetItem(quest)->_quest_type);
  }

  // What is done comes first, then what runs, then what is offered.
  int32_t QuestToFollow() const {
    if (_defeats_to_make_up > 0) return 0;
    const auto may_follow = [&](const NpcQuest* quest) {
      return quest && LeadsOn(*quest) && !_given_up.contains(quest->_key);
    };
    int32_t running = 0;
    // Tells a hero without quests from one whose quests all lead nowhere. The latter gets 0 and is
    // not sent after a new offer.
    bool is_busy = false;
    for (const auto& [id, record] : TheHero().npcquests) {
      if (!record->is_begin || record->is_taken_reward) continue;
      is_busy = true;
      if (!may_follow(Table_NpcQuest::GetItem(id))) continue;
      // A finished quest ends the search at once, a running one does not: with 101 running and 102
      // complete the answer is 102.
      if (record->is_complete) return id;
      if (running == 0) running = id;
    }
    if (is_busy) return running;  // the HUD leads to the next quest once the last is paid
    const auto offers = NpcQuestChecker::GetNewTalk_in_NpcChatQuest(EMapObjectType::None);
    const auto* offered = offers.empty() ? nullptr : Table_NpcQuest::GetItem(offers.front()->_start_quest_id);
    // The id of an offer may have no row; may_follow() turns down null, so it is not dereferenced.
    return may_follow(offered) ? offered->_key : 0;
  }

  void FollowQuest(int32_t key) {
    constexpr double kMostMinutes = 12;
    const double start = MinutesPlayed();
    // The count at the start; any defeat beyond it ends the quest for now.
    const int32_t defeats = _defeats;
    const auto until_tired = [&](Errand errand) {
      // The old condition is moved into the new one before it is replaced, and the inner `is_done`
      // is that moved one. Defeats are counted here because this is asked again and again while
      // the errand runs.
      errand.is_done = [&, is_done = std::move(errand.is_done)] {
        CountDefeats();
        return is_done() || _defeats > defeats || MinutesPlayed() > start + kMostMinutes;
      };
      // 1220 seconds, which is more than the twelve minutes, so that he grows tired before the
      // journey loses patience and reports a failure.
      _journey.patience = kMostMinutes * 60 + 500;
      RunErrand(_journey, errand);
    };
    const std::string title = TableManager::GetString(Table_NpcQuest::GetItem(key)->_quest_title);
    const bool is_well = Attempt("the quest " + title, [&] {
      // Each line asks for the state of the quest again, since the one before may have changed it.
      // If the service is still wanted after the errand, the last line is left out.
      if (!Lesson::HasBegun(key)) until_tired(ToTakeQuest(_journey, key));
      if (NextDeed(key) == QuestStep::PrayAt) _journey.Do("do pray");
      if (WantsService(key)) RunErrandInWickhollow(ErrandFor(Table_NpcQuest::GetItem(key)->_quest_type));
      if (Lesson::HasBegun(key) && !WantsService(key)) until_tired(ToFinishQuest(_journey, key));
    });
    const bool was_paid = Lesson::WasPaid(key);
    Say(engine::Format("quest {0}, {1}: {2} after {3:0.0} min", key, title, was_paid ? "paid" : "left",
                       MinutesPlayed() - start));
    // A quest that stopped only because of a defeat may be tried again; one that stalled or failed
    // is left for today.
    if (!was_paid && (_defeats == defeats || !is_well)) _given_up.insert(key);
    // The new defeats and half of all so far: if the count went from 2 to 3, that is 1 + 1, so two
    // easier stages.
    if (_defeats > defeats) _defeats_to_make_up = _defeats - defeats + _defeats / 2;
  }

  // Those that lead to a stage: errands and quests see to the others.
  void FollowMission() {
    constexpr double kMostMinutes = 6;
    const auto* mission = CurrentGuideMission(TheHero());
    // Stage 0 means that the mission leads to none.
    if (!mission || StageOfMission(*mission, TheHero()) == 0) return;
    const double end = MinutesPlayed() + kMostMinutes;
    const auto is_over = [&] {
      return GoalOf(*mission, TheHero(), GuideMissionView::List).progress >= 1 || MinutesPlayed() > end;
    };
    // 860 seconds, again more than the time allowed, so that is_over() ends the errand first.
    _journey.patience = kMostMinutes * 60 + 500;
    Attempt("a mission", [&] {
      // A mission that is fulfilled already has no way to be shown.
      if (is_over()) return;
      for (const char* line : {"tap All missions", "tap Panel_GuideMission/_btn_go", "gone Panel_GuideMission"})
        _journey.Do(line);
      RunErrand(_journey, {"the mission", is_over, [this] { TapAtFinger(_journey); }});
    });
    _journey.Do("attempt missions-of-the-day");
  }

  // ---- Stages ----

  static bool HasEntry(const Stage& stage) {
    const auto* limit = StageRules::EnterLimit(stage);
    // A stage without a limit can be entered as often as he likes.
    return !limit || limit->stage_remain_limit > 0;
  }

  // The next of the story; after a defeat the best of those that were cleared, for experience and gear.
  const Stage* StageToPlay() {
    const Stage* next = NextStageOfStory();
    if (next && _defeats_to_make_up == 0 && StageRules::IsOpen(*next) && HasEntry(*next)) return next;
    // Each match replaces the one before, so the last in the order of the story remains. Stages
    // lost this evening are left out until they are won.
    const Stage* best = nullptr;
    for (int32_t dungeon = kFirstDungeonId; dungeon <= kLastDungeonId; dungeon += kDungeonIdStep)
      for (const Stage* stage : StagesOfDungeon(dungeon))
        if (StageRules::HasClear(dungeon, stage->_stage_no) && HasEntry(*stage) && !_lost.contains(stage->_key))
          best = stage;
    return best;
  }

  // Plays one stage from the street and back, and books the result. Whether it was won is told by
  // the number of clears and not by how the errand ended, so a win counts even if there was
  // trouble on the way home.
  void PlayStage(const Stage& stage) {
    const double start = MinutesPlayed();
    const auto clears = [&] { return TheHero().GetStageClearCount(stage._dungeon_id, stage._stage_no); };
    const float before = clears();
    const int32_t defeats = _defeats;
    // Without it the errand would be over at once, as he is outside a dungeon before he starts as
    // well.
    bool was_inside = false;
    const auto is_back = [&] {
      CountDefeats();
      was_inside |= Lesson::IsInDungeon();
      return was_inside && !Lesson::IsInDungeon();
    };
    // So far in the past that the first call does not wait and takes the guide straight away.
    double asked_at = -HUGE_VAL;
    const auto go_there = [&] {
      const double now = _journey.engine().clock.real_time;
      // Follows the pointing finger if there is one. Otherwise a guide asked for at 100 is left
      // alone until 110; after that a screen in the way is closed by the back key, and on the
      // street the guide is asked for again.
      if (TapAtFinger(_journey) || now < asked_at + 10) return;
      if (asked_at > 0 && !IsOnTheStreet()) return Hold(_journey, engine::Key::Back);
      asked_at = now;
      engine::Ref(_journey.engine().FindFirst<UIPanel_SmartTutorial>())->GuideStage(&stage, false);
    };
    _journey.patience = 900;
    const bool is_well = Attempt("stage " + NameOf(stage), [&] {
      RunErrand(_journey, {"the end of the stage", is_back, go_there});
    });
    const bool has_won = clears() > before;
    Say(engine::Format("stage {0}: {1} after {2:0.0} min", NameOf(stage), has_won ? "won" : "lost",
                       MinutesPlayed() - start));
    if (has_won) {
      ++_wins;
      _lost.erase(stage._key);
      // Every win pays off one defeat, and at 0 the story goes on.
      if (_defeats_to_make_up > 0) --_defeats_to_make_up;
    } else {
      if (_defeats == defeats) ++_defeats;  // it was left because it got nowhere
      _lost.insert(stage._key);
      // The first defeat asks for 2 wins, the fourth for 4, and from the eighth on it stays at 6.
      // Where the attempt itself failed, one win is enough.
      _defeats_to_make_up = is_well ? std::min(2 + _defeats / 2, 6) : 1;
    }
  }

  // Counts the moment of dying and not the time spent dead: the state lasts over many calls, but
  // only the first finds _is_down still false. A hero who gets up and falls again is counted
  // twice.
  void CountDefeats() {
    const bool is_down = Lesson::IsInDungeon() && DungeonManager::Instance() &&
                         DungeonManager::Instance()->GetCurrentStateId() == EDungeonState::PlayerDead;
    if (is_down && !_is_down) ++_defeats;
    _is_down = is_down;
  }

  void Wait() {
    Say("nothing is left to do");
    // As long as the whole evening, so the loop in Play() finds the time used up afterwards.
    _journey.Wait(_minutes * 60);
  }

  // ---- What came of it ----

  void TellOfIt() const {
    const Stage* next = NextStageOfStory();
    std::string gear, legends;
    for (const auto& slot : Inventory::Instance().pEquipSlots()) {
      const auto* piece = slot->_itemInfo ? slot->_itemInfo->As<EquipInfo>() : nullptr;
      if (!piece) continue;
      // A piece of level 40, reinforced by 3 and legendary, reads "40+3L"; the pieces are parted
      // by spaces.
      gear += engine::Format("{0}{1}", gear.empty() ? "" : " ", piece->_baseInfo->_item_level);
      if (piece->_reinforce > 0) gear += engine::Format("+{0}", piece->_reinforce);
      if (piece->_baseInfo->_rarity >= EEquipRarity::Legend) gear += "L";
    }
    // Each name has a bar in front, since names may contain spaces. Worn pieces come first, then
    // those in the bags.
    const auto note_legend = [&](const auto& slot) {
      if (slot->_itemInfo && slot->_itemInfo->_baseInfo && slot->_itemInfo->_baseInfo->_rarity >= EEquipRarity::Legend)
        legends += "|" + TableManager::GetItemName(slot->ItemKey());
    };
    for (const auto& slot : Inventory::Instance().pEquipSlots()) note_legend(slot);
    for (const auto& slot : Inventory::Instance().pInvenSlots()) note_legend(slot);
    // One line with semicolons between the values, so that evenings can be compared by a program.
    std::cout << engine::Format("evening: {0};{1};{2};{3};{4};{5};{6};{7};{8:0}\n", Lesson::Level(),
                                next ? NameOf(*next) : "all cleared", TheHero().gold, TheAccount().Cash(), gear, _wins,
                                _defeats, _troubles, MinutesPlayed())
              << "legends: " << legends << std::endl;
  }

  Journey& _journey;
  const double _minutes;  // of the journey, after which the player stops
  int32_t _wins = 0, _defeats = 0, _troubles = 0;
  int32_t _defeats_to_make_up = 0;    // easier stages to be won before he tries again
  std::set<int32_t> _given_up;        // quests that did not go on today
  std::set<int32_t> _lost;            // stages
  std::set<int32_t> _not_now;         // boxes and books that could not be used
  int64_t _gold_without_potions = 0;  // so much was not enough for any
  // Whether he lay dead at the last look of CountDefeats().
  bool _is_down = false;
};

}  // namespace

// The merchant's street, from houses and other villages too, whatever comes up on the way.
static void GoToWickhollow(Journey& journey, Arguments) {
  constexpr int32_t kWickhollow = 10000;
  // Room 0 is the street. The hero is checked for null because he may be missing while a scene
  // changes.
  const auto is_there = [] {
    return TheHero().region == kWickhollow && Player::Instance() && Player::Instance()->pRoomID() == 0;
  };
  // The own house is known by its door, which is used by another name than the doors of other
  // houses.
  const auto is_own_house = [] {
    return std::ranges::count(Player::Instance()->FindRoom()->pMapObjects(), EMapObjectType::House_Door,
                              &MapObject::pType) > 0;
  };
  // One step at a time, chosen by where he is now: a screen in the way is left by the village's
  // name or the back key, another village by the battle button, and a house in Wickhollow by its
  // door.
  const auto go_on = [&] {
    if (!IsOnTheStreet()) return TapIfThere(journey, "Wickhollow") ? void() : Hold(journey, engine::Key::Back);
    if (TheHero().region != kWickhollow) return void(TapIfThere(journey, "Button Battle"));
    journey.Do(is_own_house() ? "use House_Door" : "use Door_To_Village");
    journey.Wait(2);
  };
  // is_there() does not see a panel that covers the street, so the loop looks again after two
  // seconds and clears the way once more.
  do {  // a calendar may open a moment after the arrival
    RunErrand(journey, {"the street of Wickhollow", is_there, go_on});
    journey.Wait(2);
  } while (!IsOnTheStreet());
}

AT_START {
  AddWord("to-wickhollow", GoToWickhollow);
  AddWord("evening", [](Journey& journey, Arguments minutes) { Evening(journey, minutes.Number()).Play(); });
}

}  // namespace journey
