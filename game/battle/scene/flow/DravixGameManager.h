/// The battle scene's screen manager: it opens the HUD before the battle loads.
#pragma once

#include "game/screens/FManager.h"

class DravixGameManager : public FManager
{
	COMPONENT(DravixGameManager)

public:
	/// Null outside the battle scene.
	static DravixGameManager* Find() { return dynamic_cast<DravixGameManager*>(FManager::Find()); }

	Task Init() override;
	/// Only in a QA build.
	void ShowQAPopup();
};
