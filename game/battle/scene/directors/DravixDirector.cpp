/*
 * Binds allies and scenery of the running battle to the tracks of a background's timeline, then
 * plays it once per call. Init looks the actors up at that moment, so the allies must exist by
 * then, and leaves the object inactive. Both directors play through one shared task, which
 * switches the object on, waits for the timeline's length and switches it off again.
 */
#include "game/battle/scene/directors/DravixDirector.h"

#include "engine/animation/VirtualCamera.h"
#include "game/battle/scene/directors/DirectorAssets.h"
#include "game/battle/scene/flow/BattleManager.h"
#include "game/battle/scene/level/DravixBackground.h"
#include "game/battle/scene/units/BattleUnit.h"

static Task PlayOnce(Object& root)
{
	TimelinePlayer* player = root.Find<TimelinePlayer>();
	if (player == nullptr)
		co_return;
	root.SetActive(true);
	// Stopped first, so that a second start while the timeline still runs begins at its beginning.
	player->Stop();
	player->Play();
	co_await Seconds(player->Duration());
	root.SetActive(false);
	// The root is inactive by now, so the search has to include inactive objects.
	if (root.FindInTree<VirtualCamera>(true) != nullptr)
		ReturnCameraToRig();
}

static Object* FindActor(const DravixDirector::cDirectorValue& info)
{
	BattleManager& battle = BattleManager::Instance();
	if (info.TrackType == eDirectorTrackType::Background && battle.BackGroundObj() != nullptr)
		return battle.BackGroundObj()->Owner().FindChild(info.SceneObjPath);
	// The whole name must match; an ally who is not in this battle gives null, and her track stays
	// unbound.
	if (info.TrackType == eDirectorTrackType::Char)
		for (const BattleUnit* ally : battle.Units().AllyUnitList())
			if (ally->Owner().Name() == info.SceneObjPath)
				return &ally->Owner();
	return nullptr;
}

void DravixDirector::Init()
{
	TimelinePlayer* player = Owner().Find<TimelinePlayer>();
	// The flag is tested last: without a player it stays false, and a later call may try again.
	if (player == nullptr || std::exchange(_init, true))
		return;
	const Object* ui = Owner().FindChild("UI");
	Camera* mainCamera = Camera::FindMain(GetWorld());
	if (Camera* overlay = ui != nullptr ? ui->FindInTree<Camera>(true) : nullptr; overlay != nullptr && mainCamera != nullptr)
		mainCamera->AddToStack(*overlay);
	for (const cDirectorValue& info : Infos)
		if (Object* actor = FindActor(info))
			player->Bind(info.PlayableName, *actor);
	Owner().SetActive(false);
}

void DravixDirector::PlayDirector() { _play.Start(PlayOnce(Owner())); }

void DravixRoundDirector::Init()
{
	TimelinePlayer* player = Owner().Find<TimelinePlayer>();
	if (player == nullptr || player->GetTimeline() == nullptr || std::exchange(_init, true))
		return;
	const UnitList allies = BattleManager::Instance().Units().AllyUnitList();
	for (const TimelinePlayer::Output& output : player->Outputs())
	{
		// Tracks without an entry keep whatever the template bound to them.
		const auto info = std::ranges::find(kRoundInfos, output.track, &cRoundDirectorValue::kPlayableName);
		if (info == kRoundInfos.end())
			continue;
		const auto ally = std::ranges::find(allies, info->kPosIndex, &BattleUnit::PosIndex);
		if (ally != allies.end() && info->kRoundType == eRoundDirectorType::Unit_Transform)
			player->Bind(output.track, (*ally)->Owner());
		else if (ally != allies.end() && info->kRoundType == eRoundDirectorType::Unit_Anim)
			player->Bind(output.track, **ally);
	}
	Owner().SetActive(false);
}

void DravixRoundDirector::PlayRoundDirector()
{
	// The flag also tells that there is a player with a timeline, since Init sets it only then.
	if (_init)
		_playCr.Start(PlayOnce(Owner()));
}
