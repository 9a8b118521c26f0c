/*
 * Turns a unit's HP, shield and speed into fills, percentages and skill buttons for the allies'
 * bars and the two kinds of boss bar. Init ties a bar to its unit, and SetSprHp then brings it up
 * to date, doing nothing when there is no owner. UIHpBarBoss first chooses which value out of
 * which whole to show and leaves the drawing to ShowValue. The ally and boss bars compare the fill
 * before and after an update to tell a hit from a heal.
 */
#include "game/ui/battle/hud/HudHpBars.h"

#include "game/base/Formats.h"
#include "game/battle/scene/flow/BattleManager.h"
#include "game/battle/scene/units/BattleUnit.h"
#include "game/rules/Pictures.h"
#include "game/ui/common/skills/ToolTips.h"
#include "game/ui/common/skills/UIActionBtnUnit.h"
#include "game/ui/common/widgets/Fill.h"

/// In whole numbers: as floats, 800 of 1000 would round up to 81.
static int PercentUp(int64_t value, int64_t whole)
{
	// Adding whole - 1 rounds up: 1 of 1000 gives 1099 / 1000, so 1, while 800 gives 80999 / 1000,
	// so 80. The product needs 64 bits, as an int overflows from about 21 million HP on.
	return static_cast<int>((value * 100 + whole - 1) / std::max<int64_t>(whole, 1));
}

int GetHpPercent(int value, int whole)
{
	const int percent = PercentUp(std::max(value, 0), whole);
	// 999 of 1000 rounds up to 100 and is held at 99. There is no upper limit otherwise: 1200 of
	// 1000 gives 120.
	return value < whole ? std::min(percent, 99) : percent;
}

std::string GetHpPercentText(int value, int whole, const BuffInfo* shield)
{
	const std::string percent = ToCount(GetHpPercent(value, whole));
	// The shield is a share of the same whole, so 250 on 1000 HP reads 25. This text goes before
	// the one for the dead, so callers pass null for a unit whose shield no longer counts.
	if (shield != nullptr)
		return Text("Game_Hud_TxtShield", percent, ToCount(PercentUp(TruncateToInt(shield->buffValue), whole)));
	return Text(value < 1 ? "Game_Hud_TxtDeadHP" : "Game_Hud_TxtHP", percent);
}

static const BuffInfo* ShieldOf(const BattleUnit& unit) { return unit.shown.BuffMgr.GetBuff(eBuffType::Shield); }

// Allies ------------------------------------------------------------------------------------------------------------------

void UIAllyHpBar::Init(BattleUnit& parent, bool isEnemy)
{
	kTurnObj->SetActive(false);
	kUnitIconTex->SetTexture(LoadTexture(GetBattleUnitIcon(parent.GetFighter())));
	kDimdTex->SetTexture(kUnitIconTex->GetTexture());
	UIHpBar::Init(parent, isEnemy);
}

// Goes by the unit's HP and not by the argument.
void UIAllyHpBar::SetSprHp(bool /*deadHP*/)
{
	const BattleUnit* unit = OwnerUnit();
	if (unit == nullptr)
		return;
	const bool isDown = unit->GetHP() < 1;
	const BuffInfo* shield = isDown ? nullptr : ShieldOf(*unit);
	kHpNumLabel->SetText(GetHpPercentText(unit->GetHP(), unit->GetMaxHp(), shield));
	SetUnitIconDimd(isDown);
	kBuffIconListRoot->SetActive(!isDown);

	// Read before ShowStatus changes the fill, or the drop below could not be seen.
	const float oldFill = _targetHpTex->FillAmount();
	StopUnderHPAnim(); // so that the trail goes on from where it is
	ShowStatus(unit->shown, isDown);
	// While a shield is up the portrait doesn't flash, even if the fill shrinks.
	if (shield == nullptr && _targetHpTex->FillAmount() < oldFill)
		RestartTweens(kUnitIconTex->Owner());
}

void UIAllyHpBar::OnClick_Card()
{
	if (BattleUnit* unit = OwnerUnit())
		Notify(_callback, *unit);
}

// Bosses ------------------------------------------------------------------------------------------------------------------

void BossBarBase::UpdateSkillBtn() const
{
	// The owner isn't tested here, so callers must have done it.
	const BattleUnit& boss = *OwnerUnit();
	const size_t skills = boss.GetFighter().SkillParList.size();
	// Counts from 1 at the end, so that the unsigned subtractions can't go below 0. With 4 buttons
	// and 3 skills, button 3 gets skill 2, button 1 gets skill 0 and button 0 is hidden; with 2
	// buttons, skill 0 has none.
	for (size_t fromEnd = 1; fromEnd <= kActionBtnUnitList.size(); fromEnd++)
	{
		UIActionBtnUnit& button = *kActionBtnUnitList[kActionBtnUnitList.size() - fromEnd];
		SetActive(&button, fromEnd <= skills);
		if (fromEnd <= skills)
			InitSkillButton(button, boss, skills - fromEnd);
	}
}

void UIHpBarBoss::Init(BattleUnit& parent, bool /*isEnemy*/)
{
	Bind(parent);
	kBossNameLabel->SetText(GetFighterName(parent.GetFighter()));
	SetLevel(parent.GetFighter().Level);
	InitUnderHPAmount();
	// ShowValue compares with the old fill, so a new boss starts from a full bar and not from what
	// the last one left.
	kTexHp->SetFillAmount(1);
	SetSprHp(false);
	UpdateBuffDebuff();
	kWeakDebuffObj->SetActive(!parent.GetFighter().WeakBuffList.empty());
	// Has to follow SetSprHp: a boss that starts below full HP counts as hit there, which switches
	// the hit effect on.
	Hide(kHitEffObj, kWeakDebuffToolTip);
}

