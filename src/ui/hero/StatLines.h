#pragma once
#include "ui/framework/Widgets.h"

class HeroStatus;

// One of a hero's numbers, as its sheet and the inventory show it.
struct StatLine {
  std::string_view name;  // of its label in the layout
  std::string display;
  float value;  // by which it is compared
};

// The value with which each label is compared, by its name. A label that has none yet notes its first.
using StatValues = std::map<std::string, float, std::less<>>;

// Lists all that follows from the six stats and the equipment, but for the speed. Rates end in `percent_sign`.
std::vector<StatLine> DerivedLines(const HeroStatus& hero, std::string_view percent_sign);
// Writes a line into its label below `labels`, if there is one: green if it is above the value that it is compared
// with, red if below.
void ShowStatLine(const SceneObject& labels, StatLine line, StatValues& compared);
