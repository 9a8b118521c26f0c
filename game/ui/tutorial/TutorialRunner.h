/// Runs the tutorial's steps one after the other in a single task, which a change of scenes ends together with its overlay and
/// its input block. It lives as long as the game, and is the battle's port to the tutorial.
#pragma once

#include "engine/scene/Singleton.h"
#include "game/battle/scene/flow/BattleTutorial.h"
#include "game/core/SceneParts.h"
#include "schema/ProgressEnums.h"

struct StepScript;
struct TutorialRow;

class TutorialRunner : public MonoSingleton<TutorialRunner>, public BattleTutorial, public LeavesScene
{
	COMPONENT(TutorialRunner)

public:
	void Play(eTutorialStep step);
	/// Stores the step on the server first.
	void PlayChapter(eTutorialStep step);
	bool IsPlaying() const { return _script.IsRunning(); }
	/// The step that ran last. Unlike `UserData.TutorialStep`, no answer of the server overwrites it.
	eTutorialStep Step() const { return _step; }

	// BattleTutorial
	std::vector<int> Team() const override;
	bool TakesBattleStart() override;
	bool TakesTurnStart() override;
	bool TakesChoice() override;

protected:
	void OnCreated() override;
	void OnLeaveScene(eSceneType next) override;

private:
	bool PlayIfAt(eTutorialStep current, eTutorialStep played);
	bool IsBossFinale() const;
	void HideGuide();
	Task Run(eTutorialStep first);
	Task RunSteps(eTutorialStep step);
	Task StoreAndRun(eTutorialStep step);
	Task GiveUpChapter();

	eTutorialStep _step = eTutorialStep::Start;
	TaskSlot _script;
};
