/*
 * Turns a selected action into a committed target, and separately keeps the focus target for
 * automatic play. ShowActionCursor puts up cursors and markers; a tap, a card or the same button
 * again then leads to Commit, which ends the picking and hands action and target to the
 * BattleManager. _uiBattleAction holds the action being picked, and _acceptsTaps tells whether a
 * tap aims for it or may set the focus instead. A resurrecting skill raises the fallen as targets,
 * so ReturnDeadUnit puts them back when the picking ends or another action is chosen.
 */
#include "game/battle/scene/flow/TargetPicker.h"

#include "engine/scene/Tween.h"
#include "engine/widget/UIEvents.h"
#include "game/battle/scene/flow/BattleManager.h"
#include "game/battle/scene/units/BattleUnit.h"
#include "game/battle/scene/units/UnitWidgets.h"
#include "game/screens/FManager.h"
#include "game/services/SoundManager.h"
#include "game/state/GameInfo.h"

using enum eActionCursorType;

static constexpr int kAimSound = 90; // in the sound table

static bool IsStealthed(const BattleUnit* unit) { return unit->shown.BuffMgr.HasBuff(eBuffType::Stealth); }

static UnitList LivingUnits(const BattleRoster& roster, bool isPlayer)
{
	UnitList units = roster.ActiveUnitList();
	std::erase_if(units, [isPlayer](const BattleUnit* unit) { return unit->IsDead() || unit->IsPlayer() != isPlayer; });
	return units;
}

static UnitList DeadAllies(const BattleRoster& roster)
{
	UnitList units = roster.AllyUnitList();
	std::erase_if(units, [](const BattleUnit* unit) { return !unit->IsDead(); });
	return units;
}

/// Whether the sender's attribute is strong or weak against the target's.
static eBattleActionType CursorKind(const Fighter& sender, const Fighter& target)
{
	// The first row for this pair with a rate other than 0 decides: 1 or more gives StrongDamage,
	// anything else below 1 WeakDamage. Without such a row the cursor is the neutral one.
	for (const UnitAttributeRow& row : GameInfo::Instance().GameTable->UnitAttributes)
		if (row.MyAttributeType == sender.UnitAttributeType && row.OtherAttributeType == target.UnitAttributeType &&
			row.AttrAccRate != 0)
			return row.AttrAccRate >= 1 ? eBattleActionType::StrongDamage : eBattleActionType::WeakDamage;
	return eBattleActionType::Damage;
}

static bool Resurrects(const Fighter& unit, eBattleAction action)
{
	const BattleUnitSkillParameter* skill = unit.GetUnitSkillParameter(action);
	if (skill == nullptr)
		return false;
	return std::ranges::any_of(unit.GetBattleOptionData(skill->Skill_ID, eBOCheckTimingType::eBOTiming_Action),
		[](const BattleOptionData* option) { return option->BOFuncType == eBOFuncType::eBOFunc_Resurrection; });
}

// Showing the targets -----------------------------------------------------------------------------------------------------

bool TargetPicker::ShowActionCursor(eBattleAction action, BattleUnit& sender)
{
	// A press out of turn is ignored but still gives true, since false is kept for an action
	// without a target.
	if (!_battle.IsWaitingForChoice() || &sender != _battle.CurrentUnit())
		return true;
	if (action == _uiBattleAction)
	{
		// With several marks the first stands for them all; with none the action goes out with a
		// null target.
		Commit(_marked.empty() ? nullptr : _battle.Units().GetActiveUnit(_marked.front()));
		return true;
	}

	HideAllActionCursor();
	ReturnDeadUnit();
	_uiBattleAction = action;
	_cursorType = sender.GetFighter().GetActionCursorType(action);
	_ranked.clear();
	std::ranges::transform(_battle.Model().GetRankedTargets(action), std::back_inserter(_ranked), &Fighter::BattleUnitID);
	const bool picksAlly = _cursorType >= Cursor_Ally && _cursorType <= Cursor_AllyDead;
	_battle.View().Rig().TempViewType = picksAlly ? eDravixViewType::TopView : eDravixViewType::NONE;
	if (!ShowTargets(sender))
	{
		_uiBattleAction = eBattleAction::NONE;
		return false;
	}
	_battle.View().SetCamEffect();
	if (Resurrects(sender.GetFighter(), action))
		ShowDeadTargets();
	_acceptsTaps = true;
	return true;
}

