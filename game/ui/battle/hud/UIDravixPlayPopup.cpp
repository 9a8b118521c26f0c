/*
 * Puts the state of a battle on the screen and turns the player's taps into calls on
 * BattleManager. OnAwake installs the object as BattleHud and WidgetHost, and OnBattleInit then
 * sets up the look for this battle, replay or not. In a turn, OnVisibleActionBtnList remembers the
 * acting unit and fills the buttons, and SetActionBtn hands the selection to the target picker.
 * OnFrame drives the clock and the turn label from flags that other methods set. Once SetGameEndUI
 * has set _hasEnded, cut-scenes and re-enabling no longer bring the HUD back. The turn order's
 * exit, the delayed pause and the shield's delay are coroutines kept in task slots.
 */
#include "game/ui/battle/hud/UIDravixPlayPopup.h"

#include "engine/widget/UIRoot.h"
#include "game/base/Application.h"
#include "game/base/FSaveData.h"
#include "game/battle/scene/flow/BattleManager.h"
#include "game/battle/scene/flow/DravixGameManager.h"
#include "game/battle/scene/units/BattleUnit.h"
#include "game/rules/Pictures.h"
#include "game/rules/UnLock.h"
#include "game/ui/battle/info/BattleInfoPopups.h"
#include "game/ui/common/Messages.h"
#include "game/ui/common/UIMessageToastPopup.h"
#include "game/ui/common/skills/UISkillDetailPopup.h"
#include "game/ui/common/widgets/Fill.h"

static constexpr float kSelectScale = 1.1f;
static constexpr float kLateShareOfTurns = 0.8f;
static const Color kReservedViewColor{ 1, 0.92156863f, 0.015686275f, 1 };

static BattleManager& Battle() { return BattleManager::Instance(); }
static bool IsInTutorial() { return IsTutorial(GameInfo::Instance()); }

std::string GetTurnLimitText(int turn, int maxTurn)
{
	// The comparison is strict: turn 8 of 10 gives 0.8 and stays white, turn 9 gives 0.9 and turns
	// red. A limit of 0 is divided as 1.
	const bool isLate = static_cast<float>(turn) / static_cast<float>(std::max(maxTurn, 1)) > kLateShareOfTurns;
	// The running turn still counts as left: turn 1 of 10 shows 10, and turn 10 shows 1. The cap
	// makes turn 0 show 10 instead of 11.
	const int left = std::min(maxTurn - turn + 1, maxTurn);
	return FLocalizeString::Instance().GetColoredText(isLate ? eTextColor::Text_Red : eTextColor::Text_White, left);
}

// Set-up ------------------------------------------------------------------------------------------------------------------

void UIDravixPlayPopup::OnAwake()
{
	BattleHud::Install();
	WidgetHost::Install();
	kQARootObj->SetActive(Application::Instance().IsQA && !IsInTutorial());
	// The callback holds a bare this, so a button must not call it once the screen is gone. Taps
	// and the HUD's own default selection both end in SetActionBtn.
	for (UIActionBtnUnit* button : kActionBtnUnitList)
		button->SetPlayPanelCallback([this](eBattleAction action) { SetActionBtn(action); });
	for (UIAllyHpBar* card : kAllyHpBarList)
		card->SetCallback([](BattleUnit& ally) { Battle().Picker().OnTapCard(ally); });
	kRelationSkillBtnUnit->Init(
		[this] { OnCallback_ClickRelationSkillBtn(); }, [this] { OnCallback_LongPressRelationSkillBtn(); });
}

void UIDravixPlayPopup::OnTeardown()
{
	BattleHud::Uninstall();
	WidgetHost::Uninstall();
}

