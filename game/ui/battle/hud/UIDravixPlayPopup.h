/// The battle HUD. The flow drives it through BattleHud, the figures find their widgets' places through WidgetHost, and the
/// player's taps go back to BattleManager. It opens before the battle loads and stays until the scene ends.
#pragma once

#include "engine/widget/Button.h"
#include "engine/widget/Grid.h"
#include "engine/widget/Slider.h"
#include "game/battle/scene/flow/BattleHud.h"
#include "game/battle/scene/widgets/Cursors.h"
#include "game/battle/scene/widgets/WidgetHost.h"
#include "game/screens/FComponent.h"
#include "game/ui/battle/hud/DravixScreenEffect.h"
#include "game/ui/battle/hud/HudHpBars.h"
#include "game/ui/battle/hud/HudParts.h"
#include "game/ui/battle/hud/HudUnits.h"
#include "game/ui/common/skills/UIActionBtnUnit.h"

/// The turns that are left, red in the last fifth.
std::string GetTurnLimitText(int turn, int maxTurn);

// Two interfaces share one object: BattleHud takes orders about what to show, and WidgetHost lends
// out places and bars. Both are installed in OnAwake and withdrawn in OnTeardown, so callers
// should reach the screen through them only between the two.
class UIDravixPlayPopup : public FComponent, public BattleHud, public WidgetHost
{
	// Each widget pointer declared below is named in this list too. No method of the class assigns
	// them, and OnAwake already uses some without a check, so they must be filled before it runs.
	// A new widget needs both its field and its name here.
	FIELDS(UIDravixPlayPopup, kHUDHpBarRoot, kCursorRoot, kMarkerRoot, kTextRoot, kRoundInfoRootObj, kBattleTimeLb, kWaveLb,
		kTurnRoot, kLimitTurnLabel, kTopBtnRootObj, kAutoBtn, kAutoEffectList, kBattleSpeedSpr, kCamEffectOnObj,
		kBattleCutSceneSpr, kPlayBtnDescUnit, kActionBtnRoot, kActionBtnGrid, kActionBtnUnitList, kRelationSkillBtnUnit,
		kAllyHpGrid, kAllyHpBarList, kBossHpBar, kScreenEffect, kSkillNameUnit, kReplaySprRoot, kReplayCntLb, kReplaySlider,
		kTurnOrder, kTurnOrderList, kAutoTurnActionRoot, kAutoTurnActionLabel, kAutoTurnTypeSpr, kAutoTurnBGSpr,
		kAutoStageBattleRoot, kAutoStageBattleCntLabel, kAutoStageBattleStateLabel, kQARootObj, kCutSceneShield)
	OPERATIONS(UIDravixPlayPopup, OnClick_PauseBtn, OnClick_AutoBtn, OnClick_CamEffectBtn, OnClick_CutSceneSkipFlagBtn,
		OnClick_ElementsBtn, OnClick_InfoBtn, OnClick_BattleSpeedBtn, OnClick_AutoStageBattle, OnClick_QABuild_ShowStatBtn,
		OnClick_QABuild_NextTurnBtn, OnClick_QABuild_BattleLog)

public:
	/// The back key pauses, also during a cut-scene.
	void CloseUI() override;
	// After the battle's end it holds the exit clip at its last key instead of running the base
	// behaviour.
	void ReEnable() override;

	// For the tutorial
	DravixScreenEffect& ScreenEffect() const { return *kScreenEffect; }
	// Goes through the same checks as a real tap, so it selects nothing while the buttons are
	// hidden or the gauge is too low.
	void OnCallback_ClickRelationSkillBtn();
	/// Selects the action and marks its targets. One that has none gives way to the first skill.
	void SetActionBtn(eBattleAction action);
	/// Nothing for an empty name.
	void ShowFaceSkillEffect(std::string_view fileName);

	// WidgetHost
	Object& HpBarRoot() override { return *kHUDHpBarRoot; }
	Object& CursorRoot() override { return *kCursorRoot; }
	Object& MarkerRoot() override { return *kMarkerRoot; }
	Object& TextRoot() override { return *kTextRoot; }
	// May return null, so the caller has to check; the boss's counterpart returns a reference and
	// can't fail that way.
	UIHpBar* GetAllyHpBar(int posIndex) override;
	UIHpBar& TakeBossHpBar(BattleUnit& boss) override;

