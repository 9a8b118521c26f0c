/*
 * Moves and animates a unit through its hit reactions, each a coroutine in the single slot
 * `_reaction`. The public calls build a coroutine and hand it to Start, which stops the one before
 * and notes the new kind in `_moveCrType`. The airborne, knock-back and way-back flags can outlive
 * the coroutine that set them; through them a landing follows up a launch, and a flinch resumes
 * the walk it interrupted. While the airborne flag is set, OnFrame draws the unit down.
 * InitHitCmpt has to come first, since `_unit` is used unchecked.
 */
#include "game/battle/scene/units/UnitActionResponseCtrl.h"

#include "game/battle/scene/units/BattleUnit.h"
#include "game/battle/scene/units/UnitMotion.h"
#include "game/rules/BattleRules.h"
#include "game/state/GameInfo.h"

using HitType = eAniEvent_HitAniType;

static constexpr float kDefaultLandingFrames = 3;

static bool IsLargeHit(HitType type)
{
	using enum eAniEvent_HitAniType;
	return type == KnockBack || type == AirBone || type == AirBorneHit || type == AirBorneEnd || type == KnockBackHit ||
		type == KnockBackEnd;
}

bool UnitActionResponseCtrl::IsDirectorAnim(eAnimation aniType)
{
	using enum eAnimation;
	static constexpr eAnimation kLarge[] = { KnockBack, Down, AirBorne, AirBorneStart, AirBorneEnd, AirBorneHit, KnockBackStart,
		KnockBackEnd, KnockBackHit, DownStart };
	return std::ranges::count(kLarge, aniType) > 0;
}

eAnimation UnitActionResponseCtrl::ConvertHitAniType(HitType hitType)
{
	static constexpr std::pair<HitType, eAnimation> kStates[] = { { HitType::KnockBack, eAnimation::KnockBack },
		{ HitType::Down, eAnimation::Down }, { HitType::AirBone, eAnimation::AirBorne },
		{ HitType::Slash_Left, eAnimation::SlashL }, { HitType::Slash_Right, eAnimation::SlashR },
		{ HitType::AirBorneHit, eAnimation::AirBorneHit } };
	// HitS draws one of the small flinches, which relies on HitS01 to HitS04 being consecutive. A
	// type without a row in the table falls back to HitS01.
	if (hitType == HitType::HitS)
		return static_cast<eAnimation>(
			_random.IntInclusive(static_cast<int>(eAnimation::HitS01), static_cast<int>(eAnimation::HitS04)));
	for (const auto& [type, state] : kStates)
		if (type == hitType)
			return state;
	return eAnimation::HitS01;
}

// Starting and stopping -------------------------------------------------------------------------------------------------

void UnitActionResponseCtrl::Start(eBehaviour moveType, Task reaction)
{
	if (_unit->IsDissolveEff())
		return;
	// Has to come before the assignment: it reads the old `_moveCrType` and then resets it.
	StopHitAni();
	_moveCrType = moveType;
	_reaction.Start(std::move(reaction));
}

void UnitActionResponseCtrl::Ground() const
{
	const Vec3 position = _unit->Position();
	_unit->SetPosition({ position.x, _unit->StartPos.y, position.z });
}

void UnitActionResponseCtrl::StopHitAni()
{
	// A landing has already cleared the airborne flag, so OnFrame would not finish a fall that is
	// cut off here.
	if (_moveCrType == eBehaviour::AirBorneEnd && _reaction.IsRunning())
		Ground();
	_reaction.Cancel();
	_moveCrType = eBehaviour::None;
	_isHitPlaying = false;
	// A flinch cut off in its hit stop would leave the model frozen.
	if (AniEvent* player = _unit->GetAniEvent(); player != nullptr && player->isPauseFrame())
		player->Resume();
	// A unit that was to die on landing still dies when the landing is cut off.
	if (std::exchange(_isFallingDead, false) && _unit->IsDead())
		_unit->PlayAniEndDead(eAnimation::Die);
}

void UnitActionResponseCtrl::Clear()
{
	const bool wasFlinching = _isHitPlaying;
	StopHitAni();
	_isAirBorne = _isKnockBack = _isOnWayBack = false;
	Ground();
	if (wasFlinching && !_unit->IsDead())
		WaitAniToIdle();
}

