/*
 * Takes a prepared plan from the check of its rules to the battle. The result of StartTypeChecker
 * goes to ConfirmStart, which starts, asks first or returns false; StageStartFailed and
 * StageRestartFailed turn such a refusal into a message. LaunchBattle plays a story if one is due
 * and then goes through SendBattleStart, which requests the start, notes the battle in
 * GameInfo::Notes() and loads the scene. SendInstantClear requests the start and the end in one go
 * and loads no scene.
 */
#include "game/ui/team/BattleLaunch.h"

#include "game/base/Application.h"
#include "game/battle/scene/flow/BattleLoader.h"
#include "game/battle/scene/flow/BattleManager.h"
#include "game/battle/scene/flow/StageEnd.h"
#include "game/requests/ArenaRequests.h"
#include "game/requests/SchoolActivityRequests.h"
#include "game/requests/StageRequests.h"
#include "game/rules/Arena.h"
#include "game/rules/BattleStart.h"
#include "game/rules/Store.h"
#include "game/screens/CommonUIManager.h"
#include "game/screens/director/DirectorUIManager.h"
#include "game/state/ServerTime.h"
#include "game/ui/common/Messages.h"
#include "game/ui/school/SchoolCommon.h"
#include "game/ui/shop/Shopping.h"
#include "game/ui/stages/StageWidgets.h"
#include "game/ui/summon/GachaPlays.h"
#include "game/ui/tower/TowerPopups.h"

using enum eBattleStartCheckType;

eBattleStartCheckType StartTypeChecker(const GameInfo& info, const BattlePlan& plan)
{
	// A plan without a stage is checked as an arena battle. If there is no tier either, the answer
	// is None, for which the failure functions have no message.
	if (plan.stage)
		return CheckBattleStart(info, plan.deck, *plan.stage, plan.multiple);
	const ArenaPvPRow* tier = GetCurrentArenaTier(info);
	return tier ? CheckArenaBattleStart(info, plan.deck, *tier) : None;
}

static Task ShowBrokenRules(int stageId)
{
	const TaskHandle opening = ShowTowerBattleInfo(stageId);
	co_await opening; // a new screen closes the toasts
	ShowToast(Text("OnAck_TowerRestrictionsFailed"));
}

void StageStartFailed(const GameInfo& info, const BattlePlan& plan, eBattleStartCheckType result)
{
	// Row() can be null for a plan without a stage, hence the test before its ticket is read.
	if (result == Fail_NeedTicket && plan.Row())
		ShowTicketBuyPopup(plan.Row()->CostTicket);
	else if (result == Fail_DayLimit)
		ShowMessage(Text("NoticeTitle"), Text("School_BattleTimeOverDesc"), ReturnToSchoolMap);
	else if (result == Fail_StageMultipleMaxOver || result == Fail_Tactic_TimeOut || result == Fail_ArenaTowerStageEnter ||
		result == Fail_ArenaTowerChapter)
		ShowTimeOutMessage(info);
	else if (result == Fail_ArenaBanUnit)
		ShowToast(Text("OnAck_AttackBanChar"));
	else if (result == Fail_ArenaTowerStageLimit)
		FManager::Instance().StartTask(ShowBrokenRules(plan.Row()->ID));
}

// Words three refusals differently from a first start and leaves the rest to StageStartFailed. The
// day limit, for one, gives a toast here and does not lead back to the school map.
void StageRestartFailed(const GameInfo& info, const BattlePlan& plan, eBattleStartCheckType result)
{
	if (result == Fail_DayLimit)
		ShowToast(Text("Msg_ER_LimitDayOfWeek"));
	else if (result == Fail_StageMultipleMaxOver)
		ShowToast(Text("OnAck_TimeRefreshDesc"));
	else if (result == Fail_ArenaTowerStageLimit)
		ShowTimeOutMessage(info);
	else
		StageStartFailed(info, plan, result);
}

// True means the result was dealt with, not that the battle has begun: for a warning it is
// returned while the question is still open.
bool ConfirmStart(eBattleStartCheckType result, std::function<void()> start)
{
	// Relies on the order of the enum: the successes must lie together between these two values.
	if (result >= Success_Stage && result <= Success_ArenaTower)
		start();
	else if (result == Warning_DayBonus || result == Warning_RaidTimeLimit)
		AskConfirm(Text("NoticeTitle"),
			Text(result == Warning_DayBonus ? "Msg_Ask_BonusDayOfWeek" : "School_BattleLimitTimeDesc"), std::move(start));
	else
		return false;
	return true;
}

// Requests ----------------------------------------------------------------------------------------------------------------