void UIDravixPlayPopup::OnBattleInit()
{
	// Made once: a further init keeps the cursor it finds. If the widget can't be created,
	// _targetCursor stays empty, which OnVisibleActionBtnList allows for.
	if (!_targetCursor) // it stands in the world, so it is no child of the screen
		if (Object* cursor = CreateWidget("UI/TargetCursor", GetWorld().Create("TargetCursorRoot")))
		{
			cursor->SetActive(true);
			_targetCursor = cursor->Find<UITargetCursor>();
		}
	const bool isReplay = GameInfo::Instance().BattleOrder.IsReplay;
	// VisibleTopBtns looks at this button before it explains a kind of Auto, so a replay or a
	// preview, where it is off, gives no such hint.
	kAutoBtn->SetActive(!isReplay && Battle().BattleType() != eBattleType::QUEST_PREVIEW);
	VisibleReplayRoot(isReplay);
	ShowSpeedIcon();
	ShowCutSceneIcon();
	SetCamEffectIcon();
}

UIHpBar* UIDravixPlayPopup::GetAllyHpBar(int posIndex)
{
	// Null means that there is no free place: the index lies outside the list, or the bar has an
	// owner. The bar is shown here but not bound to a unit, and until it has an owner another call
	// with the same index returns it again.
	if (posIndex < 0 || posIndex >= std::ssize(kAllyHpBarList))
		return nullptr;
	UIAllyHpBar* bar = kAllyHpBarList[static_cast<size_t>(posIndex)];
	if (bar->OwnerUnit() != nullptr)
		return nullptr;
	bar->Show(true);
	kAllyHpGrid->RepositionLater();
	return bar;
}

UIHpBar& UIDravixPlayPopup::TakeBossHpBar(BattleUnit& boss)
{
	// There is one boss bar, so each boss gets the same object, and its extras are set anew for
	// the battle type on each call.
	kBossHpBar->SetLevelObj(Battle().BattleType() == eBattleType::QUEST_SCHOOL_RAID);
	kBossHpBar->SetTacticsObj(Battle().BattleType() == eBattleType::QUEST_TACTICS_ANALYSIS);
	kBossHpBar->SetTacticsTurn(boss.shown.Turn, Battle().Model().Field().MaxTurn());
	return *kBossHpBar;
}

// Modes -------------------------------------------------------------------------------------------------------------------

void UIDravixPlayPopup::SetAutoStageBattle(bool isCancelRegistered)
{
	const GameInfo& info = GameInfo::Instance();
	// Both parts are needed for the number of the current battle: a CurrentCount of 2 with a
	// SelectMultipleIndex of 1 reads as 3.
	const int count = info.AutoBattleData.CurrentCount + info.BattleOrder.SelectMultipleIndex;
	kAutoStageBattleRoot->SetActive(true);
	Object& hint = kPlayBtnDescUnit->Owner();
	hint.SetLocalPosition({ hint.LocalPosition().x, kAutoStageBattleRoot->LocalPosition().y - 82, 0 }); // below it
	kAutoStageBattleCntLabel->SetText(Text("AUTO_BATTLE_StraightBattleNumber", count, info.AutoBattleData.AutoBattleCount));
	kAutoStageBattleStateLabel->SetText(isCancelRegistered
			? Text("AUTO_BATTLE_Cnt_Stop", count, info.AutoBattleData.AutoBattleCount)
			: Text("AUTO_BATTLE_Cnt_Doing"));
}

void UIDravixPlayPopup::SetAutoSprite(eBattleAutoType type)
{
	// The type's value is the index, so the list has to keep the order of the enum. One pass
	// lights the match and puts out the rest.
	for (size_t i = 0; i < kAutoEffectList.size(); i++)
		kAutoEffectList[i]->SetActive(i == static_cast<size_t>(type));
}

void UIDravixPlayPopup::ShowSpeedIcon() const
{
	constexpr int kPictures = 3;
	// Speeds count from 0 and pictures from 1: speed 0 takes ico_game_speed1, speed 2 takes
	// ico_game_speed3, and any higher speed stays at the third.
	kBattleSpeedSpr->SetSprite(Format("ico_game_speed{0}", std::min(Battle().Speed().CurSpeed() + 1, kPictures)));
}

