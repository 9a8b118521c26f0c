/*
 * Lists the title screen, visited in its own scene with a second's wait.
 */
#include "Sweep.h"

#include "game/title/UITitlePopup.h"

static const Visits visits = {
	Visit<UITitlePopup>().InScene("Title").Then([](Player& player) {
		player.Wait(1); /* for the curtain */
	}),
};
