/*
 * Draws what arena and tower rows about other players have in common: picture, name, school, team
 * and rank. The two ShowPlayer forms meet in one, since match data is first copied into a
 * UserInfoData, and the team then goes through ShowArenaTeam.
 */
#include "game/ui/arena/RankingSlot.h"

#include "game/base/Formats.h"
#include "game/state/TowerData.h"
#include "game/ui/common/info/UIUnitInfoPopup.h"
#include "game/ui/common/widgets/Fill.h"

static constexpr int kMedals = 3;

void ShowArenaTeam(const std::vector<UICharListSlot*>& slots, const std::vector<ArenaUnitInfoData>& team)
{
	// Empty places are left out and the rest close up: units 0, 12, 0, 7 fill the first two slots
	// with 12 and 7.
	std::vector<ArenaUnitInfoData> members;
	std::ranges::copy_if(team, std::back_inserter(members), [](const ArenaUnitInfoData& unit) { return unit.UnitTableID > 0; });
	FillRows(slots, members.size(), [&](UICharListSlot& slot, size_t i) {
		slot.UpdateSlot_Arena(static_cast<int>(i), members[i]);
		// The callback keeps its own copy of the unit, because `members` is gone when the tap
		// comes.
		slot.SetCallBack([unit = members[i]](UICharListSlot&) {
			FManager::Instance().ShowUI<UIUnitInfoPopup>([unit](UIUnitInfoPopup& popup) { popup.SetData_Arena(unit); });
		});
	});
}

void PlayerSlot::ShowPlayer(const UserInfoData& player, const std::vector<ArenaUnitInfoData>& team)
{
	kUserMarkSlot->UpdateSlot(0, player.MainCharID, player.MarkID);
	kNickNameLabel->SetText(player.Name);
	ShowText(kSchoolTagLabel.Get(), player.SchoolTag);
	ShowArenaTeam(kUnitSlotList, team);
}

void PlayerSlot::ShowPlayer(const ArenaMatchUserInfoData& player)
{
	UserInfoData user;
	user.MarkID = player.UserMarkFrm;
	user.MainCharID = player.UserMainUnitIcon;
	user.Name = player.UserNickName;
	user.SchoolTag = player.UserSchoolTag;
	ShowPlayer(user, player.EnemyInfoList);
}

void RankingSlot::ShowRank(int rank, int64_t userId)
{
	const GameInfo& info = GameInfo::Instance();
	// Ranks 1 to 3 have their own background, icon and colour. Rank 5 gets no background, the icon
	// Rankfrm_4 and colour 0.
	const bool hasMedal = rank <= kMedals;
	ShowSprite(kRankBGSpr.Get(), hasMedal ? Format("baseArenaRankBg{0}", rank) : "");
	kRankIconSpr->SetSprite(Format("Rankfrm_{0}", std::min(rank, kMedals + 1)));
	if (const size_t color = hasMedal ? static_cast<size_t>(rank) : 0; color < info.GameConfig.RankColor.size())
		kRankLabel->SetColor(info.GameConfig.RankColor[color]);
	kRankLabel->SetText(ToCount(rank));
	if (kMeRank)
		kMeRank->SetActive(userId == info.UserData.UUID);
}

void RankingPopup::ShowFrom(int index)
{
	kRankingFList->RefreshAllItem();
	kRankingFList->SpringSetFocus(index, 0, true);
}

void GiveUpOpening(FComponent& screen)
{
	GameInfo::Notes().ResetLobbyOpenUI();
	FManager::Instance().HideUI(screen, false);
}
