/// The pause after a search, and the matchup of two arena teams: the last battle with its replay, or the current opponent.
#pragma once

#include "game/ui/arena/RankingSlot.h"
#include "game/ui/common/UIGoodsUnit.h"

/// Opens the battle preparation.
TaskHandle PrepareArena(eBattleSettingType setting);
/// Opens the matchup of the last battle.
void ShowArenaReplay();
/// The emblem, and the name in the tier's colour.
void ShowArenaTier(Sprite& emblem, Label& name, const ArenaPvPRow& tier);
/// The player's own units by position, with their ban marks.
/// With `places`, those that are still free can be seen.
void ShowArenaDeck(const std::vector<UICharListSlot*>& slots, const DeckData& deck, size_t places = 0);

class UIArenaMatchingWaitPopup : public FComponent
{
	COMPONENT(UIArenaMatchingWaitPopup)

public:
	/// Runs after the pause, once the popup has begun to close.
	void SetData(std::function<void()> callBack) { _callBack = std::move(callBack); }
	void InitComponent() override { _pause.Start(Pause()); }
	bool IsBackButton() override { return false; }

protected:
	void OnDeactivated() override { _pause.Cancel(); }

private:
	Task Pause();

	std::function<void()> _callBack;
	TaskSlot _pause;
};

/// One side of the matchup.
class UIArenaSideUnit : public FUnit
{
	FIELDS(UIArenaSideUnit, kLeaderTex, kNickNameLabel, kScoreLabel, kTierSpr, kTierLabel, kPowerLabel, kUnitSlotList, kWinObj,
		kLoseObj)

public:
	/// Without `hasWon` the battle is still to be fought.
	void Show(const ArenaMatchUserInfoData& player, std::optional<bool> hasWon);
	void ShowDeck(const DeckData& deck);

private:
	void ShowLeader();

	Picture* kLeaderTex = nullptr;
	Label *kNickNameLabel = nullptr, *kScoreLabel = nullptr, *kTierLabel = nullptr, *kPowerLabel = nullptr;
	Sprite* kTierSpr = nullptr;
	std::vector<UICharListSlot*> kUnitSlotList;
	Object *kWinObj = nullptr, *kLoseObj = nullptr;
};

class UIArenaMatchingPopup : public FComponent
{
	FIELDS(UIArenaMatchingPopup, kMySide, kEnemySide, kReplayObj, kOpponentObj, kRematchPrice)
	OPERATIONS(UIArenaMatchingPopup, OnClick_ReplayBtn, OnClick_BattleReadyBtn, OnClick_RematchBtn)

public:
	void SetShowType(bool isReplay) { _isReplay = isReplay; }
	void InitData() override { _isReplay = false; }
	/// Throws, which closes it, when it is to show a replay and there is none.
	void Renewal() override;

private:
	void ShowReplay();
	void ShowOpponent();
	void OnClick_ReplayBtn();
	void OnClick_BattleReadyBtn();
	void OnClick_RematchBtn();

	UIArenaSideUnit *kMySide = nullptr, *kEnemySide = nullptr;
	Object *kReplayObj = nullptr, *kOpponentObj = nullptr;
	UIGoodsUnit* kRematchPrice = nullptr;
	bool _isReplay = false;
};
