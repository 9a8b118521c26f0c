/// The port through which cut-scene code plays a story script: the story screens lie above this library.
#pragma once

#include "engine/task/Task.h"
#include "game/base/Singleton.h"

#include <string>

class StoryPlayer : public Singleton<StoryPlayer>
{
public:
	/// Over the open scene. Ends when the story is over or skipped, or the player has read why it cannot be shown.
	virtual Task PlayStageStory(std::string storyId) = 0;

protected:
	~StoryPlayer() = default;
};