void UIDravixPlayPopup::ShowCutSceneIcon() const
{
	const bool isSkipped = Battle().CutSceneType() == eBattleCutSceneType::SKIP;
	kBattleCutSceneSpr->SetSprite(isSkipped ? "ico_CutScene_Skip_Action" : "ico_CutScene_Skip");
}

void UIDravixPlayPopup::SetCamEffectIcon()
{
	const DravixCamera& rig = Battle().View().Rig();
	// A reservation comes first: the icon is lit in yellow whatever the present view is. Without
	// one it has the default colour and is lit only in ActionView.
	const bool isReserved = rig.ReserveViewType != eDravixViewType::NONE;
	kCamEffectOnObj->SetColor(isReserved ? kReservedViewColor : Color());
	SetActive(kCamEffectOnObj, isReserved || rig.GetViewType() == eDravixViewType::ActionView);
}

/// A battle can begin with a kind of Auto that the player has never tapped himself.
static std::string KnownAutoKey(eBattleAutoType type)
{
	// The user and the kind are both in the key, so another account, or the other kind of Auto,
	// still gets its own first explanation.
	return Format("KnowsAuto.{0}.{1}", GameInfo::Instance().UserData.UUID, static_cast<int>(type));
}

void UIDravixPlayPopup::VisibleTopBtns(bool visible)
{
	kTopBtnRootObj->SetActive(visible && !IsInTutorial());
	// This happens once for each kind: ExplainAuto stores the key that is tested here. A tap on
	// the Auto button goes through ExplainAuto too, so a kind chosen by hand counts as known.
	const eBattleAutoType type = Battle().AutoType();
	if (visible && type != eBattleAutoType::NONE && kAutoBtn->IsActive() &&
		!GameInfo::Instance().Settings.Store().Has(KnownAutoKey(type)))
		ExplainAuto(type);
}

void UIDravixPlayPopup::ExplainAuto(eBattleAutoType type)
{
	GameInfo::Instance().Settings.Store().SetText(KnownAutoKey(type), "1");
	kPlayBtnDescUnit->Show(type == eBattleAutoType::SEMI ? "Battle_AutoSemi_Desc" : "Battle_AutoFull_Desc");
}

void UIDravixPlayPopup::VisibleReplayRoot(bool visible)
{
	// A replay shows its own root and neither clock nor turn count. A tower battle shows the turn
	// count in place of clock and wave, and other battles show clock and wave. The round info goes
	// off for a replay, until SetWaveLabel switches it on.
	const bool isTower = Battle().BattleType() == eBattleType::QUEST_ARENA_TOWER;
	SetAutoSprite(Battle().AutoType());
	_saysTurn = false;
	SetActive(kBattleTimeLb, !isTower && !visible);
	SetActive(kWaveLb, !isTower);
	kTurnRoot->SetActive(isTower && !visible);
	kReplaySprRoot->SetActive(visible);
	if (visible)
		kRoundInfoRootObj->SetActive(false);
}

void UIDravixPlayPopup::SetReplayCnt(int now, int max)
{
	kReplayCntLb->SetText(Format("{0}/{1}", now, max));
	// A max of 0 is divided as 1. With 3 of 4 the bar stands at 0.75.
	kReplaySlider->SetValue(static_cast<float>(now) / static_cast<float>(std::max(max, 1)));
}

// Rounds ------------------------------------------------------------------------------------------------------------------

void UIDravixPlayPopup::SetWaveLabel(int now, int max)
{
	kRoundInfoRootObj->SetActive(true);
	SetActive(kWaveLb, true);
	kWaveLb->SetText(Text("Game_Round", now, max));
}

void UIDravixPlayPopup::ShowBossWarning(const std::string& name)
{
	// The callback keeps its own copy of the name, so it doesn't depend on how long the caller's
	// string lives.
	Manager().ShowUI<UIBossWarningPopup>([name](UIBossWarningPopup& banner) { banner.SetBossName(name); });
}

