#pragma once

namespace engine {

class AudioClip;

// The sound card, with a limited number of voices. A sound that gets none is not heard, and without a card
// none is: nobody's business but the player's ears, so there is nothing to ask here.
class AudioOutput {
 public:
  using Voice = int;  // 0 for a sound that is not heard; every call takes it

  AudioOutput();
  ~AudioOutput();
  AudioOutput(const AudioOutput&) = delete;

  // `gain` 0 to 1; `pitch` above 0, 1 as recorded.
  Voice Start(const std::shared_ptr<const AudioClip>& clip, float gain, float pitch, bool loop);
  void Adjust(Voice voice, float gain, float pitch, bool loop);
  void Pause(Voice voice);
  void Resume(Voice voice);
  void Stop(Voice voice);
  // Lets the sound play to its end and then forgets it.
  void LetEnd(Voice voice);
  // Once a frame: long clips are decoded piece by piece.
  void Update();

 private:
  struct Card;
  std::shared_ptr<Card> _card;
  bool _opened = false;
};

}  // namespace engine
