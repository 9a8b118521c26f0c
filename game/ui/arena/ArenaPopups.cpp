/*
 * Fills the arena's windows from the game tables and the player's state. The two lists are bound
 * to their data once in OnAwake and draw a row by its index when asked. The season popup is a
 * small sequence: the finished season, the handing out of its reward, then the bans or the end.
 * The tier popup needs SetTierData before it opens and plays an opening that a tap can cut short.
 */
#include "game/ui/arena/ArenaPopups.h"

#include "engine/animation/ClipPlayer.h"
#include "game/base/Formats.h"
#include "game/base/UISounds.h"
#include "game/rules/Arena.h"
#include "game/rules/ArenaScore.h"
#include "game/rules/Rewards.h"
#include "game/rules/StageChoice.h"
#include "game/ui/arena/ArenaMatching.h"
#include "game/ui/common/rewards/UIRewardGetPopup.h"
#include "game/ui/common/widgets/Fill.h"
#include "game/ui/lobby/profile/UserMarks.h"
#include "game/ui/summon/GachaPlays.h"

static constexpr int kTierUpSound = 30;
static constexpr int kTierDownSound = 31;

// Equal bounds give a single number; 2 and 5 give "2~5".
static std::string RangeText(int least, int most) { return least == most ? ToCount(most) : Format("{0}~{1}", least, most); }

static void ShowSeasonReward(UIItemListSlot& slot, int tierId)
{
	const RankRewardRow* reward = GetArenaSeasonReward(GameInfo::Instance(), tierId);
	slot.SetActive(reward != nullptr);
	if (!reward)
		return;
	slot.UpdateSlot_RewardBox(reward->RwdType, reward->RwdIdx, reward->RwdVal, static_cast<int>(reward->RwdRarity), reward->Icon);
	slot.SetCounter(true, RangeText(reward->RwdMin, reward->RwdMax));
}

// Ranking ------------------------------------------------------------------------------------------------------------------

void UIArenaRankingListSlot::UpdateSlot(int index, const ArenaMatchUserInfoData& player)
{
	// The rank is simply the position, so row 0 is rank 1 and the list has to arrive in ranking
	// order.
	ShowRank(index + 1, player.UserUID);
	ShowPlayer(player);
	kScoreLabel->SetText(ToCount(player.UserArenaScore));
	if (const ArenaPvPRow* tier = GetArenaTierOrByScore(GameInfo::Instance(), player.UserArenaTierID, player.UserArenaScore))
		ShowArenaTier(*kTierSpr, *kTierLabel, *tier);
}

void UIArenaRankingPopup::OnAwake()
{
	kRankingFList->Connect([this] { return _rankingList.size(); },
		[this](UIArenaRankingListSlot& row, int index) { row.UpdateSlot(index, _rankingList[static_cast<size_t>(index)]); });
}

void UIArenaRankingPopup::InitComponent()
{
	const GameInfo& info = GameInfo::Instance();
	// The list has to be filled before ShowFrom, since the rows read from it. The popup then
	// starts from the player's own row.
	_rankingList = GetTopTierRanking(info);
	ShowFrom(
		IndexWhere(_rankingList, [&info](const ArenaMatchUserInfoData& player) { return player.UserUID == info.UserData.UUID; }));
}

// Tier rewards -------------------------------------------------------------------------------------------------------------

void UIArenaRewardListSlot::UpdateSlot(const ArenaPvPRow& tier, int ownTierId)
{
	kMeObj->SetActive(tier.TierID == ownTierId);
	ShowArenaTier(*kTierSpr, *kTierLabel, tier);
	kScroeLabel->SetText(ToCount(GetTierEntryScore(GameInfo::Instance(), tier)));
	// Only tiers that ask for a rank get this line. For the others it is emptied, because a reused
	// row may still hold an old text.
	kScoreTitleLabel->SetText(tier.ReqRank > 0 ? Text("ArenaTopTierRank", ToCount(tier.ReqRank)) : "");
	kBattleReward1->UpdateSlot(0, eREWARDTYPE::ITEM, tier.MedalID, tier.MedalValue);
	kBattleReward2->UpdateSlot(1, eREWARDTYPE::ITEM, tier.ItemID, tier.ItemMin);
	kBattleReward2->SetCounter(true, RangeText(tier.ItemMin, tier.ItemMax));
	ShowSeasonReward(*kSeasonReward, tier.TierID);
	kHpStatsLabel->SetText(GetTierBonusText(tier));
	kAtkStatsLabel->SetText(GetTierBonusText(tier));
}

