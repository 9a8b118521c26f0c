/*
 * Draws the pause screen from the battle's units and a small selection: the side, the index on it
 * and the skill. Opening pauses the battle, sorts the units into two lists and picks the first
 * ally; Renewal redraws the panels from the selected unit. The handlers change the selection first
 * and redraw after it. The figure loads on its own in a coroutine kept in a slot, and closing
 * cancels that before it destroys the figure.
 */
#include "game/ui/battle/pause/UIGamePausePopup.h"

#include "game/base/Formats.h"
#include "game/battle/scene/flow/BattleManager.h"
#include "game/battle/scene/units/BattleUnit.h"
#include "game/battle/scene/widgets/UIBuffIcon.h"
#include "game/characters/rendering/FaceShading.h"
#include "game/rules/BattlePlan.h"
#include "game/rules/BattleRules.h"
#include "game/rules/Pictures.h"
#include "game/rules/StageNames.h"
#include "game/rules/Stages.h"
#include "game/ui/battle/hud/HudParts.h"
#include "game/ui/common/skills/UIPauseUnitInfo.h"
#include "game/ui/common/widgets/Fill.h"

static constexpr float kPausedScale = 0.8f;
static constexpr float kSkillCell = 84;
static constexpr float kSkillRowWidth = 528;

void UIBuffEffectInfoSlot::UpdateSlot(const BuffInfo& buff)
{
	const std::string name = EnumText(buff.buffType);
	const float value = std::abs(buff.buffValue);
	ShowTexture(kBuffTexIcon, GetBuffIconTexture(buff.buffType));
	kBuffNameLabel->SetText(Text(name));
	// Turns at or above kEndlessBuffTurns stand for a buff without an end and get a fixed text
	// instead of a count.
	kBuffTurnLabel->SetText(buff.buffTurn >= kEndlessBuffTurns ? Text("BuffTurn_9999") : Text("Buff_Turn", buff.buffTurn));
	const std::string key = name + "_DescVal";
	// The sign is dropped above, so the text shows a size only: -12.7 gives 12 for a shield type
	// or a floored type, and 12.7 for the others.
	kBuffDescLabel->SetText(IsShieldTypeBuff(buff.buffType)
			? Text(key, ToCount(TruncateToInt(value)))
			: Text(key, IsDescValFloorTypeBuff(buff.buffType) ? std::floor(value) : value));
}

void UIGamePausePopup::OnAwake()
{
	// The lists keep callbacks that read Page() and the selection whenever they are called, so a
	// change of side or unit needs a refresh but no new connection.
	kUnitList->Connect([this] { return Page().size(); },
		[this](UIPauseUnitInfo& row, int i) {
			row.UpdateSlot(i, Page()[static_cast<size_t>(i)]->ShownFighter(), _selectUnitIdx,
				[this](int index) { OnCallBack_ClickUnitSlot(index); });
		});
	// SelectedUnit indexes the page, so an empty page has to be caught here and counts as no
	// buffs.
	kBuffInfoListInstance->Connect([this] { return Page().empty() ? 0 : SelectedUnit().shown.BuffMgr.BuffList().size(); },
		[this](UIBuffEffectInfoSlot& row, int i) {
			row.UpdateSlot(SelectedUnit().shown.BuffMgr.BuffList()[static_cast<size_t>(i)]);
		});
	kUnitTypeToggle->EventCallBack = [this](int side, SelectEvent cause) { return OnCallBack_ChangeUnitTypeToggle(side, cause); };
	kSkillBuffTab->EventCallBack = [this](int tab, SelectEvent cause) { return OnCallBack_SkillBuffTabSelect(tab, cause); };
	for (UIActionBtnUnit* button : kUnitSkillSlotList)
		button->SetPausePanelCallback([this](const BattleUnitSkillParameter& skill) { OnCallback_ClickActionBtn(skill); });
}

