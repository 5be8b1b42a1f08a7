#pragma once

// Where the selected hero last stood in its present village. The device keeps one such place for each hero and village.
namespace VillagePlace {

int32_t Room();  // 0, the open village, when nothing was kept
float X(float otherwise);
void Save(int32_t room, float x);
void SaveRoom(int32_t room);

}  // namespace VillagePlace
