/*
 * Numbers the effects and voices that GameSoundManager turns into clips. The order carries
 * meaning: the manager compares ids by range, draws at random between two of them, and reaches a
 * man's voice from a woman's by a fixed distance. An id added in the middle moves all later ones,
 * and one added inside a drawn range joins the draw.
 */
#pragma once

// Short effects that the code itself plays. Some stand for several clips, of which one is drawn: those of a blow, a
// step, or a voice.
// clang-format off
enum class GameSound : int32_t {
  // None is 0, and PickClip returns it when there is nothing to play. The ids from ui_btn_action
  // (1) to ui_equip_weapone_sword (11) are played as they stand.
  None, ui_btn_action, ui_btn_common, ui_btn_soullevelup, ui_equip_armor_cloth, ui_equip_armor_ladder,
  ui_equip_armor_plate, ui_equip_potion, ui_equip_scroll, ui_equip_weapone_axe, ui_equip_weapone_dagger,
  ui_equip_weapone_sword, ui_roulette_spin_reward, sfx_boss_battle1, sfx_boss_battle2, sfx_box_open,
  // sfx_character_hit (16) is drawn from the nine clips right behind it, 17 to 25.
  // sfx_character_hit_last (26) lies outside the draw.
  sfx_character_hit, sfx_character_hit1, sfx_character_hit2, sfx_character_hit3, sfx_character_hit4,
  sfx_character_hit5, sfx_character_hit6, sfx_character_hit7, sfx_character_hit8, sfx_character_hit9,
  // sfx_hero_walk (30) is drawn from sfx_hero_walk_1 to sfx_hero_walk_4 only, which are 31 to 34.
  sfx_character_hit_last, sfx_character_miss, sfx_hero_dead, sfx_hero_levelup, sfx_hero_walk, sfx_hero_walk_1,
  sfx_hero_walk_2, sfx_hero_walk_3, sfx_hero_walk_4, sfx_hero_walk_5, sfx_hero_walk_6, sfx_hero_walk_7,
  sfx_hero_walk_8, sfx_hero_walk_9, sfx_hero_walk_10, sfx_hero_walk_11, sfx_hero_walk_last, sfx_magic_fire,
  sfx_magic_ice, sfx_magic_thunder, sfx_potion_use, sfx_weapon_sword1, sfx_weapon_sword2, sfx_weapon_axe,
  // sfx_character_critical (51) is drawn from 52 and 53.
  sfx_weapon_dagger, sfx_character_critical, sfx_character_critical1, sfx_character_critical2,
  sfx_character_critical_last, sfx_monster_killed1, sfx_monster_killed2, sfx_boss_level, sfx_hero_stairs,
  sfx_monster_chase, sfx_boss_killed, sfx_drop_glass, sfx_drop_metal, sfx_drop_wood, sfx_drop_clothes, sfx_drop_chain,
  // From voice_deffendA (71) on, every id counts as a voice, so an effect that is no voice has to
  // stand before it. The eight ids from there to voice_laugh (78) are requests rather than clips:
  // PickClip answers them from the female or male set further down.
  sfx_drop_stone, sfx_drop_soul, sfx_drop_paper, sfx_drop_ladder, ui_equip_accessory, voice_deffendA, voice_deffendB,
  voice_deffendACri, voice_deffendBCri, voice_critical, voice_stand, voice_defence, voice_laugh,
  // Each set has fourteen ids in the same order: three attacks, a defence, three of A, three of B,
  // three laughs and a stand. The first set runs from 79 to 92, and the next begins at 93.
  voice_2001_attack_normal_1, voice_2001_attack_normal_2, voice_2001_attack_normal_3, voice_2001_defence,
  voice_2001_deffend_A1, voice_2001_deffend_A2, voice_2001_deffend_A3, voice_2001_deffend_B1, voice_2001_deffend_B2,
  voice_2001_deffend_B3, voice_2001_laugh_1, voice_2001_laugh_2, voice_2001_laugh_3, voice_2001_stand,
  voice_2002_attack_normal_1, voice_2002_attack_normal_2, voice_2002_attack_normal_3, voice_2002_defence,
  voice_2002_deffend_A1, voice_2002_deffend_A2, voice_2002_deffend_A3, voice_2002_deffend_B1, voice_2002_deffend_B2,
  voice_2002_deffend_B3, voice_2002_laugh_1, voice_2002_laugh_2, voice_2002_laugh_3, voice_2002_stand,
  voice_2003_attack_normal_1, voice_2003_attack_normal_2, voice_2003_attack_normal_3, voice_2003_defence,
  voice_2003_deffend_A1, voice_2003_deffend_A2, voice_2003_deffend_A3, voice_2003_deffend_B1, voice_2003_deffend_B2,
  voice_2003_deffend_B3, voice_2003_laugh_1, voice_2003_laugh_2, voice_2003_laugh_3, voice_2003_stand,
  voice_2004_attack_normal_1, voice_2004_attack_normal_2, voice_2004_attack_normal_3, voice_2004_defence,
  voice_2004_deffend_A1, voice_2004_deffend_A2, voice_2004_deffend_A3, voice_2004_deffend_B1, voice_2004_deffend_B2,
  voice_2004_deffend_B3, voice_2004_laugh_1, voice_2004_laugh_2, voice_2004_laugh_3, voice_2004_stand,
  voice_2005_attack_normal_1, voice_2005_attack_normal_2, voice_2005_attack_normal_3, voice_2005_defence,
  voice_2005_deffend_A1, voice_2005_deffend_A2, voice_2005_deffend_A3, voice_2005_deffend_B1, voice_2005_deffend_B2,
  voice_2005_deffend_B3, voice_2005_laugh_1, voice_2005_laugh_2, voice_2005_laugh_3, voice_2005_stand,
  voice_2006_attack_normal_1, voice_2006_attack_normal_2, voice_2006_attack_normal_3, voice_2006_defence,
  voice_2006_deffend_A1, voice_2006_deffend_A2, voice_2006_deffend_A3, voice_2006_deffend_B1, voice_2006_deffend_B2,
  voice_2006_deffend_B3, voice_2006_laugh_1, voice_2006_laugh_2, voice_2006_laugh_3, voice_2006_stand,
  voice_2007_attack_normal_1, voice_2007_attack_normal_2, voice_2007_attack_normal_3, voice_2007_defence,
  voice_2007_deffend_A1, voice_2007_deffend_A2, voice_2007_deffend_A3, voice_2007_deffend_B1, voice_2007_deffend_B2,
  voice_2007_deffend_B3, voice_2007_laugh_1, voice_2007_laugh_2, voice_2007_laugh_3, voice_2007_stand,
  voice_2008_attack_normal_1, voice_2008_attack_normal_2, voice_2008_attack_normal_3, voice_2008_defence,
  voice_2008_deffend_A1, voice_2008_deffend_A2, voice_2008_deffend_A3, voice_2008_deffend_B1, voice_2008_deffend_B2,
  voice_2008_deffend_B3, voice_2008_laugh_1, voice_2008_laugh_2, voice_2008_laugh_3, voice_2008_stand,
  // The female set, 191 to 204. kChoices names its ids as the ends of each voice draw.
  voice_female_attack_normal_1, voice_female_attack_normal_2, voice_female_attack_normal_3, voice_female_defence,
  voice_female_deffend_A1, voice_female_deffend_A2, voice_female_deffend_A3, voice_female_deffend_B1,
  voice_female_deffend_B2, voice_female_deffend_B3, voice_female_laugh_1, voice_female_laugh_2, voice_female_laugh_3,
  // The male set follows voice_female_stand and has to repeat the female order exactly, because it
  // is reached by adding 14: voice_female_laugh_1 is 201 and voice_male_laugh_1 is 215.
  voice_female_stand, voice_male_attack_normal_1, voice_male_attack_normal_2, voice_male_attack_normal_3,
  voice_male_defence, voice_male_deffend_A1, voice_male_deffend_A2, voice_male_deffend_A3, voice_male_deffend_B1,
  voice_male_deffend_B2, voice_male_deffend_B3, voice_male_laugh_1, voice_male_laugh_2, voice_male_laugh_3,
  voice_male_stand
};
// clang-format on
static_assert(static_cast<int32_t>(GameSound::voice_male_stand) == 218);
