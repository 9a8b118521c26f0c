/*
 * Shows what the account gained between two levels: AP limits, refill, rewards and newly opened
 * contents. SetData must come before InitComponent, which works out nearly everything from the two
 * levels. A section without entries is hidden whole. The main table is laid out last, when the
 * sections have their final visibility.
 */
#include "game/ui/lobby/profile/UIUserRankUpPopup.h"

#include "game/base/Formats.h"
#include "game/rules/Levels.h"
#include "game/rules/RankUp.h"
#include "game/screens/Screen.h"
#include "game/ui/common/widgets/Fill.h"
#include "game/ui/lobby/profile/UserMarks.h"

// Null if there is no row for the level; both uses below test for that.
static const LevelUpTbLRow* FindLevel(const GameInfo& info, int level)
{
	return GetLevelUpTblParam(info, info.GameConfig.AccountLevelUpGroup, level);
}

void UIOpenContentsListSlot::UpdateSlot(const ContentOpenCondRow& content) { kLabel->SetText(Text(content.Name)); }

void UIUserRankUpPopup::SetData(int prevLV, int curLV)
{
	_prevLV = prevLV;
	_curLV = curLV;
}

void UIUserRankUpPopup::InitComponent()
{
	const GameInfo& info = GameInfo::Instance();
	const LevelUpTbLRow* now = FindLevel(info, info.UserData.Level);
	// The surplus over the table at the present level is added to both levels. With a table value
	// of 100 and a maximum of 120 it is 20, so levels worth 98 and 100 show 118 and 120.
	const int64_t bonus = now ? GetMaxTicket(info, eTICKETTYPE::AP) - now->Value1 : 0; // which a pass or a climb adds
	const auto maxAP = [&info, bonus](int level) {
		const LevelUpTbLRow* row = FindLevel(info, level);
		return row ? std::to_string(row->Value1 + bonus) : "-";
	};
	kPortraitTex->SetPath(GetUserMarkPortrait(info, info.UserData.UserMainCharID, ePupilPose::Cheer));
	kBeforeLevelLabel->SetText(std::to_string(_prevLV));
	kAfterLevelLabel->SetText(std::to_string(_curLV));
	kbeforeAPLabel->SetText(maxAP(_prevLV));
	kAfterAPLabel->SetText(maxAP(_curLV));
	const RankUpGifts gifts = GetRankUpGifts(info, _prevLV, _curLV);
	kRefillLabel->SetText(ToCount(gifts.energy, true));
	ShowRewards(gifts.rewards);
	ShowContents();
	kMainTable->Reposition();
}

void UIUserRankUpPopup::ShowRewards(const std::vector<const RandomRow*>& rewards)
{
	kRewardRoot->SetActive(!rewards.empty());
	GrowRows(kRewardList, rewards.size(),
		[&](UIItemListSlot& row, size_t i) { row.UpdateSlot_RandomTable(static_cast<int>(i), *rewards[i]); });
	ArrangeRows();
}

void UIUserRankUpPopup::ShowContents()
{
	std::vector<const ContentOpenCondRow*> opened = GameInfo::Instance().ContentsOpenList;
	// Keeps the ranks above _prevLV up to and including _curLV: from 5 to 7, contents of ranks 6
	// and 7 stay, while rank 5 was open before. It thins a copy, so the list in GameInfo stays
	// whole.
	std::erase_if(opened, [this](const ContentOpenCondRow* row) { return row->UserRank <= _prevLV || row->UserRank > _curLV; });
	kContentsRoot->SetActive(!opened.empty());
	GrowRows(kContentsList, opened.size(), [&](UIOpenContentsListSlot& row, size_t i) { row.UpdateSlot(*opened[i]); });
	kOpenContentsTable->Reposition();
}