bool TargetPicker::ShowTargets(BattleUnit& sender)
{
	switch (_cursorType)
	{
	case NONE:
		break;
	case Cursor_Self:
	case Cursor_Ally:
	case Cursor_AllyAll:
	case Cursor_AllyOther:
		ShowAllyTargets(sender);
		break;
	case Cursor_AllyDead:
		// The fallen get no mark here: ShowActionCursor raises them afterwards if the skill
		// resurrects.
		return !DeadAllies(_battle.Units()).empty();
	case Cursor_Enemy:
	case Cursor_EnemyAll:
		ShowEnemyTargets(sender);
		break;
	}
	return true;
}

void TargetPicker::ShowAllyTargets(BattleUnit& sender)
{
	for (const BattleUnit* ally : LivingUnits(_battle.Units(), true))
	{
		// Cursor_AllyOther leaves out the sender, Cursor_Self everybody else. An empty _ranked
		// sets no limit; otherwise the ally must be in it as well.
		if (_cursorType == (ally == &sender ? Cursor_AllyOther : Cursor_Self) || (!_ranked.empty() && !IsRanked(*ally)))
			continue;
		if (_cursorType != Cursor_Ally || _marked.empty())
			Mark(*ally);
	}
}

void TargetPicker::ChooseEnemyMarker()
{
	const UnitList enemies = LivingUnits(_battle.Units(), false);
	const auto marked = std::ranges::find(enemies, _enemyMarkerID, &BattleUnit::BattleUnitID);
	// The dead are not in this list, so a marker on one of them moves on. If the marked enemy A
	// turns stealthy while B is visible, B gets it; if all are stealthy, the first in the list
	// does.
	if (enemies.empty() || (marked != enemies.end() && !IsStealthed(*marked)))
		return;
	const auto visible = std::ranges::find_if_not(enemies, IsStealthed);
	_enemyMarkerID = (visible != enemies.end() ? *visible : enemies.front())->BattleUnitID;
}

void TargetPicker::ShowEnemyTargets(BattleUnit& sender)
{
	if (_cursorType == Cursor_Enemy && _ranked.empty())
		ChooseEnemyMarker();
	for (const BattleUnit* enemy : LivingUnits(_battle.Units(), false))
	{
		enemy->VisibleCursor(true, CursorKind(sender.GetFighter(), enemy->GetFighter()));
		// Every living enemy shows a cursor, but only the targets get a mark. A ranking overrules
		// both the remembered marker and Cursor_EnemyAll: if it holds units 3 and 5, those two
		// alone are marked.
		if (_ranked.empty() ? _cursorType == Cursor_EnemyAll || enemy->BattleUnitID == _enemyMarkerID : IsRanked(*enemy))
			Mark(*enemy);
	}
}

void TargetPicker::ShowDeadTargets()
{
	for (BattleUnit* fallen : DeadAllies(_battle.Units()))
	{
		// A body needs its collider for a ray to hit it, and the mark for Raycast to accept it
		// while it counts as dead.
		fallen->Reborn();
		fallen->EnableCollider(true);
		Mark(*fallen);
	}
}

void TargetPicker::Mark(const BattleUnit& unit)
{
	_marked.push_back(unit.BattleUnitID);
	unit.Widgets().VisibleMarker(true);
}

bool TargetPicker::IsMarked(const BattleUnit& unit) const { return std::ranges::count(_marked, unit.BattleUnitID) > 0; }

