/*
 * Plays a movement in two ways, both ending in `Show`, which mixes `from` and `to` and writes the
 * result to the object. `Play` runs a tween with the delay and loops set, and `_plays` lets it go
 * on when enabled again. `GoTo` goes one way and keeps its place in `_part`.
 */
#include "engine/tween/TweenPlayer.h"

#include "engine/core/SceneObject.h"

namespace engine {

REGISTER_COMPONENT(PositionTween);
REGISTER_COMPONENT(ScaleTween);
REGISTER_COMPONENT(RotationTween);

void TweenPlayer::Play() {
  _plays = true;
  if (!_tween.IsRunning()) {
    struct Steps final : TweenAction {
      explicit Steps(TweenPlayer& player) : player(player) {}
      void Apply(float part) override { player.Show(part); }
      TweenPlayer& player;
    };
    _tween = Tween(this, std::make_unique<Steps>(*this), seconds);
    _tween.With(ease).Delay(delay).RealTime(real_time).Loops(loops, yoyo).OnEnd([this] { _plays = false; });
  }
  // Played while the component is not running, the tween stays paused until `OnEnabled` calls this
  // again.
  _tween.SetPaused(!IsRunning());
}

void TweenPlayer::Reset() {
  _plays = false;
  _tween.Kill();
  Show(0);
}

void TweenPlayer::Restart() {
  Reset();
  Play();
}

void TweenPlayer::GoTo(bool end) {
  KillTweens(*this);
  if (hides && end) object().SetActive(true);
  Show(_part);
  // Turned round at 0.4, it goes back from 0.4 and takes the full `seconds` for that.
  const Tween way = TweenValue<float>(this, _part, end ? 1 : 0, seconds, [this](float part) { Show(_part = part); });
  way.With(ease).RealTime(real_time);
  // Another `GoTo` kills this tween without the callback, so turning round on the way leaves the
  // object active.
  if (hides && !end) way.OnEnd([this] { object().SetActive(false); });
}

void TweenPlayer::OnStarted() {
  if (play_on_start && flag.empty()) Play();
}

void TweenPlayer::OnEnabled() {
  if (_plays) Play();
}

void TweenPlayer::ListFields(FieldList& fields) {
  Component::ListFields(fields);
  fields.Add("seconds", seconds);
  fields.Add("delay", delay);
  fields.Add("ease", ease);
  fields.Add("loops", loops);
  fields.Add("yoyo", yoyo);
  fields.Add("real_time", real_time);
  fields.Add("play_on_start", play_on_start);
  fields.Add("flag", flag);
  fields.Add("hides", hides);
}

void PositionTween::Write(const Vec3& position) { object().SetLocalPosition(position); }
void ScaleTween::Write(const Vec3& scale) { object().SetLocalScale(scale); }
void RotationTween::Write(const float& degrees) { object().SetLocalRotation(degrees); }

}  // namespace engine
