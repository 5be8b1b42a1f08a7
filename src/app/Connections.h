#pragma once

// Sets those hooks of the foundation that live and end with the engine. Once, when the app starts.
void ConnectFoundation();