void UIArenaRewardPopup::OnAwake()
{
	_arenaTableList = GameInfo::Instance().GameTable->FindAllArenaPvP([](const ArenaPvPRow&) { return true; });
	// The table is turned round once here, which puts the highest tier on top as long as the table
	// itself runs upwards.
	std::ranges::reverse(_arenaTableList);
	kRewardFList->Connect([this] { return _arenaTableList.size(); },
		[this](
			UIArenaRewardListSlot& row, int index) { row.UpdateSlot(*_arenaTableList[static_cast<size_t>(index)], _ownTierId); });
}

void UIArenaRewardPopup::Renewal()
{
	const ArenaPvPRow* own = GetCurrentArenaTier(GameInfo::Instance());
	_ownTierId = own ? own->TierID : 0;
	// Redraws the rows without moving the list, so a renewal in between keeps the player's place.
	// Only a fresh start jumps to his own tier.
	kRewardFList->RefreshNotMoveAllItem();
	if (IsFromStart())
		kRewardFList->SpringSetFocus(IndexWhere(_arenaTableList, [own](const ArenaPvPRow* row) { return row == own; }));
}

// A new season -------------------------------------------------------------------------------------------------------------

void UIArenaNewSeasonPopup::InitComponent()
{
	// Goes back to the first page, as the last showing may have ended on the bans. CloseUI and the
	// back button both go by kBanRoot.
	kTitleLabel->SetKey("Season_Over");
	kNewSeasonRoot->SetActive(true);
	kBanRoot->SetActive(false);
}

void UIArenaNewSeasonPopup::Renewal()
{
	const GameInfo& info = GameInfo::Instance();
	const ArenaPvPRow* tier = info.GameTable->FindArenaPvP(_tierID);
	kRecordObj->SetActive(tier != nullptr);
	if (tier)
	{
		ShowSeasonReward(*kSeasonRewardSlot, _tierID);
		ShowArenaTier(*kTierSpr, *kTierLabel, *tier);
		// A rank is shown only for a Platinum finish with a rank above 0.
		ShowText(kRankLabel,
			_rank > 0 && static_cast<eArenaTier>(tier->TierMain) == eArenaTier::Platinum ? Text("ArenaRank_Result_Num", _rank)
																						 : "");
		// Takes the colour that ShowArenaTier has just given the tier label, so it must come after
		// that call.
		kRankLabel->SetColor(kTierLabel->GetColor());
		kTierScoreLabel->SetText(ToCount(_score));
		const int next = info.ArenaInfoData->Tier;
		// The note appears only if the new season starts lower. After tier 12 a start in 9 is
		// announced, and a start in 12 leaves the label empty.
		ShowText(kNextTierLabel, next < _tierID ? Text("Season_StartsAt", GetArenaTierName(info, next)) : "");
	}
	const std::vector<int>& banned = info.ServerData.BanUnitIDList;
	const std::string firstTier = GetArenaTierName(info, info.GameConfig.ArenaBanUnitTierMin);
	kBanLabel->SetText(banned.empty() ? Text("RTArena_Global_Ban_None") : Text("RTArena_Global_Ban_From", firstTier));
	GrowRows(kBanSlotList, banned.size(),
		[&](UIItemListSlot& slot, size_t i) { slot.UpdateSlot(static_cast<int>(i), eREWARDTYPE::UNIT, banned[i], 1); });
	kBanGrid->Reposition();
}

void UIArenaNewSeasonPopup::OnClick_RewardBtn()
{
	// A second tap while the reward is being handed out must not start the sequence again.
	if (!_reward.IsRunning())
		_reward.Start(HandOutReward());
}

