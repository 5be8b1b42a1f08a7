// The changes of a hero's skills that go to the server: books, and the buttons.
#include "app/scenes/Scenes.h"
#include "core/EditorDebug.h"
#include "data/PlayedHero.h"
#include "data/lookups/Items.h"
#include "data/lookups/Skills.h"
#include "data/tables/TableManager.h"
#include "game/combat/skills/SkillManager.h"
#include "game/commands/account/SkillCommands.h"
#include "game/items/inventory/Inventory.h"
#include "game/party/NetPlayerClient.h"
#include "game/realtime/QvClient.h"
#include "records/Player.h"
#include "ui/framework/Screens.h"
#include "ui/framework/UIManager.h"

using ObserverSystem::Handler;
namespace Msg = ObserverSystem::Msg;

namespace {

// The codes of CheckReadSkill. From kFirstStatTooLow downward the codes are given out by stat, so
// a new fixed code must not be put just below -4.
constexpr int32_t kReadable = 0, kAlreadyMastered = -1, kLevelTooLow = -3, kFirstStatTooLow = -4, kNoBook = -99;

const Table_Item_SkillBook::Values* BookIn(const Slot_Inven* slot) {
  // The tests run from the slot inwards, so a missing slot, or one whose item has no base info,
  // reads as no book.
  const auto* book =
      slot && slot->_itemInfo && slot->_itemInfo->_baseInfo ? slot->_itemInfo->As<SkillBookInfo>() : nullptr;
  return book ? book->_skillBookInfo : nullptr;
}

// The skill keys by button in the record of the hero being played; empty when it has none.
std::span<int32_t> RecordedQuicks() {
  auto* player = HeroOrNull();
  if (!player) return {};
  // The span is a view into the record, so what callers write through it changes the record
  // itself.
  for (const auto& record : player->skill_quickslot)
    if (record->player_id == player->id) return record->slots;
  // An empty span spares callers a test of their own: replacing in it does nothing, and no place
  // is below its size of 0.
  return {};
}

// Tells the player, if the hero is too young to change its buttons.
bool MayChangeQuicks() {
  constexpr int32_t kLeastLevel = 2;
  auto* player = HeroOrNull();
  // A missing hero or missing stats count as too young and bring up the same notice.
  if (player && player->stat && player->stat->level >= kLeastLevel) return true;
  Tell(283 /* only from level 2 on */);
  return false;
}

// RegToQuick and SwapQuick call this right after sending their request, without waiting for the
// reply. Listeners find the buttons' links changed, while the record may still hold the old keys.
void AnnounceQuicks() {
  if (IsInVillage() && QvClient::Instance()) QvClient::Instance()->PlayerEvent_ChangeSkills();
  NetPlayerClient::Instance().PlayerEvent_ChangeSkills();
  Handler::Broadcast(Msg::OnChangedSkillQuick());
}

// Notes a skill in the record of the hero being played, where it takes the place of its level before, on the buttons too.
void RecordSkill(int32_t recordId, const Table_Skill_Base::Values& skill) {
  auto* player = HeroOrNull();
  if (!player) return;
  auto record = std::make_shared<DBGame_tb_player_skill>();
  record->id = recordId;
  record->player_id = player->id;
  record->skill_id = skill._key;
  record->skill_level = skill._level;
  const auto before = std::ranges::find(player->skills, recordId, [](const auto& known) { return known->id; });
  // The cast to void gives both branches the same type, since push_back returns nothing and the
  // assignment does.
  before == player->skills.end() ? player->skills.push_back(std::move(record)) : void(*before = std::move(record));
  // Within a group the keys run on level by level: learning level 3 with key 103 turns each 102 on
  // the buttons into 103. At level 1 the key below would not belong to this skill, hence the test.
  if (skill._level > 1) std::ranges::replace(RecordedQuicks(), skill._key - 1, skill._key);
}

}  // namespace

// ---- Books ----

int32_t SkillManager::CheckReadSkill(const Slot_Inven* slotInven) const {
  const Table_Item_SkillBook::Values* book = BookIn(slotInven);
  const auto* skill = book ? Table_Skill_Base::GetItem(book->_skill_key) : nullptr;
  auto* player = HeroOrNull();
  if (!skill || !player || !player->stat) return kNoBook;
  // This is the key of the top level: with a base of 101 and, say, 10 levels it is 110. A hero who
  // has it can learn nothing more from the book.
  if (GetSlotWithSkillKey(skill->_base + kSkillLevels - 1)) return kAlreadyMastered;

  const DBGame_tb_player_stat& stat = *player->stat;
  if (stat.level < book->_need_level) return kLevelTooLow;
  const auto too_low = FirstStatTooLow(*slotInven->_itemInfo->_baseInfo, StatsOf(stat));
  // The number of the stat is taken off the code, so stat 2 gives -4 - 2 = -6.
  return too_low ? kFirstStatTooLow - static_cast<int32_t>(*too_low) : kReadable;
}

