/*
 * Sets up the scenery of a battle map and changes it as the rounds go by. Init comes first: it
 * shows the sky, derives the map's name, sets up the tower floor if there is one, and lets
 * BindTriggers pair the table's rows of that name with the map's animators. During the battle
 * PlayRoundEffects fires a round's cues and then switches objects through UpdateRoundObject, while
 * the PlayMapTrigger overloads pass events on to the bound triggers.
 */
#include "game/battle/scene/level/DravixBackground.h"

#include "engine/render/PostEffects.h"
#include "engine/widget/Label.h"
#include "game/state/GameInfo.h"

static constexpr int kFloorsPerSky = 10;
static constexpr int kFirstSummitFloor = 50; // from here on every floor is a boss floor

static void SetAllActive(const std::vector<Ref<Object>>& objects, bool active)
{
	for (const Ref<Object>& object : objects)
		if (object)
			object->SetActive(active);
}

void BattleAniTrigger::SetAniTrigger() const
{
	if (AnimationController* animator = Owner().Find<AnimationController>())
		animator->SetTrigger("AniTrigger");
}

void DravixBackground::Init(const GameInfo& info, int towerFloor)
{
	ShowSky();
	// Without "(Clone)" in the name, find returns npos and substr keeps all of it.
	_mapName = Owner().Name().substr(0, Owner().Name().find("(Clone)"));
	std::erase(_mapName, ' ');
	if (const PostEffects* volume = Owner().FindInTree<PostEffects>())
		_postProcessObj = volume->Owner();
	if (towerFloor > 0)
	{
		ShowFloor(towerFloor);
		if (const DravixArenaTowerObj* entry = GetFloorObj(info, towerFloor))
			SetAllActive(entry->EnableObjs, true);
	}
	BindTriggers(info);
}

void DravixBackground::SetVisiblePostprocess(bool visible) const
{
	if (_postProcessObj)
		_postProcessObj->SetActive(visible);
}

void DravixBackground::SetActiveFog(bool active) const { GetWorld().Get<Renderer>().sky.fogEnd = active ? fogEnd : 0; }

// The tower ---------------------------------------------------------------------------------------------------------------

void DravixBackground::ShowFloor(int floor) const
{
	SetAllActive(FloorSkyObj, false);
	// Floors 1 to 10 give index 0 and 11 to 20 give 1. A floor beyond the last piece shows no sky
	// piece.
	const auto skyIndex = static_cast<size_t>(std::max(floor - 1, 1) / kFloorsPerSky);
	if (Object* piece = skyIndex < FloorSkyObj.size() ? FloorSkyObj[skyIndex].Get() : nullptr)
	{
		// The clouds sink as the player climbs.
		const float climbed = static_cast<float>(floor <= kFloorsPerSky ? floor : floor - kFloorsPerSky) / kFloorsPerSky;
		piece->SetActive(true);
		// Floor 5 gives a share of 0.5 and a height of -8, and so does floor 15. From floor 20 on
		// the clamp holds the height at -12.
		piece->SetLocalPosition({ piece->LocalPosition().x, -4 - 8 * Clamp01(climbed), piece->LocalPosition().z });
	}
	for (const Ref<Object>& text : FloorTxMesh)
		if (Label* label = text ? text->Find<Label>() : nullptr)
			label->SetText((floor < 10 ? "0" : "") + std::to_string(floor));
}

const DravixArenaTowerObj* DravixBackground::GetFloorObj(const GameInfo& info, int floor) const
{
	// The kind of floor has to agree as well as the range, so an ordinary and a boss entry may
	// cover the same floors. Among equals the first in the list wins.
	const bool isBossFloor = floor >= kFirstSummitFloor || std::ranges::count(info.GameConfig.TowerFloorRankList, floor) > 0;
	for (const DravixArenaTowerObj& entry : ArenaTowerObjs)
		if (entry.MinFloor <= floor && floor <= entry.MaxFloor && entry.IsBoosFloor == isBossFloor)
			return &entry;
	return nullptr;
}

// Rounds ------------------------------------------------------------------------------------------------------------------

void DravixBackground::ActiveGameStartObjectList() const { SetAllActive(GameStartActiveObjs, true); }

Task DravixBackground::PlayRoundEffects(int round)
{
	// A round without an entry ends here and never reaches UpdateRoundObject, so a change of
	// scenery needs an entry even if it has no cues.
	const auto effect = std::ranges::find(RoundEffects, round, &DravixRoundEffect::Round);
	if (effect == RoundEffects.end())
		co_return;
	for (const Ref<BattleAniTrigger>& trigger : effect->AniTriggerList)
		if (trigger)
			trigger->SetAniTrigger();
	// The scenery can be gone when the delay ends, so after the wait its members may be touched
	// only while this reference holds.
	const Ref<DravixBackground> self = this; // it runs as a task of the battle
	co_await Seconds(effect->Delay);
	if (self)
		UpdateRoundObject(round);
}

void DravixBackground::UpdateRoundObject(int round) const
{
	for (const DravixRoundObj& entry : RoundObjs)
		if (entry.Round == round + 1)
		{
			// Disabling goes first, so an object that stands in both lists ends up active.
			SetAllActive(entry.DisableObjs, false);
			SetAllActive(entry.EnableObjs, true);
		}
}

// Map triggers ------------------------------------------------------------------------------------------------------------

void DravixBackground::BindTriggers(const GameInfo& info)
{
	size_t index = 0;
	// Taken by reference because InitTrigger keeps the row's address; a copy would be gone after
	// the loop.
	for (const MapTriggerRow& row : info.GameClientTable->MapTriggers)
	{
		if (row.BackgroundPB != _mapName)
			continue;
		if (index < MapTriggers.size() && MapTriggers[index])
		{
			BackgroundTrigger& trigger = MapTriggers[index]->Owner().GetOrAdd<BackgroundTrigger>();
			trigger.InitTrigger(row);
			_mapTriggerList.emplace_back(trigger);
		}
		// Counts this map's rows even where the slot is empty or absent, so the third row belongs
		// to MapTriggers[2] whatever became of the first two.
		index++;
	}
	// ActiveGameStartObjectList switches them on again. A map without rows leaves them as they
	// are.
	if (index > 0)
		SetAllActive(GameStartActiveObjs, false);
}

void DravixBackground::PlayMapTrigger(
	const Vec3& target, std::string_view keyword, eBattleActionType actionType, eAniEvent_HitAniType hitType) const
{
	for (const Ref<BackgroundTrigger>& trigger : _mapTriggerList)
		if (trigger &&
			(trigger->CheckDistance() <= 0 || distance(target, trigger->Owner().Position()) <= trigger->CheckDistance()))
			trigger->PlayTrigger(keyword, actionType, hitType);
}

// Distance plays no part here, since the call names its trigger by scene and index.
void DravixBackground::PlayMapTrigger(std::string_view sceneName, int index) const
{
	for (const Ref<BackgroundTrigger>& trigger : _mapTriggerList)
		if (trigger)
			trigger->PlayTrigger(sceneName, index);
}
