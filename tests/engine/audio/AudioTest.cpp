/*
 * Tests sound from the decoding of a clip up to the scene component that plays it. The clips are
 * WAV files built in memory whose sample values tell the second they belong to, so a test can see
 * where in a clip it is. Emitters are then played against the engine's clock, which moves only
 * when a test advances it. The last test loads the game's real sound files from disk.
 */
#include <fstream>
#include <sstream>
#include <thread>

#include "engine/audio/AudioClip.h"
#include "engine/audio/AudioDevice.h"
#include "engine/audio/AudioRecording.h"
#include "engine/audio/AudioSource.h"
#include "engine/core/Engine.h"
#include "engine/core/Log.h"

using namespace engine;

namespace {

constexpr int kRate = 8000;

// A WAV file in which the sample of second s, after the first, is s * 1000.
std::string Wav(int seconds, int channels = 1) {
  // Copies the lowest bytes of the value as they lie in memory, which gives the little-endian
  // numbers of a WAV only on a little-endian machine.
  const auto number = [](uint32_t value, int bytes) { return std::string(reinterpret_cast<char*>(&value), bytes); };
  std::string samples;
  // The integer division comes first: in mono, sample 7999 gives 0 and sample 8000 gives 1000.
  // Counting by channels keeps both sides of a stereo pair equal.
  for (int i = 0; i < seconds * kRate * channels; ++i) samples += number(i / (kRate * channels) * 1000, 2);
  const uint32_t size = static_cast<uint32_t>(samples.size());
  // The header has 44 bytes, and the RIFF size leaves out the first 8 of them, hence size + 36.
  return "RIFF" + number(size + 36, 4) + "WAVEfmt " + number(16, 4) + number(1, 2) + number(channels, 2) +
         number(kRate, 4) + number(kRate * channels * 2, 4) + number(channels * 2, 2) + number(16, 2) + "data" +
         number(size, 4) + samples;
}

std::shared_ptr<const AudioClip> Clip(int seconds) { return AudioClip::Load("clip", AsBytes(Wav(seconds))); }

struct Room {
  Engine engine;
  AudioEmitter emitter{&engine.Get<AudioDevice>()};
  // Takes a point in time, not a span, so it must not lie before the present one.
  void GoTo(double time) { engine.Advance(time - engine.clock.real_time); }
};

}  // namespace

TEST(AudioClip, ShortOnesAreDecodedAndLongOnesAreRead) {
  const auto brief = Clip(2);
  ASSERT_TRUE(brief);
  EXPECT_EQ(brief->Seconds(), 2);
  EXPECT_NEAR(brief->Samples()[kRate], 1000, 1);

  const auto song = AudioClip::Load("song", AsBytes(Wav(12, 2)));
  ASSERT_TRUE(song && song->IsLong());
  AudioReader reader(song);
  // Ten samples more than the song has, so that Read must report the 192000 it really filled.
  std::vector<int16_t> samples(12 * kRate * 2 + 10);
  // The second turn shows that Rewind brings back the whole song, not just a rest of it.
  for (int turn = 0; turn < 2; ++turn, reader.Rewind()) {
    EXPECT_EQ(reader.Read(samples), samples.size() - 10);
    EXPECT_NEAR(samples[11 * kRate * 2], 11000, 1);
  }
}

TEST(AudioClip, RubbishIsRefusedByName) {
  LogCapture log;
  std::string lying = Wav(1);
  std::memset(lying.data() + 24, 0xFF, 4);  // the rate
  // In turn: nothing, no header, a header cut short, a header without samples, and an impossible
  // rate. Each must leave exactly one line in the log.
  for (const std::string& file : {std::string(), std::string("no sound"), Wav(1).substr(0, 30), Wav(0), lying})
    EXPECT_FALSE(AudioClip::Load("broken.wav", AsBytes(file)));
  EXPECT_EQ(log.Lines().size(), 5u);
  EXPECT_TRUE(log.Contains("broken.wav"));
  // A file cut within its samples still loads, though its header promises 32000 bytes of them.
  EXPECT_TRUE(AudioClip::Load("cut.wav", AsBytes(Wav(2).substr(0, 20000))));
}

TEST(AudioDevice, PlaysByTheEnginesClock) {
  Room room;
  AudioEmitter& emitter = room.emitter;
  emitter.Play();
  EXPECT_FALSE(emitter.IsPlaying());  // nothing to play

  emitter.clip = Clip(2);
  emitter.Play(1);
  EXPECT_TRUE(emitter.IsPlaying());
  room.GoTo(2.9);
  EXPECT_TRUE(emitter.IsPlaying());
  // The clip began at 1.0, so 0.1 s is left at 2.9. At double pitch that takes 0.05 s and is over
  // before 3.0.
  emitter.pitch = 2;
  room.GoTo(3.0);
  EXPECT_FALSE(emitter.IsPlaying());

  emitter.pitch = 1;
  emitter.loop = true;
  emitter.Play();
  // The loop has run 97.5 s since 3.0, which is 48 rounds of 2 s and 1.5 s of the next.
  room.GoTo(100.5);
  EXPECT_TRUE(emitter.IsPlaying());
  emitter.Pause();
  room.GoTo(200);
  EXPECT_FALSE(emitter.IsPlaying());
  emitter.loop = false;
  emitter.Play();  // goes on at 1.5 s
  // With looping off, 0.5 s remains from 200 on; the time spent paused does not count.
  room.GoTo(200.4);
  EXPECT_TRUE(emitter.IsPlaying());
  room.GoTo(200.6);
  EXPECT_FALSE(emitter.IsPlaying());
}

