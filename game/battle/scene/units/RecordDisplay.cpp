/*
 * Shows one applied record on its receiver. ShowRecord puts the record's status into `shown` and
 * keeps the former one; Show compares the two to find a revival or a death. In between, the kind
 * of the record selects texts, numbers and effects, while the hit look mostly selects the
 * movement. The HUD is redrawn and the stage informed at the end, even when the record itself is
 * not worth showing.
 */
#include "game/battle/scene/units/RecordDisplay.h"

#include "game/battle/scene/units/BattleUnit.h"
#include "game/battle/scene/units/UnitEffects.h"
#include "game/battle/scene/units/UnitWidgets.h"
#include "game/rules/BattleRules.h"
#include "game/state/GameInfo.h"

namespace
{
using Kind = eBattleActionType;
using HitType = eAniEvent_HitAniType;
using Timing = eEffectTimingType;

constexpr float kRimDuration = 0.3f;
// ShowBuffAdded compares against it: type 27 can still earn the pleased response, type 28 cannot.
constexpr int kLastBuffType = 27; // debuffs follow

// Refers to the arguments of ShowRecord, so it must not outlive that call. The former status is
// held as a copy.
class RecordDisplay
{
public:
	/// The unit already shows what the record has left of it; `before` is what it showed until then.
	RecordDisplay(
		BattleUnit& unit, const UnitStatus& before, BattleUnit* sender, const AppliedRecord& applied, const HitLook& look)
		: _unit(unit), _sender(sender), _applied(applied), _record(applied.record), _look(look), _before(before),
		  _reactions(unit.UnitResCtrl()), _widgets(unit.Widgets())
	{
	}

	void Show();

private:
	// A flag's value is its bit number: with `Value4` = 5, binary 101, flags 0 and 2 are set and
	// flag 1 is not. Damage and healing number their flags separately, so the kind must be known
	// before the result means anything.
	bool HasFlag(auto flag) const { return (_record.Value4 >> static_cast<int>(flag) & 1) != 0; }
	/// A blow that reaches the fallen without an attacker's clip, a heal on an ally whom the action view hides, or a rest after
	/// the round for somebody unhurt.
	bool IsUnseen() const
	{
		// The figure must have been dead before and be dead now, so the killing blow itself is
		// still shown.
		const bool isLate = _before.IsDead && _unit.IsDead() && _look.type == HitType::Nothing;
		const bool isHidden = _record.ActionType == Kind::Recovery && _unit.IsPlayer() && _unit.IsOnLayer(eLayer::HideUnit);
		const bool isRest = _record.ActionType == Kind::Recovery && HasFlag(eBattleActionHealType::RoundRecoveryHeal);
		// A rest from 80 to 100 HP is shown, one from 100 to 100 is not.
		return isLate || isHidden || (isRest && _record.BeforeHP() >= _record.AfterHP());
	}
	/// As it was when the record arrived, or else as the record left it.
	const BuffInfo* FindBuff(eBuffType type) const;

	void ShowKind();
	void ShowDamage();
	void ShowBuffAdded();
	void ShowBuffRemoved();
	void ShowImpact() const;
	void ReactToHit() const;
	void ReactToLastHit() const;
	bool ReactInCombo() const;
	void Juggle() const;
	void PushOn() const;
	void Land() const { _reactions.EndAirBorne(_look.pause, eAnimation::AirBorneEnd, eAnimation::Idle01); }
	void Recover() const { _reactions.EndKnockBack(_look.pause, eAnimation::KnockBackEnd, eAnimation::Idle01); }
	void PlayEffect() const;
	void PlayEffectOfBuff(std::string_view name, eBuffType type, bool overlap) const;

