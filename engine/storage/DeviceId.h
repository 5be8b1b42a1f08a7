#pragma once

namespace engine {

// The id of this device for this game: 32 digits and letters, made at the first call, the same ever after and
// readable by the user only. It lies in `folder`, usually `PersistentFolder()`; what can't be written there is the same
// only for as long as this program runs. A file that can't be read is left as it is.
std::string DeviceId(const std::string& folder);
// Whether it is written there.
bool KeepsDeviceId(const std::string& folder);

}  // namespace engine
