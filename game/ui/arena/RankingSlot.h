/// What the rows about other players share, in arena and tower.
#pragma once

#include "game/screens/Screen.h"
#include "game/state/TowerData.h"
#include "game/ui/slots/UICharListSlot.h"
#include "game/ui/slots/UIUserIconListSlot.h"

/// Fills the slots by position and empties the rest. A tap opens the unit's card.
void ShowArenaTeam(const std::vector<UICharListSlot*>& slots, const std::vector<ArenaUnitInfoData>& team);

/// Another player's picture, name, school and team.
class PlayerSlot : public FSlot
{
	FIELDS(PlayerSlot, kUserMarkSlot, kNickNameLabel, kSchoolTagLabel, kUnitSlotList)

protected:
	void ShowPlayer(const UserInfoData& player, const std::vector<ArenaUnitInfoData>& team);
	void ShowPlayer(const ArenaMatchUserInfoData& player);

private:
	UIUserIconListSlot* kUserMarkSlot = nullptr;
	Label* kNickNameLabel = nullptr;
	Optional<Label> kSchoolTagLabel;
	std::vector<UICharListSlot*> kUnitSlotList;
};

/// The same with a rank medal.
class RankingSlot : public PlayerSlot
{
	FIELDS(RankingSlot, kRankBGSpr, kRankIconSpr, kRankLabel, kMeRank)

protected:
	void ShowRank(int rank, int64_t userId);

private:
	Optional<Sprite> kRankBGSpr;
	Sprite* kRankIconSpr = nullptr;
	Label* kRankLabel = nullptr;
	Optional<Object> kMeRank;
};

/// Base of the ranking windows: a list with buttons to its ends.
class RankingPopup : public FComponent
{
	FIELDS(RankingPopup, kRankingFList)
	OPERATIONS(RankingPopup, OnClick_MoveTop, OnClick_MoveBottom)

protected:
	/// From the start, with that row on top.
	void ShowFrom(int index);

	FList* kRankingFList = nullptr;

private:
	void OnClick_MoveTop() { kRankingFList->OnClick_MoveFirst(); }
	void OnClick_MoveBottom() { kRankingFList->OnClick_MoveLast(); }
};

/// For a season screen whose opening request has failed: it does not appear, and no battle follows by itself later.
void GiveUpOpening(FComponent& screen);
