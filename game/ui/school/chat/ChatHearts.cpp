// The hearts that members give to the chat's event lines, and the reward for giving them.
#include "game/ui/school/chat/UISchoolChatPopup.h"

#include "game/base/Utility.h"
#include "game/requests/ProgressRequests.h"
#include "game/requests/SchoolActivityRequests.h"
#include "game/rules/Goods.h"
#include "game/rules/School.h"
#include "game/ui/common/Messages.h"
#include "game/ui/school/SchoolCommon.h"

using enum eSchoolChatType;

static constexpr int kHeartTicket = static_cast<int>(eTICKETTYPE::SCHOOL_HEART);

// The comparison is strict: a line sent at the very moment of joining does not count. Someone who
// is not in the member list gets false.
static bool WasMemberAt(const GameInfo& info, const SchoolChatData& line)
{
	const SchoolMemberData* me = info.SchoolData->FindMember(info.UserData.UUID);
	return me && me->JoinTime < line.SendTime;
}

static bool MayGetMyHeart(const SchoolChatData& line) { return WaitsForHeart(GameInfo::Instance(), line); }

int UISchoolChatPopup::AccruedHearts() const
{
	// Without an achievement, or before it has any recorded progress, the count is 0.
	const AchieveStepData* step = _heartAchieve ? GameInfo::Instance().AchieveStepList.Look(_heartAchieve->GroupID) : nullptr;
	return step ? step->Value : 0;
}

void UISchoolChatPopup::ShowHearts()
{
	const GameInfo& info = GameInfo::Instance();
	const int64_t owned = GetHaveCount(info, eREWARDTYPE::TICKET, kHeartTicket);
	// Progress and goal come from different places: the player's recorded step and the
	// achievement's table row. Both are 0 without an achievement.
	const int given = AccruedHearts(), goal = _heartAchieve ? _heartAchieve->ClearValue : 0;
	kDayHeartLabel->SetText(Text("School_DailyUseHeart", owned, GetLimitCount(info, eREWARDTYPE::TICKET, kHeartTicket)));
	kTotalHeartGauge->InitGaugeUnit(
		Division(static_cast<float>(given), static_cast<float>(goal)), Text("School_AccrueUseHeart", given, goal));
	kRewardOnSpr->SetActive(IsHeartRewardDue());
	kRewardOffSpr->SetActive(!IsHeartRewardDue());
	// The shortcut needs both a ticket to spend and a line that still waits for this player's
	// heart.
	kHeartMoveObj->SetActive(owned > 0 && std::ranges::any_of(_chatDataList, MayGetMyHeart, &ChatSlotData::Data));
}

void UISchoolChatPopup::OnCallBack_LikeBtn(const SchoolChatData& line)
{
	const GameInfo& info = GameInfo::Instance();
	const int most = info.GameConfig.SchClubChatHeartMaxCnt;
	// The first check that fails decides the toast and ends the click. A reward that is due comes
	// first, so it must be collected before another heart can be given.
	if (IsHeartRewardDue())
		return ShowSchoolToast("OnAck_SchoolTestMessage_24");
	// Full as soon as the count reaches the limit: with a limit of 10, the tenth heart is accepted
	// and the eleventh refused.
	if (std::ssize(line.HeartMemberList) >= most)
		return ShowToast(Text("OnAck_SchoolTestMessage_23", most));
	if (line.MemberData.UserUID == info.UserData.UUID)
		return ShowSchoolToast("School_Heart_OwnNews");
	if (HasHeartOf(line, info.UserData.UUID))
		return ShowSchoolToast("OnAck_SchoolTestMessage_22");
	if (!WasMemberAt(info, line))
		return ShowSchoolToast("OnAck_SchoolTestMessage_20");
	if (!IsCheckTicket(info, eTICKETTYPE::SCHOOL_HEART, 1, false)) // one toast replaces another, so only the last is shown
		return ShowSchoolToast("OnAck_SchoolTestMessage_21");
	Send_ReqChatClubEvtChk(line).Then(*this, [this](const Reply& reply) {
		// Moves on only while the shortcut is visible, that is, while it has been left switched on
		// for another waiting line.
		if (reply && kHeartMoveObj->IsActiveSelf())
			OnClick_MoveHeartChat(); // so that the next one waits in the same place
	});
}

void UISchoolChatPopup::OnClick_MoveHeartChat()
{
	// Takes the first waiting line in list order and scrolls to its index. If none waits, the list
	// stays where it is.
	if (const auto line = std::ranges::find_if(_chatDataList, MayGetMyHeart, &ChatSlotData::Data); line != _chatDataList.end())
		kChatFListCustom->SpringSetFocus(static_cast<int>(line - _chatDataList.begin()), 0, true);
}

void UISchoolChatPopup::OnClick_HeartGauge()
{
	// A click before the reward is due does nothing.
	if (IsHeartRewardDue())
		Send_ReqAchieveRwdTake({ _heartAchieve->ID }).Then(*this, [](const Reply& reply) {
			// The rewards are shown only after a successful reply, and ShowGrantedRewards opens no
			// popup if the list is empty.
			if (reply)
				ShowGrantedRewards();
		});
}