void UIDravixPlayPopup::HideBossWarning(bool animate) { Manager().HideUI<UIBossWarningPopup>(animate); }

void UIDravixPlayPopup::StartBattleTimer(bool reset)
{
	kTurnRoot->SetActive(false);
	// Without a reset the clock goes on from the time at which StopBattleTimer left it.
	if (reset)
		_timeDelta = 0;
	_isClockRunning = true;
}

void UIDravixPlayPopup::OnFrame()
{
	// This has to stay above the early return, because the label must follow _saysTurn while the
	// clock stands still as well.
	kAutoTurnActionRoot->SetActive(_saysTurn && !kScreenEffect->IsTotalShown()); // both have the lower right corner
	if (!_isClockRunning)
		return;
	// The text is rebuilt only when the whole second changes: from 59.9 to 60.1 it goes from 59 to
	// 60 and writes 01:00. Minutes don't roll over into hours, so 3660 seconds read 61:00.
	const int before = static_cast<int>(_timeDelta);
	_timeDelta += GetWorld().FrameTime();
	if (const int seconds = static_cast<int>(_timeDelta); seconds != before)
		kBattleTimeLb->SetText(Format("{0:00}:{1:00}", seconds / 60, seconds % 60));
}

void UIDravixPlayPopup::SetArenaTowerTurnLimit(int turn, int maxTurn)
{
	// A limit of 0 or less counts as no limit and hides both roots.
	kRoundInfoRootObj->SetActive(maxTurn > 0);
	kTurnRoot->SetActive(maxTurn > 0);
	kLimitTurnLabel->SetText(GetTurnLimitText(turn, maxTurn));
}

// The text comes by value because the coroutine is suspended while the caller may go on and drop
// its string.
Task UIDravixPlayPopup::ShowTurnLimitWarning(std::string text)
{
	const auto setText = [text](UIMessageToastWarningPopup& toast) { toast.SetData(text); };
	const TaskHandle opening = Manager().ShowUI<UIMessageToastWarningPopup>(setText);
	// The opening is awaited first. Otherwise the check below could find the toast not yet active
	// and finish at once, and the caller would go on before the player has seen it.
	co_await opening;
	co_await Until([] { return !FManager::Instance().IsActiveUI<UIMessageToastWarningPopup>(); });
}

// Turns -------------------------------------------------------------------------------------------------------------------

void UIDravixPlayPopup::ShowTurnOrder()
{
	// A list that is already in place only moves its slots. One that is hidden, or just sliding
	// out, takes the full entrance below.
	if (kTurnOrder->Owner().IsActiveSelf() && !_turnOrderExit.IsRunning())
		return UpdateTurnOrder(true);
	// An exit left running would switch the list off in the middle of its new entrance. The slots
	// are filled before the list appears, so no old order is seen.
	_turnOrderExit.Cancel();
	UpdateTurnOrder(false);
	SetActive(kTurnOrder, true);
	kTurnOrder->Play("IN_DravixPlayPopup_TLTurn");
}

void UIDravixPlayPopup::UpdateTurnOrder(bool animate)
{
	ShowTurnSlots(kTurnOrderList, Battle().CurrentUnit(), GetTurnOrder(), animate && kTurnOrder->Owner().IsActiveSelf());
}

void UIDravixPlayPopup::HideTurnOrder(bool animate)
{
	// Needed in both cases: an immediate hide must leave no exit behind that could switch off a
	// list shown again later.
	_turnOrderExit.Cancel();
	if (animate)
		_turnOrderExit.Start(SlideOutTurnOrder());
	else
		SetActive(kTurnOrder, false);
}

Task UIDravixPlayPopup::SlideOutTurnOrder()
{
	kTurnOrder->Play("OUT_DravixPlayPopup_TLTurn");
	// The list stays active for the length of the clip, or the slide would be cut off at its first
	// frame.
	co_await Seconds(kTurnOrder->Length("OUT_DravixPlayPopup_TLTurn"));
	SetActive(kTurnOrder, false);
}