void UnitActionResponseCtrl::OnFrame()
{
	// Sinks at a steady speed, without acceleration, until the unit is below its starting height.
	if (_isAirBorne && !_unit->IsBoss && _unit->Position().y >= _unit->StartPos.y)
		_unit->SetPosition(_unit->Position() - Owner().Up() * (GetBattleConfig().AirBorneGravity * GetWorld().FrameTime()));
}

// Flinches --------------------------------------------------------------------------------------------------------------

void UnitActionResponseCtrl::PlayHitAni(eBattleActionType actionType, int atkType, HitType aniHitType, float hitValue)
{
	// A hit on a unit already in a large reaction counts as large, so neither a block nor the
	// DotDmg flag changes its animation.
	const bool isLarge = IsLargeHit(aniHitType) || IsDirectorAnim(_unit->CurrentAni());
	const bool isBlocked = actionType == eBattleActionType::DmgBlock || actionType == eBattleActionType::DmgBlockAllyProtected ||
		IsShieldDamage(actionType);
	if (!isLarge && isBlocked)
	{
		if (_unit->CurrentAni() != eAnimation::DmgBlock)
			PlayHitAni(eAnimation::DmgBlock);
		return;
	}
	const bool isDot = (atkType >> static_cast<int>(eBattleActionDmgType::DotDmg) & 1) != 0;
	const int set = static_cast<int>(!isLarge && isDot ? HitType::HitS : aniHitType);
	std::vector<HitType> candidates;
	// Splits the flag word: 5 yields the candidates 1 and 4, one of which is drawn below.
	for (int bit = 1; bit <= static_cast<int>(HitType::KnockBackEnd); bit <<= 1)
		if ((set & bit) != 0)
			candidates.push_back(static_cast<HitType>(bit));
	if (candidates.empty() || IsOnlyDamageActionType(actionType))
		return;
	const HitType drawn = candidates[static_cast<size_t>(_random.Range(0, static_cast<int>(candidates.size())))];
	Start(eBehaviour::None, PlayHitAniCr(ConvertHitAniType(drawn), hitValue, eAnimation::None));
}

void UnitActionResponseCtrl::PlayHitAni(eAnimation hitAni, eAnimation afterAni)
{
	Start(eBehaviour::None, PlayHitAniCr(hitAni, 0, afterAni));
}

Task UnitActionResponseCtrl::PlayHitAniCr(eAnimation hitAni, float hitValue, eAnimation afterAni)
{
	_isHitPlaying = true;
	const bool isSmall = eAnimation::HitS01 <= hitAni && hitAni <= eAnimation::HitS04;
	PlayOptions options;
	options.crossFade = !isSmall;
	// `hitValue` serves twice: here it bounds the random starting point in the clip, below it is
	// the hit stop in seconds.
	options.normalizedTime = isSmall && hitValue > 0 ? _random.Float(0, hitValue) : 0;
	float length = _unit->PlayAni(hitAni, options);
	if (isSmall && hitValue > 0 && length > 0)
	{
		_unit->GetAniEvent()->PauseFrame();
		co_await Seconds(hitValue);
		_unit->GetAniEvent()->Resume();
		// The hit stop counts as part of the length: 0.5 s with a stop of 0.1 s leaves 0.4 s to
		// wait.
		length -= hitValue;
	}
	co_await Pause(length);
	_isHitPlaying = false;
	// StopHitAni leaves this flag, so a walk interrupted by the flinch is taken up again.
	if (_isOnWayBack)
		co_await WalkBack(eAnimation::KnockBackEnd);
	else
		_unit->PlayAni(afterAni != eAnimation::None ? afterAni : _unit->GetIdleAnim());
}

void UnitActionResponseCtrl::WaitAniToIdle() { Start(eBehaviour::None, WaitAniToIdleCr()); }

Task UnitActionResponseCtrl::WaitAniToIdleCr()
{
	const eAnimation current = _unit->CurrentAni();
	co_await Seconds(_unit->GetAniEvent() != nullptr ? _unit->GetAniEvent()->GetCurrentRemainTime() : 0);
	if (_unit->CurrentAni() == current)
		_unit->PlayIdleAni();
}

// Large reactions -------------------------------------------------------------------------------------------------------

void UnitActionResponseCtrl::StartAirBorne(float height, float forward, float duration, eAnimation startAnim, eAnimation endAnim)
{
	const Vec3 offset = kUp * height + Owner().Forward() * forward;
	Start(eBehaviour::AirBorneStart, Throw(offset, duration, startAnim, endAnim, _isAirBorne));
}