	BattleUnit& _unit;
	BattleUnit* _sender;
	const AppliedRecord& _applied;
	const QuestUnitActionData& _record;
	const HitLook& _look;
	const UnitStatus _before;
	UnitActionResponseCtrl& _reactions;
	UnitWidgets& _widgets;
};

void RecordDisplay::Show()
{
	// By the status, not the kind: when blows overtake each other, a record may bring another record's status.
	if (_before.IsDead && !_unit.IsDead())
		_unit.Reborn();
	// Comes after the revival, because a figure that is still dying would refuse the reactions
	// played here.
	if (!IsUnseen())
		ShowKind();
	// A death replaces the closing reaction. Whoever was dead before and still is gets neither.
	if (_unit.IsDead() && !_before.IsDead)
		_unit.ShowDeath(_look.pause);
	else if (_applied.actionLast && !_unit.IsDead() && IsDamageActionData(_record.ActionType, true))
		ReactToLastHit();
	// Done for unseen records as well, since `shown` has changed with them.
	_unit.UpdateBuffHUD();
	if (!IsUnseen())
		PlayEffect();
	_unit.Stage().OnRecordShown(_unit, _sender, _applied, _look);
}

const BuffInfo* RecordDisplay::FindBuff(eBuffType type) const
{
	// The former status comes first because a buff that this record used up, such as a broken
	// shield, is missing from `shown`. One that has only just arrived is found in the second step.
	const BuffInfo* buff = _before.BuffMgr.GetBuff(type);
	return buff != nullptr ? buff : std::as_const(_unit.shown.BuffMgr).GetBuff(type);
}

void RecordDisplay::ShowKind()
{
	using enum eBattleActionType;
	// These show nothing but their name. The damage test after them is a range from Damage to
	// ReflectShieldDamage, so it depends on the order of the enum's values.
	static constexpr Kind kNamedKinds[] = { Resurrection, TurnSPDUp, TurnSPDDown, AddTurn, BuffBlock, DeBuffBlock };
	const Kind kind = _record.ActionType;
	if (std::ranges::count(kNamedKinds, kind) > 0)
		_widgets.ShowText(GetBattleActionStrID(kind));
	else if (Damage <= kind && kind <= ReflectShieldDamage)
		ShowDamage();
	else if (kind == DamageEVD)
	{
		// Rounded up, so 12.2 is displayed as 13. The evasion plays only if the blow does not
		// belong to a launch or a push.
		_widgets.ShowDamage(CeilToInt(_record.Damage()), kind);
		if (!_unit.IsDead() && !ReactInCombo())
			_reactions.PlayHitAni(eAnimation::Evade);
	}
	else if (kind == DmgBlock || kind == DmgBlockAllyProtected)
	{
		_widgets.ShowDamage(0, kind);
		// A unit in the middle of its own action shows the block as a number only and is not
		// interrupted.
		if (!_unit.IsDead() && !_unit.IsActing() && !ReactInCombo())
			_reactions.PlayHitAni(kind, _record.Value4, _look.type, _look.pause);
	}
	else if (kind == AddDebuff_RES)
	{
		// Only a sender of the other side counts as an attack. Without a sender no text appears.
		const bool isAttack = _sender != nullptr && _sender->IsPlayer() != _unit.IsPlayer();
		if (isAttack && !_unit.IsDead()) // a friend's help only failed to come
			_widgets.ShowText(GetBattleActionStrID(kind));
	}
	else if (kind == Recovery)
	{
		_widgets.ShowDamage(_applied.toHp, kind);
		if (HasFlag(eBattleActionHealType::OverHeal))
			_widgets.ShowText(GetBattleHealTypeStrID(eBattleActionHealType::OverHeal));
	}
	else if (kind == AddBuffDebuff)
		ShowBuffAdded();
	else if (kind == RemoveBuffDebuff)
		ShowBuffRemoved();
	else if (kind == SetHp && _before.IsDead)
	{
		// Only for somebody who was dead. The whole HP after the record is displayed as healing,
		// because the figure starts again from nothing.
		_widgets.ShowText(GetBattleActionStrID(kind));
		_widgets.ShowDamage(_record.AfterHP(), Recovery);
		_reactions.PlayHitAni(eAnimation::DmgBlock);
	}
	else if (kind == BossKill && _unit.IsDead())
	{
		_unit.VisibleHpBar(false);
		if (AniEvent* model = _unit.GetAniEvent())
			model->SetMuteSnd(true); // all of a boss's helpers fall at once
		// Starts the death at once. For an ordinary figure the ShowDeath that follows in Show
		// finds it dying already and adds nothing.
		_unit.PlayAniEndDead(eAnimation::Die);
	}
}

// Damage ----------------------------------------------------------------------------------------------------------------

void RecordDisplay::ShowDamage()
{
	// Reflected damage neither counts towards the action's total nor makes its receiver flinch.
	const bool isReflected = _record.ActionType == Kind::ReflectDamage || _record.ActionType == Kind::ReflectShieldDamage;
	if (!isReflected && !HasFlag(eBattleActionDmgType::DotDmg)) // of an action, not of poison between two
		_unit.Stage().ShowTotalDamage(CeilToInt(_record.Damage()));
	// Shield and HP get separate numbers: with `toShield` 30 and `toHp` 70, both 30 and 70 appear.
	// A shield that broke gets its number even when that is 0.
	if (_applied.toShield > 0 || _applied.shieldBroke)
		_widgets.ShowDamage(_applied.toShield, Kind::ShieldDamage);
	if (_applied.shieldBroke)
	{
		// The broken shield is normally found in the former status. Its caster's id goes to the
		// effect, or 0 if there is no such buff.
		const BuffInfo* shield = FindBuff(eBuffType::Shield);
		_unit.Effects().Play(Timing::BreakBuff, EnumName(eBuffType::Shield), shield != nullptr ? shield->casterTableID : 0, true);
	}
	if (_applied.toHp > 0 && !IsShieldDamage(_record.ActionType))
	{
		// Death damage shows its name in place of the number.
		if (HasFlag(eBattleActionDmgType::DeathDmg))
			_widgets.ShowText(GetBattleDmgTypeStrID(eBattleActionDmgType::DeathDmg));
		else
			_widgets.ShowDamage(_applied.toHp, _applied.shownKind);
	}
	ShowImpact();
	// The last blow is left to ReactToLastHit and a fatal one to ShowDeath. Reacting here too
	// would start two animations for one record.
	if (!isReflected && !_applied.actionLast && !_unit.IsDead())
		ReactToHit();
}

void RecordDisplay::ShowImpact() const
{
	const GameInfo& info = GameInfo::Instance();
	if (AniEvent* model = _unit.GetAniEvent(); model != nullptr && _unit.IsActive())
	{
		const auto& colors = info.GameConfig.UnitTypeColor;
		// A negative value turns into a huge one in this cast, so the single comparison with the
		// size covers both ends. Outside the table the flash gets a default colour.
		const auto attribute = static_cast<size_t>(_unit.UnitAttributeType);
		model->SetFlash(attribute < colors.size() ? colors[attribute] : Color(), _unit.UnitInfo()->rimMinOnHit,
			_unit.UnitInfo()->rimMaxOnHit, kRimDuration);
	}
	const BattleConfig& config = info.BattleConfig;
	// At most the last record of an action shakes the camera, and not when the sender has a skill
	// time path or when the damage comes from a lasting effect.
	if (_applied.actionLast && !HasFlag(eBattleActionDmgType::DotDmg) && _sender != nullptr &&
		_sender->CurSkillTimePath() == nullptr)
		_unit.Stage().PlayCamShake(config.Cam_Shake_Type, config.Cam_Shake_Factor.x, config.Cam_Shake_Factor.y);
}

// Reactions -------------------------------------------------------------------------------------------------------------

void RecordDisplay::Juggle() const
{
	_reactions.StartAirBorne(_look.height, _look.distance, _look.pause, eAnimation::AirBorneHit, eAnimation::AirBorneIdle);
}

void RecordDisplay::PushOn() const
{
	_reactions.StartKnockBack(_look.distance, _look.pause, eAnimation::KnockBackHit, eAnimation::KnockBackIdle);
}

void RecordDisplay::ReactToHit() const
{
	// The two endings are tested before the current state. Otherwise a figure in the air would be
	// juggled again by the very blow that should bring it down. If the model lacks the ending,
	// nothing is played.
	if (_look.type == HitType::KnockBackEnd)
	{
		if (_unit.HasAni(eAnimation::KnockBackEnd))
			Recover();
	}
	else if (_look.type == HitType::AirBorneEnd)
	{
		if (_unit.HasAni(eAnimation::AirBorneEnd))
			Land();
	}
	else if (_reactions.IsAirBorne())
		Juggle();
	else if (_reactions.isKnockBack())
		PushOn();
	else
		_reactions.PlayHitAni(_applied.shownKind, _record.Value4, _look.type, _look.pause);
}

void RecordDisplay::ReactToLastHit() const
{
	// A new launch drops the flight or push in progress and goes on to the plain hit at the
	// bottom. A figure in AirBorneIdle is therefore juggled by an ordinary last blow, but launched
	// afresh by this type. Unlike ReactToHit, the choice below goes by the pose of the model, not
	// by the state of the reactions.
	if (_look.type == HitType::AirBone)
		_reactions.Clear();
	if (_look.type == HitType::KnockBackEnd)
		Recover();
	else if (_look.type == HitType::AirBorneEnd)
		Land();
	else if (_look.type != HitType::AirBone && _unit.IsInAirPose())
		Juggle();
	else if (_look.type != HitType::AirBone && _unit.IsInPushedPose())
		PushOn();
	else
		_reactions.PlayHitAni(_record.ActionType, _record.Value4, _look.type, _look.pause);
}

/// A blow that is evaded or blocked still carries a launch or a push on. False for any other blow.
bool RecordDisplay::ReactInCombo() const
{
	// The two hits need only the animation; the two endings also need a figure that is in the
	// matching pose, as there is nothing to end otherwise.
	const HitType type = _look.type;
	if (type == HitType::AirBorneHit && _unit.HasAni(eAnimation::AirBorneHit))
		Juggle();
	else if (type == HitType::AirBorneEnd && _unit.HasAni(eAnimation::AirBorneEnd) && _unit.IsInAirPose())
		Land();
	else if (type == HitType::KnockBackHit && _unit.HasAni(eAnimation::KnockBackHit))
		PushOn();
	else if (type == HitType::KnockBackEnd && _unit.HasAni(eAnimation::KnockBackEnd) && _unit.IsInPushedPose())
		Recover();
	// Depends on the type alone, not on whether something was played. An AirBorneEnd on a standing
	// figure moves nothing and still gives true, so the caller adds no evasion or block.
	return type == HitType::AirBorneHit || type == HitType::AirBorneEnd || type == HitType::KnockBackHit ||
		type == HitType::KnockBackEnd;
}

// Buffs -----------------------------------------------------------------------------------------------------------------

void RecordDisplay::ShowBuffAdded()
{
	const auto type = static_cast<eBuffType>(_record.BuffType());
	// Either the sender or the buff itself must be there, because one of the two supplies the
	// caster's id below.
	if (_unit.IsDrawn() && (_sender != nullptr || _unit.shown.BuffMgr.HasBuff(_record.BuffIdx())))
	{
		const BuffInfo* buff = _unit.shown.BuffMgr.GetBuff(_record.BuffIdx());
		_unit.Effects().Play(
			Timing::AddBuffDebuff, EnumName(type), buff != nullptr ? buff->casterTableID : _sender->TableId, false);
		_widgets.ShowBuffText(type);
	}
	// Whoever is dead, acting or has an action under way in the model is left in its present
	// animation.
	const bool isFree = !_unit.IsDead() && !_unit.IsActing() && _unit.GetFighter().Current_ActionPar() == nullptr;
	const bool isFromFriend = _sender != nullptr && _sender != &_unit && _sender->UnitType == _unit.UnitType;
	// The response is for a buff from somebody else on the same side; one's own buffs and debuffs
	// get none. A unit that has lost control of itself does not respond either.
	if (isFree && isFromFriend && _record.BuffType() <= kLastBuffType && !IsUnitNotControl(_unit.shown.BuffMgr))
		_reactions.PlayHitAni(eAnimation::BuffResponse);
	else if (isFree && _unit.CurrentAni() == eAnimation::Idle01 && _unit.GetIdleAnim() != eAnimation::Idle01)
		_unit.PlayIdleAni(); // put to sleep without a blow, so no reaction will end in the new pose
}

void RecordDisplay::ShowBuffRemoved()
{
	// Taken from the former status, since the record has already removed the buff from `shown`. If
	// it was not there, no effect plays.
	if (const BuffInfo* buff = _before.BuffMgr.GetBuff(_record.BuffIdx()))
		_unit.Effects().Play(Timing::RemoveBuff, EnumName(buff->buffType), buff->casterTableID, false);
	const auto type = static_cast<eBuffType>(_record.BuffType());
	// A reaction that is under way ends in the idle state by itself.
	if ((type != eBuffType::Sleep && type != eBuffType::Stun) || _unit.IsDead() || _unit.IsActing() ||
		_reactions.IsHitAniPlaying() || _reactions.IsPlayMoveEvt())
		return;
	// If another buff still takes away control, the change of pose waits for the present
	// animation. Otherwise the figure returns to idle at once.
	if (IsUnitNotControl(_unit.shown.BuffMgr))
		_reactions.WaitAniToIdle();
	else
		_unit.PlayIdleAni();
}

// Effects ---------------------------------------------------------------------------------------------------------------

void RecordDisplay::PlayEffectOfBuff(std::string_view name, eBuffType type, bool overlap) const
{
	// Without the buff in either status there is no caster to choose the effect by, and nothing
	// plays.
	if (const BuffInfo* buff = FindBuff(type))
		_unit.Effects().Play(Timing::BattleAction, name, buff->casterTableID, overlap);
}

void RecordDisplay::PlayEffect() const
{
	using enum eBattleActionType;
	using Flag = eBattleActionDmgType;
	// If several of these flags are set, the first in this order wins, so poison goes before
	// bleeding and burning. Lasting damage with none of them has no effect.
	static constexpr std::pair<Flag, eBuffType> kDots[] = { { Flag::DotDmg_Poison, eBuffType::Poison },
		{ Flag::DotDmg_Bleeding, eBuffType::Bleeding }, { Flag::DotDmg_Burn, eBuffType::Burn } };
	const UnitEffects& effects = _unit.Effects();
	// Adding and removing buffs falls through to the end without an effect, because ShowBuffAdded
	// and ShowBuffRemoved have played their own.
	const Kind kind = _applied.shownKind;
	const bool isPlainDamage = kind == Damage || kind == WeakDamage || kind == StrongDamage;
	if (isPlainDamage && HasFlag(Flag::DotDmg))
	{
		if (const auto dot = std::ranges::find_if(kDots, [&](const auto& entry) { return HasFlag(entry.first); });
			dot != std::end(kDots))
			PlayEffectOfBuff(EnumName(dot->first), dot->second, false);
	}
	else if (isPlainDamage || kind == CriticalDamage || kind == DamageEVD)
	{
		// Weak and strong damage share the effect of Damage; critical and evaded blows use their
		// own names. The sender's effect type selects the variant, so without a sender there is
		// none.
		if (_sender != nullptr)
			effects.Play(Timing::Attack, EnumName(isPlainDamage ? Damage : kind), _sender->GetBattleEffectType(), true);
	}
	else if (IsShieldDamage(kind))
	{
		// A broken shield has had its BreakBuff effect in ShowDamage already.
		if (!_applied.shieldBroke)
			PlayEffectOfBuff(EnumName(kind), eBuffType::Shield, true);
	}
	else if (kind == Recovery && HasFlag(eBattleActionHealType::DotHeal))
		PlayEffectOfBuff("Recovery/DotHeal", eBuffType::HealTurn, true);
	else if (kind == DmgBlock || kind == DmgBlockAllyProtected)
	{
		// The general block buff goes before the counted one. If neither is found, the plain
		// effect plays with 0 as its caster.
		if (FindBuff(eBuffType::DmgBlock) != nullptr)
			PlayEffectOfBuff("DmgBlock", eBuffType::DmgBlock, true);
		else if (FindBuff(eBuffType::DmgBlockCount) != nullptr)
			PlayEffectOfBuff("DmgBlock/DmgBlockCount", eBuffType::DmgBlockCount, true);
		else
			effects.Play(Timing::BattleAction, "DmgBlock", 0, true);
	}
	else if (kind != AddBuffDebuff && kind != RemoveBuffDebuff)
		effects.Play(Timing::BattleAction, EnumName(kind), 0, true);
}
} // namespace

void ShowRecord(BattleUnit& receiver, BattleUnit* sender, const AppliedRecord& applied, const HitLook& look)
{
	// The exchange must come before the display is built: all its methods read `shown` as the new
	// status and know the old one only from `before`.
	const UnitStatus before = std::exchange(receiver.shown, applied.after);
	RecordDisplay(receiver, before, sender, applied, look).Show();
}
