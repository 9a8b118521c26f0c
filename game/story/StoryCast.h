/// The 3D characters of a story, by the names that its script gives them, and their light. A command for a name that is
/// not loaded changes nothing and completes at once.
#pragma once

#include "engine/render/Light.h"
#include "engine/scene/Class.h"
#include "engine/scene/Object.h"
#include "game/story/Commands.h"

class StoryUnit;

class StoryCast : public Component
{
	FIELDS(StoryCast, kUnitRoot, kUnitLight)

public:
	/// Hidden until a command shows it. A name is loaded once.
	Task LoadStoryUnit(std::string name, std::string path);
	/// Destroys all characters, and puts root and light back.
	void Clear();
	StoryUnit* GetStoryUnit(std::string_view name) const;
	std::vector<StoryUnit*> ShownUnits() const;
	/// A depth behind every character.
	float BackDepth() const;

	/// These two are false without the character.
	bool SetUnitLoadData(const VN_Char_Load& command);
	bool SetUnitData(const VN_Char_Set& command, const StoryDone& faceDone);
	void SetUnitFaceBlend(const VN_Char_Face& command, const StoryDone& done);
	void SetUnitFadeData(const VN_Char_Fade& command, const StoryDone& done);
	void SetUnitStateData(const VN_Char_State& command);
	void SetUnitRotData(const VN_Char_Rotation& command, const StoryDone& done);
	void SetUnitScaleData(const VN_Char_Scale& command, const StoryDone& done);
	void SetCharMoveData(const VN_Char_Move& command, const StoryDone& done);
	void SetUnitWeaponData(const VN_Char_Weapon& command, const StoryDone& done);
	void SetCharEmotionData(const VN_Char_Emotion& command, const StoryDone& done);
	void SetCharYAxisData(const VN_Char_YAxis& command);
	void StartShake_Char(const VN_Shake_Char& command, const StoryDone& done);
	void StartShake_OnOff(const VN_Shake_OnOff& command, const StoryDone& done);
	void StartLightRot(const VN_LightRot& command, const StoryDone& done);

	void StopUnitAction(std::string_view name);
	void StopUnitFaceBlend(std::string_view name);
	void StopUnitFade(std::string_view name);
	void StopAllUnitAction();
	void StopLightRot(const VN_LightRot& command, const StoryDone& done);
	/// Hides everybody at once, behind a transition.
	void ClearAllUnit();

	void SetDisplayOther(bool isCovered);
	void OnScreenSizeChangeCallback();

private:
	void OnLoaded() override;
	/// Null, after completing the command, when its character is missing.
	StoryUnit* UnitOrDone(const CharacterCommand& command, const StoryDone& done) const;
	std::vector<StoryUnit*> Units() const;
	void TurnLight(const Vec3& angles);
	Task RotateLight(Vec3 target, float seconds, StoryDone done);

	Object* kUnitRoot = nullptr;
	Light* kUnitLight = nullptr;
	std::vector<std::pair<std::string, Ref<StoryUnit>>> _unitDic; // in the order of loading
	Vec3 _firstLightAngles{ 0 };
	Vec3 _lightAngles{ 0 }; // as the script wrote them: read back from the rotation they would wrap
	TaskSlot _lightToken;
};