Task UIArenaNewSeasonPopup::HandOutReward()
{
	const GameInfo& info = GameInfo::Instance();
	const RankRewardRow* promised = GetArenaSeasonReward(info, _tierID);
	// If the list holds nothing but the reward the first page has already shown, the box is
	// skipped.
	const bool isPromised = promised && IsOnly(info.RewardList, promised->RwdType, promised->RwdIdx, promised->RwdVal);
	if (!info.RewardList.empty() && !isPromised) // the box has something to tell
	{
		const TaskHandle box = PlayBoxGacha({});
		co_await box;
		const TaskHandle opening =
			Manager().ShowUI<UIRewardGetPopup>([](UIRewardGetPopup& popup) { popup.SetData("GetReward_Desc"); });
		// Waits for the popup to open before watching for it to close. Otherwise the next line
		// could find it inactive at once and clear the rewards too early.
		co_await opening;
		co_await Until([] { return !FManager::Instance().IsActiveUI<UIRewardGetPopup>(); });
	}
	GameInfo::Notes().RewardList.clear();
	const bool hasComeSoFar = _tierID >= info.GameConfig.ArenaBanUnitTierMin; // and will again; below, a ban is no news
	// Calls the base CloseUI because this class's own does nothing until the bans are shown. At a
	// minimum of 10, a player who finished in tier 10 sees the bans even if he now starts below
	// it.
	IsArenaBanFlag(info) || hasComeSoFar ? ShowBans() : FComponent::CloseUI();
}

void UIArenaNewSeasonPopup::ShowBans()
{
	kTitleLabel->SetKey("Season_New");
	kNewSeasonRoot->SetActive(false);
	kBanRoot->SetActive(true);
	PlayAnimtion("TAP_ArenaNewSeasonPopup");
}

void UIArenaNewSeasonPopup::OnClick_StartSeasonBtn()
{
	// Taps are ignored while the page's animation still plays.
	if (!IsPlayAnimtion())
		CloseUI();
}

void UIArenaNewSeasonPopup::CloseUI()
{
	if (kBanRoot->IsActiveSelf())
		FComponent::CloseUI();
}

// A change of tier ---------------------------------------------------------------------------------------------------------

void UIArenaTierUpDownPopup::SetTierData(const ArenaPvPRow& before, const ArenaPvPRow& after, int beforeScore, int afterScore)
{
	// Only the addresses are kept, so both rows must outlive the popup.
	_beforeData = &before;
	_afterData = &after;
	_beforeScore = beforeScore;
	_afterScore = afterScore;
}

void UIArenaTierUpDownPopup::InitComponent()
{
	// Has to come first, since IsUp reads through this pointer.
	if (!_beforeData)
		throw std::runtime_error("No change of tier was given.");
	kTierUpEff->SetActive(IsUp());
	kTierDownEff->SetActive(!IsUp());
	const GameInfo& info = GameInfo::Instance();
	ShowTexture(kPupilTex, GetUserMarkPortrait(info, info.UserData.UserMainCharID, IsUp() ? ePupilPose::Full : ePupilPose::Rest));
	UISounds::Instance().PlayUISnd(IsUp() ? kTierUpSound : kTierDownSound);
}

void UIArenaTierUpDownPopup::Renewal()
{
	kTitleLabel->SetText(Text(IsUp() ? "Arena_Ingame_TierUp" : "Arena_Ingame_TierDown"));
	ShowArenaTier(*kBeforeTierSpr, *kBeforeTierLabel, *_beforeData);
	ShowArenaTier(*kAfterTierSpr, *kAfterTierLabel, *_afterData);
	kBeforeScoreLabel->SetText(ToCount(_beforeScore));
	kAfterScoreLabel->SetText(ToCount(_afterScore));
}

void UIArenaTierUpDownPopup::CloseUI()
{
	// Once the opening is past a quarter, a tap moves it to its end, and the next one closes the
	// popup. Before that a tap does nothing, so one left over from the previous screen cannot skip
	// it.
	if (!IsPlayAnimtion("IN_ArenaTierUpDownPopup"))
		FComponent::CloseUI();
	else if (UIAni->NormalizedTime() > 0.25f)
		UIAni->SetNormalizedTime(1);
}
