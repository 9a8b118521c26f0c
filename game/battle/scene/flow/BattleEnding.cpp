/*
 * Closes a finished battle: stills the scene, reports the outcome with the request that fits the
 * battle's type, then plays a victory or defeat sequence and opens a result screen or the lobby.
 * End drives the other methods in a fixed order, and the sequence starts only after the reply was
 * good. Test scenes and replays take the same path with a request that has already ended; in a
 * test scene the last step opens nothing. The HUD is looked up anew at each use and may be absent.
 */
#include "game/battle/scene/flow/BattleEnding.h"

#include "game/base/Application.h"
#include "game/base/FLocalizeString.h"
#include "game/battle/scene/effects/EffectManager.h"
#include "game/battle/scene/flow/BattleManager.h"
#include "game/battle/scene/flow/Perform.h"
#include "game/battle/scene/flow/StageEnd.h"
#include "game/battle/scene/units/BattleUnit.h"
#include "game/ports/ScreenPort.h"
#include "game/requests/ArenaRequests.h"
#include "game/requests/SchoolActivityRequests.h"
#include "game/requests/StageRequests.h"
#include "game/requests/TowerRequests.h"
#include "game/screens/FManager.h"
#include "game/screens/director/DirectorUIManager.h"
#include "game/services/SoundManager.h"
#include "game/state/GameInfo.h"
#include "game/state/TowerData.h"

using enum eBattleType;

/// Rows of the sound table.
struct Fanfare
{
	int sound;
	int music;
};
static constexpr Fanfare kDefeat{ 87, 2011 };
static constexpr Fanfare kVictory{ 88, 2010 };

static void Play(const Fanfare& fanfare)
{
	SoundManager& sounds = SoundManager::Instance();
	sounds.PlayUISnd(fanfare.sound);
	// The next music is registered before the current one is stopped; keep this order.
	sounds.RegisFadeOutAftertNextBGM(fanfare.music, true);
	sounds.StopBgm(true);
}

static bool IsRanked(eBattleType type) { return type == QUEST_ARENA_BATTLE || type == QUEST_ARENA_TOWER; }

Task BattleEnding::End(bool cleared)
{
	const GameInfo& info = GameInfo::Instance();
	const eBattleType type = _battle.BattleType();
	StopFigures();
	BattleHud::Tell(&BattleHud::StopBattleTimer);
	BattleHud::Tell(&BattleHud::SetGameEndUI);
	// Read after the timer has stopped. Seconds become whole milliseconds, cut and not rounded:
	// 12.3456 s gives 12345. Without a HUD there is no timer, and the time is 0.
	const int clearTime = BattleHud::Find() ? TruncateToInt(BattleHud::Find()->TimeDelta() * 1000) : 0;

	const Request request = RequestWinLose(cleared, clearTime);
	const Reply reply = co_await request;
	if (reply.end == eRequestEnd::TimedOut || Application::Instance().IsLoadingScene())
		co_return; // on the way to the title
	// Other failures end in a message; neither a sequence nor a result screen follows.
	if (!reply)
		co_return _battle.Abort("Battle_ResultFailed_Desc");
	// Only the arena battle has a record of its own here. The tower, though ranked elsewhere,
	// shares BattleResultData with the other types.
	ScreenNotes& notes = GameInfo::Notes();
	(type == QUEST_ARENA_BATTLE ? notes.ArenaResultData->ClearTime : notes.BattleResultData.ClearTime) = clearTime;

	// Whoever left through the pause menu sees no sequence, with two exceptions: arena battle and
	// tactics analysis fall through and end like a defeat, with banner and result. A repeated
	// automatic run shows its summary instead of the lobby.
	if (_battle._pauseGoToLobby)
	{
		FManager::Instance().HideUI(eScreen::GamePausePopup);
		if (info.AutoBattleData.RunAutoBattle)
			co_return ShowResult(eScreen::AutoBattleResultPopup);
		if (type != QUEST_ARENA_BATTLE && type != QUEST_TACTICS_ANALYSIS)
			co_return LeaveForLobby();
	}
	// The school raid goes straight to its result, without banner or fanfare.
	if (type != QUEST_SCHOOL_RAID)
	{
		Task sequence = cleared ? ShowWinEffect() : LoseEffect();
		co_await sequence;
	}
	if (type == QUEST_PREVIEW) // it has asked no server, so there is no result
		co_return LeaveForLobby();
	ShowResult(IsRanked(type) ? eScreen::ArenaSchoolBattleResultPopup : eScreen::BattleResultPopup);
}

