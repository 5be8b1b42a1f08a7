#pragma once

// Loads the hero's pets anew, and calls one that has just been rented or given.
void WelcomePet(int32_t pet_id);