void UIDravixPlayPopup::AutoTurnOrderDesc(bool isAuto)
{
	const BattleUnit* unit = Battle().CurrentUnit();
	// The flag is set only in automatic play, before the action and outside replays; OnFrame does
	// the showing. With no current unit it goes off, and the label keeps its last text.
	_saysTurn = isAuto && unit != nullptr && Battle().GetQuestState() != eBattleState::Action && !Battle().IsRePlay();
	if (unit == nullptr)
		return;
	const bool isAlly = unit->IsPlayer();
	kAutoTurnActionLabel->SetText(Text(isAlly ? "Game_AllyTurn" : "Game_EnemyTurn"));
	kAutoTurnBGSpr->SetColor(GetHexColor(isAlly ? "3DB6F5" : "EC2323"));
	kAutoTurnTypeSpr->SetSprite(isAlly ? "ico_Player" : "ico_Enemy");
}

// The cast holds because OnVisibleActionBtnList is the one place that fills _actionUnit, and it
// takes a BattleUnit.
BattleUnit* UIDravixPlayPopup::ActionUnit() const { return static_cast<BattleUnit*>(_actionUnit.Get()); }

void UIDravixPlayPopup::OnVisibleActionBtnList(bool visible, BattleUnit* unit)
{
	// Stored before anything else, as the SetActionBtn call at the end reads it through
	// ActionUnit.
	_actionUnit = unit;
	kActionBtnRoot->SetActive(visible);
	if (visible) // what a turn's start has done is counted in the buttons' place
		HideTotalDmg();
	if (_targetCursor)
		visible&& unit ? _targetCursor->Show(*unit) : _targetCursor->Hide();
	if (!visible || unit == nullptr)
		return;
	ShowSkillButtons(kActionBtnUnitList, unit);
	// Runs after ShowSkillButtons and has the last word on which buttons are seen: a skill whose
	// type lies past Skill_4 loses its button. Only places present in both lists are touched, so 6
	// skills on 4 buttons stop after the fourth.
	const auto& skills = unit->GetFighter().SkillParList;
	for (size_t i = 0; i < std::min(skills.size(), kActionBtnUnitList.size()); i++)
		SetActive(kActionBtnUnitList[i], skills[i].ActionType <= eBattleAction::Skill_4);
	// Placed after the loop, so that the grid closes the gaps of the buttons just switched off.
	kActionBtnGrid->Reposition();
	SetActionBtn(eBattleAction::Skill_1);
}

void UIDravixPlayPopup::SetActionBtn(eBattleAction action)
{
	for (UIActionBtnUnit* button : kActionBtnUnitList)
		button->UpdateSlot(action, kSelectScale);
	kRelationSkillBtnUnit->SetSelect(action == eBattleAction::Skill_Relation);
	BattleUnit* unit = ActionUnit();
	// Without a unit there is nothing to aim, and the selection stands. If aiming fails, the
	// method calls itself with Skill_1, which is exempt from the fallback, so it goes one level
	// deep even when the first skill has no target either.
	const bool canAim = !unit || Battle().Picker().ShowActionCursor(action, *unit);
	if (!canAim && action != eBattleAction::Skill_1)
		SetActionBtn(eBattleAction::Skill_1);
}

void UIDravixPlayPopup::SetRelationSkillBtnUnit(bool visible, float gauge, BattleUnit* owner)
{
	// Visible without an owner counts as hidden, since SetSkillUnit needs a unit to refer to.
	kRelationSkillBtnUnit->SetActive(visible && owner != nullptr);
	if (visible && owner != nullptr)
		kRelationSkillBtnUnit->SetSkillUnit(gauge, *owner);
	kActionBtnGrid->RepositionLater();
}

