/// Plays cut-scenes over the screens: loads each Director once, hides the open screens, shows the skip button, and brings
/// the screens back. Callers start one play at a time.
///
///     co_await DirectorUIManager::Instance().PlayScenario(stage.StoryEndID);
#pragma once

#include "engine/scene/Singleton.h"
#include "game/screens/director/Director.h"
#include "schema/ScreenEnums.h"

#include <map>

class DirectorUIManager : public MonoSingleton<DirectorUIManager>
{
	COMPONENT(DirectorUIManager)

public:
	/// A story's prologue or epilogue. The callback also runs when it is missing. The music stays off.
	Task PlayScenario(std::string storyId, std::function<void()> callBack = {});
	static bool HasScenario(const std::string& storyId);

	// The steps of a play

	/// Loads and prepares it behind a black block, then hides the screens and, if told so, stops the music. Null, with a logged
	/// error, if there is none; the screens then stay.
	TaskOf<Director*> GetDirector(std::string path, bool stopsMusic = true);
	/// Plays it with those buttons, until its end or a tap on one of them.
	Task PlayToEnd(Ref<Director> director, eDirectorButtonType buttons);
	/// Ends and hides all directors.
	void HideAll();
	/// That, and the buttons go and the screens come back.
	void ReturnToScreens();
	/// Shows the cut-scene buttons, and lets them skip.
	void ShowButtons(eDirectorButtonType buttons);
	void OnClick_Skip() { _isSkip = true; }
	void OnClick_SkipAll() { _isSkip = _isAllSkipped = true; }
	void ClearSkip() { _isSkip = _isAllSkipped = false; }
	bool IsSkip() const { return _isSkip; }
	/// Also what the skip button stops at.
	bool IsAllSkipped() const { return _isAllSkipped; }

private:
	std::map<std::string, Ref<Director>> _directorDic; // by address
	bool _isSkip = false, _isAllSkipped = false;
};

/// Marks a cut-scene's own widgets.
class CinematicUI : public Component
{
	COMPONENT(CinematicUI)
};