void UnitActionResponseCtrl::StartKnockBack(float forward, float duration, eAnimation startAnim, eAnimation endAnim)
{
	Start(eBehaviour::KnockBackStart, Throw(Owner().Forward() * forward, duration, startAnim, endAnim, _isKnockBack));
}

Task UnitActionResponseCtrl::Throw(Vec3 offset, float frames, eAnimation startAnim, eAnimation endAnim, bool& flag)
{
	_unit->PlayAni(startAnim);
	// The offset adds to the present position: a launch of 3 at height 2 aims for 5. A boss plays
	// the animations on the spot.
	co_await Glide(Owner(), _unit->Position() + (_unit->IsBoss ? Vec3(0) : offset), FramesToSeconds(frames));
	// Set only after the glide, so a first launch does not rise against OnFrame's pull.
	flag = true;
	_unit->PlayAni(endAnim);
}

void UnitActionResponseCtrl::EndAirBorne(float frame, eAnimation endAnim, eAnimation idleAnim)
{
	Start(eBehaviour::AirBorneEnd, EndAirBorneCr(frame > 0 ? frame : kDefaultLandingFrames, endAnim, idleAnim));
}

Task UnitActionResponseCtrl::EndAirBorneCr(float frame, eAnimation endAnim, eAnimation idleAnim)
{
	// Cleared first, or OnFrame's pull would work alongside the glide.
	_isAirBorne = false;
	// Kept in a member, so that StopHitAni can complete the death.
	_isFallingDead = idleAnim == eAnimation::Die;
	const float length = _unit->PlayAni(endAnim);
	const Vec3 ground(_unit->Position().x, _unit->StartPos.y, _unit->Position().z);
	co_await Glide(Owner(), ground, FramesToSeconds(frame));
	if (std::exchange(_isFallingDead, false))
	{
		_unit->PlayAniEndDead(eAnimation::Die);
		co_return;
	}
	co_await Pause(length - FramesToSeconds(frame));
	if (_unit->Position() == _unit->StartPos)
		_unit->PlayIdleAni();
	else
		co_await WalkBack(eAnimation::KnockBackEnd);
}

void UnitActionResponseCtrl::EndKnockBack(float frame, eAnimation endAnim, eAnimation idleAnim)
{
	// Here Die comes in `endAnim`, and `idleAnim` is the state handed to the death; EndAirBorne
	// looks for Die in `idleAnim`.
	if (endAnim == eAnimation::Die)
		_unit->PlayAniEndDead(idleAnim);
	else
		Start(eBehaviour::KnockBackEnd, EndKnockBackCr(frame, endAnim));
}

Task UnitActionResponseCtrl::EndKnockBackCr(float frame, eAnimation endAnim)
{
	co_await Pause(FramesToSeconds(frame));
	// From here on IsHitAniPlaying is false, so a unit about to act does not wait for the walk.
	_isKnockBack = false;
	co_await WalkBack(endAnim);
}

Task UnitActionResponseCtrl::WalkBack(eAnimation stepAnim)
{
	_isOnWayBack = true;
	const bool isFar = glm::distance(_unit->Position(), _unit->StartPos) > GetBattleConfig().CombackRunAniDist;
	const float length = _unit->PlayAni(isFar ? eAnimation::Run : stepAnim);
	// The way takes one length of the clip at any distance, so a longer way is covered faster: 6
	// units in 0.5 s is 12 a second.
	co_await Glide(Owner(), _unit->StartPos, length);
	_isOnWayBack = false;
	_unit->PlayIdleAni();
}

void UnitActionResponseCtrl::StartDownStart(float height, float forward, float duration, eAnimation startAnim, eAnimation endAnim)
{
	Start(eBehaviour::DownStart, StartDownStartCr(height, forward, duration, startAnim, endAnim));
}

Task UnitActionResponseCtrl::StartDownStartCr(
	float height, float forward, float duration, eAnimation startAnim, eAnimation endAnim)
{
	_unit->PlayAni(startAnim);
	const Vec3 ground(_unit->Position().x, _unit->StartPos.y, _unit->Position().z);
	co_await Glide(Owner(), ground, FramesToSeconds(GetBattleConfig().DownStartFallFrame));
	// Rises from the ground point, not from where the slam began: with the ground at 0 and a
	// `height` of 1 it aims for 1. An airborne flag from an earlier launch stays set, so OnFrame
	// goes on drawing the unit down.
	co_await Glide(Owner(), ground + kUp * height + Owner().Forward() * forward, FramesToSeconds(duration));
	_unit->PlayAni(endAnim);
}