bool TargetPicker::IsRanked(const BattleUnit& unit) const { return std::ranges::count(_ranked, unit.BattleUnitID) > 0; }

void TargetPicker::SetEnemyMarkerByUnit(BattleUnit& unit)
{
	// An ally takes the marker without replacing the remembered enemy. A selected action stays
	// selected, so pressing its button again commits this unit.
	if (!unit.IsPlayer())
		_enemyMarkerID = unit.BattleUnitID;
	HideAllActionMarker();
	Mark(unit);
	_acceptsTaps = false;
}

// Taps --------------------------------------------------------------------------------------------------------------------

BattleUnit* TargetPicker::Raycast(const Vec2& pixel, LayerMask layers) const
{
	const ViewRay ray = _battle.View().Rig().kMainCamera->RayThroughScreen(pixel);
	// A dead unit without a mark is passed over, so that a body doesn't block the living one
	// behind it.
	for (const RayHit& hit : _battle.GetWorld().Get<Physics>().CastAll({ ray.origin, ray.direction }, layers))
		if (BattleUnit* unit = hit.Hit().Find<BattleUnit>(); unit != nullptr && (!unit->IsDead() || IsMarked(*unit)))
			return unit;
	return nullptr;
}

BattleUnit* TargetPicker::FindByMarker(const Vec2& pixel) const
{
	for (const int64_t id : _marked)
		if (BattleUnit* unit = _battle.Units().GetActiveUnit(id); unit != nullptr && unit->Widgets().IsInMarker(pixel))
			return unit;
	return nullptr;
}

bool TargetPicker::PicksAlly() const { return _acceptsTaps && _cursorType >= Cursor_Self && _cursorType <= Cursor_AllyDead; }

void TargetPicker::OnTap(const Vec2& pixel)
{
	const UIEvents& events = _battle.GetWorld().Get<UIEvents>();
	const FManager* screens = FManager::Find();
	if (events.IsOverUI(pixel) || events.IsBlocked() || (screens && screens->IsActiveUI(eScreen::SkillDetailPopup)))
		return;
	BattleUnit* tapped =
		Raycast(pixel, PicksAlly() ? MaskOf(eLayer::Player, eLayer::TargetPlayer) : MaskOf(eLayer::Enemy, eLayer::TargetEnemy));
	if (tapped == nullptr && _acceptsTaps)
		tapped = FindByMarker(pixel);
	// Outside the picking a tap matters only in automatic play, where it sets or clears the focus.
	if (tapped == nullptr || (!_acceptsTaps && _battle.AutoType() == eBattleAutoType::NONE))
		return;
	SoundManager::Instance().PlayUISnd(kAimSound);
	if (_acceptsTaps)
		PickUnit(*tapped);
	else
		SetAutoPickUnit(tapped);
}

void TargetPicker::PickUnit(BattleUnit& tapped)
{
	// With Cursor_Enemy and the marker on A, a tap on B moves it to B and the next tap on B
	// commits. With a ranking the marks don't move, and a tap on an unmarked unit is ignored.
	if (IsMarked(tapped))
		return Commit(&tapped);
	if (!_ranked.empty())
		return;
	// A stealthy enemy fails this test and returns in the next one, so the marker stays where it
	// was. The types whose targets are fixed return there too.
	if (_cursorType == Cursor_Enemy && !IsStealthed(&tapped))
		_enemyMarkerID = tapped.BattleUnitID;
	else if (_cursorType != Cursor_Ally)
		return;
	HideAllActionMarker();
	Mark(tapped);
}

bool TargetPicker::OnTapCard(BattleUnit& ally)
{
	// Cursor_Ally takes any living ally, since the tap may move the mark; the other types take
	// only marked ones, which lets in a fallen ally raised by ShowDeadTargets.
	if (!PicksAlly() || !ally.IsPlayer() || (_cursorType == Cursor_Ally ? ally.IsDead() : !IsMarked(ally)))
		return false;
	SoundManager::Instance().PlayUISnd(kAimSound);
	PickUnit(ally);
	return true;
}