TEST(AudioDevice, OneShotsSoundTogether) {
  Room room;
  AudioEmitter& emitter = room.emitter;
  const auto clip = Clip(1);
  emitter.loop = true;
  emitter.PlayOneShot(clip);
  room.GoTo(0.5);
  emitter.PlayOneShot(clip);
  // The first shot ended at 1.0 and the second lasts until 1.5. The emitter's loop flag does not
  // prolong either.
  room.GoTo(1.2);
  EXPECT_TRUE(emitter.IsPlaying());
  room.GoTo(1.6);
  EXPECT_FALSE(emitter.IsPlaying());
  emitter.PlayOneShot(clip);
  emitter.Stop();
  EXPECT_FALSE(emitter.IsPlaying());
}

TEST(AudioDevice, FadesWithDistance) {
  EXPECT_EQ(LinearRollOff(0, 0, 6), 1);
  EXPECT_EQ(LinearRollOff(3, 0, 6), 0.5f);
  EXPECT_EQ(LinearRollOff(7, 0, 6), 0);
  EXPECT_EQ(LinearRollOff(1, 2, 6), 1);
  // Equal bounds leave no span to divide by, yet beyond them the result must be plain silence.
  EXPECT_EQ(LinearRollOff(3, 2, 2), 0);
}

// The card takes and gives back voices of both kinds; a hundred at once are more than it has.
TEST(AudioDevice, OutlivesMoreSoundsThanTheCardHasVoices) {
  Room room;
  // A deque leaves its elements where they are when it grows at the end, so emitters already
  // playing keep their addresses.
  std::deque<AudioEmitter> emitters;
  const auto brief = Clip(1), song = Clip(11);
  for (int i = 0; i < 100; ++i) {
    AudioEmitter& emitter = emitters.emplace_back(&room.engine.Get<AudioDevice>());
    emitter.clip = i % 2 ? brief : song;
    emitter.loop = i % 3 == 0;
    emitter.Play();
  }
  for (int frame = 0; frame < 50; ++frame) room.GoTo(frame * 0.1);
  // The clock stands at 4.9 s. The 50 songs of 11 s still play; of the clips of 1 s only those
  // that loop do, which are the odd multiples of 3 from 3 to 99, 17 in number.
  EXPECT_EQ(std::count_if(emitters.begin(), emitters.end(), [](auto& e) { return e.IsPlaying(); }), 50 + 17);
}

// A recording takes the place of the card, as another card does when one is lost.
TEST(AudioRecording, WhatLoopsGoesOnInIt) {
  const std::string path = testing::TempDir() + "heard.wav";
  Room room;
  std::deque<AudioEmitter> emitters;
  for (const bool loops : {true, false}) {
    AudioEmitter& emitter = emitters.emplace_back(&room.engine.Get<AudioDevice>());
    emitter.clip = AudioClip::Load(loops ? "loop" : "shot", AsBytes(Wav(5)));
    emitter.loop = loops;
    emitter.volume = 0.5f;
    emitter.Play();
  }
  room.GoTo(0.1);
  AudioRecording::Start(path);
  while (AudioRecording::Running()->Seconds() < 1) {
    room.engine.Advance(0.1);
    std::this_thread::sleep_for(std::chrono::milliseconds(1));
  }
  // The files are read only after Stop and one more frame.
  AudioRecording::Stop();
  room.engine.Advance(0.1);

  std::ifstream notes(path + ".txt"), sound(path, std::ios::binary);
  std::stringstream told;
  told << notes.rdbuf();
  EXPECT_TRUE(told.str().starts_with("0\t1")) << told.str();
  // The last note must name the loop with its volume, not the shot that was started after it.
  EXPECT_TRUE(told.str().ends_with("\tloop 0.5\n")) << told.str();
  const std::string bytes(std::istreambuf_iterator<char>(sound), {});
  const auto recorded = AudioClip::Load(path, AsBytes(bytes));
  ASSERT_TRUE(recorded);
  EXPECT_NEAR(recorded->Seconds(), 1, 0.2);
}

TEST(AudioSource, SoundsFromItsObject) {
  Engine engine;
  // Moves the clock away from zero, so that a source has to count from its own start.
  engine.Advance(100);
  SceneObject& torch = engine.Create("torch");
  AudioSource& source = torch.AddComponent<AudioSource>();
  source.clip = Clip(2);
  source.loop = true;
  source.Play();
  engine.Advance(1.5);
  EXPECT_TRUE(source.IsPlaying());
  torch.SetActive(false);
  EXPECT_FALSE(source.IsPlaying());

  source.play_on_enable = true;
  torch.SetActive(true);
  EXPECT_TRUE(source.IsPlaying());
  // Destroyed while it sounds; the next frame carries out the end of the object and its source.
  torch.Destroy();
  engine.Advance(0.1);
}

TEST(Content, EverySoundHasItsFile) {
  std::ifstream names("content/sounds/names.txt");
  size_t lines = 0;
  for (std::string line; std::getline(names, line);) {
    if (line.empty() || line[0] == '#') continue;
    std::istringstream words(line);
    std::string name, file;
    words >> name >> file;
    std::ifstream sound("content/sounds/" + file + ".ogg", std::ios::binary);
    const std::string bytes(std::istreambuf_iterator<char>(sound), {});
    EXPECT_TRUE(AudioClip::Load(file, AsBytes(bytes))) << name;
    ++lines;
  }
  // A names file that cannot be opened would give no lines and so no failures; this count catches
  // that.
  EXPECT_GT(lines, 50u);
}