void UIDravixPlayPopup::OnCallback_ClickRelationSkillBtn()
{
	const BattleUnit* unit = Battle().CurrentUnit();
	// The skill can be selected only while the buttons are up, the battle allows it for this unit,
	// and the gauge has reached the configured amount. Otherwise the tap does nothing.
	if (IsChoosing() && unit && Battle().CheckActiveRelationSkill(*unit) &&
		unit->shown.RelationGauge >= GameInfo::Instance().BattleConfig.RelationGauge)
		SetActionBtn(eBattleAction::Skill_Relation);
}

void UIDravixPlayPopup::OnCallback_LongPressRelationSkillBtn()
{
	// The gauge is not asked here, so the skill can be read before it can be used. A unit without
	// a relation skill opens nothing.
	if (const BattleUnit* unit = ActionUnit(); IsChoosing() && unit && unit->GetFighter().RelationSkillPar)
		UISkillDetailPopup::Open(unit->GetFighter().RelationSkillPar->SkillData);
}

// Actions and the end -----------------------------------------------------------------------------------------------------

void UIDravixPlayPopup::ShowFaceSkillEffect(std::string_view fileName)
{
	if (!fileName.empty())
		kScreenEffect->ShowFaceEffect(fileName);
}

void UIDravixPlayPopup::ShowSkillNameUnit(BattleUnit& unit, eBattleAction action)
{
	_saysTurn = false;
	kSkillNameUnit->Show(unit, action);
	// Follows Show, because the placement reads the width of the name's left half.
	PlaceSkillName(kCutSceneShield->IsActiveSelf());
}

/// Beside the team's bars, and smaller where a narrow screen has no room for all faces of a bond. A cut-scene has no HUD: there
/// it lies at the feet.
void UIDravixPlayPopup::PlaceSkillName(bool isInCutScene) const
{
	constexpr float kBar = 136, kGap = 20, kHalfName = 200, kHeight = 56, kAtTheFeet = 46;
	const auto bars = std::ranges::count_if(kAllyHpBarList, [](const UIHpBar* bar) { return bar->Owner().IsActiveSelf(); });
	// Worked through with half 480, 4 active bars and a left half of 320: the bars end at 544 -
	// 480 = 64. That leaves 416 for a name of 520, so the scale is 0.8. Beside the bars x would be
	// 64 + 20 + 256 = 340, but the right edge allows 480 - 160 = 320, and the smaller one wins.
	const float half = HalfWidth(), endOfBars = kBar * static_cast<float>(bars) - half;
	const float leftHalf = std::max(kSkillNameUnit->LeftHalf(), kHalfName);
	const float scale = isInCutScene ? 1 : std::min((half - endOfBars) / (leftHalf + kHalfName), 1.0f);
	const float x = std::min(endOfBars + kGap + leftHalf * scale, half - kHalfName * scale);
	kSkillNameUnit->Owner().SetLocalPosition(isInCutScene ? Vec3(0, kAtTheFeet, 0) : Vec3(x, kHeight, 0));
	kSkillNameUnit->Owner().SetLocalScale(Vec3(scale));
}

float UIDravixPlayPopup::HalfWidth() const { return static_cast<float>(Owner().FindAbove<UIRoot>()->ActiveWidth()) / 2; }

/// In the lower right corner, where the turn or the skills have been. A skill's name reaches into it on a narrow screen.
void UIDravixPlayPopup::ShowTotalDmg(int addDamage)
{
	constexpr float kCorner = 300, kHalfName = 190;
	// With a half width of 640 the corner begins at 340. A name at x = 100 reaches 290 and leaves
	// it free; one at x = 200 reaches 390 and takes it. A replay's own display takes it in any
	// case.
	const bool isTaken =
		kReplaySprRoot->IsActiveSelf() || kSkillNameUnit->Owner().LocalPosition().x + kHalfName > HalfWidth() - kCorner;
	kScreenEffect->ShowTotalDmg(addDamage, isTaken);
}

/// The action is over, and so is its name.
void UIDravixPlayPopup::HideTotalDmg()
{
	kScreenEffect->HideTotalDmg();
	kSkillNameUnit->Hide();
}

