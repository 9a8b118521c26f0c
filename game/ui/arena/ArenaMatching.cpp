/*
 * Fills the matchup popup from one of two sources: the stored replay with its result, or the
 * current arena state with the opponent found by the search. Both are turned into
 * ArenaMatchUserInfoData, so that UIArenaSideUnit can draw either side in the same way. From there
 * the player replays the battle, goes on to the preparation or pays for another search. The wait
 * popup holds a callback back for a short random time.
 */
#include "game/ui/arena/ArenaMatching.h"

#include "engine/core/Random.h"
#include "game/base/Application.h"
#include "game/base/Formats.h"
#include "game/requests/ArenaRequests.h"
#include "game/rules/Arena.h"
#include "game/rules/ArenaScore.h"
#include "game/rules/Decks.h"
#include "game/rules/Goods.h"
#include "game/rules/Pictures.h"
#include "game/state/ReplayData.h"
#include "game/ui/common/widgets/Fill.h"
#include "game/ui/team/UIBattleDetailPopup.h"

static constexpr float kShortestPause = 0.5f;
static constexpr float kLongestPause = 1.5f;

TaskHandle PrepareArena(eBattleSettingType setting)
{
	return OpenPreparation([setting](UIBattleDetailPopup& popup) { popup.SetArenaData(setting); });
}

void ShowArenaReplay()
{
	FManager::Instance().ShowUI<UIArenaMatchingPopup>([](UIArenaMatchingPopup& popup) { popup.SetShowType(true); });
}

void ShowArenaTier(Sprite& emblem, Label& name, const ArenaPvPRow& tier)
{
	emblem.SetSprite(tier.Icon);
	name.SetText(GetArenaTierName(GameInfo::Instance(), tier.TierID));
	name.SetColor(GetArenaTierColor(static_cast<eArenaTier>(tier.TierMain)));
}

void ShowArenaDeck(const std::vector<UICharListSlot*>& slots, const DeckData& deck, size_t places)
{
	const GameInfo& info = GameInfo::Instance();
	std::vector<UnitRef> members;
	// Ids without a unit are skipped and the later units move up, so a slot's position need not be
	// the position in the deck.
	for (const int64_t uid : deck.UnitUIDList)
		if (const UnitRef unit = info.GetUnitData(uid))
			members.push_back(unit);
	// With three units found and five places, slots 0 to 2 show units and slots 3 and 4 show empty
	// places. With places at 0 there are just the three, and a deck larger than places is still
	// shown whole.
	FillRows(slots, std::max(members.size(), places), [&](UICharListSlot& slot, size_t i) {
		if (i >= members.size())
			return slot.UpdateNoneSlot(static_cast<int>(i), true);
		slot.UpdateSlot_UnitData(static_cast<int>(i), members[i], eBattleType::QUEST_ARENA_BATTLE);
		slot.SetBan(IsArenaBanFlag(info) && IsArenaBanUnit(info, members[i]->TableID));
	});
}

Task UIArenaMatchingWaitPopup::Pause()
{
	co_await RealSeconds(GameInfo::Instance().Random.Float(kShortestPause, kLongestPause));
	// The callback is moved out before the popup closes, so it runs once at most and a later
	// opening cannot find an old one.
	const std::function<void()> next = std::exchange(_callBack, nullptr);
	CloseUI();
	if (next)
		next();
}

// The matchup --------------------------------------------------------------------------------------------------------------

void UIArenaSideUnit::Show(const ArenaMatchUserInfoData& player, std::optional<bool> hasWon)
{
	const GameInfo& info = GameInfo::Instance();
	kNickNameLabel->SetText(player.UserNickName);
	kScoreLabel->SetText(ToCount(player.UserArenaScore));
	kPowerLabel->SetText(Text("TeamPower", ToCount(player.MatchTeamPow)));
	// An empty optional equals neither true nor false, so both marks stay hidden while the battle
	// is still to be fought.
	kWinObj->SetActive(hasWon == true);
	kLoseObj->SetActive(hasWon == false);
	const ArenaPvPRow* tier = GetArenaTierOrByScore(info, player.UserArenaTierID, player.UserArenaScore);
	if (tier)
		ShowArenaTier(*kTierSpr, *kTierLabel, *tier);
	ShowArenaTeam(kUnitSlotList, player.EnemyInfoList);
	// Bans are marked by the tier of the player shown on this side, so the two sides can differ.
	// Slots without a unit have no TableData and must be skipped.
	if (tier && tier->TierID >= info.GameConfig.ArenaBanUnitTierMin)
		for (UICharListSlot* slot : kUnitSlotList)
			slot->SetBan(slot->TableData && IsArenaBanUnit(info, slot->TableData->ID));
	ShowLeader();
}

