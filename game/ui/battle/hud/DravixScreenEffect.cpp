/*
 * Switches parts of the HUD template on, plays their clips and times the rest with tasks. The
 * round effects return seconds for the caller to wait, while ShowGameEndAnim is itself a task to
 * await. The damage counter keeps the true sum in _totalDamage and the number on display in
 * _totalText, and CountUp moves the second towards the first. The count-up and the counter's exit
 * share one slot.
 */
#include "game/ui/battle/hud/DravixScreenEffect.h"

#include "game/base/Formats.h"
#include "game/base/UISounds.h"
#include "game/core/ObjectTools.h"
#include "game/ui/common/widgets/Fill.h"

static constexpr int kRoundStartSound = 22;
static constexpr int kNextRoundSound = 79;
static constexpr float kWaitWithoutEffect = 1.5f;
static constexpr float kCountUpSeconds = 0.3f;
static constexpr float kCounterExitSeconds = 0.5f;

/// The player is a part of the caller's template, which ends the task with it.
static Task PlayThenHide(ClipPlayer* player, std::string clip)
{
	SetActive(player, true);
	player->Play(clip);
	co_await Seconds(player->Length(clip));
	SetActive(player, false);
}

float DravixScreenEffect::ShowRoundStartEffect(int round, bool isSingleRound)
{
	ClipPlayer* banner = isSingleRound ? kRoundStartSingleAnim : kRoundStartAnim;
	const std::string clip = isSingleRound ? "IN_DravixStart" : "IN_DravixRound";
	Hide(kRoundStartAnim, kRoundStartSingleAnim);
	kRoundLabel->SetText(Text("Hud_Round", round));
	UISounds::Instance().PlayUISnd(kRoundStartSound);
	_banner.Start(PlayThenHide(banner, clip));
	return banner->Length(clip);
}

float DravixScreenEffect::ShowNextRoundEffect(int playIdx)
{
	// Without a wipe for this index the caller still gets a pause.
	if (playIdx < 0 || playIdx >= std::ssize(kNextRoundEffArr))
		return kWaitWithoutEffect;
	const GameInfo& info = GameInfo::Instance();
	ClipPlayer* wipe = kNextRoundEffArr[static_cast<size_t>(playIdx)];
	UISounds::Instance().PlayUISnd(kNextRoundSound);
	wipe->Owner().SetLocalEuler({ 0, 0, info.GetTransitionRot() });
	StartTask(PlayThenHide(wipe, ""));
	// With a wipe of 2 seconds and a configured value of 0.25 the caller waits 1.5, while the wipe
	// plays on by itself.
	return wipe->Length() - wipe->Length() * info.BattleConfig.NextRoundEffectDiffVal;
}

void DravixScreenEffect::ShowTotalDmg(int damage, bool isCornerTaken)
{
	// Only the hit that opens the counter places and resets it; later ones just add. HideTotalDmg
	// clears the flag at once, so a hit during the exit opens a new count from 0.
	if (!std::exchange(_isTotalShown, true))
	{
		kTotalDmgAnimRoot->Owner().SetLocalPosition({ -32, isCornerTaken ? 140 : 56, 0 });
		_totalDamage = 0;
		SetTotalText(0);
		SetActive(kTotalDmgAnimRoot, true);
		kTotalDmgAnimRoot->Play("IN_Totaldmg");
	}
	// Added in 64 bits and capped, since the sum could overflow an int.
	_totalDamage = static_cast<int>(std::min<int64_t>(int64_t{ _totalDamage } + damage, std::numeric_limits<int>::max()));
	_totalCr.Start(CountUp());
}

Task DravixScreenEffect::CountUp()
{
	// If a count to 100 has reached 60 when 50 more come in, the new one runs from 60 to 150.
	const int start = _totalText;
	// Floats can't hold every large whole number: a difference of 16777219 becomes 16777220, and
	// the cap takes that back.
	const auto show = [this, start](float added) { SetTotalText(start + std::min(TruncateToInt(added), _totalDamage - start)); };
	Task counting = UpdateRoutineValue(show, 0, static_cast<float>(_totalDamage - start), kCountUpSeconds);
	co_await counting;
	SetTotalText(_totalDamage);
}

void DravixScreenEffect::SetTotalText(int value)
{
	_totalText = value;
	kTotalDmgTop->SetText(ToCount(value));
	kTotalDmgBt->SetText(ToCount(value));
}

void DravixScreenEffect::HideTotalDmg()
{
	if (!std::exchange(_isTotalShown, false))
		return;
	// The exit may cut a count-up short, so the full sum is put up first.
	SetTotalText(_totalDamage);
	kTotalDmgAnimRoot->Play("OUT_Totaldmg");
	_totalCr.Start(HideTotalObj());
}

Task DravixScreenEffect::HideTotalObj()
{
	co_await Seconds(kCounterExitSeconds);
	SetActive(kTotalDmgAnimRoot, false);
}

void DravixScreenEffect::ShowFaceEffect(std::string_view fileName)
{
	kSkill_FaceEffect->SetActive(false);
	kFaceTex->SetTexture(LoadTexture("Icon/SkillIcon/" + std::string(fileName)));
	kSkill_FaceEffect->SetActive(true);
}

Task DravixScreenEffect::ShowGameEndAnim(bool isWin)
{
	const GameInfo& info = GameInfo::Instance();
	// The revenge banner needs a win, and plays the same clip as the victory banner.
	ClipPlayer* banner = !isWin ? kLoseAnim : info.BattleOrder.IsArenaRevenge ? kRevengeAnim : kWinAnim;
	const std::string clip = isWin ? "IN_DravixScreenEffect_Vicory" : "IN_DravixScreenEffect_Defeat";
	Hide(kWinAnim, kLoseAnim, kRevengeAnim, kRoundStartAnim, kRoundStartSingleAnim);
	HideTotalDmg();
	SetActive(banner, true);
	banner->Play(clip);
	co_await Seconds(banner->Length(clip));
}

void DravixScreenEffect::ShowWhiteScreen(float delay, float duration, std::function<void()> callBack)
{
	// Made clear before it is switched on, or the white of an earlier fade would show during the
	// delay.
	kWhiteTex->SetAlpha(0);
	SetActive(kWhiteTex, true);
	_white.Start(FadeToWhite(delay, duration, std::move(callBack)));
}

Task DravixScreenEffect::FadeToWhite(float delay, float duration, std::function<void()> callBack)
{
	co_await Seconds(delay);
	// A duration of 0 skips the loop, so nothing is divided by 0 and the screen turns white right
	// after the delay.
	for (float elapsed = 0; elapsed < duration; elapsed += GetWorld().FrameTime())
	{
		kWhiteTex->SetAlpha(elapsed / duration);
		co_await NextFrame();
	}
	kWhiteTex->SetAlpha(1);
	if (callBack)
		callBack();
}
