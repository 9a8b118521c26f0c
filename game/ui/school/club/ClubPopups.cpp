/*
 * Fills the club page with the school's data, the department bonuses and the notices, and also
 * serves the popup about a school and the table of level bonuses. On the club page a single
 * selected department drives the explanation panel: a tap or the back button changes the selection
 * and then redraws the whole page through Renewal. The bonuses come from one calculation, BonusOf,
 * which the effect slots, the panel and the description text share, so they cannot disagree.
 * Donations and chat have conditions to meet before their screens open, while other pages open
 * directly.
 */
#include "game/ui/school/club/ClubPopups.h"

#include "game/base/Formats.h"
#include "game/base/Utility.h"
#include "game/requests/SchoolActivityRequests.h"
#include "game/rules/AccountOptions.h"
#include "game/rules/DepartmentLineUp.h"
#include "game/rules/Names.h"
#include "game/rules/Notices.h"
#include "game/rules/School.h"
#include "game/rules/TimeTexts.h"
#include "game/screens/Screen.h"
#include "game/state/ServerTime.h"
#include "game/ui/common/Messages.h"
#include "game/ui/common/widgets/Fill.h"
#include "game/ui/school/SchoolCommon.h"
#include "game/ui/shop/UIMarketPopup.h"

// Department bonuses --------------------------------------------------------------------------------------------------

namespace
{
// The two values are already multiplied by their levels, so the full bonus is simply their sum.
// BonusOf hands out no bonus without an option, so the pointer is not null.
struct DepartmentBonus
{
	const AccountOptionRow* option;
	int top, total; // levels
	float ofTop, ofTotal;

	std::string Written(float value) const { return GetAccountOptionValueString(option->Type, value); }
};
} // namespace

static std::optional<DepartmentBonus> BonusOf(const GameInfo& info, eDepartmentType type)
{
	const SchoolDepartmentRow* row = GetDepartment(info, type).TableData;
	const AccountOptionRow* option = row ? info.GameTable->FindAccountOption(row->AOTID) : nullptr;
	if (!option)
		return {};
	// Departments count from 1 and the level lists from 0. The index is used only after the table
	// row has been found, so a type without a row never gets this far.
	const size_t place = static_cast<size_t>(type) - 1;
	const int top = info.SchoolData->DepartmentTopLevel[place], total = info.SchoolData->DepartmentTotalLevel[place];
	// The best single level and the sum of levels count separately: a top level of 10 at 0.2 and a
	// total of 45 at 0.1 give 2 and 4.5, together 6.5.
	return DepartmentBonus{ option, top, total, row->TopLvEffectValue * static_cast<float>(top),
		row->AddLvEffectValue * static_cast<float>(total) };
}

// Needs a real department, since the type less 1 is used as an index without a check;
// ShowEffectInfo calls it only once a bonus has been found.
const SchoolMemberData* GetDepartmentTopHolder(const SchoolData& school, eDepartmentType type)
{
	const size_t place = static_cast<size_t>(type) - 1;
	// The level and experience of a and b are swapped in the comparison, so the smallest element
	// is the member with the highest level, then the most experience, then the earliest join time.
	// Of two members at level 12, the one with 900 experience goes before the one with 500.
	const auto first = std::ranges::min_element(school.MemberList, [place](const SchoolMemberData& a, const SchoolMemberData& b) {
		return std::tie(b.DepartmentLevels[place], b.SchoolExp, a.JoinTime) <
			std::tie(a.DepartmentLevels[place], a.SchoolExp, b.JoinTime);
	});
	// The pointer leads into the member list and holds only until that list changes.
	return first == school.MemberList.end() ? nullptr : &*first;
}

/// What the department brings every member, such as "Gold +5.8%".
static std::string GetDepartmentBonusText(const GameInfo& info, eDepartmentType type)
{
	const std::optional<DepartmentBonus> bonus = BonusOf(info, type);
	return bonus ? GetAccountOptionDesc(info, *bonus->option, bonus->ofTop + bonus->ofTotal) : "";
}

void UIDepartmentEffectUnit::UpdateSlot(eDepartmentType type, bool isSelect, std::function<void(eDepartmentType)> callBack)
{
	const GameInfo& info = GameInfo::Instance();
	const std::optional<DepartmentBonus> bonus = BonusOf(info, type);
	// Leaves the slot exactly as it was, including its type and callback.
	if (!info.UserData.IsJoin() || !bonus)
		return;
	_type = type;
	_callBack = std::move(callBack);
	kIconSpr->SetSprite(GetDepartmentIconName(type));
	kEffectValueLabel->SetText(bonus->Written(bonus->ofTop + bonus->ofTotal));
	kSelSpr->SetActive(isSelect);
}

// The club page -------------------------------------------------------------------------------------------------------

Task UISchoolClubPopup::WaitShowCheck() { return ReadSchoolOrClose(*this); }

void UISchoolClubPopup::ReEnable()
{
	FComponent::ReEnable();
	Renewal();
}