// The battle may stop in the middle of a skill, so this undoes what one can leave behind: running
// effects, the cut-scene mode, a camera tween and hidden figures.
void BattleEnding::StopFigures() const
{
	BattleView& view = _battle.View();
	EffectManager::Instance().StopAll();
	view.SetSkillCutScene(false);
	view.Rig().SetCameraTween(false);
	view.ShowAllUnit();
	view.VisibleLight(eBattleLightType::Unit); // a close-up's light would shine on beside the victory's
	_battle.Units().SetTurnOrder(false);
}

// The request -------------------------------------------------------------------------------------------------------------

Request BattleEnding::RequestWinLose(bool cleared, int clearTime) const
{
	const BattleModel& model = _battle.Model();
	if (_battle.IsTestScene || model.IsRePlay())
		return Request::Ended();
	switch (_battle.BattleType())
	{
	case QUEST_NONE:
	case QUEST_PREVIEW:
		return Request::Ended();
	case QUEST_ARENA_BATTLE:
	{
		// One slot for each deck position, and a position without a fighter stays 0. With four
		// slots and allies A and B at positions 0 and 2, the list is A, 0, B, 0. A position beyond
		// the configured count makes at() throw.
		std::vector<int64_t> allyUIDs(static_cast<size_t>(GameInfo::Instance().GameConfig.ArenaPvPUnitCnt));
		for (const Fighter& ally : model.Setup().allies)
			allyUIDs.at(static_cast<size_t>(ally.DeckPos)) = ally.BattleUnitID;
		return Send_ReqArenaEnd(cleared, clearTime, model.BattleReplayData(), allyUIDs);
	}
	case QUEST_ARENA_TOWER:
		return RequestTowerEnd(cleared, clearTime);
	case QUEST_ROGUELITE:
		return Send_ReqRogueliteStageEnd(cleared);
	// Raid and tactics analysis are measured by damage, so whether they were cleared is not sent.
	case QUEST_SCHOOL_RAID:
		return Send_ReqRaidGameEnd(model.Field().RaidTotalDamage);
	case QUEST_TACTICS_ANALYSIS:
		return Send_ReqTacticsStageEnd(model.Field().RaidTotalDamage);
	// These types share the ordinary stage end below. They are named instead of caught by a
	// default, so that a compiler can point out a type that was added later.
	case QUEST_TUTORIAL:
	case QUEST_CAMPAIGN:
	case QUEST_DUNGEON:
	case QUEST_DISPOSITION:
	case QUEST_CHAL_CAM:
	case QUEST_CHAL_DUN:
		break;
	}
	return EndStage(_battle.Stage()->ID, cleared, clearTime, cleared ? model.GetStars() : 0);
}

Request BattleEnding::RequestTowerEnd(bool cleared, int clearTime) const
{
	const GameInfo& info = GameInfo::Instance();
	const StageRow& stage = *_battle.Stage();
	// Only a win on the stage whose state is NOW sends a replay. A defeat, or a win on another
	// stage, is reported as an ordinary stage end with 0 stars.
	if (!cleared || info.TowerData->GetTowerState(info) != eArenaState::NOW)
		return EndStage(stage.ID, cleared, clearTime, 0);
	const std::vector<uint8_t> replay = _battle.Model().GetTowerReplay().ToBytes();
	if (replay.empty() || std::ssize(replay) > GetLargestTowerReplay(info))
		Screens().ShowToast(FLocalizeString::Instance().GetText("Tower_RePlayOver_Desc"));
	return Send_ReqTowerStageEnd(replay, stage.Section, _battle.Model().Field().BattleTurn);
}

// Defeat and victory ------------------------------------------------------------------------------------------------------

Task BattleEnding::LoseEffect() const
{
	Play(kDefeat);
	if (BattleHud* hud = BattleHud::Find())
		co_await Perform(hud->ShowGameEndAnim(false), "the defeat's banner");
}

