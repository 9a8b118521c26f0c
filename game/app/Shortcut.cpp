/*
 * Takes a fresh start past the title, logs in to the local server, fills the account and then goes
 * to one battle, story or screen. The steps are coroutines that wait on conditions of the running
 * game, and they share the one GameInfo. Their order matters: the account is filled after the
 * login and saved before the lobby is loaded, and the destination is opened only once the lobby's
 * main page is active.
 */
#include "game/app/Shortcut.h"

#include "game/app/Openings.h"
#include "game/base/FSaveData.h"
#include "game/core/AppMgr.h"
#include "game/localserver/NetLocalSvr.h"
#include "game/rules/ByIndex.h"
#include "game/rules/DeckEditing.h"
#include "game/rules/Levels.h"
#include "game/screens/director/DirectorUIManager.h"
#include "game/state/ProgressData.h"
#include "game/state/ServerTime.h"
#include "game/title/TitleUIManager.h"
#include "game/ui/lobby/LobbyUIManager.h"
#include "game/ui/team/BattleLaunch.h"

#include <algorithm>

void GiveSomeOfAll(GameInfo& info)
{
	Ledger& books = NetLocalSvr::Instance().GetLedger();
	int count = 0;
	// The counter spreads the amounts over 1 to 10: 0 gives 1, 1 gives 4, 2 gives 7, 3 gives 10, 4
	// gives 3. It runs on into the items, whose amounts lie between 1 and 120.
	for (const UnitRow& unit : info.GameTable->Units)
		if (unit.BookIdx > 0) // no monsters
			books.AddUnit(unit.ID, 1 + count++ * 3 % 10);
	for (const ItemTbLRow& item : info.GameTable->ItemTbLs)
		books.AddItem(item.ID, 1 + count++ * 37 % 120);
	for (const ArtifactsCreateRow& recipe : info.GameTable->ArtifactsCreates)
		if (info.ArtifactList.size() < 24)
			books.AddArtifactData(recipe.PTID);
}

void SetLevel(GameInfo& info, int level)
{
	info.UserData.Level = level;
	info.UserData.Exp = GetExpFromLevel(info, info.GameConfig.AccountLevelUpGroup, level);
}

// The experience curve is picked by the pupil's grade, so the grade must be set before this is
// called.
void SetLevel(const GameInfo& info, UnitData& unit, int level)
{
	unit.Level = level;
	unit.Exp = GetExpFromLevel(info, ValueAt(info.GameConfig.UnitLevelUpIDByGrade, unit.Grade), level);
}

static Task PassTitle()
{
	FSaveData::Instance().SetValue(eSAVETYPE::TERMSOFUSE, true);
	// Looked up again at each check, since the title may not exist yet when the waiting begins.
	const auto title = [] { return TitleUIManager::Instance(); };
	co_await Until(
		[title] { return title() && (title()->IsWaitingForTouch() || title()->IsActiveUI(eScreen::LanguageSelectPopup)); });
	title()->HideUI(eScreen::LanguageSelectPopup); // that of the device will do
	co_await Until([title] { return title() && title()->IsWaitingForTouch(); });
}

/// Everything is open. Of the story, the lesson that is to be played and those after it are still new.
static void MakeRich(GameInfo& info, int stageId)
{
	constexpr int kLevel = 60, kPupilLevel = 30, kPupilEvolution = 3;
	constexpr int64_t kPlenty = 1'000'000;
	UserData& user = info.UserData;
	user.TutorialStep = eTutorialStep::FirstTutorial_End;
	SetLevel(info, kLevel);
	for (const eGOODSTYPE goods : { eGOODSTYPE::GOLD, eGOODSTYPE::CASH })
		user.Goods.at(static_cast<size_t>(goods)) = kPlenty;
	// Comes before the loop below, so that pupils added here are raised as well.
	GiveSomeOfAll(info);
	for (UnitData& unit : info.UnitList.Mutable())
	{
		SetLevel(info, unit, kPupilLevel);
		unit.Evolution = kPupilEvolution;
	}
	// Stage 0 means that no battle is wanted, and clears the whole campaign. Otherwise only
	// smaller IDs are cleared: for 1005, stage 1004 is, 1005 is not. Stages with an entry already
	// are passed over, which avoids duplicates.
	for (const StageRow& stage : info.GameTable->Stages)
		if (stage.Type == eBattleType::QUEST_CAMPAIGN && (stageId == 0 || stage.ID < stageId) &&
			!info.StageClearList.Look(stage.ID))
			info.StageClearList.Add(StageClearData(info, stage.ID, 3));

	// Nothing greets the player on the way.
	const DateTime now = GetCurrentServerTime(info);
	user.LoginBonusRecentDate = now;
	user.AccountRwdFlag |= 1u << static_cast<int>(eAccountRwdFlag::ReviewEnable);
	user.SuddenPackageNextTime = GetTomorrowTime(now);
	info.ContentsOpenList.clear();
}

static Task Fight(int stageId)
{
	const GameInfo& info = GameInfo::Instance();
	if (info.GameTable->FindStage(stageId) == nullptr)
	{
		Log::Error("There is no stage " + std::to_string(stageId) + ".");
		co_return;
	}
	BattlePlan plan = MakeStagePlan(info, stageId);
	std::vector<UnitRef> newest = info.UnitList.Items();
	// Sorts a separate list by descending book index, so 3, 9, 5 becomes 9, 5, 3; equal ones keep
	// their order. The deck is emptied next, so that the filling starts from this list and not
	// from units the plan came with.
	std::ranges::stable_sort(newest, std::greater(), [](const UnitRef& unit) { return unit->TableData->BookIdx; });
	SetDeckUnits(plan, {});
	AutoFillDeck(info, plan, newest);
	RememberStage(GameInfo::Notes(), plan);
	co_await SendBattleStart(std::move(plan), false); // without the words before it, which are a story
}

// The shortcut is taken by value because the coroutine still reads it after many frames, when a
// caller's object could be gone.
Task TakeShortcut(Shortcut to)
{
	co_await PassTitle();
	AppMgr& app = AppMgr::Instance();
	app.ConfigData.TutorialFlag = false;
	if (NetLocalSvr::Instance().Proc_Login() != LocalResult::kSuccess)
		throw std::runtime_error("The offline server has refused the login.");
	GameInfo& info = GameInfo::Mutable();
	MakeRich(info, to.stage);
	NetLocalSvr::Instance().SaveLocalData();

	app.LoadScene(eSceneType::Lobby);
	// The loading check stands first: the lobby's instance is not touched until the scene has
	// finished loading.
	co_await Until([&app] { return !app.IsLoadingScene() && LobbyUIManager::Instance()->IsActiveUI(eScreen::MainPopup); });
	// Only one destination is taken: a stage goes before a story, and a story before a screen.
	if (to.stage != 0)
		co_await Fight(to.stage);
	else if (!to.story.empty())
		co_await DirectorUIManager::Instance().PlayScenario(to.story);
	else if (const std::string fault = OpenScreen(*LobbyUIManager::Instance(), to.screen); !fault.empty())
		Log::Error(fault);
}
