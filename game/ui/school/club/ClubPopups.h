/// The page of the player's own school, another school's card, and what each school level gives.
#pragma once

#include "game/screens/FComponent.h"
#include "game/screens/FList.h"
#include "game/ui/common/UIGaugeUnit.h"
#include "game/ui/school/emblem/EmblemSlots.h"

/// The bonus that the members' levels in one department add up to. Template: Slot/School/DepartmentEffect.
class UIDepartmentEffectUnit : public FUnit
{
	FIELDS(UIDepartmentEffectUnit, kIconSpr, kEffectValueLabel, kSelSpr)
	OPERATIONS(UIDepartmentEffectUnit, OnClick_Slot)

public:
	/// Does nothing outside of a school.
	void UpdateSlot(eDepartmentType type, bool isSelect, std::function<void(eDepartmentType)> callBack);

private:
	void OnClick_Slot() { Notify(_callBack, _type); }

	Sprite* kIconSpr = nullptr;
	Label* kEffectValueLabel = nullptr;
	Object* kSelSpr = nullptr;
	eDepartmentType _type = eDepartmentType::NONE;
	std::function<void(eDepartmentType)> _callBack;
};

/// Who has the highest level in a department; then the most experience given, then the earliest to join. Null without members.
const SchoolMemberData* GetDepartmentTopHolder(const SchoolData& school, eDepartmentType type);

class UISchoolClubPopup : public FComponent
{
	FIELDS(UISchoolClubPopup, kSchoolMarkSlot, kNameLabel, kTagLabel, kRankGaugeUnit, kRankLabel, kLeaderLabel, kLeaderTex,
		kMemberCntLabel, kLanguageLabel, kNoticeLabel, kMissionNoticeObj, kChatNoticeObj, kDonationNoticeObj, kRaidNoticeObj,
		kMembershipOnObj, kMembershipOffObj, kMembershipBtn, kMembershipRemainLabel, kMembershipSponsorLabel, kEffectUnitList,
		kEffectInfoRoot, kEffectTitleLabel, kEffectDescLabel, kEffectNameLabel, kTopLevelLabel, kTopNameLabel, kTopValueLabel,
		kTotalLevelLabel, kTotalValueLabel)
	OPERATIONS(UISchoolClubPopup, OnClick_RankInfo, OnClick_MemberShip, OnClick_Mission, OnClick_Donation, OnClick_ClubManagement,
		OnClick_Shop, OnClick_Chat, OnClick_Battle)

public:
	Task WaitShowCheck() override;
	void InitComponent() override { _selDptType = eDepartmentType::NONE; }
	/// It closes an explanation first.
	bool IsBackButton() override;
	void ReEnable() override;
	void Renewal() override;
	/// The chat, the donations or the raid, or a notice if that is closed.
	void ShowPage(eScreen page);

private:
	void ShowMembership();
	void ShowEffectInfo();
	void OnCallBack_EffectSlot(eDepartmentType type);
	void OnClick_RankInfo();
	void OnClick_MemberShip();
	void OnClick_Mission();
	void OnClick_Donation() { ShowPage(eScreen::SchoolDonationPopup); }
	void OnClick_ClubManagement();
	void OnClick_Shop();
	void OnClick_Chat() { ShowPage(eScreen::SchoolChatPopup); }
	void OnClick_Battle() { ShowPage(eScreen::SchoolRaidInfoPopup); }
	void ShowDonations();
	void ShowChat();

	UISchoolMarkListSlot* kSchoolMarkSlot = nullptr;
	UIGaugeUnit* kRankGaugeUnit = nullptr;
	Picture* kLeaderTex = nullptr;
	Label *kNameLabel = nullptr, *kTagLabel = nullptr, *kRankLabel = nullptr, *kLeaderLabel = nullptr;
	Label *kMemberCntLabel = nullptr, *kLanguageLabel = nullptr, *kNoticeLabel = nullptr;
	Object *kMissionNoticeObj = nullptr, *kChatNoticeObj = nullptr, *kDonationNoticeObj = nullptr, *kRaidNoticeObj = nullptr;
	Object *kMembershipOnObj = nullptr, *kMembershipOffObj = nullptr, *kMembershipBtn = nullptr, *kEffectInfoRoot = nullptr;
	Label *kMembershipRemainLabel = nullptr, *kMembershipSponsorLabel = nullptr;
	std::vector<UIDepartmentEffectUnit*> kEffectUnitList; // from eDepartmentType::Physical on
	Label *kEffectTitleLabel = nullptr, *kEffectDescLabel = nullptr, *kEffectNameLabel = nullptr;
	Label *kTopLevelLabel = nullptr, *kTopNameLabel = nullptr, *kTopValueLabel = nullptr;
	Label *kTotalLevelLabel = nullptr, *kTotalValueLabel = nullptr;
	eDepartmentType _selDptType = eDepartmentType::NONE; // whose detail is shown
};

class UISchoolInfoPopup : public FComponent
{
	FIELDS(UISchoolInfoPopup, kSchoolMarkSlot, kNameLabel, kTagLabel, kRankLimitLabel, kLanguageLabel, kJoinCondiLabel,
		kIntroLabel, kNoticeLabel, kTextTable, kTextScroll)

public:
	void SetData(const SchoolData& school) { _data = school; }
	void Renewal() override;

private:
	UISchoolMarkListSlot* kSchoolMarkSlot = nullptr;
	Label *kNameLabel = nullptr, *kTagLabel = nullptr, *kRankLimitLabel = nullptr, *kLanguageLabel = nullptr;
	Label *kJoinCondiLabel = nullptr, *kIntroLabel = nullptr, *kNoticeLabel = nullptr;
	Table* kTextTable = nullptr; // grows with what the club has written
	ScrollView* kTextScroll = nullptr;
	SchoolData _data;
};

class UISchoolRankBonusListSlot : public FSlot
{
	FIELDS(UISchoolRankBonusListSlot, kRankLabel, kMemberLabel, kGoldLabel, kExpLabel, kBonusLabel, kNowObj)

public:
	void UpdateSlot(const SchoolLevelRow& row);

private:
	Label *kRankLabel = nullptr, *kMemberLabel = nullptr, *kGoldLabel = nullptr, *kExpLabel = nullptr, *kBonusLabel = nullptr;
	Object* kNowObj = nullptr;
};

class UISchoolRankBonusPopup : public FComponent
{
	FIELDS(UISchoolRankBonusPopup, kMainFList)

public:
	void Renewal() override { Refresh(*kMainFList); }

protected:
	void OnAwake() override;

private:
	FList* kMainFList = nullptr;
};
