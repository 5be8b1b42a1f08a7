#pragma once
#include "game/map/objects/MapObject.h"

// A thing that the hero searches or uses. Automatic play visits those that hold something.
class AvailableInterativeMapObject : public MapObject {
 public:
  bool pIsUsed() const { return isUsed; }
  void UseItem() { isUsed = true; }
  void SetUse(bool used) { isUsed = used; }
  // Whether there is something in it, or a quest wants it searched.
  bool HoldsSomething() const { return !isUsed || GetQuestProbeKey() != 0; }
  // Whether the action button is for it: it holds something, or has something to say.
  virtual bool HasSomethingToOffer() const { return HoldsSomething(); }

  bool isUsed = true;     // there is nothing more to do with it
  bool _isAsked = false;  // the player has been asked whether to open it: automatic play asks no second time

 protected:
  void OnLookLoaded() override { isUsed = true, _isAsked = false; }
};

// A thing with loot in it. It looks spent until it is given its contents, and again once the hero has taken them.
class LootProp : public AvailableInterativeMapObject {
 public:
  // Both say that there is nothing to take.
  bool pIsOpen() const { return _isOpen; }
  bool pIsTaken() const { return _isOpen; }
  void Take() override;

 protected:
  void OnLookLoaded() override;
  void OnSettingItems() override;
  // Shows it full, or spent.
  virtual void ShowFull(bool full) = 0;
  // The part of the look at which it bursts.
  virtual std::string_view BurstPart() const = 0;
  // Whether it looks full also with an empty list of contents.
  virtual bool FillsWhenEmpty() const { return true; }

 private:
  bool _isOpen = true;
};

// ---- Things with a lid: the parts "Open" and "Close" ----

class LiddedProp : public LootProp {
 protected:
  void ShowFull(bool full) override;
  std::string_view BurstPart() const override { return "Open"; }
};

class TreasureBox final : public LiddedProp {
  bool FillsWhenEmpty() const override { return false; }
};

class Sack final : public LiddedProp {
  bool FillsWhenEmpty() const override { return false; }
};

class TreasureBox_Platinum final : public LiddedProp {};

// Tells everybody when it is opened.
class TreasureBox_Gold final : public LiddedProp {
 public:
  void Take() override;
};

class TreasureBox_Cursed final : public LiddedProp {
 public:
  // Lifts the curse, while it is still closed.
  void Release();
  bool pIsRelease() const { return _isRelease; }

 private:
  void OnLookLoaded() override;
  void ShowFull(bool full) override;
  bool _isRelease = false;
};

// ---- Things to rummage in: one child of the part "Points" sparkles for each item ----

class SparklingProp : public LootProp {
 protected:
  void OnLookLoaded() override;
  void ShowFull(bool full) override;
  std::string_view BurstPart() const override { return "Sprite"; }
  bool FillsWhenEmpty() const override { return false; }
  void LightSparkles(size_t count);
};

class Shelf final : public SparklingProp {};
class Stuff final : public SparklingProp {};
class Books final : public SparklingProp {};

// It also sparkles while a quest sends the hero to it.
class BookShelf final : public SparklingProp {
 public:
  void SetQuestProbeKey(int32_t questProbeKey) override;
};

// ---- Gems: the parts "Stuck" and "Taken" ----

class GemProp : public LootProp {
 protected:
  void ShowFull(bool full) override;
  std::string_view BurstPart() const override { return "Taken"; }
};

class GemInBrick final : public GemProp {};
class GemInPyramidCoffin final : public GemProp {};

// ---- Others ----

// A lamp that burns while there is oil to take from it.
class Lantern_Oil final : public LootProp {
  void OnLookLoaded() override;
  void ShowFull(bool full) override { ShowPart("Effect", full); }
  std::string_view BurstPart() const override { return "Sprite"; }
};

// Lies open until it has been read.
class ElderBook final : public AvailableInterativeMapObject {
 public:
  void Close() { SetOpen(false); }
  bool pIsOpen() const { return _isOpen; }
  bool HasSomethingToOffer() const override { return _isOpen; }

 private:
  void OnLookLoaded() override;
  void SetOpen(bool open);
  bool _isOpen = true;
};

// Has nothing in it, but something to say or to sell.
class Curiosity final : public AvailableInterativeMapObject {
 public:
  bool HasSomethingToOffer() const override { return true; }
};

// Kneels under a curse until it is released.
class FallenAngel final : public AvailableInterativeMapObject {
 public:
  bool HasSomethingToOffer() const override { return true; }
  void Release();
  bool pIsRelease() const { return _isRelease; }

 private:
  void OnLookLoaded() override;
  void SetReleased(bool released);
  bool _isRelease = false;
};

// Stands in pairs on both sides of a door. Its curse is always lifted.
class DevilStatue final : public AvailableInterativeMapObject {
 public:
  bool pIsRelease() const { return _isRelease; }
  bool HasSomethingToOffer() const override { return true; }

 private:
  void OnLookLoaded() override;
  bool _isRelease = false;
};

// A chest that only shows that a reward is taken.
class RewardGoldBox final : public MapObject {
 public:
  using Entity::Init;
  // Puts it there, open.
  void Init(int32_t roomID, engine::Vec3 position);
  void Close() { SetOpen(false); }
  void Take() override;
  bool pIsOpen() const { return _isOpen; }

 private:
  void SetOpen(bool open);
  bool _isOpen = false;
};