void UIArenaSideUnit::ShowDeck(const DeckData& deck)
{
	ShowArenaDeck(kUnitSlotList, deck);
	ShowLeader();
}

void UIArenaSideUnit::ShowLeader()
{
	// The first visible slot with a unit gives the large picture, so this has to run after the
	// slots are filled. Without such a slot the picture gets an empty name.
	const auto leader =
		std::ranges::find_if(kUnitSlotList, [](const UICharListSlot* slot) { return slot->IsActive() && slot->TableData; });
	ShowTexture(kLeaderTex, leader == kUnitSlotList.end() ? "" : GetUnitFullTexture((*leader)->TableData->Icon));
}

void UIArenaMatchingPopup::Renewal()
{
	kReplayObj->SetActive(_isReplay);
	kOpponentObj->SetActive(!_isReplay);
	_isReplay ? ShowReplay() : ShowOpponent();
}

// Leaves EnemyInfoList empty. The caller either fills it or draws the units with ShowDeck.
static ArenaMatchUserInfoData OwnSide(const GameInfo& info, int tierId, int score, int power)
{
	ArenaMatchUserInfoData me;
	me.UserNickName = info.UserData.NickName;
	me.UserArenaTierID = tierId;
	me.UserArenaScore = score;
	me.MatchTeamPow = power;
	return me;
}

void UIArenaMatchingPopup::ShowReplay()
{
	const GameInfo& info = GameInfo::Instance();
	if (!info.ArenaReplayData)
		throw std::runtime_error("There is no arena battle to replay.");
	const ReplayData& replay = *info.ArenaReplayData;
	// Tier and score are those from before the battle, as the player had them when he fought it.
	ArenaMatchUserInfoData me = OwnSide(info, replay.ArenaBeforeTier, replay.ArenaBeforeScore, replay.ArenaTeamPower);
	// Despite its name the list holds the units of whichever side is being shown, here the
	// player's own.
	me.EnemyInfoList = replay.AllyUnitInfo;
	kMySide->Show(me, replay.IsWinFlag);
	kEnemySide->SetActive(true);
	kEnemySide->Show(replay.EnemyUnitInfo, !replay.IsWinFlag);
}

void UIArenaMatchingPopup::ShowOpponent()
{
	const GameInfo& info = GameInfo::Instance();
	const ArenaInfoData& arena = *info.ArenaInfoData;
	// The attack deck is shown only if it passes IsDeckEquipCheck. Otherwise the defence deck
	// stands in, cut to the number of units an arena team may have.
	const DeckData deck = IsDeckEquipCheck(info.DeckDataList.Look(info.GameConfig.ArenaAtkDeckID))
		? MakeArenaPlan(info, eBattleSettingType::ARENA_ATTACK).deck // as the preparation will show it
		: GetDeckListByMaxCnt(info, info.GameConfig.ArenaDefDeckID, info.GameConfig.ArenaPvPUnitCnt);
	kMySide->Show(OwnSide(info, arena.Tier, arena.Score, GetDeckPower(info, &deck)), std::nullopt);
	// Must follow Show, which has just drawn the slots from an empty list. ShowDeck fills them
	// with the deck and picks the leader again.
	kMySide->ShowDeck(deck);
	kEnemySide->SetActive(arena.MatchTeamInfo.has_value());
	if (arena.MatchTeamInfo)
		kEnemySide->Show(*arena.MatchTeamInfo, std::nullopt);
	if (const ArenaPvPRow* tier = GetCurrentArenaTier(info))
		kRematchPrice->InitGoodsUnit(static_cast<int>(tier->MatchPriceType), tier->MatchPriceValue, true);
}

void UIArenaMatchingPopup::OnClick_ReplayBtn()
{
	BattleOrder& order = GameInfo::Notes().BattleOrder;
	// The new order is complete before it replaces the old one, so the old SelectMultipleIndex can
	// still be read here. Fields that are not named return to their defaults.
	order = {
		.BattleType = eBattleType::QUEST_ARENA_BATTLE,
		.SelectMultipleIndex = order.SelectMultipleIndex, // for the next lesson
		.IsReplay = true,
	};
	Application::Instance().LoadScene(eSceneType::Stage);
}

void UIArenaMatchingPopup::OnClick_BattleReadyBtn()
{
	CloseUI();
	PrepareArena(eBattleSettingType::ARENA_ATTACK);
}

void UIArenaMatchingPopup::OnClick_RematchBtn()
{
	const GameInfo& info = GameInfo::Instance();
	const ArenaPvPRow* tier = GetCurrentArenaTier(info);
	// Without a current tier there is no price, and nothing is sent. The price is the one Renewal
	// shows on the button's goods unit.
	if (tier && IsCheckGoods(info, tier->MatchPriceType, tier->MatchPriceValue, true))
		Send_ReqArenaEnemySearch(nullptr, false);
}
