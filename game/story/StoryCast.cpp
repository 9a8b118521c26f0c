/*
 * Keeps a story's characters by name and carries out on them what the commands ask. Loading enters
 * each character hidden in _unitDic, where later commands find it by name, and Clear destroys them
 * all. An unknown name is no error: the request is reported as done, refused with false or
 * ignored, so that the story can go on. The cast also turns the story's light. OnLoaded must come
 * before the first Clear, because it records the angles to which Clear returns.
 */
#include "game/story/StoryCast.h"

#include "engine/render/Light.h"
#include "game/characters/model/StoryUnit.h"
#include "game/story/StoryUnits.h"

#include <algorithm>

// Distance in depth between neighbours: the first three characters loaded stand at 5, 10 and 15.
static constexpr int kDepthStep = 5;
static constexpr int kStoryLightLayer = 7; // no scene's sun reaches it

static StoryTiming TimingOf(const VisualNovelContents& command) { return { command.Time, command.Next }; }

void StoryCast::OnLoaded()
{
	// One copy stays as it is for Clear, the other follows each turn of the light.
	_lightAngles = _firstLightAngles = kUnitLight->Owner().LocalEuler();
	kUnitLight->lightLayers = 1u << kStoryLightLayer;
}

// Takes its strings by value, because a coroutine may outlive the caller's arguments while it
// waits.
Task StoryCast::LoadStoryUnit(std::string name, std::string path)
{
	// The first unit under a name stays, even if a later record gives another path.
	if (GetStoryUnit(name) != nullptr)
		co_return;
	StoryUnit* unit = co_await CreateStoryUnitAsync(path, kUnitRoot, kUnitLight);
	// A failed load enters nothing, so later commands treat the character as unknown.
	if (unit == nullptr)
		co_return;
	unit->Owner().SetLocalEuler({ 0, 180, 0 });
	unit->Owner().SetActive(false);
	unit->Owner().SetName(name);
	unit->SetRenderingLight(kStoryLightLayer);
	_unitDic.emplace_back(name, unit);
	// Must follow the entry into the map, since the size then includes this unit. Before it, the
	// first would get depth 0.
	unit->SetZAxis(static_cast<int>(_unitDic.size()) * kDepthStep);
}

void StoryCast::Clear()
{
	// Comes first, or a turn still under way could move the light again after it has been reset
	// below.
	_lightToken.Cancel();
	for (StoryUnit* unit : Units())
	{
		unit->Owner().SetActive(false);
		unit->Owner().Destroy();
	}
	_unitDic.clear();
	kUnitRoot->SetLocalPosition(Vec3(0));
	TurnLight(_firstLightAngles);
}

StoryUnit* StoryCast::GetStoryUnit(std::string_view name) const
{
	for (const auto& [known, unit] : _unitDic)
		if (known == name)
			return unit.Get();
	return nullptr;
}

StoryUnit* StoryCast::UnitOrDone(const CharacterCommand& command, const StoryDone& done) const
{
	StoryUnit* unit = GetStoryUnit(command.CharName);
	// Reports for the caller, who therefore acts only on a unit that was found and must not call
	// `done` for null again.
	if (unit == nullptr)
		done();
	return unit;
}

std::vector<StoryUnit*> StoryCast::Units() const
{
	std::vector<StoryUnit*> units;
	for (const auto& [name, unit] : _unitDic)
		if (unit)
			units.push_back(unit.Get());
	return units;
}

std::vector<StoryUnit*> StoryCast::ShownUnits() const
{
	std::vector<StoryUnit*> units = Units();
	std::erase_if(units, [](const StoryUnit* unit) { return !unit->Owner().IsActiveSelf(); });
	return units;
}

// Lies beyond the depths given on loading: with three characters it is (2 * 3 + 2) * 5 = 40, while
// the last of them stands at 15.
float StoryCast::BackDepth() const { return static_cast<float>((2 * _unitDic.size() + 2) * kDepthStep); }

// Commands --------------------------------------------------------------------------------------------------------------