void UIGamePausePopup::InitComponent()
{
	BattleManager& battle = BattleManager::Instance();
	battle.SetPause(true);

	UnitList units = battle.Units().ActiveUnitList();
	// Sorting before the split gives both lists the order by place, as push_back keeps it.
	SortByPlace(units);
	_activeAllyUnitList.clear();
	_activeEnemyUnitList.clear();
	for (BattleUnit* unit : units)
		(unit->IsPlayer() ? _activeAllyUnitList : _activeEnemyUnitList).push_back(unit);
	if (_activeAllyUnitList.empty()) // between two rounds
		_activeAllyUnitList = battle.Units().AllyUnitList();

	// Page() follows this flag, so it is reset before ChangeCharacter(0) picks a unit from it.
	_showsEnemies = false;
	SetActive(kUnitTypeToggle, !_activeEnemyUnitList.empty());
	ShowStarGoal(battle.Stage());
	kUnitTypeToggle->SetTab(0);
	kSkillBuffTab->SetTab(Skill);
	kWeakDebuffToolTip->SetActive(false);
	LobbyUnitManager::Instance().Init(*kLobbyUnit);
	// Starts loading the figure, so the manager has to be initialised with kLobbyUnit first.
	ChangeCharacter(0);
	kUnitList->RefreshAllItem();
}

void UIGamePausePopup::ShowStarGoal(const StageRow* stage)
{
	const GameInfo& info = GameInfo::Instance();
	// A null stage gives no goals, so the check on goals below also guards the use of *stage.
	const std::vector<std::string> goals = stage ? GetStarGoals(info, *stage) : std::vector<std::string>();
	kStarGoal->SetActive(!goals.empty());
	if (!goals.empty())
		kStarGoal->UpdateSlot(IsStageSkip(info, *stage), goals.back());
}

void UIGamePausePopup::CloseUI()
{
	BattleManager::Instance().SetPause(false);
	// The loading may still be waiting; it is stopped first, or it could go on with a figure that
	// has been destroyed.
	_figure.Cancel();
	LobbyUnitManager::Instance().DestroyUnit(*kLobbyUnit);
	FComponent::CloseUI();
}

void UIGamePausePopup::ChangeCharacter(int index)
{
	_selectUnitIdx = index;
	if (Page().empty())
		return;
	const Fighter& unit = SelectedUnit().GetFighter();
	_selectAction = unit.SkillParList.empty() ? eBattleAction::NONE : unit.SkillParList.front().ActionType;
	_figure.Start(ShowFigure(unit));
}

Task UIGamePausePopup::ShowFigure(const Fighter& unit)
{
	LobbyUnitManager& stage = LobbyUnitManager::Instance();
	// The fighter comes by reference, and this coroutine reads it only before the wait; after it
	// the code works with the manager's unit alone.
	const TaskHandle loading = unit.IsBoss
		? stage.InitBossUnit(*kLobbyUnit, *unit.BossTableData, { .light = LightStatus::Book })
		: stage.InitLobbyUnit(*kLobbyUnit, *unit.UnitTableData, { .weaponTID = unit.WeaponTID, .light = LightStatus::Book });
	co_await loading;
	if (const LobbyUnit* figure = stage.Unit())
	{
		for (Mover* mover : figure->Owner().FindAllInTree<Mover>(true))
			mover->ignoresTimeScale = true;
		if (auto* hairShadow = figure->Owner().Find<RenderFrontHairShadowMaskFeature>())
			hairShadow->SetEnabled(false); // a battle has not prepared for it, and the screen would open later
		figure->VisibleShadow(false);
	}
}

// Drawing -----------------------------------------------------------------------------------------------------------------

void UIGamePausePopup::Renewal()
{
	const BattleManager& battle = BattleManager::Instance();
	kStageIntoBtn->SetActive(battle.Stage() && battle.BattleType() == eBattleType::QUEST_ARENA_TOWER &&
		!GetStageLimitCheckDic(*battle.Stage()).empty());
	kAllyBGObj->SetActive(!_showsEnemies);
	kEnemyBGObj->SetActive(_showsEnemies);
	kUnitList->RefreshNotMoveAllItem();
	if (Page().empty())
		return;
	SetUnitInfoUI(SelectedUnit());
	SetSkillUI(SelectedUnit());
	SetBuffUI(SelectedUnit());
	SetHpBar(SelectedUnit());
}