void UIHpBarBoss::SetSprHp(bool deadHp)
{
	const BattleUnit* boss = OwnerUnit();
	if (boss == nullptr)
		return;
	BattleManager& battle = BattleManager::Instance();
	// Storing the level in _raidLevel makes this run once for each change.
	if (boss->shown.raidLevel != _raidLevel) // it has risen again with full HP
	{
		InitUnderHPAmount();
		SetLevel(_raidLevel = boss->shown.raidLevel);
	}
	const auto& ranks = GameInfo::Instance().GameTable->TacticsRewards;
	// With a best score of 1000 and 400 damage dealt, the bar shows 600 of 1000, whatever deadHp
	// says. Other bosses show their own HP, at least 1 until they are dead; deadHp empties the bar
	// at once except for a TacticsRaidBoss.
	if (boss->UnitType == eBattleUnitType::RaidBoss && !ranks.empty()) // what is left up to the best rank
	{
		const int whole = ranks[ranks.size() - 1].RankScore;
		ShowValue(whole - battle.Playback().RaidTotalDamage(), whole, ShieldOf(*boss));
	}
	else if (deadHp && boss->UnitType != eBattleUnitType::TacticsRaidBoss)
		ShowValue(0, boss->GetMaxHp(), nullptr);
	else
		ShowValue(std::max(boss->GetHP(), boss->IsDead() ? 0 : 1), boss->GetMaxHp(), ShieldOf(*boss));

	kTexSpd->SetFillAmount(SpeedFill(boss->shown));
	UpdateSkillBtn();
	kWeakDebuffLabel->SetText(ToCount(TruncateToInt(boss->shown.weakPoint)));
	if (battle.BattleType() == eBattleType::QUEST_TACTICS_ANALYSIS)
		SetTacticsRaidLevel(std::min(boss->shown.raidLevel, battle.Model().Field().TacticsRaidLevel));
}

void UIHpBarBoss::ShowValue(int value, int whole, const BuffInfo* shield)
{
	const auto left = static_cast<float>(std::max(value, 0));
	const auto total = static_cast<float>(std::max(whole, 1));
	const float oldFill = kTexHp->FillAmount();
	// Gets the value before it is limited to 0, which GetHpPercent does for itself.
	kHPPercentLabel->SetText(GetHpPercentText(value, whole, shield));
	ShowShield(kTexShield, *kTexHp, left, total, shield);
	kTexHp->SetFillAmount(HpFill(left, total));
	if (kTexHp->FillAmount() < oldFill)
	{
		// Puts the effect at the new end of the fill: on a bar 400 wide filled to 0.6, it lies 240
		// to the right of the bar's position.
		kHitEffObj->SetLocalPosition(kTexHp->Owner().LocalPosition() + Vec3(kTexHp->FillAmount() * kTexHp->Size().x, 0, 0));
		kHitEffObj->SetActive(true);
		RestartTweens(*kHitEffObj);
	}
	PlayUnderHPAnim(kTexHp->FillAmount());
}

void UIHpBarBoss::SetTacticsRaidLevel(int level)
{
	const std::string sprite = Format("ico_Rank{0}_S", std::max(level, 1));
	// The sprite on display serves as the memory of the last level, so the test must come before
	// SetSprite. Updates that leave the level alone don't replay the clip.
	if (level > 1 && sprite != kTacticsRaidLevelSpr->SpriteName())
		kTacticsRaidLevelSpr->Owner().Find<ClipPlayer>()->Play("IN_TacticalRank");
	kTacticsRaidLevelSpr->SetSprite(sprite);
}

void UIHpBarBoss::SetLevel(int level) { kBossLevelLabel->SetText(ToCount(level)); }

void UIHpBarBoss::SetTacticsTurn(int curTurn, int maxTurn)
{
	// Turn 3 of 10 shows 7; a maximum of 0 means no limit to count down.
	kTacticsTurnLabel->SetText(maxTurn > 0 ? ToCount(maxTurn - curTurn) : "-");
}

void UIHpBarBoss::OnClick_WeakDebuff()
{
	if (const BattleUnit* boss = OwnerUnit())
		kWeakDebuffToolTip->Show(boss->ShownFighter());
}

void UIHpBarRaidBoss::Init(BattleUnit& parent, bool /*isEnemy*/)
{
	Bind(parent);
	// This sprite may be missing from the template.
	if (kAttriSpr)
		kAttriSpr->SetSprite(
			"Schoolboss_" + GetUnitAttributeTypeSprName(static_cast<int>(parent.GetFighter().UnitAttributeType)));
	// SetSprHp doesn't refresh the level, so a later change needs its own call of SetLevel.
	SetLevel(parent.shown.raidLevel);
	SetSprHp(false);
	UpdateBuffDebuff();
}

void UIHpBarRaidBoss::SetSprHp(bool deadHp)
{
	const BattleUnit* boss = OwnerUnit();
	if (boss == nullptr)
		return;
	const BuffInfo* shield = deadHp ? nullptr : ShieldOf(*boss);
	const float hp = deadHp ? 0 : static_cast<float>(std::max(boss->GetHP(), 0));
	const auto maxHp = static_cast<float>(std::max(boss->GetMaxHp(), 1));
	ShowShield(kTexShield, *kTexHp, hp, maxHp, shield);
	// Here the shield widens the whole, unlike in UIHpBarBoss: 600 HP of 800 with a shield of 200
	// is measured against 1000.
	kTexHp->SetFillAmount(HpFill(hp, maxHp + (shield ? shield->buffValue : 0)));
	kTexSpd->SetFillAmount(SpeedFill(boss->shown));
	UpdateSkillBtn();
}

void UIHpBarRaidBoss::SetLevel(int level) { kRaidBossLvLabel->SetText(ToCount(level)); }