bool StoryCast::SetUnitLoadData(const VN_Char_Load& command)
{
	StoryUnit* unit = GetStoryUnit(command.CharName);
	if (unit != nullptr) // its stop does nothing, so it must not use up the character's next one
		unit->SetLoadData(command.TargetPos, { .Time = command.Time });
	return unit != nullptr;
}

bool StoryCast::SetUnitData(const VN_Char_Set& command, const StoryDone& faceDone)
{
	StoryUnit* unit = GetStoryUnit(command.CharName);
	// Returns without touching `faceDone`; the command sees the false and reports by itself.
	if (unit == nullptr)
		return false;
	unit->SetCharNowData(command.MoveType, command.XAxis, command.BodyAni, command.BodyAniEnd, TimingOf(command));
	// With no face to blend, its half of the command is over at once and only the time remains.
	if (command.BlendString.empty())
		faceDone();
	else
		unit->SetFaceBlendShapes(command.BlendString, command.Time, faceDone);
	return true;
}

void StoryCast::SetUnitFaceBlend(const VN_Char_Face& command, const StoryDone& done)
{
	if (command.BlendString.empty())
		done();
	else if (StoryUnit* unit = UnitOrDone(command, done))
		unit->SetFaceBlendShapes(command.BlendString, command.Time, done);
}

void StoryCast::SetUnitFadeData(const VN_Char_Fade& command, const StoryDone& done)
{
	if (StoryUnit* unit = UnitOrDone(command, done))
		unit->PlayFade(command.FadeType, command.XAxis, command.Time, done);
}

void StoryCast::SetUnitStateData(const VN_Char_State& command)
{
	// Collects the characters over all three calls below. It serves both to leave them out of a
	// later "ALL" and to set their depths.
	std::vector<StoryUnit*> order;
	const auto give = [&](const std::vector<std::string>& names, eStoryUnitStateType state) {
		// Unknown names are skipped. A hidden character cannot be made to talk, but it can be set
		// to listen or stand.
		std::vector<StoryUnit*> units;
		// "ALL" counts only as the first name, and any names after it are ignored. It means those
		// shown and not yet given a state: with Ann talking and "ALL" listening, Ben and Eve
		// listen and Ann goes on talking.
		if (!names.empty() && names.front() == "ALL")
		{
			units = ShownUnits();
			std::erase_if(units, [&](StoryUnit* unit) { return std::ranges::find(order, unit) != order.end(); });
		}
		else
			for (const std::string& name : names)
				if (StoryUnit* unit = GetStoryUnit(name);
					unit != nullptr && (state != eStoryUnitStateType::Talk || unit->Owner().IsActiveSelf()))
					units.push_back(unit);
		for (StoryUnit* unit : units)
		{
			unit->SetStoryUnitState(state);
			order.push_back(unit);
		}
	};
	// The order of these calls is the order in depth, so those who talk come first.
	give(command.Talk, eStoryUnitStateType::Talk);
	give(command.Listen, eStoryUnitStateType::Listen);
	give(command.Stand, eStoryUnitStateType::Stand);
	// One talker and two listeners get 5, 10 and 15. A character named twice ends up with the
	// depth of its last mention.
	for (std::size_t i = 0; i < order.size() && !command.Fixed; ++i)
		order[i]->SetZAxis(static_cast<int>(i + 1) * kDepthStep);
}

void StoryCast::SetUnitRotData(const VN_Char_Rotation& command, const StoryDone& done)
{
	if (StoryUnit* unit = UnitOrDone(command, done))
		unit->SetRotation(command.Rotation, TimingOf(command), done);
}

void StoryCast::SetUnitScaleData(const VN_Char_Scale& command, const StoryDone& done)
{
	if (StoryUnit* unit = UnitOrDone(command, done))
		unit->SetScale(command.Scale, TimingOf(command), done);
}

void StoryCast::SetCharMoveData(const VN_Char_Move& command, const StoryDone& done)
{
	if (StoryUnit* unit = UnitOrDone(command, done))
		unit->SetMoveData(command.XAxis, TimingOf(command), done);
}