void UIGamePausePopup::SetUnitInfoUI(const BattleUnit& figure) const
{
	const Fighter& unit = figure.GetFighter();
	kNameLabel->SetText(GetFighterName(unit));
	kRareUnit->UpdateSlot(unit.Grade, unit.Evol, false);
	ShowRarity(
		*kRareSpr, *kRareLabel, unit.IsBoss ? eRarityType::Rarity_Boss : static_cast<eRarityType>(unit.UnitTableData->Rarity));
	kAttriSpr->SetSprite(GetUnitAttributeTypeSprName_Slot(static_cast<int>(unit.UnitAttributeType)));
	kDispositionSpr->SetSprite(GetUnitDispositionSprName_Slot(static_cast<int>(unit.UnitDispositionType)));
	kClassSpr->SetSprite(GetUnitClassTypeSprName(unit.UnitClassType));
	kWeakDebuffObj->SetActive(!unit.WeakBuffList.empty());
	kWeakDebuffLabel->SetText(ToCount(TruncateToInt(figure.shown.weakPoint)));
}

void UIGamePausePopup::SetSkillUI(const BattleUnit& unit) const
{
	const auto& skills = unit.GetFighter().SkillParList;
	ShowSkillButtons(kUnitSkillSlotList, &unit);
	for (UIActionBtnUnit* button : kUnitSkillSlotList)
		button->UpdateSlot(_selectAction, kPausedScale);
	// Up to 6 skills keep the full cell of 84, as 6 * 84 = 504 fits into 528; 7 shrink it to about
	// 75.4 and 8 to 66. The lower bound of 1 avoids dividing by zero for a unit without skills.
	kUnitSkillGrid->cell.x = std::min(kSkillCell, kSkillRowWidth / static_cast<float>(std::max<size_t>(skills.size(), 1)));
	kUnitSkillGrid->Reposition();
	kSkillInfo->SetActive(!skills.empty());
	if (!skills.empty())
		kSkillInfo->SetSkill(unit.GetFighter().GetUnitSkillParameter(_selectAction)->SkillData);
}

void UIGamePausePopup::SetBuffUI(const BattleUnit& unit) const
{
	using enum eBuffType;
	const std::vector<BuffInfo>& buffs = unit.shown.BuffMgr.BuffList();
	const auto count = [&](eBuffType first, eBuffType last) {
		// Both ends belong to the range, and it follows the order of eBuffType, so a type added
		// between them is counted too. A buff outside both ranges is listed but not counted.
		return ToCount(
			std::ranges::count_if(buffs, [=](const BuffInfo& buff) { return first <= buff.buffType && buff.buffType <= last; }));
	};
	kBuffNoneObj->SetActive(buffs.empty());
	Refresh(*kBuffInfoListInstance);
	kBuffCntLabel->SetText(count(HealTurn, BloodBond));
	kDeffCntLabel->SetText(count(Poison, Absorb));
}

void UIGamePausePopup::SetHpBar(const BattleUnit& unit) const
{
	const BuffInfo* shield = unit.shown.BuffMgr.GetBuff(eBuffType::Shield);
	// Both halves of the label use this, so the unit's state picks one wording for current and
	// maximum HP; a dead unit has the dead text in both, even with a shield.
	const auto write = [&](int hp) {
		if (unit.GetHP() < 1)
			return Text("Game_TxtDeadHP", ToCount(hp));
		return shield ? Text("Game_TxtHPShield", ToCount(hp), ToCount(TruncateToInt(shield->buffValue)))
					  : Text("Game_TxtHP", ToCount(hp));
	};
	kHpBar->SetUnitHp(unit);
	kHpLabel->SetText(write(std::max(unit.GetHP(), 0)) + " / " + write(unit.GetMaxHp()));
}
