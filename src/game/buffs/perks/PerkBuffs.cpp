/*
 * Holds what the perk buffs have in common: how they enter, how some of them count casts, and the
 * registration of those that need no reactions of their own. The entrance is picked from the type
 * while a perk is built. The cast counter keeps a single count, which `CountCast` moves on and a
 * new stage sets back to 0.
 */
#include "game/buffs/perks/PerkBuffs.h"

#include "core/AtStart.h"
#include "core/Messages.h"
#include "game/buffs/Buff_Creator.h"

namespace {

// These keep the effects of their rows for when they act.
Buff::Entrance EntranceOfPerk(EBufType type) {
  // The base constructor needs the entrance before any subclass exists, so it is chosen by type
  // and not by a virtual method.
  switch (type) {
    using enum EBufType;
    case Perk_03_Empress_2_0:
    case Perk_03_Empress_2_1:
    case Perk_05_Hierophant_2_0:
    case Perk_05_Hierophant_2_1:
    case Perk_07_Chariot_1_0:
    case Perk_07_Chariot_1_1:
    case Perk_11_Justics_1_0:
    case Perk_11_Justics_1_1:
    case Perk_20_Judgement_2_0: return Buff::Entrance::Heard;
    default: return Buff::Entrance::Shown;
  }
}

}  // namespace

Buff_Perk::Buff_Perk(const BuffOrigin& origin) : LastingBuff(origin, EntranceOfPerk(origin.type)) {}

Buff_PerkCastCounter::Buff_PerkCastCounter(const BuffOrigin& origin) : Buff_Perk(origin) {
  Listen(EType::OnStageEnter);
}

// With `_maxCount` 3, the first two casts return false and leave 1 and 2; the third returns true
// and leaves 0. `IsDue` has to be asked before the count changes, or it would answer for the cast
// after this one.
bool Buff_PerkCastCounter::CountCast() {
  const bool acts = IsDue();
  _curCount = acts ? 0 : _curCount + 1;
  return acts;
}

// A subclass that overrides this must pass the stage message on, or its count runs over into the
// next stage.
void Buff_PerkCastCounter::React(const ObserverSystem::Msg::Base& msg) {
  if (msg._type == EType::OnStageEnter) _curCount = 0;
}

AT_START {
  using enum EBufType;
  Buff_Creator::RegisterEach<Buff_Perk_02_Priestess_1_0, Buff_Perk_03_Empress_1_0, Buff_Perk_03_Empress_2_0,
                             Buff_Perk_03_Empress_2_1, Buff_Perk_10_WOF_1_0, Buff_Perk_10_WOF_1_1,
                             Buff_Perk_11_Justics_2_0, Buff_Perk_11_Justics_2_1, Buff_Perk_14_Temperance_2_0,
                             Buff_Perk_14_Temperance_2_1, Buff_Perk_16_Tower_2_1, Buff_Perk_17_Star_1_0,
                             Buff_Perk_17_Star_2_0>();

  // These only have to be there: the lantern, hits and the market ask for them.
  for (const EBufType type :
       {Perk_09_Hermit_2_1, Perk_10_WOF_2_1, Perk_15_Devil_1_0, Perk_15_Devil_1_1, Perk_18_Moon_2_0, Perk_18_Moon_2_1})
    Buff_Creator::Register<Buff_Perk>(type);

  // Nothing asks for these.
  for (const EBufType type :
       {Perk_07_Chariot_2_0, Perk_07_Chariot_2_1, Perk_12_Hanged_2_0, Perk_12_Hanged_2_1, Perk_18_Moon_1_0,
        Perk_18_Moon_1_1, Perk_19_Sun_1_0, Perk_19_Sun_2_0, Perk_19_Sun_2_1, Perk_20_Judgement_2_1})
    Buff_Creator::Register<Buff_Perk>(type);
}