void UISchoolClubPopup::Renewal()
{
	const GameInfo& info = GameInfo::Instance();
	const SchoolData& school = *info.SchoolData;
	GameInfo::Mutable().SchoolData->MyMemberData(info); // brings the player's own name and portrait up to date
	kSchoolMarkSlot->UpdateSlot(school.SchoolMark);
	kNameLabel->SetText(ToPrintable(school.SchoolName));
	kTagLabel->SetText(ToPrintable(school.SchoolTag));
	kRankLabel->SetText(Text("RankNow", school.SchoolLevel));
	ShowLevelGauge(*kRankGaugeUnit, info.GameConfig.SchoolLevelUpGroup, school.SchoolLevel, school.SchoolExp);

	// The list may hold no president; the name then becomes a dash and the figure is looked up
	// with character 0.
	const auto president = std::ranges::find(school.MemberList, eSchoolMemberType::President, &SchoolMemberData::MemberType);
	const bool hasPresident = president != school.MemberList.end();
	kLeaderLabel->SetText(hasPresident ? ToPrintable(president->UserName) : "-");
	ShowTexture(kLeaderTex, GetMemberFigureTexture(info, hasPresident ? president->UserMainCharID : 0));
	kMemberCntLabel->SetText(GetCurrentMaxString(info, school.NowMember, school.MaxMember(info)));
	kLanguageLabel->SetText(SchoolLanguageName(school.Language));
	kNoticeLabel->SetText(school.NoticeDesc.empty() ? Text("School_NoNotice") : ToPrintable(school.NoticeDesc));

	ShowMembership();
	for (size_t i = 0; i < kEffectUnitList.size(); i++)
	{
		// The order of the slots decides which department each one shows: the first slot is type
		// 1. A reordered list would show other departments.
		const auto type = static_cast<eDepartmentType>(i + 1);
		kEffectUnitList[i]->UpdateSlot(
			type, type == _selDptType, [this](eDepartmentType tapped) { OnCallBack_EffectSlot(tapped); });
	}
	ShowEffectInfo();
	kMissionNoticeObj->SetActive(IsShowSchoolMissionNotice(info));
	kChatNoticeObj->SetActive(IsShowChatHeartNotice(info));
	kDonationNoticeObj->SetActive(IsShowDonationNotice(info));
	kRaidNoticeObj->SetActive(IsShowRaidNotice(info));
}

void UISchoolClubPopup::ShowMembership()
{
	const GameInfo& info = GameInfo::Instance();
	const auto* membership = GetSchoolAccountOption(info, GetSchoolBoostOptionID(info, eDepartmentType::Membership));
	// An existing membership stays visible offline, but without one the button appears only with a
	// connection.
	kMembershipBtn->SetActive(membership || info.NetFlag); // offline nobody can sponsor one
	kMembershipOnObj->SetActive(membership != nullptr);
	kMembershipOffObj->SetActive(!membership);
	// The remaining time and the sponsor are read from the membership, so they are skipped without
	// one. Their labels keep the old text.
	if (!membership)
		return;
	kMembershipRemainLabel->SetText(GetRemainTime(info, eTimeFormatStyle::MaxMinute, membership->EndTime, true));
	kMembershipSponsorLabel->SetText(ToPrintable(GetSponsorName(info, membership, true)));
}

void UISchoolClubPopup::ShowEffectInfo()
{
	const GameInfo& info = GameInfo::Instance();
	const std::optional<DepartmentBonus> bonus = BonusOf(info, _selDptType);
	// With no department selected there is no bonus, and this is how the panel closes.
	kEffectInfoRoot->SetActive(bonus.has_value());
	if (!bonus)
		return;
	const std::string name = GetDepartmentSlotName(info, _selDptType);
	const SchoolMemberData* holder = GetDepartmentTopHolder(*info.SchoolData, _selDptType);
	kEffectTitleLabel->SetText(Text("School_BonusTooltipName", name));
	kEffectDescLabel->SetText(Text("School_BonusTooltipDesc", name));
	kEffectNameLabel->SetText(GetDepartmentBonusText(info, _selDptType));
	kTopLevelLabel->SetText(Text("Lv", bonus->top));
	// The level comes from the school's own list and the name from a search through the members.
	// With an empty member list the name is a dash.
	kTopNameLabel->SetText(holder ? ToPrintable(holder->UserName) : "-");
	kTopValueLabel->SetText(bonus->Written(bonus->ofTop));
	kTotalLevelLabel->SetText(Text("Lv", bonus->total));
	kTotalValueLabel->SetText(bonus->Written(bonus->ofTotal));
}

// The first press only closes the explanation and returns false; with nothing open it returns
// true. Passing the selected type to the slot handler has the same effect as a second tap on it.
bool UISchoolClubPopup::IsBackButton()
{
	const bool isExplaining = kEffectInfoRoot->IsActiveSelf();
	if (isExplaining)
		OnCallBack_EffectSlot(_selDptType);
	return !isExplaining;
}

void UISchoolClubPopup::OnCallBack_EffectSlot(eDepartmentType type)
{
	// A tap on the selected department clears the selection. The full redraw that follows updates
	// both the slot markers and the panel.
	_selDptType = type == _selDptType ? eDepartmentType::NONE : type;
	Renewal();
}