void StoryCast::SetUnitWeaponData(const VN_Char_Weapon& command, const StoryDone& done)
{
	if (StoryUnit* unit = GetStoryUnit(command.CharName))
	{
		unit->SetWeapon(command.WeaponPathList, command.BoneList, command.Show);
		// The layer given on loading came before these weapons, so it is set again to let the
		// story's light reach them.
		unit->SetRenderingLight(kStoryLightLayer);
	}
	done();
}

void StoryCast::SetCharEmotionData(const VN_Char_Emotion& command, const StoryDone& done)
{
	if (const StoryUnit* unit = UnitOrDone(command, done))
		unit->SetEmotionObj(command.EmotionName, command.EmotionActive, done);
}

void StoryCast::SetCharYAxisData(const VN_Char_YAxis& command)
{
	// Moves the root and with it every character below it, keeping x and z. The height stays for
	// later commands until Clear resets it.
	const Vec3 place = kUnitRoot->LocalPosition();
	kUnitRoot->SetLocalPosition({ place.x, command.YAxis, place.z });
}

void StoryCast::StartShake_Char(const VN_Shake_Char& command, const StoryDone& done)
{
	if (StoryUnit* unit = UnitOrDone(command, done))
		unit->PlayShake(command.Time, false, command.Power, done);
}

void StoryCast::StartShake_OnOff(const VN_Shake_OnOff& command, const StoryDone& done)
{
	// Passes no `done` to the shake, because this command is over as soon as the shake is
	// switched; another one switches it off.
	if (StoryUnit* unit = GetStoryUnit(command.CharName); unit != nullptr && command.On)
		unit->PlayShake(command.Time, true, command.Power, {});
	else if (unit != nullptr)
		unit->StopShake();
	done();
}

void StoryCast::StopUnitAction(std::string_view name)
{
	if (StoryUnit* unit = GetStoryUnit(name))
		unit->StopAction();
}

void StoryCast::StopUnitFaceBlend(std::string_view name)
{
	if (StoryUnit* unit = GetStoryUnit(name))
		unit->StopFaceBlendShapes();
}

void StoryCast::StopUnitFade(std::string_view name)
{
	if (StoryUnit* unit = GetStoryUnit(name))
		unit->StopFade();
}

void StoryCast::StopAllUnitAction()
{
	for (StoryUnit* unit : Units())
		unit->StopAction();
}

void StoryCast::ClearAllUnit()
{
	// A fade with no duration and nobody waiting for it. Hidden characters are left out.
	for (StoryUnit* unit : ShownUnits())
		unit->PlayFade(eVNProduction::FADE_OUT, 0, 0, {});
}

void StoryCast::SetDisplayOther(bool isCovered)
{
	for (StoryUnit* unit : Units())
		unit->SetDisplayState(isCovered);
}

void StoryCast::OnScreenSizeChangeCallback()
{
	for (StoryUnit* unit : Units())
		unit->OnScreenSizeChangeCallback();
}

// The light -------------------------------------------------------------------------------------------------------------

void StoryCast::TurnLight(const Vec3& angles) { kUnitLight->Owner().SetLocalEuler(_lightAngles = angles); }

void StoryCast::StartLightRot(const VN_LightRot& command, const StoryDone& done)
{
	// Runs under the token so that StopLightRot and Clear can cancel it.
	_lightToken.Start(RotateLight(command.TargetRot, command.Time, done));
}

Task StoryCast::RotateLight(Vec3 target, float seconds, StoryDone done)
{
	// A copy, since TurnLight overwrites _lightAngles at every step. Each angle goes straight to
	// its target: from 350 to 10 it passes 180 halfway and does not take the short way round.
	const Vec3 start = _lightAngles;
	co_await Animate(seconds, [&](float share) { TurnLight(start + (target - start) * share); });
	done();
}

void StoryCast::StopLightRot(const VN_LightRot& command, const StoryDone& done)
{
	// Cancelled before the final angles are set, so that no later step replaces them. After a turn
	// that has already finished, this only sets the same angles again.
	_lightToken.Cancel();
	TurnLight(command.TargetRot);
	done();
}
