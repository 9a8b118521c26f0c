/*
 * Gathers one load task for each thing the lobby is about to show, namely the theme, its
 * characters, the templates and the rolling banners, and then awaits them together instead of one
 * after another.
 */
#include "game/ui/lobby/LobbyPreload.h"

#include "game/characters/Spawn.h"
#include "game/rules/LobbyPlaces.h"
#include "game/rules/Pictures.h"
#include "game/rules/Store.h"
#include "game/services/ResourceMgr.h"
#include "game/state/GameInfo.h"

/// The one group that the scene change does not release. The lobby moves what it uses into its own.
static constexpr eResourceLoadType kGroup = eResourceLoadType::Any;

// Queued for every account, whatever theme and characters it has chosen.
static constexpr const char* kTemplates[] = { "Scene/Lobby.prefab", "UI/Prefab/Popup/MainPopup.prefab",
	"UI/Prefab/Unit/TopBarUnit.prefab", "UI/Prefab/Popup/DailyLoginBonusPopup.prefab" };

// `address` is taken by value: the coroutine then owns the string, and no caller's temporary has
// to live on while it is suspended.
template <class T>
static Task Preload(std::string address)
{
	co_await ResourceMgr::Instance().LoadAssetAsync<T>(std::move(address), kGroup);
}

Task PreloadLobby()
{
	const GameInfo& info = GameInfo::Instance();
	const LobbyThemaData places = LoadLobbyPlaces(info);
	std::vector<Task> loads;
	if (places.TableData)
		loads.push_back(PreloadFigure(GetThemeAddress(*places.TableData), kGroup));
	for (const LobbyUnitPosData& place : places.PosList)
		if (const UnitRow* row = info.GameTable->FindUnit(place.TID))
			loads.push_back(PreloadCharacter(FigureSource(*row), kGroup));
	for (const char* address : kTemplates)
		loads.push_back(Preload<Template>(address));
	// Both values of `hasWords` are requested, so three banners add six loads.
	for (const BannerRow* banner : GetLobbyBannerList(info, eBannerType::Lobby_Rolling))
		for (const bool hasWords : { true, false })
			loads.push_back(Preload<Texture>(GetBannerTexture(info, *banner, eBannerResType::Lobby_S, hasWords)));
	co_await All(std::move(loads));
}