void UIDravixPlayPopup::PlayCutScene(bool isStarting)
{
	// The shield's state records whether a scene is running, so a repeated start or end is dropped
	// here and plays no clip twice.
	if (isStarting == kCutSceneShield->IsActiveSelf())
		return;
	PlaceSkillName(isStarting);
	// Once the battle has ended, a scene raises no shield and moves no buttons; only the name is
	// placed.
	kCutSceneShield->SetActive(isStarting && !_hasEnded);
	_shielding.Start(RaiseShield());
	if (!_hasEnded)
		PlayAnimtion(isStarting ? "OUT_DravixPlayPopup_TR" : "IN_DravixPlayPopup_TR");
}

/// A tap skips the scene, and must not press what has faded. But whoever has aimed at a button that was still there gets it: so
/// early no scene can be skipped.
Task UIDravixPlayPopup::RaiseShield()
{
	constexpr float kReaction = 0.4f;
	Object& touch = *kCutSceneShield->FindChild("Touch");
	touch.SetActive(false);
	co_await RealSeconds(kReaction);
	touch.SetActive(true);
}

void UIDravixPlayPopup::SetGameEndUI()
{
	// The flag is set and its old value read in one step, so a second call doesn't play the exit
	// clip again. The lines below may run any number of times.
	if (!std::exchange(_hasEnded, true))
		PlayAnimtion("OUT_DravixPlayPopup", true);
	kSkillNameUnit->Hide();
	Hide(kHUDHpBarRoot, kCursorRoot, kMarkerRoot, kCutSceneShield, kTopBtnRootObj);
}

/// An epilogue covers the HUD after the battle's end, and must not bring its buttons back.
void UIDravixPlayPopup::ReEnable()
{
	if (_hasEnded)
		SetAnimationLastKey("OUT_DravixPlayPopup");
	else
		FComponent::ReEnable();
}

// Buttons -----------------------------------------------------------------------------------------------------------------

/// The round's banner blocks what belongs to a turn, except in a replay.
static bool IsRoundOpening() { return !Battle().IsRePlay() && Battle().GetQuestState() == eBattleState::RoundDirection; }
static bool IsTapBlocked() { return IsInTutorial() || Battle().IsGameEnded() || IsRoundOpening(); }

/// Explanations open only while the player has the turn.
static bool MayExplain()
{
	const BattleUnit* unit = Battle().CurrentUnit();
	return !IsTapBlocked() && Battle().AutoType() == eBattleAutoType::NONE && unit != nullptr && unit->IsPlayer();
}

static const char* ViewHint(bool isActionView)
{
	return isActionView ? "Battle_ActionCamera_On_Desc" : "Battle_ActionCamera_Off_Desc";
}

void UIDravixPlayPopup::CloseUI()
{
	// While the top buttons are hidden, as in the tutorial and after the battle's end, the back
	// key does nothing.
	if (kTopBtnRootObj->IsActiveSelf())
		OnClick_PauseBtn();
}

void UIDravixPlayPopup::OnClick_PauseBtn()
{
	if (!IsInTutorial())
		_pause.Start(PauseOnceOpen());
}

/// Nothing stops a round's opening. Whoever wants to pause meanwhile does not have to tap again.
Task UIDravixPlayPopup::PauseOnceOpen()
{
	co_await Until([] { return !IsRoundOpening(); });
	// Asked after the wait, because the battle can end in the meantime and a pause popup would
	// then lie over the result.
	if (!Battle().IsGameEnded())
		Manager().ShowUI(eScreen::GamePausePopup);
}

void UIDravixPlayPopup::OnClick_AutoBtn()
{
	if (IsTapBlocked() || Battle().IsRePlay())
		return;
	// SetAuto switches and returns the new kind, so sprite and hint follow what the battle has
	// taken on. Here the hint comes on each tap, known or not.
	const eBattleAutoType type = Battle().SetAuto();
	SetAutoSprite(type);
	if (type == eBattleAutoType::NONE)
		kPlayBtnDescUnit->Hide();
	else
		ExplainAuto(type);
}