void RememberStage(ScreenNotes& notes, const BattlePlan& plan)
{
	using enum eBattleType;
	// The challenge kinds share a note with their normal kind, so the later of the two is the one
	// remembered.
	if (plan.battleType == QUEST_CAMPAIGN || plan.battleType == QUEST_CHAL_CAM)
		notes.LastCampaignStageTableID = plan.Row()->ID;
	else if (plan.battleType == QUEST_DUNGEON || plan.battleType == QUEST_CHAL_DUN)
		notes.LastDungeonStageTableID = plan.Row()->ID;
	else if (plan.battleType == QUEST_DISPOSITION)
		notes.LastDispositionStageTableID = plan.Row()->ID;
}

void RememberBattle(ScreenNotes& notes, const BattlePlan& plan)
{
	// Read before the next line overwrites the order. A plan without a row puts it back, so an
	// index of 2 chosen for a lesson survives an arena battle.
	const int lastMultiple = notes.BattleOrder.SelectMultipleIndex;
	notes.BattleOrder = plan.Order();
	if (plan.Row())
		RememberStage(notes, plan); // again: a result's Next button leads past the preparation screen
	else
		notes.BattleOrder.SelectMultipleIndex = lastMultiple; // for the next lesson
}

static Request RequestStart(const BattlePlan& plan, bool usesAutoTicket)
{
	// The first three requests carry nothing of the plan. The last two read Row(), so they need a
	// plan with a stage.
	if (plan.IsArena())
		return Send_ReqArenaGameStart();
	if (plan.setting == eBattleSettingType::SCHOOLRAID)
		return Send_ReqRaidGameStart();
	if (plan.setting == eBattleSettingType::TACTICS)
		return Send_ReqTacticsStageStart();
	if (plan.IsRoguelite())
		return Send_ReqRogueliteStageStart(plan.Row()->ID);
	return Send_ReqStageStart(plan.Row()->ID, plan.multiple, plan.deck, usesAutoTicket);
}

// Takes the plan by value, since the coroutine goes on after the caller's may have changed.
// Returns true once the scene is told to load.
TaskOf<bool> SendBattleStart(BattlePlan plan, bool usesAutoTicket)
{
	// Keeps a second start from being sent while a scene is already loading.
	if (Application::Instance().IsLoadingScene())
		co_return false;
	const GameInfo& info = GameInfo::Instance();
	const auto block = CommonUIManager::Instance().HoldBlock();
	// A stage sends its deck along with the request. The arena, raid and tactics requests do not,
	// so a changed deck has to be saved before them.
	if (plan.setting != eBattleSettingType::STAGE && !plan.IsRoguelite() && IsChangeDeck(info, plan.deck))
	{
		const Reply saved = co_await Send_ReqSetUnitDeck(plan.deck);
		if (!saved)
			co_return false;
	}
	const Reply started = co_await RequestStart(plan, usesAutoTicket);
	if (!started)
		co_return false;
	// Only after the server has agreed, so a refused start leaves the earlier notes as they were.
	RememberBattle(GameInfo::Notes(), plan);
	Application::Instance().LoadScene(eSceneType::Stage);
	co_return true;
}

// Plays a campaign stage's story before its first clear. Returns null if there was none, else a
// black block that the caller must hold to keep the screen covered.
TaskOf<std::shared_ptr<void>> PlayOpeningStory(BattlePlan plan)
{
	if (plan.battleType != eBattleType::QUEST_CAMPAIGN || GameInfo::Instance().StageClearList.Look(plan.Row()->ID) ||
		!DirectorUIManager::HasScenario(plan.Row()->StoryStartID.Str()))
		co_return nullptr;
	Task story = DirectorUIManager::Instance().PlayScenario(plan.Row()->StoryStartID.Str());
	co_await story;
	co_return CommonUIManager::Instance().HoldBlock(eBlockType::Black);
}

static constexpr float kSecondsToCover = 0.2f; // the loading page fades in

Task LaunchBattle(BattlePlan plan, bool usesAutoTicket)
{
	// The plan is copied here because it is needed again below, where it is moved.
	TaskOf<std::shared_ptr<void>> story = PlayOpeningStory(plan);
	// Lives to the end of this coroutine, so the screen stays black from the story until the
	// loading page has faded in. If the start fails, the cover goes as the coroutine returns.
	const std::shared_ptr<void> cover = co_await story;
	TaskOf<bool> start = SendBattleStart(std::move(plan), usesAutoTicket);
	const bool hasStarted = co_await start;
	if (!hasStarted)
		PlayLobbyMusic(); // a prologue has ended it
	else if (cover)
		co_await Seconds(kSecondsToCover);
}

TaskOf<bool> SendInstantClear(BattlePlan plan, bool usesAutoTicket)
{
	const auto block = CommonUIManager::Instance().HoldBlock(eBlockType::Wait);
	const Reply started = co_await RequestStart(plan, usesAutoTicket);
	if (!started)
		co_return false;
	RememberBattle(GameInfo::Notes(), plan); // first: the offline server charges by the multiple that stands there
	// Ends the stage with the highest number of stars its row allows.
	const Reply ended = co_await EndStage(plan.Row()->ID, true, 0, plan.Row()->StarMaxCnt);
	co_return static_cast<bool>(ended);
}
