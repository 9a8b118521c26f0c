#include "game/ui/lobby/ContentNews.h"

#include "engine/core/Settings.h"
#include "engine/core/Text.h"
#include "game/base/FSaveData.h"
#include "game/rules/UnLock.h"
#include "game/state/GameInfo.h"
#include "game/ui/lobby/LobbyEntry.h"

/// Each account has its own.
static std::string KeyOf(const GameInfo& info) { return "AnnouncedContents." + std::to_string(info.UserData.UUID); }

bool CanEnter(const GameInfo& info, const ContentOpenCondRow& content)
{
	const bool isServed = content.Prefab != EnumName(eScreen::TowerPopup) || !IsTowerUnserved(info);
	return isServed && IsCheckContentOpen(info, content.Prefab, false);
}

void QueueMissedContents(const GameInfo& info)
{
	const Settings& store = info.Settings.Store();
	const std::string key = KeyOf(info);
	const bool isNewHere = !store.Has(key); // a veteran needs no tour of what he has used for months
	const std::string announced = store.GetText(key);
	const auto known = Split(announced, '/');
	std::vector<const ContentOpenCondRow*>& queue = GameInfo::Notes().ContentsOpenList;
	for (const ContentOpenCondRow& content : info.GameClientTable->ContentOpenConds)
		if (CanEnter(info, content) && std::ranges::count(queue, &content) == 0 &&
			std::ranges::count(known, std::string_view(content.Prefab)) == 0)
		{
			if (isNewHere)
				NoteAnnounced(info, content);
			else
				queue.push_back(&content);
		}
	if (!store.Has(key))
		info.Settings.Store().SetText(key, "");
}

void NoteAnnounced(const GameInfo& info, const ContentOpenCondRow& content)
{
	Settings& store = info.Settings.Store();
	const std::string key = KeyOf(info);
	store.SetText(key, Format("{0}{1}/", store.GetText(key), content.Prefab));
}