void UIDravixPlayPopup::OnClick_BattleSpeedBtn()
{
	if (IsTapBlocked())
		return;
	Battle().Speed().AddBattleTimeScale();
	ShowSpeedIcon();
}

void UIDravixPlayPopup::OnClick_CutSceneSkipFlagBtn()
{
	// Less strict than the other top buttons: this choice can also be changed while a round opens.
	if (IsInTutorial())
		return;
	const bool isSkipped = Battle().ToggleCutSceneType() == eBattleCutSceneType::SKIP;
	ShowCutSceneIcon();
	kPlayBtnDescUnit->Show(isSkipped ? "Battle_Cinematic_On_Desc" : "Battle_Cinematic_Off_Desc");
}

void UIDravixPlayPopup::OnClick_CamEffectBtn()
{
	using enum eDravixViewType;
	if (IsTapBlocked())
		return;
	BattleView& view = Battle().View();
	if (Battle().GetQuestState() != eBattleState::TurnStart) // an action must not lose its camera: from the next turn on
	{
		// The hint names the view that will be in force: the reserved one, or the present one if
		// the tap has left no reservation.
		const eDravixViewType reserved = view.Rig().SetReserveViewType();
		kPlayBtnDescUnit->Show(ViewHint((reserved != NONE ? reserved : view.Rig().ViewType) == ActionView));
		return SetCamEffectIcon();
	}
	// The effect is read here to pick the opposite view, and again after SetCamEffect, so that the
	// hint tells the new state.
	if (Battle().CurrentUnit() != nullptr)
		view.SetViewType(view.IsSkillCameraEffect() ? TopView : ActionView);
	view.SetCamEffect();
	kPlayBtnDescUnit->Show(ViewHint(view.IsSkillCameraEffect()));
}

void UIDravixPlayPopup::OnClick_ElementsBtn()
{
	if (MayExplain())
		Manager().ShowUI(eScreen::AttrDispInfoPopup);
}

void UIDravixPlayPopup::OnClick_InfoBtn()
{
	if (MayExplain())
		Manager().ShowUI(eScreen::DravixPlayGuidePopup);
}

void UIDravixPlayPopup::OnClick_AutoStageBattle()
{
	// Read before the question opens, so that the text asked and the change made on a yes belong
	// to the same state.
	const bool isCancelled = GameInfo::Instance().AutoBattleData.RegistCancel;
	const auto resume = [] { Battle().SetPause(false); };
	const auto flip = [isCancelled, resume] {
		GameInfo::Notes().AutoBattleData.SetRegistCancel(!isCancelled);
		Tell(&BattleHud::SetAutoStageBattle, !isCancelled);
		resume();
	};
	// Both answers have to resume the battle, which is why flip ends in resume and a refusal calls
	// it alone.
	Battle().SetPause(true);
	AskConfirm(
		Text("AUTO_BATTLE_NAME"), Text(isCancelled ? "AUTO_BATTLE_Msg_AskStopCancel" : "AUTO_BATTLE_Msg_AskStop"), flip, resume);
}

void UIDravixPlayPopup::OnClick_QABuild_ShowStatBtn()
{
	// The manager may be absent, so it is looked up and checked instead of being taken for
	// granted.
	if (DravixGameManager* screens = DravixGameManager::Find(); screens && IsChoosing())
		screens->ShowQAPopup();
}

void UIDravixPlayPopup::OnClick_QABuild_NextTurnBtn()
{
	if (IsChoosing())
		Battle().QATestPassPlayerTurn();
}

void UIDravixPlayPopup::OnClick_QABuild_BattleLog()
{
	if (IsChoosing() && Application::Instance().IsQA)
		Manager().ShowUI(eScreen::QABattleLogPopup);
}