// A return value other than kReadable means that nothing was sent and the callback won't be
// called. kReadable says only that the request went out; the callback hears later whether the
// skill was learned.
int32_t SkillManager::ReadSkillBook(Character* /*player*/, std::shared_ptr<Slot_Inven> slotInven,
                                    std::function<void(bool)> callback) {
  if (const int32_t refusal = CheckReadSkill(slotInven.get()); refusal != kReadable) return refusal;
  const int32_t book_skill = BookIn(slotInven.get())->_skill_key;
  const int32_t new_key = KeyAfterReading(book_skill);
  const engine::Ref<SkillManager> self = this;
  WebClientController::ReadSkillBook(slotInven->_id, -1, [=](int32_t recordId) {
    // Worked out anew at the reply, since another book of the group may have raised the level in
    // between. It must come before TakeSkill, which changes what KeyAfterReading finds. new_key
    // serves if the manager is gone by then.
    const auto* skill = Table_Skill_Base::GetItem(self ? self->KeyAfterReading(book_skill) : new_key);
    const bool learned = recordId >= 1 && skill;
    if (learned) {
      // Record and slots change first, so that whoever hears the messages finds the new skill. The
      // book is used up only here, so a failed reading leaves it in the inventory.
      RecordSkill(recordId, *skill);
      if (self) self->TakeSkill(recordId, *skill);
      Handler::Broadcast(Msg::OnChangedSkillSlot());
      Inventory::Instance().ReduceInvenItem(*slotInven, 1, true);
      Handler::Broadcast(Msg::OnChangedInven(true));
    } else {
      EditorDebug::LogError("WebClientController.ReadSkillBook Failed");
    }
    if (callback) callback(learned);
  });
  return kReadable;
}

int32_t SkillManager::KeyAfterReading(int32_t bookSkillKey) const {
  const SlotPtr known = GetHighestSkillInSkillGroup(Table_Skill_Base::GetItem(bookSkillKey)->_base);
  const auto* row = known ? known->_skillInfo->_baseInfo : nullptr;
  // A book for key 101 gives 101 while nothing of its group is known, and 104 when 103 is the
  // highest known. At the top level it falls back to the book's own key.
  return row && row->_level < kSkillLevels ? row->_key + 1 : bookSkillKey;
}

void SkillManager::TakeSkill(int32_t recordId, const Table_Skill_Base::Values& skill) {
  // The slot of the level before goes first, so that the group doesn't end up with two.
  std::erase(_slots, GetSlotWithGroupKey(skill._base));
  SlotPtr slot = GetSlotWithSlotID(recordId);
  if (!slot) slot = _slots.emplace_back(std::make_shared<Slot>(recordId));
  slot->_skillInfo = std::make_shared<SkillInfo>(skill._key);
  // Buttons hold their own pointer to a slot, so those with a skill of this group would otherwise
  // keep the erased one.
  for (const QuickPtr& quick : _quicks)
    if (quick->Skill() && quick->Skill()->_baseInfo->_base == skill._base) quick->_linkedSlot = slot;
}

// ---- Buttons ----

void SkillManager::RegToQuick(SlotPtr slot, QuickPtr quick, std::function<void()> onDone) {
  // On this early return onDone is not called; once the request is sent, it runs whether or not
  // the server stored the key.
  if (!quick || !MayChangeQuicks()) return;
  // Must be read before the slot is moved away below. No slot clears the button, which the server
  // hears as key 0.
  const int32_t key = slot ? slot->_skillInfo->_baseInfo->_key : 0;
  quick->_linkedSlot = std::move(slot);
  const auto place = static_cast<size_t>(quick->_id);
  WebClientController::SetSkillToQuickslot(key, quick->_id, [key, place, onDone](bool stored) {
    if (!stored) EditorDebug::LogError("WebClientController.SetSkillToQuickslot Failed");
    // The record follows only when the server has stored the key. The size test also covers a hero
    // without a record.
    if (stored && place < RecordedQuicks().size()) RecordedQuicks()[place] = key;
    if (onDone) onDone();
  });
  AnnounceQuicks();
}

void SkillManager::SwapQuick(QuickPtr quick1, QuickPtr quick2) {
  if (!quick1 || !quick2 || !MayChangeQuicks()) return;
  std::swap(quick1->_linkedSlot, quick2->_linkedSlot);
  const auto from = static_cast<size_t>(quick1->_id), to = static_cast<size_t>(quick2->_id);
  WebClientController::SwapSkillToQuickslot(quick1->_id, quick2->_id, [from, to](bool stored) {
    if (!stored) return EditorDebug::LogError("WebClientController.SwapSkillToQuickslot Failed");
    const std::span<int32_t> keys = RecordedQuicks();
    // Both places must exist: for 1 and 4 in a record of 4 keys nothing is swapped, as 4 is not
    // below 4.
    if (std::max(from, to) < keys.size()) std::swap(keys[from], keys[to]);
  });
  AnnounceQuicks();
}