Task BattleEnding::ShowWinEffect()
{
	const GameInfo& info = GameInfo::Instance();
	const bool isFirstClear = !IsRanked(_battle.BattleType()) && !_battle.IsTestScene && info.BattleResultData.IsFirstClear;
	// The story is awaited before the fanfare, so that the victory's music does not play into it.
	if (isFirstClear && DirectorUIManager::HasScenario(_battle.Stage()->StoryEndID.Str()))
	{
		Task story = DirectorUIManager::Instance().PlayScenario(_battle.Stage()->StoryEndID.Str());
		co_await story;
	}
	Play(kVictory);
	// Unlike the defeat's, this banner is not awaited: it runs beside the camera work. The member
	// slot keeps its task alive after this method has ended.
	if (BattleHud* hud = BattleHud::Find())
		_banner.Start(hud->ShowGameEndAnim(true));

	const BattleView& view = _battle.View();
	if (view.kWinLight)
		view.kWinLight->Owner().SetActive(true);
	// The main light goes out only if a victory light has replaced it; otherwise the figures would
	// lose their light.
	if (view.kWinLight && view.kMainLight)
		view.kMainLight->Owner().SetActive(false);
	for (BattleUnit* unit : _battle.Units().All())
	{
		unit->BattleEnd();
		unit->SetSDFLight(view.kWinLight.Get());
		if (!unit->IsPlayer())
			unit->SetActive(false);
	}

	BattleUnit& showcase = ShowcaseUnit();
	if (showcase.IsDead()) // nobody else was left
		showcase.Reborn();
	if (_battle.Directors().HasWinDirector(showcase))
		co_await Perform(_battle.Directors().PlayWinDirector(showcase), "the victory's director");
	else
		co_await MoveCameraToWinners();
}

// Picks the figure that the victory centres on: the first living one of the player's among the
// current unit, the displayed unit and then the allies in order. If the current unit is a monster,
// none is displayed, ally A is dead and ally B lives, it is B. If B is dead too, it is A, whom the
// caller revives.
BattleUnit& BattleEnding::ShowcaseUnit() const
{
	UnitList candidates = _battle.Units().AllyUnitList();
	// Taken before the insertion below, after which index 0 is the current unit. Throws if there
	// are no allies.
	BattleUnit* first = candidates.at(0);
	candidates.insert(candidates.begin(), { _battle.CurrentUnit(), _battle.View().DisplayUnit() });
	// The two units in front may be null or belong to the enemy, hence all three checks.
	const auto found =
		std::ranges::find_if(candidates, [](const BattleUnit* unit) { return unit && unit->IsPlayer() && !unit->IsDead(); });
	return found != candidates.end() ? **found : *first;
}

Task BattleEnding::MoveCameraToWinners() const
{
	const BattleConfig& config = GameInfo::Instance().BattleConfig;
	Vec3 sum{ 0 };
	float count = 0;
	for (BattleUnit* ally : _battle.Units().AllyUnitList())
		if (ally->IsActive() && !ally->IsDead())
		{
			// The camera aims at the middle of the starting places, so the winners must stand
			// there again.
			ally->SetPosition(ally->StartPos);
			ally->PlayAniEndAni(eAnimation::Win, eAnimation::WinIdle);
			sum += ally->StartPos;
			count++;
		}
	const Object& side = _battle.View().GetRoundCenterPos(eBattleUnitType::Player);
	const Vec3 away = side.Forward() * config.WIN_CAMERA_POS_OFFSET.z;
	Object& target = _battle.Owner().AddChild("WinView");
	// The horizontal offset follows the team's forward direction, while the height comes from the
	// configuration alone. With the centre at the origin, forward (1, 0, 0) and an offset of y 2
	// and z 4, the camera goes to (4, 2, 0). If no ally counts, the side's own position replaces
	// the average and nothing is divided by 0.
	target.SetPosition((count > 0 ? sum / count : side.Position()) + Vec3(away.x, config.WIN_CAMERA_POS_OFFSET.y, away.z));
	// The reverse of the horizontal offset, so the camera looks back at the team; in the example
	// along x -4.
	target.SetRotation(LookRotation({ -away.x, config.WIN_LOOK_HEIGHT, -away.z }));
	DravixCamera& rig = _battle.View().Rig();
	rig.SetSkillPath(true); // it stays there
	const TaskHandle move = rig.TweenMoveCr(target, config.WIN_EFFECT_DURATION);
	co_await move;
}

// What follows ------------------------------------------------------------------------------------------------------------

/// The banner makes way in the moment in which the result says the same word.
void BattleEnding::ShowResult(eScreen screen) const
{
	// The HUD is looked up when the callback runs, since it may have closed by then.
	const auto hideBanner = [](FComponent&) {
		if (BattleHud* hud = BattleHud::Find())
			hud->ScreenEffectRoot()->SetActive(false);
	};
	if (!_battle.IsTestScene)
		FManager::Instance().ShowUIWith(screen, hideBanner);
}

void BattleEnding::LeaveForLobby() const
{
	if (_battle.IsTestScene)
		return;
	GameInfo::Notes().SetLobbyOpenUI(_battle.BattleType(), _battle.Stage());
	Application::Instance().LoadScene(eSceneType::Lobby);
}
