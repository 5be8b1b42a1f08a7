/*
 * Lets a hero pray at a statue and claim gifts for it. OnClick_PrayOK sends the text, and OnPrayed
 * books the outcome in the hero's records and adds the text to _prays. CoShowPray takes its sparks
 * from that same list, as the routine "prayers", which starts when the list has been loaded and
 * stops when the window is closed. UpdatePrayWindow draws slider, gift button and waiting time
 * from the prayer record, so it has to follow whatever changes that record.
 */
#include "core/Messages.h"
#include "core/text/UtilsText.h"
#include "core/time/TimeUtils.h"
#include "data/PlayedHero.h"
#include "data/lookups/Missions.h"
#include "data/lookups/Quests.h"
#include "data/records/ClearCounters.h"
#include "data/tables/TableManager.h"
#include "engine/value/Unicode.h"
#include "game/commands/Command.h"
#include "game/commands/account/ServiceCommands.h"
#include "game/quests/NpcQuestChecker.h"
#include "net/http/WebClient.h"
#include "records/Player.h"
#include "records/Quest.h"
#include "ui/framework/Screens.h"
#include "ui/framework/UIOneLineNotice.h"
#include "ui/npc/NpcSounds.h"
#include "ui/npc/UIPanel_NpcMenu.h"

namespace {

// The statue hears a prayer twice a day, lets those of all players rise like sparks, and has a gift for every fifth.
class UIPanel_Goddess_Statue final : public UIPanel_NpcMenu {
 public:
  void Show() override {
    UIPanel_NpcMenu::Show();
    _pray_window->SetActive(false);
    UpdatePrayWindow();
  }

  void OnClick_Pray() {
    NpcSounds::Touch();
    ShowPrayWindow();
  }

  void Click_ClosePray() {
    StopRoutine("prayers");
    _pray_window->SetActive(false);
    ShowMainMenu();
  }

  void OnChangeInputField(const std::string& text) {
    // Written back silently, so that the shortened text doesn't count as typing again.
    _input_pray->SetTextSilently(std::string(engine::CutText(text, 0, kLongest)));
  }

  void OnClick_PrayOK() {
    NpcSounds::Touch();
    // The length is measured after the cleaning, so it is the text to be sent that counts: 7 is
    // too short, 8 will do.
    const std::string prayer = Utils::CleanWords(engine::CutText(_input_pray->GetText(), 0, kLongest));
    if (engine::TextLength(prayer) < kShortest) return Tell(766 /* Say a little more */);
    const auto answered = Bind(this, [this, prayer](bool is_heard) { OnPrayed(prayer, is_heard); });
    WebClient::Instance().WaitForTaskAllDone([prayer, answered] { WebClientController::WritePray(prayer, answered); });
  }

  void OnClick_RequestGift() {
    NpcSounds::Touch();
    // PrayerWithGift gives the number to be booked for a gift that is due, or 0 if there is none.
    const int32_t prayer = PrayerWithGift(Prayers());
    if (prayer == 0) return Tell(765 /* No gift for you yet */);
    // Booked before the server answers, so the window shows the new state at once. The old number
    // is kept, and comes back if the gift is refused.
    const int32_t before = std::exchange(Prayers().gift_pray_count, prayer);
    UpdatePrayWindow();
    WebClientController::Request_PrayGift(Bind(this, [this, before](bool is_sent) {
      if (is_sent) return UIOneLineNotice::Noti_Received_Mailitem();
      Tell(765 /* No gift for you yet */);
      Prayers().gift_pray_count = before;
      UpdatePrayWindow();
    }));
  }

  FIELDS(UIPanel_NpcMenu, _pray_window, _text_pray, _input_pray, _text_remain_sec, _slider_pray_progress,
         _btn_request_gift, _text_request_gift)

 private:
  static constexpr size_t kShortest = 8, kLongest = 64;

  static DBGame_tb_player_pray& Prayers() { return *TheHero().pray; }

  void ShowPrayWindow() {
    _pray_window->SetActive(true);
    UpdatePrayWindow();
    const auto loaded = Bind(this, [this](std::optional<std::vector<std::string>> prayers) {
      // A failed load leaves an empty list. The routine runs all the same and waits for the hero's
      // own prayer.
      _prays = std::move(prayers).value_or(std::vector<std::string>());
      // Opening the window again may bring a second answer while the routine runs; stopping it
      // first keeps it to one. If the window was closed before the answer came, none is started.
      StopRoutine("prayers");
      if (_pray_window->IsActiveInScene()) StartRoutine(CoShowPray(), "prayers");
    });
    WebClient::Instance().WaitForTaskAllDone([loaded] { WebClientController::GetPrays(loaded); });
  }

  void UpdatePrayWindow() {
    const bool is_ready = PrayerWithGift(Prayers()) != 0;
    // With kPrayersForGift at 5, a count of 7 puts the slider at 2 and leaves 3 more prayers. A
    // gift that is ready fills the slider, where the remainder of a count of 5 would show 0.
    const int32_t said = is_ready ? kPrayersForGift : Prayers().pray_count % kPrayersForGift;
    _slider_pray_progress->SetValue(static_cast<float>(said));
    _text_request_gift->SetText(is_ready ? TableManager::GetString(763 /* A gift! */)
                                         : TableManager::GetString(764 /* {0} more prayers */, kPrayersForGift - said));
    AnimateGift(is_ready);
    ShowWait();
  }