void TargetPicker::SetPickUnit(BattleUnit& unit)
{
	// Commits at once, even a unit that has no mark yet; with no action selected nothing happens.
	if (_uiBattleAction != eBattleAction::NONE)
		Commit(&unit);
}

void TargetPicker::Commit(BattleUnit* target)
{
	// Read first, because PickUpSelectEnded sets it back to NONE.
	const eBattleAction action = _uiBattleAction;
	PickUpSelectEnded();
	_battle.EVENT_QuestAction(action, *_battle.CurrentUnit(), target);
}

// Resets ------------------------------------------------------------------------------------------------------------------

void TargetPicker::PickUpSelectEnded()
{
	_acceptsTaps = false;
	HideAllActionCursor();
	BattleHud::Tell(&BattleHud::OnVisibleActionBtnList, false, nullptr);
	// This may be called with nothing selected, as HandOver does on automatic turns; the view and
	// the fallen are then left alone.
	if (std::exchange(_uiBattleAction, eBattleAction::NONE) == eBattleAction::NONE)
		return;
	ReturnDeadUnit();
	_battle.View().Rig().TempViewType = eDravixViewType::NONE;
	_battle.View().SetCamEffect();
}

void TargetPicker::HideAllActionMarker()
{
	_marked.clear();
	for (const BattleUnit* unit : _battle.Units().ActiveUnitList())
		unit->Widgets().VisibleMarker(false);
}

void TargetPicker::HideAllActionCursor()
{
	for (const BattleUnit* unit : _battle.Units().ActiveUnitList())
		unit->VisibleCursor(false);
	HideAllActionMarker();
}

void TargetPicker::ReturnDeadUnit() const
{
	for (BattleUnit* fallen : DeadAllies(_battle.Units()))
	{
		fallen->EnableCollider(false);
		if (!fallen->IsDissolveEff())
			fallen->SetActive(false);
	}
}

// The focus target --------------------------------------------------------------------------------------------------------

BattleUnit* TargetPicker::FocusTarget() const
{
	auto* unit = static_cast<BattleUnit*>(_autoPickUnit.Get());
	return unit != nullptr && !unit->IsDead() ? unit : nullptr;
}

void TargetPicker::SetAutoPickUnit(BattleUnit* unit)
{
	if (unit == _autoPickUnit.Get())
		unit = nullptr;
	// Stored before the marker is told: UpdatePickUnit runs OnFrame, which may call back with
	// null, and that null must be the last value written.
	_autoPickUnit = unit;
	if (_autoPickObj && unit != nullptr)
		_autoPickObj->UpdatePickUnit(*unit);
	else if (_autoPickObj)
		_autoPickObj->HidePickUnit();
}

void AutoPickUnit::UpdatePickUnit(BattleUnit& parent)
{
	_parent = parent;
	Owner().SetActive(true);
	for (Tween* tween : Owner().FindAllInTree<Tween>())
		tween->Restart();
	// Places the marker now, so that it doesn't appear for a moment where it last stood. OnFrame
	// reads _parent, which must be set by then.
	OnFrame();
}

void AutoPickUnit::HidePickUnit()
{
	_parent = nullptr;
	Owner().SetActive(false);
}

void AutoPickUnit::OnFrame()
{
	BattleManager& battle = BattleManager::Instance();
	const auto* parent = static_cast<BattleUnit*>(_parent.Get());
	// Goes through the picker instead of HidePickUnit, so that the stored focus is cleared
	// together with the marker.
	if (parent == nullptr || parent->IsDead() || battle.AutoType() == eBattleAutoType::NONE || battle.IsGameEnded())
		return battle.Picker().SetAutoPickUnit(nullptr);
	Owner().SetPosition(parent->Position() + kUp * GameInfo::Instance().BattleConfig.Battle_AutoPick_Height);
}