void UISchoolClubPopup::OnClick_RankInfo() { Manager().ShowUI(eScreen::SchoolRankBonusPopup); }
void UISchoolClubPopup::OnClick_MemberShip() { Manager().ShowUI(eScreen::SchoolMembershipPopup); }
void UISchoolClubPopup::OnClick_Mission() { Manager().ShowUI(eScreen::SchoolMissionPopup); }
void UISchoolClubPopup::OnClick_ClubManagement() { Manager().ShowUI(eScreen::SchoolManagementPopup); }

void UISchoolClubPopup::OnClick_Shop()
{
	Manager().ShowUI<UIMarketPopup>([](UIMarketPopup& market) { market.SetData(eStoreSubType::Market_School); });
}

// The one way into a page by its ID; donations and chat take a detour so that their conditions
// hold from here as well.
void UISchoolClubPopup::ShowPage(eScreen page)
{
	if (page == eScreen::SchoolDonationPopup)
		ShowDonations();
	else if (page == eScreen::SchoolChatPopup)
		ShowChat();
	else
		Manager().ShowUI(page);
}

void UISchoolClubPopup::ShowDonations()
{
	const GameInfo& info = GameInfo::Instance();
	const SchoolMemberData* me = info.SchoolData->FindMember(info.UserData.UUID);
	// The waiting time depends on when this player joined. A player who is not in the member list
	// has no join time, so the general time from the game info is used instead.
	const DateTime opens = me ? GetTomorrowTime(me->JoinTime) : GetTomorrowTime(info);
	// The comparison is strict, so donations are open from the very moment the time is reached.
	if (opens > GetCurrentServerTime(info))
		return ShowToast(Text("School_DonationOpens", GetRemainTime(info, eTimeFormatStyle::MaxMinute, opens, false)));
	Manager().ShowUI(eScreen::SchoolDonationPopup);
}

void UISchoolClubPopup::ShowChat()
{
	// The chat is requested before its screen opens, so the popup does not start with old lines. A
	// timeout opens nothing, but any other reply does, even a failed one, as long as this page is
	// still active.
	Send_ReqGetSchoolChatInfos().Then(*this, [this](const Reply& reply) {
		if (IsActive() && reply.end != eRequestEnd::TimedOut) // the player may have been expelled meanwhile
			Manager().ShowUI(eScreen::SchoolChatPopup);
	});
}

// Another school, and the levels --------------------------------------------------------------------------------------

void UISchoolInfoPopup::Renewal()
{
	kSchoolMarkSlot->UpdateSlot(_data.SchoolMark);
	kNameLabel->SetText(ToPrintable(_data.SchoolName));
	kTagLabel->SetText(ToPrintable(_data.SchoolTag));
	kRankLimitLabel->SetText(Text("School_CondiRank", _data.RankLimit));
	kLanguageLabel->SetText(SchoolLanguageName(_data.Language));
	kJoinCondiLabel->SetText(GetSchoolJoinCondiName(GameInfo::Instance(), _data.JoinType));
	kIntroLabel->SetText(ToPrintable(_data.IntroDesc));
	kNoticeLabel->SetText(ToPrintable(_data.NoticeDesc));
	// The texts vary in height, so the table is laid out after all labels are set and before the
	// scroll position is reset.
	kTextTable->Reposition();
	// A later redraw keeps the place the reader has scrolled to.
	if (IsFromStart())
		kTextScroll->ResetPosition();
}

void UISchoolRankBonusListSlot::UpdateSlot(const SchoolLevelRow& row)
{
	// Without options the values are ignored and both columns show a dash. The pieces are views
	// into the row's own text, so they must not outlive it.
	const auto values = row.AOTIDList.empty() ? std::vector<std::string_view>() : Split(row.AOValueList, '/');
	// The values are fractions in a fixed order, gold before experience: "0.05/0.1" passes 5 and
	// 10 to the formatter. A list with one value gives a dash for the second.
	const auto percent = [&values](size_t i) { return i < values.size() ? ToPercent2(SafeParse(values[i]) * 100) : "-"; };
	kRankLabel->SetText(std::to_string(row.Level));
	kMemberLabel->SetText(std::to_string(row.MaxMember));
	kGoldLabel->SetText(percent(0));
	kExpLabel->SetText(percent(1));
	kBonusLabel->SetText(Text(Format("SchoolLevelBonus_{0}", row.Level)));
	// Set for each row both on and off, since a reused row may have marked the school's level
	// before.
	kNowObj->SetActive(row.Level == GameInfo::Instance().SchoolData->SchoolLevel);
}

void UISchoolRankBonusPopup::OnAwake()
{
	// The table is looked up at each call and nothing is captured, so the callbacks hold no
	// pointer of their own to the rows.
	kMainFList->Connect([] { return GameInfo::Instance().GameTable->SchoolLevels.size(); },
		[](UISchoolRankBonusListSlot& row, int index) {
			row.UpdateSlot(GameInfo::Instance().GameTable->SchoolLevels[static_cast<size_t>(index)]);
		});
}