  void ShowWait() {
    const int64_t wait = Prayers().remainsec;
    _text_remain_sec->SetText(
        wait < 1 ? TableManager::GetString(762 /* The Lady is listening */)
                 : TableManager::GetString(761 /* Next prayer: {0} */, Utils::GetRemainTimeString(wait)));
  }

  // A gift that is ready throbs; until then it only glimmers.
  void AnimateGift(bool is_ready) {
    CanvasGroup& gift = *_btn_request_gift;
    // The old tween loops forever and would work against the new one. Alpha and scale are set back
    // as well, or a button caught halfway through its glimmer would throb half faded.
    engine::KillTweensOn(gift.object());
    gift.alpha = 1;
    gift.object().SetLocalScale({1, 1, 1});
    const engine::Tween tween = is_ready ? ScaleTo(gift.object(), 1.08f, 0.4f) : FadeTo(gift, 0.6f, 1.2f);
    tween.With(Ease::InOutSine).Loops(engine::Tween::kForever, true);
  }

  // A prayer that comes too early brings nothing, but counts as the day's deed and ends the quest that asks for one.
  void OnPrayed(const std::string& prayer, bool is_heard) {
    constexpr int32_t kPauseSeconds = 12 * 3600;
    Tell(767 /* Your words rise with the embers */);
    // Joins the end of the list, so it rises once those before it have had their turn.
    _prays.push_back(prayer);
    _input_pray->SetText("");
    if (is_heard) {
      UIOneLineNotice::Noti_Received_Mailitem();
      // 12 hours make 43200 seconds, added to the wait.
      engine::Increase(Prayers().remainsec, kPauseSeconds);
      engine::Increase(Prayers().pray_count);
    }
    const auto quest = TheHero().GetNpcQuest(kQuestOfPrayer);
    // The count has just been raised, so the first prayer that is heard is enough. A hero who has
    // never been heard keeps the quest open, and a complete one isn't counted again.
    if (quest && !quest->is_complete && Prayers().pray_count > 0) {
      quest->is_complete = true;
      quest->progress = 1;
      ++quest->complete_count;
    }
    CountDeed(TheHero(), Deed::Praying);
    NpcQuestChecker::NoteService(EQuestType::Pray);
    UpdatePrayWindow();
  }

  // Lets the prayers rise in turn, never at a height where one of the last five did.
  Task<> CoShowPray() {
    constexpr size_t kHeightsKeptFree = 5;
    // The loop has no end of its own; StopRoutine ends it.
    for (std::deque<int32_t> recent;;) {
      // Heights come in steps of 40, starting at -280, so whole numbers can be compared to find
      // one used lately. If it was, no prayer rises in this round, and half a second later new
      // numbers are drawn.
      const int32_t x = 10 * engine().random.Range(-20, 20), y = 40 * engine().random.Range(-7, 5);
      if (!_prays.empty() && !std::ranges::count(recent, y)) {
        recent.push_back(y);
        if (recent.size() > kHeightsKeptFree) recent.pop_front();
        LetRise(_prays.front(), {static_cast<float>(x), static_cast<float>(y)});
        // The prayer just shown goes to the end: A, B, C becomes B, C, A. A single prayer stays in
        // front and rises again and again.
        std::ranges::rotate(_prays, _prays.begin() + 1);
      }
      // Drawn in each round, so the waiting time on the screen keeps up with the record.
      ShowWait();
      co_await engine::Seconds(0.5f);
    }
  }

  void LetRise(const std::string& prayer, Vec2 place) {
    SceneObject& spark = Instantiate(*_text_pray, _text_pray->Parent());
    spark.SetActive(true);
    Text& text = *spark.GetComponent<Text>();
    engine::TextStyle style = text.Style();
    style.size = static_cast<float>(engine().random.RangeInclusive(22, 31));
    text.SetStyle(style);
    text.SetText(Utils::PlainSigns(prayer));  // its label reads no tags
    text.color = Color().WithAlpha(0);
    spark.SetLocalPosition(place);
    // The times belong together: the spark fades in during the first second, begins to fade out
    // after 5 and is gone after 5 + 2 = 7, just when its rise ends. Only then is the copy
    // destroyed, so a longer rise would be cut off.
    LocalMoveYTo(spark, place.y + 30, 7);
    FadeTo(text, 0.3f, 1);
    FadeTo(text, 0, 2).Delay(5).OnEnd([&spark] { spark.Destroy(); });
  }

  Ref<SceneObject> _pray_window;
  Ref<SceneObject> _text_pray;  // hidden; those that rise are its copies
  Ref<TextInput> _input_pray;
  Ref<Text> _text_remain_sec, _text_request_gift;
  Ref<Slider> _slider_pray_progress;
  Ref<CanvasGroup> _btn_request_gift;
  // The next to rise stands in front.
  std::vector<std::string> _prays;
};
REGISTER_COMPONENT(UIPanel_Goddess_Statue);
OPERATIONS(UIPanel_Goddess_Statue, OnClick_Pray, Click_ClosePray, OnChangeInputField, OnClick_PrayOK,
           OnClick_RequestGift);

}  // namespace
