/*
 * Gives the lobby tests a short way to the current stage, to a touch on the pupil of a place, and
 * to a main screen free of popups.
 */
#pragma once

#include "game/characters/model/DravixUnit.h"
#include "game/screens/CommonUIManager.h"
#include "game/screens/Widgets.h"
#include "game/ui/lobby/LobbyUIManager.h"
#include "game/ui/lobby/main/UIMainPopup.h"
#include "tests/support/game/Player.h"

#include <gtest/gtest.h>

inline LobbyUIManager& Stage() { return *LobbyUIManager::Instance(); }
inline const LobbyUnitPosData& Place(size_t position) { return Stage().GetCurrentThemaData().PosList.at(position); }

inline void TouchPupil(Player& player, size_t position)
{
	// Aims 1.2 above the model's origin, because the origin itself may be no part of the body to
	// hit. TapAt takes fractions of the screen, hence the viewport position.
	const Vec3 chest = Stage().FindModel(Place(position).TID)->Owner().Position() + kUp * 1.2f;
	player.TapAt(Vec2(Stage().GetLobbyBGCam().WorldToViewport(chest)));
}

/// Closes whatever stands over the main screen, as an impatient player does, until that has taken input for a second.
inline void DismissPopups(Player& player)
{
	int freeFrames = 0;
	const auto isFree = [&] {
		// One covered or blocked check sets the count back to zero, so only 31 free ones in a row
		// end the wait.
		freeFrames = player.CanTap("BattleBtn") && FManager::Instance().GetLastActiveUI() == player.Screen<UIMainPopup>()
			? freeFrames + 1
			: 0;
		for (const char* button : { "SystemMessageUnit/kOkBtn", "MessageCountDownPopup/kOkBtn" })
			if (player.CanTap(button))
				player.Tap(button);
		// Back is pressed only while something else is on top, as on the bare main screen it would
		// ask about quitting.
		if (player.Screen<UIMainPopup>() && FManager::Instance().GetLastActiveUI() != player.Screen<UIMainPopup>())
			player.PressBack();
		return freeFrames > 30;
	};
	player.WaitUntil(isFree, "a lobby that takes input");
}
