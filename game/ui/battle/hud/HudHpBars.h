/// The HP bars that stand in the HUD's layout: one for each ally, and the boss's.
#pragma once

#include "engine/animation/ClipPlayer.h"
#include "engine/widget/Label.h"
#include "engine/widget/WidgetTweens.h"
#include "game/battle/scene/widgets/UIHpBar.h"
#include "game/ui/battle/hud/HudParts.h"
#include "game/ui/common/skills/ToolTips.h"
#include "game/ui/common/skills/UIActionBtnUnit.h"

/// Rounded up, so that the living never read 0; 100 only when nothing is missing.
int GetHpPercent(int value, int whole);
/// "80% (+25%)". `shield` may be null.
std::string GetHpPercentText(int value, int whole, const BuffInfo* shield);

/// Template: Battle/Hud/AllyBar.
class UIAllyHpBar : public UIHpBar
{
	FIELDS(UIAllyHpBar, kTurnObj, kUnitIconTex, kDimdTex, kHpNumLabel, kBuffIconListRoot)
	OPERATIONS(UIAllyHpBar, OnClick_Card)

public:
	/// Gets the taps on it.
	void SetCallback(std::function<void(BattleUnit&)> callback) { _callback = std::move(callback); }
	void Init(BattleUnit& parent, bool isEnemy) override;
	void SetSprHp(bool deadHP) override;
	void VisibleTurnRoot(std::optional<eBattleTurnOrder> turnOrder) override
	{
		kTurnObj->SetActive(turnOrder == eBattleTurnOrder::NOW);
	}
	void SetUnitIconDimd(bool isDimmed) { kDimdTex->Owner().SetActive(isDimmed); }

protected:
	bool IsFloating() const override { return false; }

private:
	void OnClick_Card();

	Object *kTurnObj = nullptr, *kBuffIconListRoot = nullptr;
	Picture* kUnitIconTex = nullptr; // with the TweenColor of a hit
	Picture* kDimdTex = nullptr;
	Label* kHpNumLabel = nullptr;
	std::function<void(BattleUnit&)> _callback;
};

/// What both boss bars share: fills of their own, and the boss's skills.
class BossBarBase : public UIHpBar
{
	FIELDS(BossBarBase, kTexHp, kTexSpd, kTexShield, kActionBtnUnitList)

public:
	void VisibleTurnRoot(std::optional<eBattleTurnOrder> /*turnOrder*/) override {}

protected:
	bool IsFloating() const override { return false; }
	/// The last buttons show the last skills.
	void UpdateSkillBtn() const;

	ImageWidget *kTexHp = nullptr, *kTexSpd = nullptr, *kTexShield = nullptr;
	std::vector<UIActionBtnUnit*> kActionBtnUnitList;
};

/// Template: Battle/Hud/BossBar.
class UIHpBarBoss : public BossBarBase
{
	FIELDS(UIHpBarBoss, kBossNameLabel, kHPPercentLabel, kBossLevelObj, kBossLevelLabel, kTacticsObj, kTacticsTurnLabel,
		kTacticsRaidLevelSpr, kWeakDebuffObj, kWeakDebuffLabel, kWeakDebuffToolTip, kHitEffObj)
	OPERATIONS(UIHpBarBoss, OnClick_WeakDebuff)

public:
	void Init(BattleUnit& parent, bool isEnemy) override;
	void SetSprHp(bool deadHp) override;
	void SetLevel(int level);
	void SetLevelObj(bool enable) { kBossLevelObj->SetActive(enable); }
	void SetTacticsObj(bool enable) { kTacticsObj->SetActive(enable); }
	void SetTacticsTurn(int curTurn, int maxTurn);

private:
	void ShowValue(int value, int whole, const BuffInfo* shield);
	void SetTacticsRaidLevel(int level);
	void OnClick_WeakDebuff();

	Label *kBossNameLabel = nullptr, *kHPPercentLabel = nullptr, *kBossLevelLabel = nullptr;
	Label *kTacticsTurnLabel = nullptr, *kWeakDebuffLabel = nullptr;
	Object *kBossLevelObj = nullptr, *kTacticsObj = nullptr, *kWeakDebuffObj = nullptr, *kHitEffObj = nullptr;
	Sprite* kTacticsRaidLevelSpr = nullptr; // with the ClipPlayer of a rise
	UIWeakDebuffToolTipUnit* kWeakDebuffToolTip = nullptr;
	int _raidLevel = 0;
};

/// A smaller bar with a level, and without texts or trail. Template: Battle/Hud/RaidBossBar.
class UIHpBarRaidBoss : public BossBarBase
{
	FIELDS(UIHpBarRaidBoss, kRaidBossLvLabel)

public:
	void Init(BattleUnit& parent, bool isEnemy) override;
	void SetSprHp(bool deadHp) override;
	void SetLevel(int level);

private:
	Label* kRaidBossLvLabel = nullptr;
};
