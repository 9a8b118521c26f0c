/// Lets the lobby's characters react to a touch and speak. Stands on the main screen, and rests while that is covered.
#pragma once

#include "engine/task/Task.h"
#include "game/ui/common/UICharTalkUnit.h"
#include "schema/AnimationEnums.h"

#include <map>

class DravixUnit;

class LobbyCharacterTouch : public Component
{
	FIELDS(LobbyCharacterTouch, kCharTalkUnit)

public:
	static constexpr int kGreeting = 1, kFirstTouchLine = 2, kLastTouchLine = 4;
	static constexpr int kAnyTouchLine = -1;

	/// Ignored while the unit is reacting.
	void PlayCharacterAnim(DravixUnit& unit);
	/// Cuts off the line that is being spoken.
	void PlayCharacterVoice(DravixUnit& unit, int playNum);
	void StopCharacterVoice();
	/// Those who are reacting go back to their idle.
	void StopCharacterAnim();

protected:
	void OnFrame() override;
	void OnDeactivated() override;

private:
	void CheckRayCastLobbyCharacter(const Vec2& pixel);
	Task React(Ref<DravixUnit> unit, eAnimation reaction);
	void MoveBoxOffPupils();
	Task Speak(Ref<DravixUnit> unit, int playNum);
	struct Line
	{
		std::string text; // its key
		int voice = 0;    // the number of the recording
	};
	Line DrawLine(int unitId, int playNum) const;

	UICharTalkUnit* kCharTalkUnit = nullptr;
	std::string _lastLine;
	Ref<DravixUnit> _speaker;
	TaskSlot _voice;
	std::map<int, TaskSlot> _reactions; // by unit id
};