	// BattleHud
	void OnBattleInit() override;
	// Switches the root on but never off; calling it again with the other value changes only the
	// texts.
	void SetAutoStageBattle(bool isCancelRegistered) override;
	void SetAutoSprite(eBattleAutoType type) override;
	void SetCamEffectIcon() override;
	void VisibleTopBtns(bool visible) override;
	void VisibleReplayRoot(bool visible) override;
	void SetReplayCnt(int now, int max) override;
	void SetWaveLabel(int now, int max) override;
	// This and the next call return the effect's own float unchanged, so the HUD adds no delay.
	float ShowRoundStartEffect(int round, bool isSingleRound) override
	{
		return kScreenEffect->ShowRoundStartEffect(round, isSingleRound);
	}
	float ShowNextRoundEffect(int effectIndex) override { return kScreenEffect->ShowNextRoundEffect(effectIndex); }
	void ShowBossWarning(const std::string& name) override;
	void HideBossWarning(bool animate) override;
	void StartBattleTimer(bool reset) override;
	void StopBattleTimer() override { _isClockRunning = false; }
	// Seconds of frame time gathered while the clock runs, without the time between a stop and the
	// next start.
	float TimeDelta() const override { return _timeDelta; }
	void SetArenaTowerTurnLimit(int turn, int maxTurn) override;
	void SetTacticsTurn(int turn, int maxTurn) override { kBossHpBar->SetTacticsTurn(turn, maxTurn); }
	// Done only when the toast has closed again, so awaiting it holds up the caller for that long.
	Task ShowTurnLimitWarning(std::string text) override;
	void ShowTurnOrder() override;
	// Animation is left out while the list is hidden, whatever the argument says.
	void UpdateTurnOrder(bool animate) override;
	void HideTurnOrder(bool animate) override;
	void AutoTurnOrderDesc(bool isAuto) override;
	// Opens or closes the player's choice. IsChoosing reads the root that is switched here, so
	// this call also decides whether the relation skill and QA buttons respond.
	void OnVisibleActionBtnList(bool visible, BattleUnit* unit) override;
	void SetRelationSkillBtnUnit(bool visible, float gauge, BattleUnit* owner) override;
	void ShowSkillNameUnit(BattleUnit& unit, eBattleAction action) override;
	void ShowTotalDmg(int addDamage) override;
	void HideTotalDmg() override;
	// Start and end have to alternate; a repeated value is ignored.
	void PlayCutScene(bool isStarting) override;
	Object* ScreenEffectRoot() override { return &kScreenEffect->Owner(); }
	// Can't be undone: nothing in the class clears _hasEnded, so the next battle needs a fresh
	// screen.
	void SetGameEndUI() override;
	Task ShowGameEndAnim(bool isWin) override { return kScreenEffect->ShowGameEndAnim(isWin); }

protected:
	void OnAwake() override;
	void OnFrame() override;
	void OnTeardown() override;

private:
	void OnClick_PauseBtn();
	void OnClick_AutoBtn();
	void OnClick_CamEffectBtn();
	void OnClick_CutSceneSkipFlagBtn();
	void OnClick_ElementsBtn();
	void OnClick_InfoBtn();
	void OnClick_BattleSpeedBtn();
	void OnClick_AutoStageBattle();
	void OnClick_QABuild_ShowStatBtn();
	void OnClick_QABuild_NextTurnBtn();
	void OnClick_QABuild_BattleLog();
	void OnCallback_LongPressRelationSkillBtn();

	// The root's own active flag serves as the state, so there is no second flag to keep in step.
	bool IsChoosing() const { return kActionBtnRoot->IsActiveSelf(); }
	// The unit for which the buttons were last shown or hidden, and null if that call passed none.
	// It need not be the battle's current unit.
	BattleUnit* ActionUnit() const;
	void ShowSpeedIcon() const;
	void ShowCutSceneIcon() const;
	void ExplainAuto(eBattleAutoType type);
	Task SlideOutTurnOrder();
	Task PauseOnceOpen();
	Task RaiseShield();
	void PlaceSkillName(bool isInCutScene) const;
	/// Of the screen.
	float HalfWidth() const;

	// The first three are hidden at the battle's end. The text root is left alone, so what hangs
	// there can still be seen.
	Object *kHUDHpBarRoot = nullptr, *kCursorRoot = nullptr, *kMarkerRoot = nullptr, *kTextRoot = nullptr;
	Object *kRoundInfoRootObj = nullptr, *kTurnRoot = nullptr;
	Label *kBattleTimeLb = nullptr, *kWaveLb = nullptr, *kLimitTurnLabel = nullptr;

	Object *kTopBtnRootObj = nullptr, *kAutoBtn = nullptr, *kQARootObj = nullptr;
	std::vector<Object*> kAutoEffectList; // by eBattleAutoType
	Sprite *kBattleSpeedSpr = nullptr, *kCamEffectOnObj = nullptr, *kBattleCutSceneSpr = nullptr;
	UIPlayBtnDescUnit* kPlayBtnDescUnit = nullptr;

	Object *kActionBtnRoot = nullptr, *kCutSceneShield = nullptr;
	Grid *kActionBtnGrid = nullptr, *kAllyHpGrid = nullptr;
	// The index matches the unit's SkillParList: button 0 belongs to skill 0.
	std::vector<UIActionBtnUnit*> kActionBtnUnitList;
	UIRelationSkillBtnUnit* kRelationSkillBtnUnit = nullptr;
	// The index is the posIndex of GetAllyHpBar. PlaceSkillName counts the active ones to find
	// where the row ends.
	std::vector<UIAllyHpBar*> kAllyHpBarList;
	UIHpBarBoss* kBossHpBar = nullptr;
	DravixScreenEffect* kScreenEffect = nullptr;
	UISkillNameUnit* kSkillNameUnit = nullptr;

	Object* kReplaySprRoot = nullptr;
	Label* kReplayCntLb = nullptr;
	ProgressBar* kReplaySlider = nullptr;
	ClipPlayer* kTurnOrder = nullptr;
	std::vector<UITurnUnit*> kTurnOrderList;
	Object *kAutoTurnActionRoot = nullptr, *kAutoStageBattleRoot = nullptr;
	Label *kAutoTurnActionLabel = nullptr, *kAutoStageBattleCntLabel = nullptr, *kAutoStageBattleStateLabel = nullptr;
	Sprite *kAutoTurnTypeSpr = nullptr, *kAutoTurnBGSpr = nullptr;

	Ref<Component> _actionUnit;
	Ref<UITargetCursor> _targetCursor;
	// Grows in OnFrame only while _isClockRunning is set, and goes back to 0 only on a start with
	// reset.
	float _timeDelta = 0;
	bool _isClockRunning = false;
	// Goes from false to true once. PlayCutScene and ReEnable ask it before they touch the
	// animation.
	bool _hasEnded = false;
	bool _saysTurn = false; // in automatic play, until the unit acts
	// One slot for each kind of waiting, so cancelling the turn order's exit leaves a pending
	// pause or the shield's delay alone.
	TaskSlot _turnOrderExit, _pause, _shielding;
};
