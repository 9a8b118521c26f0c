/*
 * Visits the main lobby and its edit popup in the Lobby scene, the latter also with UnitTab
 * tapped.
 */
#include "Sweep.h"
#include "game/ui/lobby/edit/UILobbyEditPopup.h"
#include "game/ui/lobby/main/UIMainPopup.h"

static const Visits visits = {
	Visit<UIMainPopup>().InScene("Lobby"),
	Visit<UILobbyEditPopup>().InScene("Lobby"),
	Visit<UILobbyEditPopup>().InScene("Lobby").As("Pupils").Then([](Player& player) { player.Tap("UnitTab"); }),
};
